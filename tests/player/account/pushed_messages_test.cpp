#include "WorldTest.h"
#include "account/PlayerInfo.h"
#include "account/PlayerServices.h"
#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "core/Hooks.h"
#include "core/Session.h"
#include "heroes/HeroData.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/PlayerSoldierData.h"
#include "net/SendHeartMessageManager.h"
#include "net/SendJsonDataToServerHelper.h"
#include "player/CityAnswer.h"
#include "state/BuffContainer.h"
#include "state/CityPropertyValueData.h"
#include "state/RecordData.h"
#include "tables/ContentTables.h"

namespace Ostra {

class PushedMessagesTest : public WorldTest {
protected:
  PushedMessagesTest() {
    loadTables();
    for (const StartupStep& service : playerServices()) service.start();
    PlayerInfo::Instance().Login(loginReply(cityAnswer()));
    frames(5);
    EXPECT_TRUE(player.IsLogin());
  }
  static void push(const std::string& type, std::string_view data) {
    SendJsonDataToServerHelper::Instance().responseMessage(
        ServerJsonPackage(fmt::format(R"({{"messageType": "{}", "error": 1, "data": {}}})", type, data)));
  }
  static std::string entry(std::string_view catalog, std::string_view type, int num, std::string_view id = "",
      std::string_view extend = "") {
    return fmt::format(
        R"({{"catalog": "{}", "type": "{}", "num": {}, "extend": "{}", "extend2": "{}", "extendinfo": null}})", catalog,
        type, num, extend, id);
  }
  static void change(const std::string& type, const std::vector<std::string>& entries) {
    push(type, fmt::format(R"({{"mgsId": "shop", "data": [{}]}})", fmt::join(entries, ",")));
  }

  GameData::PlayerData& player = PlayerInfo::Pd();
};

TEST_F(PushedMessagesTest, ServerMessagesApplyGainsAndCosts) {
  std::string spent;
  player.OnGemConsume += [&](std::string from, int32_t, double gems) { spent = fmt::format("{} {}", from, gems); };
  player.SetMaxGold(1000);
  change("C2S_Add_Push", {entry("Gold", "Gold", 300), entry("Tok", "Tok_10", 4), entry("Exp_City", "Exp_City", 7),
                             entry("Ite", "Ite_AP_1", 2), entry("Fra", "Fra_Her_yunque", 3),
                             entry("Uni", "Uni_daodun", 1, "501"), entry("Her", "Her_yunque", 1, "601", "501"),
                             entry("Equ", "Equ_tiejian", 1, "701"), entry("Moon", "Moon", 1)});
  EXPECT_TRUE(log.take("未找到处理Moon的方法"));
  change("C2S_Cost_Push", {entry("Gold", "Gold", 100), entry("Gem", "Gem", 5), entry("Equ", "Equ_tiejian", 1, "701"),
                              entry("Equ", "Equ_tiejian", 1, "none"), entry("Ite", "Ite_AP_1", 1)});
  EXPECT_TRUE(log.take("删除装备出错,ID:none"));

  EXPECT_EQ(player.gold(), 200);
  EXPECT_EQ(player.Gem(), 45);
  EXPECT_EQ(spent, "shop 5");
  EXPECT_EQ(player.GetTok("Tok_10"), 4);
  EXPECT_EQ(player.exp(), 7);
  EXPECT_EQ(PlayerInfo::HasNum("Ite", "Ite_AP_1"), 1);
  EXPECT_EQ(PlayerInfo::HasNum("Fra", "Fra_Her_yunque"), 3);
  const auto hero = GameData::PlayerHeroData::Instance().GetDataByKey(601);
  ASSERT_TRUE(hero);
  EXPECT_EQ(hero->AddditionSoldier[0]->GUID, 501);

  change("C2S_Add_Push", {entry("Her", "Her_yunque", 1, "601")});
  EXPECT_TRUE(log.take("已存在ID为601的英雄"));
}

TEST_F(PushedMessagesTest, AttackedCityGetsAGateRepairAndAShield) {
  auto& status = GameData::MyCityStatusData::Instance();
  std::string told;
  hooks().alert = [&](const Hooks::Alert& dialog) { told = dialog.content; };
  push("S2C_City_Attacked", R"({"start": true})");
  EXPECT_TRUE(status.IsDefend());
  EXPECT_EQ(told, "");

  const auto attack =
      R"({"start": false, "gold": 120, "oil": 34, "gateEndTime": 1700000600000, "sheild": 1700003600000})";
  push("S2C_City_Attacked", attack);
  push("S2C_City_Attacked", attack);
  EXPECT_FALSE(status.IsDefend());
  frames(2);
  EXPECT_NE(told, "");
  EXPECT_TRUE(PlayerInfo::Instance().isGateBrake());
  const auto shields = GameData::ServerBuffData::Instance().GetBuffsByAction("Shield");
  ASSERT_EQ(shields.size(), 1u);
  EXPECT_EQ(shields[0]->endTime, 1'700'003'600'000);
}

TEST_F(PushedMessagesTest, DailyCountersResetOnANewDay) {
  auto& properties = GameData::CityPropertyValueData::Instance();
  push("C2S_Remember_Time_Push", R"({"type": "Long", "key": "Harvest", "value": "1700000000001"})");
  EXPECT_EQ(properties.GetLongValue("Harvest"), 1'700'000'000'001);
  push("C2S_Remember_Time_Push", R"({"type": "Text", "key": "Harvest", "value": "x"})");
  EXPECT_TRUE(log.take("数据类型未处理"));

  constexpr const char* kDaily[] = {"DailyPvpTimes", "DailyHeroDrinkTimes", "SupportTimes"};
  for (const char* const counter : kDaily) properties.SetIntValue(counter, 3);
  properties.SetIntValue("Honor", 3);
  EXPECT_EQ(PlayerInfo::Instance().GetRecruitUnitNum("2"), 2);
  std::vector<std::string> updated;
  properties.OnUpdate += [&](const std::string& name) { updated.push_back(name); };
  wallTime += std::chrono::hours(24);
  World::current().clock.setTimeScale(0);
  frames(20);
  EXPECT_THAT(updated, testing::ElementsAre()) << "during a pause, no day begins";
  World::current().clock.setTimeScale(1);
  frames(20);
  EXPECT_THAT(updated, testing::ElementsAre("DailyExpeditionResetTimes", "DailyExpeditionResetTimesByReq",
                           "DailyPvpTimes", "SupportTimes", "DailyBattleCityPvpTimes", "DailyBattleCityPvpBuyTimes"));
  for (const char* const counter : kDaily) EXPECT_EQ(properties.GetIntValue(counter), 0) << counter;
  EXPECT_EQ(properties.GetIntValue("Honor"), 3);
  EXPECT_EQ(PlayerInfo::Instance().GetRecruitUnitNum("2"), 0);
}

// A heartbeat answer may be late. It must not set back a clock that may be right.
TEST_F(PushedMessagesTest, LateHeartbeatAnswerDoesntSetTheClockBack) {
  constexpr int64_t kSecond = 1000, kBegin = 1'700'000'000'000;
  session().setServerNow(kBegin);
  SendHeartMessageManager::Instance().Init();
  SendHeartMessageManager::Instance().sendHeart();
  const auto hear = [](int64_t said) {
    push("C2S_PING", std::to_string(said));
    return session().serverNowMilliseconds() - kBegin;
  };
  frames(30, 0.1);
  EXPECT_EQ(hear(kBegin + kSecond), 3 * kSecond);
  EXPECT_EQ(hear(kBegin + 5 * kSecond), 5 * kSecond);  // the client's clock was behind the server's clock
  session().setServerNow(kBegin + 3600 * kSecond);     // as if the player had changed the device's clock
  EXPECT_LT(hear(kBegin + 6 * kSecond), 60 * kSecond);
  session().setServerNow(kBegin);
  wallTime += std::chrono::hours(1);  // the device slept after it had sent the heartbeat
  EXPECT_EQ(hear(kBegin + kSecond), 3600 * kSecond);
}

}  // namespace Ostra
