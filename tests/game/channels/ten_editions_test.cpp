#include "../PlayerTest.h"
#include "account/PlayerInfo.h"
#include "world/Files.h"

namespace Ostra {
namespace {

struct Case {
  const char* edition;
  PlatformKind phone;
  bool isPublishers = true;  // true: the player logs in with the publisher; false: with an account of the game
  bool asksHow = false;      // asks for the way to pay
};

class TenEditions : public PlayerTest, public testing::WithParamInterface<Case> {};

// From the first start: a login that fails, a login that succeeds, and a purchase.
TEST_P(TenEditions, EachEditionAllowsLoginAndPurchase) {
  const auto& [edition, phone, isPublishers, asksHow] = GetParam();
  replaceFile(dataFolder() / "settings/SDKConfig.txt", edition);
  platform = phone;
  haveRole();
  start();
  waitFor("Panel_Login/Input_Name");
  if (isPublishers) {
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
  if (asksHow) tap("支付宝");
  tap("Dialog_MessageUI/Button_OK");
  waitUntil([=] { return PlayerInfo::Pd().Gem() == gems + 120; }, "120 gems");
}

using enum PlatformKind;
INSTANTIATE_TEST_SUITE_P(All, TenEditions,
    testing::Values(Case{"none_android", Android, false, true}, Case{"none_ios", Ios, false}, Case{"aoslnt", Android},
        Case{"aoszj", Android}, Case{"aostev", Android}, Case{"aosvenn", Android}, Case{"aosykpla", Android},
        Case{"ioslnt", Ios}, Case{"ioszj", Ios}, Case{"iostev", Ios}),
    [](const auto& each) { return std::string(each.param.edition); });

}  // namespace
}  // namespace Ostra
