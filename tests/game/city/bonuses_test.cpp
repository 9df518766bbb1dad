#include "../PlayerTest.h"
#include "account/PlayerInfo.h"
#include "canvas/Text.h"
#include "town/BuildingBuffCtrl.h"
#include "ui/Screens.h"

namespace Ostra {

using std::chrono::minutes;

// Bonuses that players pay for: their texts are true, and both the client and the service apply them.
class Bonuses : public PlayerTest {
protected:
  void speedUp(const std::string& building) {
    tapBuilding(building);
    tap("加速");
  }
  void buy(int32_t price, bool isFull = false) {
    const int32_t gems = PlayerInfo::Pd().Gem();
    tapFirst("Dialog_ChooseItem/Box/List_Items", "Button_Use");
    if (isFull) {
      EXPECT_THAT(message(), testing::HasSubstr("装满"));
      tap("确定");
    }
    waitUntil([&] { return PlayerInfo::Pd().Gem() == gems - price; }, "the price of a speed-up");
  }
  // Collects the gold of the mine and returns its amount.
  int32_t collect() {
    const int32_t before = PlayerInfo::Pd().gold();
    tapBuilding("GoldMine");  // if a bubble floats above the mine, the tap collects the gold
    tap("收取");
    waitUntil([&] { return PlayerInfo::Pd().gold() > before; }, "the gold of the mine");
    return PlayerInfo::Pd().gold() - before;
  }
  // Opens the window with the building's facts and returns its texts.
  std::string factsOf(const std::string& building) {
    tapBuilding(building);
    tap("详情");
    waitFor("Dialog_BuildingInfoUI/Box/List_Facts/Content/Cell");
    std::string facts;
    for (const Ref<Text>& text : screens().Get("Dialog_BuildingInfoUI")->object().componentsBelow<Text>(Search::Active))
      if (text->object().name == "Text_Name" || text->object().name == "Text_Value") facts += text->text + " ";
    close("Dialog_BuildingInfoUI");
    return facts;
  }
};

TEST_F(Bonuses, SpeedUpOfAFullMineContinuesAfterCollecting) {
  enterCity(R"({"gem": 100})");
  BuildingBuffCtrl::AddSpeedUpBuff(buildingOf("GoldMine"));
  EXPECT_EQ(read("Dialog_ChooseItem/Box/Text_Context"), "产量翻倍，装满为止。先收取这里的资源，再加速。");
  constexpr bool kIsFull = true;
  buy(10, kIsFull);
  EXPECT_EQ(collect(), 4800);
  pass(minutes(120));
  EXPECT_NEAR(collect(), 2400, 10);
  BuildingBuffCtrl::AddSpeedUpBuff(buildingOf("GoldMine"));
  waitFor("已经在加速，或者上次加速的资源还没有收取。");
}

// A mine produces nothing during its upgrade, so its speed-up would be wasted.
TEST_F(Bonuses, PlayerIsAskedBeforeASpedUpMineIsUpgraded) {
  enterCity(R"({"gem": 100, "instances": [{"instanceId": 10000, "level": 2}]})");
  collect();
  speedUp("GoldMine");
  buy(10);
  const std::shared_ptr<BuildingData> mine = buildingOf("GoldMine")->data;
  for (const char* const answer : {"取消", "确定"}) {
    EXPECT_EQ(mine->is_Creating, 0);
    tapBuilding("GoldMine");
    tap("升级");
    tap("Dialog_BuildingUpgrade/Button_OK");
    EXPECT_THAT(message(), testing::HasSubstr("加速"));
    tap(answer);
  }
  waitUntil([&] { return mine->is_Creating != 0; }, "the upgrade");
}

TEST_F(Bonuses, IdleWorkshopCantBeSpedUp) {
  enterCity(R"({"gem": 100, "gold": 9000, "instances": [{"codename": "Work", "pos": {"x": 15, "y": 14}}]})");
  speedUp("Work");
  tapFirst("Dialog_ChooseItem/Box/List_Items", "Button_Use");
  waitFor("没有可以加速的产品。");
  tapBuilding("Work");
  tap("制造");
  tapFirst("Panel_WorkShop/Box/List_Offers", "Button_Take");
  close("Panel_WorkShop");
  speedUp("Work");
  buy(20);
  EXPECT_FALSE(PlayerInfo::Instance().PlayersWorks.empty());
}

TEST_F(Bonuses, ArtefactShortensTheOpeningOfChests) {
  enterCity(R"({"instances": [{"codename": "Altar", "pos": {"x": 15, "y": 14}},
          {"codename": "Shenqi", "pos": {"x": 9, "y": 20}, "shenqiId": 13}],
      "spoils": [{"instanceId": 1000050, "codeName": "Spo_1", "endTime": 0}]})");
  tapBuilding("Altar");
  tap("战利品");
  tapFirst("Panel_Spoil/Box/List_Offers", "Button_Take");
  pass(minutes(28));  // instead of 30
  tap("领取");
  close("Panel_GetItem");
}

TEST_F(Bonuses, WindowOfAMineShowsItsTrueOutput) {
  enterCity(R"({"instances": [{"codename": "Shenqi", "pos": {"x": 9, "y": 20}, "shenqiId": 13}]})");  // 9 % more
  EXPECT_THAT(factsOf("GoldMine"), testing::HasSubstr("每小时产量 654"));
  pass(minutes(60));
  EXPECT_NEAR(collect(), 654, 5);
}

TEST_F(Bonuses, WindowOfTheGateShowsHowItHelps) {
  enterCity(R"({"instances": [{"codename": "Gate", "level": 3, "pos": {"x": 2, "y": 22}}]})");
  EXPECT_EQ(factsOf("Gate"), "全城建筑生命 +6% ");
}

}  // namespace Ostra
