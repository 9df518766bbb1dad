#include "../PlayerTest.h"
#include "account/PlayerInfo.h"
#include "world/Files.h"

namespace Ostra {
namespace {

struct EditionCase {
  const char* edition;
  PlatformKind phone;
  bool usesPublisherLogin = true;     // true: the player logs in with the publisher; false: with an account of the game
  bool asksForPaymentMethod = false;  // the player chooses a payment method
};

class EditionPurchaseTest : public PlayerTest, public testing::WithParamInterface<EditionCase> {};

// Starts the client for the first time. The first login fails, or the player cancels it. The next one succeeds, and the
// player buys gems.
TEST_P(EditionPurchaseTest, EachEditionAllowsLoginAndPurchase) {
  const auto& [edition, phone, usesPublisherLogin, asksForPaymentMethod] = GetParam();
  replaceFile(dataFolder() / "settings/SDKConfig.txt", edition);
  platform = phone;
  haveRole();
  start();
  waitFor("Panel_Login/Input_Name");
  if (usesPublisherLogin) {
    close("Panel_Login");
    tap("Button_SDKLogin");
    waitFor("Panel_Login/Input_Name");
  } else {
    local().add(R"({"when": {"path": "*/regUserNewJSON"}, "answer": {"errorMsg": "密码不对"}, "times": 1})");
    enter("Panel_Login/Input_Name", "ann");
    enter("Panel_Login/Input_Password", "wrong");
    tap("进入游戏");
    EXPECT_NE(message().find("密码不对"), std::string::npos);
    tap("确定");
  }
  ASSERT_EQ(goOn(), kInTheGame);

  const int32_t gems = PlayerInfo::Pd().Gem();
  tap("Panel_PlayerMainView/Button_AddGemBtn");
  tapFirst("Panel_ReCharge/Box/List_Things", "Button_Take");
  if (asksForPaymentMethod) tap("支付宝");
  tap("Dialog_MessageUI/Button_OK");
  waitUntil([=] { return PlayerInfo::Pd().Gem() == gems + 120; }, "120 gems");
}

using enum PlatformKind;
INSTANTIATE_TEST_SUITE_P(All, EditionPurchaseTest,
    testing::Values(
        EditionCase{
            .edition = "none_android", .phone = Android, .usesPublisherLogin = false, .asksForPaymentMethod = true},
        EditionCase{.edition = "none_ios", .phone = Ios, .usesPublisherLogin = false}, EditionCase{"aoslnt", Android},
        EditionCase{"aoszj", Android}, EditionCase{"aostev", Android}, EditionCase{"aosvenn", Android},
        EditionCase{"aosykpla", Android}, EditionCase{"ioslnt", Ios}, EditionCase{"ioszj", Ios},
        EditionCase{"iostev", Ios}),
    [](const auto& each) { return std::string(each.param.edition); });

}  // namespace
}  // namespace Ostra
