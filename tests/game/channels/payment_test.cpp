#include "../PlayerTest.h"
#include "account/PlayerInfo.h"
#include "app/OperatingSystem.h"
#include "channels/PayHelper.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptMonthCardModel.h"
#include "rules/Days.h"
#include "state/VipData.h"
#include "tables/ContentTables.h"
#include "tables/payTableItem.h"
#include "viewmodels/ActivityViewModel.h"
#include "world/Files.h"

namespace Ostra {
namespace {

// Buys gems with simulated payments. The cheapest offer gives 60 gems, and 120 gems the first time.
class PaymentTest : public PlayerTest {
protected:
  void enterShop(const char* edition = "none_android", PlatformKind phone = PlatformKind::Android) {
    replaceFile(dataFolder() / "settings/SDKConfig.txt", edition);
    platform = phone;
    enterCity(R"({"gem": 50})");
    waitFor("Panel_PlayerMainView/Button_AddGemBtn");
    tap("Panel_PlayerMainView/Button_AddGemBtn");
  }
  void order() {
    tapFirst("Panel_ReCharge/Box/List_Things", "Button_Take");
    tap("支付宝");
    waitFor("Dialog_MessageUI");
  }
  void waitForGems(int32_t gems) {
    waitUntil([=] { return PlayerInfo::Pd().Gem() == gems; }, fmt::format("{} gems", gems));
  }
};

TEST_F(PaymentTest, PlayerGetsGemsOnlyAfterConfirmingThePayment) {
  enterShop();
  order();
  EXPECT_EQ(message(), "购买: 这是模拟支付，不会收取任何费用。确定购买吗？ [取消] [确定]");
  tap("取消");
  order();
  tap("Dialog_MessageUI/Button_OK");
  waitForGems(50 + 120);
  close("Panel_GetItem");
  order();
  tap("Dialog_MessageUI/Button_OK");
  waitForGems(50 + 120 + 60);
}

TEST_F(PaymentTest, PaidGemsArriveExactlyOnceDespiteInterruptions) {
  const struct {
    const char* what;
    const char* row;
    bool restartsClient = false;  // the test restarts the client during the purchase
  } kInterruptions[] = {
      {"the answer is lost", R"({"when": {"message": "C2S_Charge"}, "but": {"refuse": true}, "times": 1})"},
      {"the order never arrives",
          R"({"when": {"message": "C2S_Charge"}, "answer": {"data": []}, "but": {"refuse": true}, "times": 1})"},
      {"the client is closed", R"({"when": {"message": "C2S_Charge"}, "answer": {"data": []}, "but": {"silent": true},
          "times": 1})",
          true},
  };
  enterShop();
  int32_t gems = 50, gain = 120;  // the first purchase gives twice the gems
  for (const auto& [what, row, restartsClient] : kInterruptions) {
    SCOPED_TRACE(what);
    order();
    local().add(row);
    const int before = local().count("C2S_Charge");
    tap("Dialog_MessageUI/Button_OK");
    waitUntil([&] { return local().count("C2S_Charge") > before; }, "the payment");
    if (restartsClient) {
      start();
    } else {
      tap("Dialog_MessageUI/Button_OK");  // the message about the lost connection
      waitUntil([this] { return !sees(kLord); }, "the return to the login");
      EXPECT_TRUE(log.take("SocketError:ConnectionReset"));
    }
    gems += std::exchange(gain, 60);
    ASSERT_EQ(goOn(), kInTheGame);
    waitForGems(gems);
    frames(30, 0.1);
    EXPECT_EQ(PlayerInfo::Pd().Gem(), gems);
    if (sees("Panel_GetItem")) close("Panel_GetItem");
    tap("Panel_PlayerMainView/Button_AddGemBtn");
  }
}

// In the edition for iPhones without a publisher, an order needn't be registered by the account centre, and there is
// only one payment method.
TEST_F(PaymentTest, IosEditionSellsGems) {
  enterShop("none_ios", PlatformKind::Ios);
  tapFirst("Panel_ReCharge/Box/List_Things", "Button_Take");
  tap("Dialog_MessageUI/Button_OK");
  waitForGems(50 + 120);
}

// Each edition has a row of its own for the same product.
TEST_F(PaymentTest, GiftFromOneEditionIsOwnedInAllEditions) {
  enterShop("none_ios", PlatformKind::Ios);
  tap("礼包");
  tapFirst("Panel_ReCharge/Box/List_Things", "Button_Take");
  tap("Dialog_MessageUI/Button_OK");
  waitForGems(50 + 60);
  enterShop();
  tap("礼包");
  waitFor("已购买");
}

TEST_F(PaymentTest, ShopShowsOnlyGoodsOnSale) {
  enterShop();
  waitFor("60颗钻石");
  close("Panel_ReCharge");
  loadTable("pay",
      "ListID NameTextID InfoTextID Icon CostType CostNumber ChannelID OnSale\n"
      "pay_1 pay_name_1 pay_info_1 icon_pay_1 Rmb 600 12210A4E0010020100 0\n"
      "pay_2 pay_name_2 pay_info_2 icon_pay_2 Rmb 3000 12210A4E0010020100 1");
  tap("Panel_PlayerMainView/Button_AddGemBtn");
  waitFor("300颗钻石");
  EXPECT_FALSE(sees("60颗钻石"));
}

// A monthly card gives gems each day, exactly once, even if the connection is lost.
TEST_F(PaymentTest, MonthCardIsBoughtOnceAndGivesGemsEachDay) {
  constexpr const char* kTake = "Panel_PlayerActivity/Button_OK";
  enterShop();
  tap("月卡与特权");
  order();
  tap("Dialog_MessageUI/Button_OK");
  waitForGems(50 + 300);
  close("Panel_GetItem");
  waitFor("已购买");
  EXPECT_EQ(HotScriptClassMapping::MonthCardModel->MonthCardLength(), 1);
  close("Panel_ReCharge");
  tap("Panel_PlayerMainView/Button_Activity");
  tap("月卡");
  local().add(R"({"when": {"message": "C2S_Activity_Reward"}, "but": {"refuse": true}, "times": 1})");
  tap(kTake);
  tap("Dialog_MessageUI/Button_OK");  // the message about the lost connection
  waitUntil([this] { return !sees(kLord); }, "the return to the login");
  EXPECT_TRUE(log.take("SocketError:ConnectionReset"));
  ASSERT_EQ(goOn(), kInTheGame);
  tap("Panel_PlayerMainView/Button_Activity");
  tap("月卡");
  const int32_t before = PlayerInfo::Pd().Gem();
  if (before < 50 + 300 + 100) {
    tap(kTake);
    waitForGems(50 + 300 + 100);
    close("Panel_GetItem");
  }
  EXPECT_FALSE(ActivityViewModel::hasReward("MonthCard"));
  EXPECT_EQ(PlayerInfo::Pd().Gem(), 50 + 300 + 100);
}

// The days before the last collected one aren't listed.
TEST_F(PaymentTest, MonthCardThatWasRenewedForYearsShowsTodayAtTheTop) {
  const int64_t today = rules::dayOf(wallTime);
  const auto midnight = [](int64_t day) {
    return rules::midnight(day).time_since_epoch() / std::chrono::milliseconds(1);
  };
  const int64_t from = midnight(today - 1000), to = midnight(today + 20);
  enterCity(writeJson(JsonObject{{"activitys",
      JsonArray{{{"id", 1}, {"codename", "MonthCard"}, {"beginTime", from}, {"endTime", to}, {"displayBeginTime", from},
          {"displayEndTime", to}, {"value", 0}, {"rewards", {"999", "1000"}}}}}}));
  tap("Panel_PlayerMainView/Button_Activity");
  waitFor("第1001天");
  EXPECT_TRUE(sees("第1000天"));
  EXPECT_FALSE(sees("第999天"));
  EXPECT_FALSE(sees("1001/1002")) << "progress is only shown for goals that aren't days";
}

TEST_F(PaymentTest, PrivilegeUnlocksFasterBattles) {
  enterShop();
  EXPECT_EQ(PrivilegeManager::GetValue("BattleSpeedUp"), 0);
  tap("月卡与特权");
  const auto tequan = PayHelper::GetPayTableItemByAction(PayActionType::Tequan);
  PayHelper::Pay(tequan->ListID.str(), "", "", "");
  tap("支付宝");
  tap("Dialog_MessageUI/Button_OK");
  waitUntil([] { return PrivilegeManager::GetValue("BattleSpeedUp") == 4; }, "the privilege");
}

TEST_F(PaymentTest, PlayerCanOrderAgainAfterAFailedOrder) {
  enterShop();
  local().add(R"({"when": {"path": "*/AliPayCreate"}, "answer": "", "but": {"status": 500}, "times": 1})");
  tapFirst("Panel_ReCharge/Box/List_Things", "Button_Take");
  tap("支付宝");
  waitUntil([this] { return log.take("servlet/AliPayCreate: "); }, "the failure of the order");
  order();
}

// When the game ends, the phone gets the reminders that it must show later.
TEST_F(PaymentTest, PhoneReceivesTheRemindersWhenTheGameEnds) {
  platform = PlatformKind::Android;
  enterCity();
  recruit();
  service<OperatingSystem>().quit();
  EXPECT_TRUE(log.take("免费招募"));
}

TEST_F(PaymentTest, DesktopSellsNothing) {
  enterCity();
  tap("Panel_PlayerMainView/Button_AddGemBtn");
  waitFor("这个版本暂未开放购买。");
}

// --- The contents of an order.

TEST_F(PaymentTest, OrderHasExactPriceAndUniqueId) {
  platform = PlatformKind::Android;
  enterCity();
  payTableItem row = *PayHelper::GetPayTableItemsByAction("").front();
  const auto price = [&](int32_t cost, int32_t gems) {
    row.CostNumber = cost;
    row.ResNumber = gems;
    const PayParams order = PayHelper::orderOf(row, "", "");
    return fmt::format("{} {} {}", order.Price, order.exactPrice(), order.ratio);
  };
  EXPECT_EQ(price(600, 6000), "6 6 1000");
  EXPECT_EQ(price(99, 60), "0.99 0.99 60");
  EXPECT_EQ(price(0, 60), "0 0 0");

  row.Currency = "USD";
  const PayParams first = PayHelper::orderOf(row, "spring", "2"), second = PayHelper::orderOf(row, "", "");
  EXPECT_NE(first.orderID, second.orderID);  // two orders within one second have different ids
  const Json extension = parseJson(first.extension, "an extension");
  EXPECT_EQ(extension.at("b"), "pay_1");
  EXPECT_EQ(extension.at("c"), "spring");
  EXPECT_EQ(extension.at("e").at("i"), 2);
  EXPECT_EQ(extension.at("e").at("j"), Json(first.orderID));
}

}  // namespace
}  // namespace Ostra
