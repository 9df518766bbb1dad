#include <numeric>

#include "../PlayerTest.h"
#include "Finger.h"
#include "account/CommonMessageHandle.h"
#include "account/GameHelper.h"
#include "account/PlayerInfo.h"
#include "boot/ScreenViewer.h"
#include "buildings/MapRawData.h"
#include "camera/CameraMove.h"
#include "canvas/EventSystem.h"
#include "core/ClientData.h"
#include "heroes/BattleSkillData.h"
#include "heroes/FeatTalentData.h"
#include "heroes/PlayerBattleSkillData.h"
#include "heroes/PlayerSoldierData.h"
#include "panels/CityViewModel.h"
#include "state/EquipmentModel.h"
#include "state/PlayerEquipmentData.h"
#include "state/PlayerItemData.h"
#include "town/BuildingAccessoryCtrl.h"
#include "town/BuildingBuilder.h"
#include "town/PlayerScene.h"
#include "ui/BaseWidget.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "viewmodels/ActivityViewModel.h"
#include "viewmodels/FeatViewModel.h"
#include "viewmodels/Offer.h"
#include "viewmodels/SoldierViewModel.h"
#include "viewmodels/WorkshopViewModel.h"

namespace Ostra {

using std::chrono::minutes;

// Tests what a player can do in the city, and whether the results remain after the next login.
class CityScreens : public PlayerTest {
protected:
  void waitForGold(const std::string& amount) {
    waitUntil([&] { return read("Panel_PlayerMainView/Cost_Gold/Text_Count") == amount; }, amount + " gold");
  }
  static bool has(const std::string& codeName) {
    return bool(PlayerInfo::Instance().MapRawData()->GetBuildingDataByBuildCodeName(codeName));
  }

  // A rich player with a workshop, a laboratory, an altar and a market.
  static constexpr const char* kGrown = R"({"gold": 9000, "food": 9000, "gem": 200, "level": 9, "exp": 5000,
      "instances": [{"codename": "GoldVault", "level": 5, "pos": {"x": 9, "y": 14}},
          {"codename": "OilTank", "level": 5, "pos": {"x": 9, "y": 18}},
          {"codename": "Work", "pos": {"x": 15, "y": 14}}, {"codename": "TechLab", "pos": {"x": 20, "y": 14}},
          {"codename": "Altar", "pos": {"x": 25, "y": 14}}, {"codename": "Market", "pos": {"x": 9, "y": 26}}],
      "spoils": [{"instanceId": 1000050, "codeName": "Spo_1", "endTime": 0}]})";
};

TEST_F(CityScreens, GateRuinCanBeRepaired) {
  enterCity(R"({"pveLevelVO": {"PVE_1": {"pveLevelId": "PVE_1", "star": 3, "battleTime": 0}}})");
  tapBuilding("GateRuin");
  tap("修复");
  tap("Dialog_IconMessageUI/Button_OK");
  waitForGold("2600");
  EXPECT_TRUE(has("Gate"));
  EXPECT_FALSE(has("GateRuin"));
}

TEST_F(CityScreens, GemsRepairTheGateAtOnce) {
  const int64_t end = (wallTime + std::chrono::hours(1)).time_since_epoch() / std::chrono::milliseconds(1);
  enterCity(writeJson(JsonObject{
      {"gem", 100}, {"instances", JsonArray{{{"instanceId", 10000}, {"level", 2}},
                                      {{"codename", "Gate"}, {"pos", {{"x", 2}, {"y", 22}}}, {"endTime", end}}}}}));
  const std::shared_ptr<BuildingData> gate = buildingOf("Gate")->data;
  EXPECT_TRUE(gate->IsRepair());
  tapBuilding("Gate");
  tap("加速修复");
  tap("Dialog_GateRepair/Button_OK");
  waitUntil([&] { return PlayerInfo::Pd().Gem() < 100; }, "the price of the repair");
  EXPECT_FALSE(gate->IsRepair());
  gate->RecoverEndTime = session().serverNow() + std::chrono::milliseconds(500);
  CityViewModel::finishRepair(gate);
  EXPECT_FALSE(gate->IsRepair()) << "paid in the last second";
  gate->level = 2;
  EXPECT_EQ(CityViewModel::repair(gate).missing, "需要城主府3级") << "the repaired gate couldn't be upgraded";
}

TEST_F(CityScreens, TreeIsRemovedAfterBuyingTheMissingGold) {
  enterCity(R"({"gold": 30})");
  tapBuilding("Tree");
  tap("清理");
  tap("补齐");
  tap("Dialog_MessageUI/Button_OK");
  waitForGold("100");
  tap("Dialog_ObstaclesRemove/Button_OK");
  waitFor("Panel_GetItem");
}

TEST_F(CityScreens, RemovingARockNeedsAConfirmationIfTheStorageIsFull) {
  enterCity(R"({"gold": 500})");
  PlayerInfo::Pd().SetMaxGold(PlayerInfo::Pd().gold());
  tapBuilding("Rock");
  tap("清理");
  for (const char* const answer : {"Dialog_MessageUI/Button_Cancel", "Dialog_MessageUI/Button_OK"}) {
    tap("Dialog_ObstaclesRemove/Button_OK");
    EXPECT_THAT(message(), testing::HasSubstr("国库已满"));
    tap(answer);
  }
  waitFor("Panel_GetItem");
}

TEST_F(CityScreens, DialogNamesTheObstaclesThatBlockARuin) {
  enterCity(R"({"instances": [{"codename": "Ruin", "pos": {"x": 20, "y": 26}}]})");
  frames(100, 0.1);  // waits until the camera stands still
  const vec2 ruin = pixelOf({21.5f, 27.5f});
  Finger().drag(ruin, ruin + vec2(40, 0));
  step(10);
  EXPECT_FALSE(sees("Dialog_MessageUI")) << "a drag moves the camera";
  Finger().click(pixelOf({21.5f, 27.5f}));
  waitFor("被挡住了，先清理：石头,树桩");
  EXPECT_FALSE(BuildingBuilder::Instance()->GetSelectBuilding());
}

// A window that is narrower than 4:3 is higher than the area of the interface.
TEST_F(CityScreens, DarkLayersCoverTheWholeWindow) {
  enterCity();
  service<ScreenSize>() = {852, 1080};
  for (const char* const screen : {"Panel_GetItem", "Panel_HallRisen", "Dialog_LevelUpInfo"}) {
    viewScreen(screen, {});
    waitFor(screen);
    step(10);
    for (const vec2 corner : {vec2(1, 1), vec2(851, 1079)}) {
      const auto met = service<EventSystem>().under(corner);
      EXPECT_TRUE(!met.empty() && met.front()->object().isBelow(screens().Get(screen)->object())) << screen;
    }
    screens().Close(screen);
  }
}

TEST_F(CityScreens, VisitorReturnsToTheirOwnCity) {
  enterCity();
  PlayerInfo::Instance().IsMyCity(false);
  PlayerScene::Enter({});
  tap("回城");
  waitFor("Panel_PlayerMainView/Button_Build");
  EXPECT_FALSE(sees("回城"));
}

TEST_F(CityScreens, ConstructionInAVisitedCityDoesntChangeThePlayersCity) {
  enterCity();
  const auto mines = [] {
    return PlayerInfo::Instance().MapRawData()->GetBuildingDatasByBuildCodeName("GoldMine").size();
  };
  EXPECT_EQ(mines(), 1u);
  CommonMessageHandle::Instance().RequestVisitPlayer(1'000'000'900, false, "");
  waitFor("回城");
  BuildingData& work = *buildingOf("GoldMine")->data;
  work.is_Creating = 2;
  work.StartBuild(wallTime, 60);
  pass(minutes(5));
  tap("回城");
  waitFor("Panel_PlayerMainView/Button_Build");
  EXPECT_EQ(mines(), 1u);
}

TEST_F(CityScreens, WorkshopMakesTheOrderedProduct) {
  enterCity(kGrown);
  tapBuilding("Work");
  tap("制造");
  tapFirst("Panel_WorkShop/Box/List_Offers", "Button_Take");
  waitForGold("8500");
  pass(minutes(20));
  tap("领取");
  close("Panel_GetItem");
  waitUntil([&] { return PlayerInfo::Pd().GetTok("Tok_2") == 20; }, "20 pieces of wood");
}

TEST_F(CityScreens, WorkshopProductsPayForTheNextOrder) {
  enterCity(kGrown);
  tapBuilding("Work");
  tap("制造");
  take("木材 ×20");
  take("木材 ×20");
  pass(minutes(20));
  tap("领取");
  close("Panel_GetItem");
  take("铁剑");
  waitUntil([] { return PlayerInfo::Pd().GetTok("Tok_2") == 0; }, "the price of a sword");
}

TEST_F(CityScreens, FullEquipmentStorageBlocksNewEquipment) {
  enterCity(kGrown);
  const std::vector swords(1000, EquipmentModel::FromTable("Equ_tiejian", 1, 0));
  std::vector<int64_t> ids(swords.size());
  std::iota(ids.begin(), ids.end(), 1);
  GameData::PlayerEquipmentData::Instance().Load(ids, swords);
  const std::vector<Offer> offers = WorkshopViewModel::products();
  EXPECT_EQ(std::ranges::find(offers, "Work_6", &Offer::tid)->missing, "装备放不下了，升级城主府能多放一些。");
  EXPECT_EQ(std::ranges::find(offers, "Work_1", &Offer::tid)->missing, "");
}

TEST_F(CityScreens, UpgradeBlocksProductionAndRecruiting) {
  enterCity(R"({"instances": [{"codename": "Work", "pos": {"x": 15, "y": 14}},
      {"codename": "Draft", "pos": {"x": 20, "y": 14}}]})");
  for (const char* place : {"Work", "Draft"}) buildingOf(place)->data->is_Creating = 2;
  EXPECT_EQ(WorkshopViewModel::products().front().missing, "工坊正在施工");
  EXPECT_EQ(SoldierViewModel::drafts().front().missing, "征兵所正在施工");
}

TEST_F(CityScreens, LateConfirmationDoesntCancelAFinishedBuilding) {
  enterCity(R"({"gold": 9000, "food": 9000, "instances": [{"instanceId": 10000, "level": 2}]})");
  tap("Panel_PlayerMainView/Button_Build");
  tap("防御");
  take("兵营");
  confirmPlacement();
  tapBuilding("Barrack");
  tap("详情");
  tap("Dialog_BuildingInfoUI/Button_OK");
  waitFor("Dialog_MessageUI");
  pass(minutes(1));
  waitUntil([] { return buildingOf("Barrack")->data->BuildSecond == 0; }, "a barrack");
  tap("Dialog_MessageUI/Button_OK");
  frames(30, 0.1);
  EXPECT_TRUE(has("Barrack"));
  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  EXPECT_TRUE(has("Barrack"));
}

// A barrack costs gold and food. Afterwards, the player has enough gold for another building, but not enough food.
TEST_F(CityScreens, ShopOffersAnotherBuildingOnlyIfThePlayerCanPayForIt) {
  enterCity(R"({"gold": 9000, "food": 500, "instances": [{"instanceId": 10000, "level": 2}]})");
  tap("Panel_PlayerMainView/Button_Build");
  tap("防御");
  take("兵营");
  confirmPlacement();
  waitUntil([] { return PlayerInfo::Pd().GetTok("Elixir") < 500; }, "the price of the barrack");
  frames(30, 0.1);
  EXPECT_FALSE(sees("Panel_Shop"));
}

// The market has only one level. The player must also get a refund for a building that can't be upgraded.
TEST_F(CityScreens, CancelledMarketRefundsHalfOfItsPrice) {
  enterCity(R"({"gold": 9000, "food": 9000, "instances": [{"instanceId": 10000, "level": 2}]})");
  tap("Panel_PlayerMainView/Button_Build");
  tap("功能");
  take("集市");
  confirmPlacement();
  waitForGold("8600");
  tapBuilding("Market");
  tap("详情");
  tap("Dialog_BuildingInfoUI/Button_OK");
  tap("Dialog_MessageUI/Button_OK");
  waitForGold("8800");
  EXPECT_FALSE(has("Market"));
}

// The upgrade costs gold and food. There is room for the gold, but not for the food.
TEST_F(CityScreens, PlayerIsAskedBeforeRefundedFoodIsLost) {
  enterCity(R"({"gold": 9000, "food": 9000, "instances": [{"instanceId": 10000, "level": 2}]})");
  GameData::PlayerData& player = PlayerInfo::Pd();
  const std::shared_ptr<BuildingData> mine = buildingOf("GoldMine")->data;
  CityViewModel::startUpgrade(mine);
  waitUntil([&] { return player.food() < 9000; }, "the price of the upgrade");
  player.SetMaxFood(player.food());
  CityViewModel::stopWork(mine);
  tap("Dialog_MessageUI/Button_OK");
  EXPECT_THAT(message(), testing::HasSubstr("粮仓已满"));
  tap("Dialog_MessageUI/Button_Cancel");
  EXPECT_GT(mine->BuildSecond, 0) << "the upgrade was cancelled";
}

// The clock moves to an hour after the end of the upgrade. The mine produces during that hour.
TEST_F(CityScreens, MineProducesAgainAfterItsUpgrade) {
  enterCity(R"({"gold": 9000, "instances": [{"instanceId": 10000, "level": 2}]})");
  const auto collect = [this] {
    tapBuilding("GoldMine");
    tap("收取");
  };
  collect();
  waitForGold("13800");
  tapBuilding("GoldMine");
  tap("升级");
  tap("Dialog_BuildingUpgrade/Button_OK");
  pass(minutes(3 + 60));
  waitUntil([] { return levelOf("GoldMine") == 2; }, "a mine of level 2");
  const int32_t before = PlayerInfo::Pd().gold();
  collect();
  waitUntil([&] { return PlayerInfo::Pd().gold() >= before + 1500; }, "the gold of an hour");
}

// A mortar is converted from a cannon, and a heavy mortar from a mortar.
TEST_F(CityScreens, ConvertedTowersKeepTheirLevel) {
  enterCity(R"({"gold": 800000, "level": 30, "exp": 50000, "instances": [{"instanceId": 10000, "level": 10},
      {"codename": "GoldVault", "level": 10, "pos": {"x": 9, "y": 14}},
      {"codename": "Cannon", "level": 10, "pos": {"x": 15, "y": 14}}]})");
  tapBuilding("Cannon");
  tap("改造");
  tapFirst("Dialog_BuildingTransform/Box/List_Offers", "Button_Take");
  waitUntil([] { return has("CannonMotar"); }, "the mortar");
  const std::shared_ptr<BuildingData> tower = buildingOf("CannonMotar")->data;
  CityViewModel::reform(tower, 1);
  EXPECT_TRUE(has("CannonMotar")) << "the first conversion hasn't ended yet";
  waitUntil([&] { return tower->is_Creating == 0; }, "the end of the work");
  CityViewModel::reform(tower, 1);
  waitUntil([] { return has("CannonMotarHeavy"); }, "the heavy mortar");
  EXPECT_EQ(levelOf("CannonMotarHeavy"), 10);
  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  EXPECT_EQ(levelOf("CannonMotarHeavy"), 10);
}

// If the storage is full, a gain is lost, so the player has to confirm it.
TEST_F(CityScreens, RewardsBeyondTheCapacityNeedAConfirmation) {
  enterCity(R"({"gold": 9000, "level": 12, "exp": 12000})");
  GameData::PlayerData& player = PlayerInfo::Pd();
  player.SetMaxGold(player.gold());
  const auto chests = [] { return GameData::PlayerItemData::Instance().GetNum("Ite_baoxiang_1"); };
  for (const auto& [name, gain] : {
           std::pair<const char*, std::function<void(Callback<>)>>{
               "a chest", [](Callback<> done) { DisplayItems::useItem("Ite_baoxiang_1", done); }},
           {"the next rank", [](Callback<> done) { FeatViewModel::rise(done); }},
           {"a gift for new players", [](Callback<> done) { ActivityViewModel::takeRewards("newbie", done); }},
       }) {
    SCOPED_TRACE(name);
    int answers = 0;
    gain([&] { ++answers; });
    EXPECT_THAT(message(), testing::HasSubstr("国库已满"));
    tap("Dialog_MessageUI/Button_Cancel");
    waitUntil([&] { return answers == 1; }, "the answer to the question");
    EXPECT_FALSE(sees("Panel_GetItem"));
  }
  EXPECT_EQ(chests(), 1);
  DisplayItems::useItem("Ite_baoxiang_1", [] {});
  tap("Dialog_MessageUI/Button_OK");
  waitFor("Panel_GetItem");
  EXPECT_EQ(chests(), 0);
}

// The client subtracts the price only after the service's answer. Until then the buttons are blocked.
TEST_F(CityScreens, ButtonsAreBlockedUntilThePriceIsSubtracted) {
  constexpr const char* kBuild = "Panel_PlayerMainView/Button_Build";
  enterCity(R"({"gold": 9000, "instances": [{"instanceId": 10000, "level": 2}]})");
  tapBuilding("TownHall");
  ASSERT_TRUE(isInReach(kBuild));
  CityViewModel::startUpgrade(buildingOf("GoldMine")->data);
  EXPECT_FALSE(isInReach(kBuild));
  waitUntil([&] { return isInReach(kBuild); }, "the answer");
  EXPECT_LT(PlayerInfo::Pd().gold(), 9000);
}

// The upgrade ends while the player drags the building.
TEST_F(CityScreens, UpgradeCanEndWhileTheBuildingIsDragged) {
  enterCity(R"({"gold": 9000, "instances": [{"instanceId": 10000, "level": 2}]})");
  tapBuilding("GoldMine");
  tap("升级");
  tap("Dialog_BuildingUpgrade/Button_OK");
  tapBuilding("GoldMine");
  const vec2 place(buildingOf("GoldMine")->data->PosX + 1, buildingOf("GoldMine")->data->PosY + 1);
  Finger finger;
  finger.press(pixelOf(place));
  for (const float away : {1, 2, 3, 0}) finger.moveTo(pixelOf(place + away));
  EXPECT_FALSE(sees(kLord));
  pass(minutes(3));
  waitUntil([] { return levelOf("GoldMine") == 2; }, "a mine of level 2");
  finger.release();
  EXPECT_TRUE(sees(kLord));
  EXPECT_FALSE(sees("BuildEditStateFloor"));
  EXPECT_TRUE(CameraMove::Instance()->ActionEnable());
}

TEST_F(CityScreens, NewLevelIsShownIfThePlayerDragsABuilding) {
  enterCity(R"({"level": 3, "exp": 400, "instances": [{"instanceId": 10000, "level": 2}]})");
  tapBuilding("GoldMine");
  const vec2 place(buildingOf("GoldMine")->data->PosX + 1, buildingOf("GoldMine")->data->PosY + 1);
  Finger finger;
  finger.press(pixelOf(place));
  const JsonObject gain{{"catalog", "Exp_City"}, {"type", "Exp_City"}, {"num", 500}, {"extend", ""}, {"extend2", ""},
      {"extendinfo", nullptr}};
  local().push({{"messageType", "C2S_Add_Push"}, {"data", {{"mgsId", ""}, {"data", JsonArray{gain}}}}});
  waitUntil([] { return PlayerInfo::Pd().level() > 3; }, "the new level");
  for (const float away : {1, 2, 3, 0}) finger.moveTo(pixelOf(place + away));
  finger.release();
  waitFor("Dialog_LevelUpInfo");
}

TEST_F(CityScreens, SelectedBuildingIsDeselectedWhenItsWorkEnds) {
  enterCity(R"({"gold": 9000, "instances": [{"instanceId": 10000, "level": 2}]})");
  tapBuilding("GoldMine");
  tap("升级");
  tap("Dialog_BuildingUpgrade/Button_OK");
  tapBuilding("GoldMine");
  pass(minutes(3));
  waitUntil([] { return levelOf("GoldMine") == 2; }, "a mine of level 2");
  EXPECT_FALSE(BuildingBuilder::Instance()->GetSelectBuilding());
}

TEST_F(CityScreens, MapUnlocksBattlesWithThePlayersLevel) {
  constexpr const char* kWays[] = {"军务", "Panel_WorldMap/Button_Arena", "奇遇", "登云塔",
      "Panel_WorldMap/Button_Expedition", "Panel_WorldMap/Button_Drill"};
  for (const auto& [level, exp, ways] : {std::tuple{1, 0, 0}, {5, 630, 3}, {8, 1500, 6}}) {
    enterCity(writeJson(JsonObject{{"level", level}, {"exp", exp}}));
    tap("Panel_PlayerMainView/Button_Map");
    waitFor("Panel_WorldMap/Button_Take");
    EXPECT_EQ(std::ranges::count_if(kWays, [&](const char* way) { return sees(way); }), ways) << level;
  }
}

// After a battle, the map opens with the list in which the player started it. The next player must see the whole map.
TEST_F(CityScreens, MapForgetsItsListAfterALogout) {
  constexpr const char* kList = "Panel_WorldMap/List_Offers";
  enterCity(writeJson(warrior({{"level", 9}, {"exp", 5000}})));
  tap("Panel_PlayerMainView/Button_Map");
  tap("登云塔");
  tapFirst(kList, "Button_Take");
  waitUntil([] { return bool(battle()); }, "the battle");
  GameHelper::LogoutAndReloadLoginScene();
  waitUntil([] { return !battle(); }, "the login scene");
  ASSERT_EQ(goOn(), kInTheGame);
  tap("Panel_PlayerMainView/Button_Map");
  waitFor("Panel_WorldMap/Button_Camps");
  EXPECT_FALSE(sees(kList));
}

TEST_F(CityScreens, LogoutOnTheWayToTheHallKeepsTheCityCovered) {
  enterCity();
  constexpr const char* kToTheHall = "Panel_PlayerMainView/Group_Buttons/Button_Hall";
  waitUntil([&] { return isInReach(kToTheHall); }, "the button");
  Finger().click(kToTheHall);
  GameHelper::LogoutAndReloadLoginScene();
  bool wasUncovered = false;
  waitUntil(
      [&] {
        wasUncovered |= !KvLib::UIManager::Instance().IsSwitchMaskShown();
        return sees("Panel_LoginWindow");
      },
      "the login scene");
  EXPECT_FALSE(wasUncovered);
}

// After a long sleep, the client and the service must refill the points before they subtract a price.
TEST_F(CityScreens, PointsSpentRightAfterASleepAreNotRefilled) {
  enterCity(R"({"level": 12, "exp": 12000})");
  const auto answer = [this] {
    const int32_t before = PlayerInfo::Pd().fp();
    ASSERT_EQ(FeatViewModel::question().missing, "");
    FeatViewModel::answer(1, [] {});
    waitUntil([&] { return PlayerInfo::Pd().fp() != before; }, "the price of the answer");
  };
  answer();
  pass(std::chrono::hours(24));
  answer();
  step(60);
  const int32_t left = PlayerInfo::Pd().fp();
  EXPECT_LT(left, PlayerInfo::Pd().max_fp());
  GameHelper::LogoutAndReloadLoginScene();
  waitFor("Panel_LoginWindow");
  ASSERT_EQ(goOn(), kInTheGame);
  EXPECT_EQ(PlayerInfo::Pd().fp(), left);
}

TEST_F(CityScreens, TouchWithTwoFingersIsntATap) {
  enterCity(kGrown);
  tap("Panel_PlayerMainView/Button_Build");
  tapFirst("Panel_Shop/Box/List_Offers", "Button_Take");
  waitFor("CreateGroup");
  Finger first(0), second(1);
  for (const vec2 way : {vec2(40, 0), vec2(0, 0)}) {
    first.press(vec2(300, 200));
    second.press(vec2(500, 200));
    if (way.x > 0) second.moveBy(way);
    second.release();
    first.release();
    frames(10, 0.1);
    EXPECT_TRUE(sees("CreateGroup")) << "a touch with two fingers must not cancel the placing";
  }
}

TEST_F(CityScreens, RecruitedSoldiersCanBeCollectedAfterALogin) {
  enterCity(R"({"gold": 9000, "food": 9000, "item": {"goods": [{"type": "Ite_unitdraft_1", "num": 2}]},
      "instances": [{"codename": "Draft", "pos": {"x": 15, "y": 14}}]})");
  const auto soldiers = [] { return GameData::PlayerSoldierData::Instance().Length(); };
  for (const bool leaves : {false, true}) {
    const int32_t before = soldiers();
    tapBuilding("Draft");
    tap("征兵");
    take("初级征兵");
    if (leaves) {
      close("Panel_Draft");
      leave();
    }
    pass(minutes(11));
    if (leaves) {
      ASSERT_EQ(goOn(), kInTheGame);
      tapBuilding("Draft");
      tap("征兵");
    }
    tap("领取士兵");
    waitUntil([&] { return soldiers() == before + 5; }, "five soldiers");
    close("Panel_GetItem");
    close("Panel_Draft");
  }
}

TEST_F(CityScreens, TacticCanBeStudied) {
  enterCity(kGrown);
  tapBuilding("TechLab");
  tap("战术");
  waitFor("有 9000");
  tapFirst("Dialog_BattleSkillUI/Box/List_Offers", "Button_Take");
  waitFor("有 8000");
  tap("Dialog_BattleSkillUI/Button_Stop");
  EXPECT_THAT(message(), testing::HasSubstr("只退500粮食"));
  tap("Dialog_MessageUI/Button_OK");
  waitFor("有 8500");
  tapFirst("Dialog_BattleSkillUI/Box/List_Offers", "Button_Take");
  waitFor("有 7500");
  const auto tactics = [] { return &PlayerBattleSkillData::Instance(); };
  ASSERT_TRUE(tactics()->IsStudingSkill());
  const std::string studied = tactics()->StudySkillKey;
  pass(minutes(20));
  waitUntil([&] { return !tactics()->IsStudingSkill(); }, "the end of the study");
  EXPECT_EQ(tactics()->GetDataByKey(studied)->Skill_Level(), 1);
  close("Dialog_BattleSkillUI");
  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  EXPECT_EQ(tactics()->GetDataByKey(studied)->Skill_Level(), 1);
}

// A tap on a slot and a tap on a tactic put the tactic into the slot. A tactic that gets a level moves to the last
// slot. After the next login, the tactics are still in the same slots.
TEST_F(CityScreens, TacticsAreChosenForTheAttack) {
  enterCity(R"({"level": 9, "exp": 5000, "food": 9000, "gem": 200, "tokens": [{"type": "Tok_9", "num": 10}],
      "instances": [{"instanceId": 10000, "level": 3}, {"codename": "TechLab",
      "level": 3, "pos": {"x": 20, "y": 14}, "levelUpCodeName": "", "lasttime": 0, "techLabLevels": [
      {"codeName": "Spe_huojian", "level": 1}, {"codeName": "Spe_zhiliao", "level": 1}]}],
      "attackLineup": {"lineupHeros": [], "spells": ["Spe_huojian", "Spe_zhiliao"]}})");
  const auto used = [] { return *GameData::LineupData::Instance().GetSpells(BattleLineupType::Attack); };
  tapBuilding("TechLab");
  tap("战术");
  EXPECT_EQ(read("Tactic_1/CostNum"), "3");
  EXPECT_EQ(read("Tactic_3/NeedLV"), "城主府5");
  tap("Tactic_2");
  EXPECT_TRUE(sees("Tactic_2/Chosen") && !sees("Tactic_1/Chosen"));
  tap("Tactic_1");
  // Puts the second tactic into the slot. The first one is already there and has a button that removes it.
  tap("携带");
  EXPECT_THAT(used(), testing::ElementsAre("Spe_zhiliao", "Spe_huojian"));
  take("急救  Lv1");
  tap("Dialog_BattleSkillUI/Button_OK");
  waitUntil([] { return !PlayerBattleSkillData::Instance().IsStudingSkill(); }, "the end of the study");
  EXPECT_THAT(used(), testing::ElementsAre("Spe_huojian", "Spe_zhiliao"));
  tap("撤下");
  EXPECT_THAT(used(), testing::ElementsAre("Spe_zhiliao"));
  close("Dialog_BattleSkillUI");
  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  EXPECT_THAT(used(), testing::ElementsAre("Spe_zhiliao"));
}

TEST_F(CityScreens, BagChoosesNoOtherItemWhenTheChosenOneIsUsedUp) {
  enterCity(R"({"level": 12, "exp": 12000,
      "item": {"goods": [{"type": "Ite_AP_1", "num": 1}, {"type": "Ite_AP_2", "num": 1}]}})");
  tap("Panel_PlayerMainView/Button_Bag");
  tap("Dialog_Bag/Button_OK");
  close("Panel_GetItem");
  EXPECT_FALSE(sees("Dialog_Bag/Button_OK"));
  tapFirst("Dialog_Bag/Box/List_Items", "Button_Card");
  EXPECT_TRUE(sees("Dialog_Bag/Button_OK"));
}

// If the treasury is full, the player can open a chest nevertheless. Its gold is lost, so it isn't among the gains.
TEST_F(CityScreens, GainsDontIncludeWhatTheStorageCantHold) {
  constexpr int32_t kMost = 20'000, kInChest = 1000;  // capacity of the treasury, and gold in the chest
  for (const auto& [before, after] : {std::pair(kMost, kMost), {kMost - 1, kMost - 1 + kInChest}}) {
    SCOPED_TRACE(before);
    enterCity(fmt::format(
        R"({{"level": 12, "exp": 12000, "gold": {}, "item": {{"goods": [{{"type": "Ite_baoxiang_1", "num": 1}}]}}}})",
        before));
    tap("Panel_PlayerMainView/Button_Bag");
    tap("Dialog_Bag/Button_OK");
    if (before == kMost) {
      EXPECT_THAT(message(), testing::HasSubstr("国库已满"));
      tap("Dialog_MessageUI/Button_OK");
    }
    waitFor(DisplayItems::of("Tok", "Tok_1").name);
    EXPECT_EQ(sees(DisplayItems::of("Res", "Gold").name), before < kMost);
    EXPECT_EQ(PlayerInfo::Pd().gold(), after);
    EXPECT_EQ(local().city("ann").at("gold"), after);
  }
}

TEST_F(CityScreens, ChestsAreOpenedAtTheAltar) {
  enterCity(kGrown);
  tapBuilding("Altar");
  tap("战利品");
  tapFirst("Panel_Spoil/Box/List_Offers", "Button_Take");
  pass(minutes(50));
  tap("领取");
  close("Panel_GetItem");
  waitForGold("10500");
}

TEST_F(CityScreens, SpeedUpHalvesTheTimeToOpenAChest) {
  enterCity(R"({"gold": 9000, "gem": 200, "instances": [{"codename": "Altar", "pos": {"x": 15, "y": 14}}],
      "spoils": [{"instanceId": 1000050, "codeName": "Spo_1", "endTime": 0},
          {"instanceId": 1000051, "codeName": "Spo_1", "endTime": 0}]})");
  tapBuilding("Altar");
  tap("战利品");
  tapFirst("Panel_Spoil/Box/List_Offers", "Button_Take");
  close("Panel_Spoil");
  tapBuilding("Altar");
  tap("加速");
  tapFirst("Dialog_ChooseItem/Box/List_Items", "Button_Use");
  tapBuilding("Altar");
  tap("战利品");
  const auto collect = [this](const std::string& gold) {
    pass(minutes(16));
    tap("领取");
    close("Panel_GetItem");
    waitForGold(gold);
  };
  collect("10500");
  tapFirst("Panel_Spoil/Box/List_Offers", "Button_Take");
  collect("12000");
}

TEST_F(CityScreens, MarketSellsGoods) {
  enterCity(kGrown);
  tapBuilding("Market");
  tap("商店");
  tapFirst("Panel_NormalShop/Box/List_Offers", "Button_Take");
  close("Panel_GetItem");
  close("Panel_NormalShop");
  EXPECT_EQ(PlayerInfo::Pd().Gem(), 190);
  std::string category;
  const Subscription listening =
      KvLib::BaseWidget::OnChangeStatus->add([&](const std::string&, const std::string& status) { category = status; });
  tapBuilding("Market");
  tap("神秘商店");
  waitFor("换一批");
  waitUntil([&] { return category == "Mystety"; }, "the report of the category");
  tap("换一批");
  waitUntil([&] { return PlayerInfo::Pd().Gem() == 180; }, "the price of a renewal");
  const auto asked = [this] { return local().count("C2S_MysteryShop_Refresh_Free"); };
  const auto before = asked();
  tapFirst("Panel_SpecialShop/Box/List_Offers", "Button_Take");
  close("Panel_GetItem");
  waitFor("今天已经卖完");
  EXPECT_EQ(asked(), before + 1);
}

// The service applies the artefact's bonus, too.
TEST_F(CityScreens, ArtefactGivesItsBonusToTheCity) {
  enterCity(R"({"gold": 9000, "food": 9000, "level": 9, "exp": 5000, "tokens": [{"type": "Tok_10", "num": 10}],
      "instances": [{"instanceId": 10000, "level": 5}]})");
  const int32_t before = PlayerInfo::Pd().max_ap();
  tap("Panel_PlayerMainView/Button_Build");
  tap("功能");
  take("神器台");
  confirmPlacement();
  waitUntil([&] { return has("Shenqi"); }, "the building of the artefact");
  EXPECT_EQ(PlayerInfo::Pd().max_ap(), before + 5);
  pass(minutes(1));
  waitUntil([] { return buildingOf("Shenqi")->data->is_Creating == 0; }, "the end of its construction");
  EXPECT_TRUE(findObject("Shenqi_1") && findObject("Effect_shenqi_1")) << "the building shows the artefact";
  tapBuilding("Shenqi");
  tap("神器");
  EXPECT_EQ(read("Dialog_ShenqiInfo/Text_Title"), "青铜鼎");
  EXPECT_EQ(read("Dialog_ShenqiInfo/Text_Level"), "1品1阶");
  tap("Dialog_ShenqiInfo/Button_OK");
  waitFor("1品2阶");
  EXPECT_EQ(PlayerInfo::Pd().GetTok("Tok_10"), 0);
  EXPECT_THAT(read("Dialog_ShenqiInfo/Text_Missing"), testing::EndsWith("级后可多得魔石"));
  close("Dialog_ShenqiInfo");
  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  EXPECT_EQ(PlayerInfo::Pd().max_ap(), before + 5);
  EXPECT_EQ(buildingOf("Shenqi")->data->shenqiId, "2");
}

TEST_F(CityScreens, ArrowOverABuildingSelectsIt) {
  enterCity(
      R"({"gold": 9000, "food": 9000, "level": 9, "exp": 5000, "instances": [{"instanceId": 10000, "level": 5}]})");
  const Ref<BuildingInfo> vault = buildingOf("GoldVault");
  const auto arrow = [&] {
    const Ref<Object> sign = vault->BuildAccessoryCtrl ? vault->BuildAccessoryCtrl->LevelUpSign : Ref<Object>();
    return sign && sign->activeInTree() ? sign->componentBelow<MeshRenderer>(Search::Active) : Ref<MeshRenderer>();
  };
  waitUntil([&] { return bool(arrow()); }, "the arrow");
  step(30);
  const vec3 middle = arrow()->transform().toWorld(arrow()->mesh->bounds().center);
  Finger().click(vec2(CameraMove::Instance()->GetCamera()->worldToScreen(middle)));
  EXPECT_EQ(BuildingBuilder::Instance()->GetSelectBuilding(), vault);
}

TEST_F(CityScreens, PricesAreUpdatedWhenResourcesChange) {
  enterCity(R"({"gold": 100, "level": 30, "exp": 400000})");
  tap("Panel_PlayerMainView/Button_Feat");
  tap("天赋");
  const std::string before = read("Panel_Feat/List_Offers/Text_Has");
  PlayerInfo::Pd().AddGold(500);
  waitUntil([&] { return read("Panel_Feat/List_Offers/Text_Has") != before; }, "the new amount of gold");
  close("Panel_Feat");
  tapBuilding("TrainHero");
  tap("招募");
  EXPECT_EQ(read("Panel_RecruitUI/Text_TenPrice"), "10");
}

// The server can subtract something while a window is open, for example after a raid.
TEST_F(CityScreens, WindowsWithPricesFollowThePlayersStock) {
  enterCity(R"({"gold": 9000, "food": 9000, "level": 30, "exp": 140000, "tokens": [{"type": "Tok_6", "num": 100}],
      "item": {"goods": [{"type": "Ite_unitdraft_3", "num": 100}]}, "instances": [{"instanceId": 10000, "level": 10},
      {"codename": "Tower", "pos": {"x": 15, "y": 14}}, {"codename": "Market", "pos": {"x": 11, "y": 12}},
      {"codename": "Draft", "pos": {"x": 21, "y": 14}}]})");
  struct PricedWindow {
    const char *building, *button, *window;
    const char *catalog = "Gold", *type = "Gold";
  };
  static constexpr PricedWindow kWindows[] = {
      {"GoldMine", "升级", "Dialog_BuildingUpgrade"},
      {"Tower", "改造", "Dialog_BuildingTransform"},
      {"", "Panel_PlayerMainView/Button_Build", "Panel_Shop"},
      {"Market", "商店", "Panel_NormalShop", "Gem", "Gem"},
      {"Market", "荣誉商店", "Panel_SpecialShop", "Tok", "Tok_6"},
      {"Draft", "征兵", "Panel_Draft", "Ite", "Ite_unitdraft_3"},
  };
  for (const PricedWindow& each : kWindows) {
    SCOPED_TRACE(each.window);
    if (*each.building) tapBuilding(each.building);
    tap(each.button);
    const std::string has = std::string(each.window) + "/Cost_1/Text_Has", before = read(has);
    const JsonObject lost{{"catalog", each.catalog}, {"type", each.type}, {"num", 10}, {"extend", ""}, {"extend2", ""},
        {"extendinfo", nullptr}};
    local().push({{"messageType", "C2S_Cost_Push"}, {"data", {{"mgsId", ""}, {"data", JsonArray{lost}}}}});
    waitUntil([&] { return read(has) != before; }, "the new number");
    close(each.window);
  }
}

static bool hasRedDot(const char* name) {
  const Ref<Object> button = findObject(name);
  const Ref<Object> dot = button ? button->child("RedHintView/PointHintObj") : nullptr;
  return dot && dot->activeInTree();
}

TEST_F(CityScreens, MapButtonHasARedDotWhenANewBattleIsUnlocked) {
  const auto hasMapRedDot = [] { return hasRedDot("Button_Map"); };
  enterCity(R"({"level": 2, "exp": 100})");
  step(10);
  EXPECT_FALSE(hasMapRedDot());
  PlayerInfo::Pd().AddExp(PlayerInfo::Pd().GetMaxExp());
  waitUntil(hasMapRedDot, "the red dot at the button of the map");
  tap("Panel_PlayerMainView/Button_Map");
  waitUntil([] { return hasRedDot("Button_Affairs"); }, "the red dot at the military affairs");
  tap("Panel_WorldMap/Button_Affairs");
  close("Panel_WorldMap");
  EXPECT_FALSE(hasMapRedDot());
}

TEST_F(CityScreens, ActiveLawCantBeUsedAgain) {
  enterCity(R"({"level": 30, "exp": 400000, "userExInfoVO": {"featLevel": 6, "head": "1", "title": null,
      "activityTitle": null, "privilege": 0, "answer1Req": [], "answer2Req": [], "feat": null, "lawDailyTimes": 0,
      "featTalent": {"Law_harvest": "2"}}})");
  constexpr const char* kLaw = "Law_harvest";
  const auto missing = [&] {
    const std::vector<Offer> laws = FeatViewModel::laws();
    return std::ranges::find(laws, kLaw, &Offer::tid)->missing;
  };
  EXPECT_EQ(missing(), "");
  for (int tap = 0; tap < 2; ++tap) FeatViewModel::useLaw(kLaw);
  EXPECT_THAT(missing(), testing::HasSubstr("正在生效"));
  EXPECT_EQ(PlayerInfo::Pd().LawCount, 1);
  pass(std::chrono::hours(4));
  waitUntil([&] { return missing().empty(); }, "the end of the law");
  PlayerInfo::Pd().LawCount = 100;
  EXPECT_EQ(missing(), "今天不能再颁布了");
}

TEST_F(CityScreens, NoticeHasARedDotUntilItIsRead) {
  const auto hasDot = [] { return hasRedDot("Button_Notices"); };
  haveRole();
  local().add(R"({"when": {"path": "*/getSysNoticeByServer", "param0": "1"},
      "answer": [{"id": 7, "title": "新城墙", "contents": "城墙更高了。"}]})");
  start();
  ASSERT_EQ(goOn(), kInTheGame);
  waitUntil(hasDot, "the red dot at the notices");
  tap("Panel_PlayerMainView/Button_Notices");
  EXPECT_EQ(read("Dialog_Notice/Text_Context"), "城墙更高了。");
  tap("Dialog_Notice/Button_OK");
  EXPECT_FALSE(hasDot());
  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  frames(60, 1. / 30);
  EXPECT_FALSE(hasDot());
}

TEST_F(CityScreens, SettingsAreStoredOnTheDevice) {
  enterCity();
  tap("Panel_PlayerMainView/Button_Settings");
  tap("Dialog_Settings/Toggle_Music");
  EXPECT_TRUE(GameData::ClientData::Instance().MusicIsMute());
  tap("流畅");
  EXPECT_TRUE(GameData::ClientData::Instance().Quality());
}

TEST_F(CityScreens, DialogOffersMissingActionPoints) {
  enterCity(R"({"recoverAtts": [{"codename": "Pnt_AP", "curPoint": 3, "maxPoint": 62, "lastRecoverMs": 0}]})");
  EXPECT_TRUE(GameHelper::CheckAP(1));
  EXPECT_FALSE(GameHelper::CheckAP(500));
  waitFor("Dialog_MessageUse");
}

}  // namespace Ostra
