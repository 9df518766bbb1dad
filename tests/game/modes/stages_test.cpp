#include "../BattleTest.h"
#include "Finger.h"
#include "account/PlayerInfo.h"
#include "drawing/Drawing.h"
#include "drawing/Renderer.h"
#include "fighters/BattleUnits.h"
#include "fighters/Fighter.h"
#include "ground/Ground.h"
#include "heroes/HeroHelper.h"
#include "heroes/LineupHelper.h"
#include "hud/BattleSkillManager.h"
#include "match/BattleData.h"
#include "match/BattleScreenHooks.h"
#include "match/BattleState.h"
#include "match/GameBattleHelper.h"
#include "modes/StageScene.h"
#include "modes/StageViewModel.h"
#include "objects/ObjectSearch.h"
#include "rules/Days.h"
#include "scenes/GameSceneManager.h"
#include "tables/ExcelData.h"
#include "tables/PlunderStageTableItem.h"
#include "tables/Texts.h"
#include "town/GameMapManager.h"
#include "town/PlayerScene.h"
#include "ui/Screens.h"
#include "viewmodels/Offer.h"

namespace Ostra {
namespace {

class StageTest : public BattleTest {
protected:
  static std::shared_ptr<StageScene> stage() { return KvLib::GameSceneManager::Instance().Cur<StageScene>(); }

  void win() {
    attack();
    for (int i = 0; i < 6000 && !battleState().isBattleOver; ++i) step();
    EXPECT_TRUE(stage()->IsBattleWin);
    waitFor("Panel_BattleResultUI/Gain_1");  // the gains, which the service has sent
    const bool isOnTheMap = stage()->SceneType() == KvLib::GameSceneType::WorldMapStagePveScene;
    EXPECT_EQ(!stage()->gainsOf("Stage").empty(), isOnTheMap);
    tap("Panel_BattleResultUI/Button_Facts");
    waitFor("Panel_BattleResultUI/Text_Done");  // the statistics of each hero
    comeHome();
  }
};

// Wins a battle between heroes, a camp of robbers, and a floor of the tower.
TEST_F(StageTest, StagesCanBeWonAndGiveTheirRewards) {
  enterCity(R"({"level": 6, "exp": 2000})");  // this level opens the tower
  for (const auto& [id, catapults] :
      {std::pair("Exp_Mission_1_Small_1", "ShootPointBig"), {"Exp_Mission_1_Small_2", "ShootPointSmall"}}) {
    SCOPED_TRACE(id);
    tap("Panel_PlayerMainView/Button_Map");
    tap("Panel_WorldMap/Group_Stage/Button_Take");  // the next stage is already selected
    waitUntil([] { return battle() && battle()->IsInitOutHot; }, "the battlefield");
    EXPECT_EQ(battleScreen().GetShootPos(), findObject(catapults)->transform.position());
    win();
    EXPECT_TRUE(StageViewModel::hasPassed(id));
  }
  const auto firstFloor = [] { return StageViewModel::of(BattleModeType::ZivozideThreeArmyPve).front().info; };
  EXPECT_THAT(firstFloor(), testing::HasSubstr("魂玉×5，"));
  StageViewModel::fight(BattleModeType::ZivozideThreeArmyPve, "Tower_1");
  win();
  EXPECT_TRUE(StageViewModel::hasPassed("Tower_1"));
  EXPECT_THAT(firstFloor(), testing::HasSubstr("魂玉×1，"));  // the next victories give less
}

// Eight heroes are in the lineup, but only five of them may fight in the tower. The map shows the combat power of the
// five that the first tap deploys.
TEST_F(StageTest, MapShowsTheCombatPowerOfTheHeroesThatMayFight) {
  JsonArray lineup;
  for (int64_t id = 1; id <= 8; ++id)
    lineup.push_back({{"heroId", id}, {"attackIndex", id}, {"pos", {{"x", 0}, {"y", 0}}}});
  enterCity(writeJson(
      JsonObject{{"level", 6}, {"exp", 2000}, {"attackLineup", {{"lineupHeros", lineup}, {"spells", JsonArray()}}}}));
  const auto own = [](int32_t strength) { return textOf("UI_WorldMap_Own", {strength}); };
  tap("Panel_PlayerMainView/Button_Map");
  EXPECT_EQ(read("Panel_WorldMap/Text_Own"), own(LineupHelper::GetLineupBattleValue(BattleLineupType::Attack)));
  tap("Panel_WorldMap/Button_Tower");
  const std::string shown = read("Panel_WorldMap/Text_Own");
  tapFirst("Panel_WorldMap/Box/List_Offers", "Button_Take");
  attack();
  step(60);
  int32_t deployed = 0;
  for (const auto& hero : GameBattle::BattleData::Instance().Attacker->BattleHeroDatas)
    if (hero.IsBattleing()) deployed += HeroHelper::GetHeroBattleValue(*hero.HeroData, BattleLineupType::Attack);
  EXPECT_EQ(shown, own(deployed));
  beatEverybody();
  comeHome();
}

// OSTRA_PICTURES=FOLDER saves pictures of each landscape.
TEST_F(StageTest, EachMissionHasItsOwnLandscape) {
  struct Landscape {
    BattleModeType mode;
    const char *stage, *name;
  };
  constexpr Landscape kLandscapes[] = {{BattleModeType::WorldMapStagePve, "Exp_Mission_3_Small_1", "Map2Snow"},
      {BattleModeType::WorldMapStagePve, "Exp_Mission_1_Small_1", "Map2Peach"},
      {BattleModeType::WorldMapStagePve, "Exp_Mission_2_Small_1", "Map2Tea"},
      {BattleModeType::WorldMapStagePve, "Exp_Mission_4_Small_1", "Map2Ash"},
      {BattleModeType::ZivozideThreeArmyPve, "Tower_1", "Map2Tower"},
      {BattleModeType::MissionEventStagePve, "Event_1", "Map2Festival"}};
  const char* const folder = std::getenv("OSTRA_PICTURES");
  JsonObject passed;
  for (int mission = 1; mission <= 3; ++mission)
    passed[fmt::format("Exp_Mission_{}_Small_5", mission)] = JsonObject{{"star", 3}, {"times", 1}};
  enterCity(writeJson(JsonObject{{"level", 12}, {"exp", 12000}, {"stages", passed}}));
  for (const Landscape& land : folder ? std::span(kLandscapes) : std::span(kLandscapes).first(1)) {
    SCOPED_TRACE(land.name);
    ASSERT_TRUE(StageViewModel::fight(land.mode, land.stage));
    attack();
    const Object& map = GameMapManager::Instance().MapScript->object();
    EXPECT_EQ(map.name, land.name);
    const auto tree = std::ranges::find(ground().BuildingList, "obstacle_Tree",
        [](const auto& entry) -> const std::string& { return entry.second->model; });
    if (land.name == std::string_view("Map2Snow")) {
      ASSERT_NE(tree, ground().BuildingList.end());
      const Object& build = tree->second->buildingInfo->object();
      EXPECT_EQ(build.componentBelow<MeshRenderer>(Search::All)->mesh->name, "Maps/FieldTree#4");
      EXPECT_GE(map.child("Ground/Land")->component<MeshRenderer>()->lightmapIndex, 0);
    }
    if (!folder) return;
    for (const int moment : {1, 2, 3}) {
      savePicture(std::filesystem::path(folder) / fmt::format("{}-{}.png", land.name, moment));
      step(60);
    }
    beatEverybody();
    comeHome();
  }
}

TEST_F(StageTest, MissingStageKeepsThePlayerInTheCity) {
  enterCity();
  PlayerScene::ChangeToBattleScene(BattleModeType::WorldMapStagePve, "Nowhere");
  waitFor("那里暂时去不了。");
  EXPECT_TRUE(isInTheGame());
  while (log.take("Nowhere")) {
  }
}

// Starts different kinds of battles from the city, and checks what the player sees before and after them.
class BattleRequestsTest : public BattleTest {
protected:
  BattleRequestsTest() : BattleTest({{"level", 9}, {"exp", 5000}}) {}  // this level is enough for all kinds of battles

  static constexpr const char* kOffers = "/Box/List_Offers";
  void openMap(const char* tab) {
    tap("Panel_PlayerMainView/Button_Map");
    tap(tab);
  }
  void takeFirst(const std::string& screen) { tapFirst(screen + kOffers, "Button_Take"); }
  void win() {
    PlayerTest::win();
    EXPECT_GT(battleState().BattleStar, 0);
    comeHome();
  }
};

TEST_F(BattleRequestsTest, FoundLevelCanBeFoughtOncePerDay) {
  enterCity();
  openMap("山寨");
  const std::string uuid = StageViewModel::of(BattleModeType::PlunderMonster).front().tid;
  takeFirst("Panel_WorldMap");
  win();
  waitFor("今日已探索");
  EXPECT_NE(StageViewModel::of(BattleModeType::PlunderMonster).front().missing, "");
  EXPECT_EQ(StageViewModel::of(BattleModeType::PlunderMonster).front().tid, uuid);
  // A found level gives the rewards of all stars, even if the player has won them before.
  EXPECT_THAT(StageViewModel::of(BattleModeType::PlunderMonster).front().info, testing::HasSubstr("三星奖励"));
  take("山贼营地");
  PlayerTest::win();
  tap("Panel_BattleResultUI/Button_Facts");
  waitFor("0/100");  // a hero's mastery experience before the battle: 0 of 100 points
  waitFor("+30");    // the mastery experience that the hero has gained
  comeHome();
  waitFor("Dialog_ExplorerUI");
}

// A new hero and a chest are shown on their own screens. The list of gains doesn't contain the items of the chest.
TEST_F(BattleRequestsTest, NewHeroAndChestHaveTheirOwnScreens) {
  JsonObject stages;  // stages that the player has won with three stars each
  for (const int stage : {1, 2, 4}) stages[fmt::format("Exp_Mission_1_Small_{}", stage)] = {{"star", 3}, {"times", 1}};
  enterCity(writeJson(JsonObject{{"stages", stages}}));
  ASSERT_TRUE(StageViewModel::fight(BattleModeType::WorldMapStagePve, "Exp_Mission_1_Small_3"));
  PlayerTest::win();
  const std::string chest = DisplayItems::of("Ite", "Ite_unitdraft_1").name;
  EXPECT_FALSE(sees(chest));
  tap("Panel_BattleResultUI/Button_OK");
  EXPECT_NE(read("Panel_HeroComes/Text_Title").find("铁锤"), std::string::npos);
  EXPECT_FALSE(sees("Dialog_BoxAward"));
  tap("Panel_HeroComes");
  waitFor("星数满了，宝箱开了！");  // the dialog needs some frames to open
  waitFor(chest);
  tap("Dialog_BoxAward/Button_CanGet");
  waitFor("Panel_WorldMap");
}

TEST_F(BattleRequestsTest, LevelResultCountsLossesAndUsedTactics) {
  enterCity();
  ASSERT_TRUE(StageViewModel::fight(BattleModeType::PVE, "PVE_1"));
  attack();
  waitUntil([] { return GameBattle::battleUnits().Players.size() > 1; }, "more than one hero");
  GameBattle::battleUnits().Players.front()->Kill();
  step(5);
  battleState().AddStrategyPoint(100);
  const std::string tactic = GameBattle::BattleData::Instance().Attacker->BattleSkillDatas.begin()->first;
  for (int i = 0; i < 2; ++i) BattleSkillManager::Instance().ConfirmCastSkill(tactic);
  const int32_t losses = battleState().OwnLosses;
  EXPECT_GT(losses, 0);
  beatEverybody();
  comeHome();
  const JsonObject report = local().request("C2S_PVE_Level_Result");
  EXPECT_EQ(report.at("param1"), Json(std::to_string(losses)));
  EXPECT_EQ(report.at("param4"), "2");
}

TEST_F(BattleRequestsTest, LeavingAStageReturnsToTheMap) {
  enterCity(R"({"stages": {"Exp_Mission_1_Small_1": {"star": 3, "times": 1}, "Exp_Mission_1_Small_2": {"star": 3}}})");
  tap("Panel_PlayerMainView/Button_Map");
  EXPECT_EQ(read("Panel_WorldMap/Text_Chest"), "第一章·桃花山　6★，满10★得宝箱");
  tap("Panel_WorldMap/Group_Stage/Button_Take");
  waitFor("云雀");  // a hero of the lineup
  waitUntil([] { return battle() && battle()->IsInitOutHot; }, "the battlefield");
  tap("撤退");
  waitFor("Panel_WorldMap/Button_Take");
}

TEST_F(BattleRequestsTest, CloudsOverANewChapterOpenOnce) {
  JsonObject stages;
  for (int i = 1; i <= 5; ++i) stages[fmt::format("Exp_Mission_1_Small_{}", i)] = {{"star", 3}, {"times", 1}};
  enterCity(writeJson(JsonObject{{"stages", stages}}));
  tap("Panel_PlayerMainView/Button_Map");
  waitFor("第二章·北古道");
  EXPECT_TRUE(findObject("Clouds_2"));
  waitUntil([] { return !findObject("Clouds_2"); }, "the clouds to open");
  EXPECT_FALSE(service<DrawingQuality>().worldRests);  // else a saved picture would still show the clouds
  close("Panel_WorldMap");
  tap("Panel_PlayerMainView/Button_Map");
  waitFor("Panel_WorldMap");
  EXPECT_FALSE(findObject("Clouds_2"));
  EXPECT_TRUE(findObject("Clouds_3"));
}

// The last stage of the first chapter is new. The player has won the second chapter and may fight in the third.
TEST_F(BattleRequestsTest, NewStageHidesNoChapterThatThePlayerHasReached) {
  JsonObject stages;
  for (const char* const won : {"1_Small_1", "1_Small_2", "1_Small_3", "1_Small_4", "2_Small_1", "2_Small_5"})
    stages[fmt::format("Exp_Mission_{}", won)] = {{"star", 3}, {"times", 1}};
  enterCity(writeJson(JsonObject{{"stages", stages}}));
  tap("Panel_PlayerMainView/Button_Map");
  waitFor("Panel_WorldMap");
  EXPECT_EQ(read("Panel_WorldMap/Group_Stage/Text_Name"), textOf("stage_name_5"));
  EXPECT_FALSE(findObject("Clouds_2"));
  waitUntil([] { return !findObject("Clouds_3"); }, "the clouds to open");
  EXPECT_TRUE(findObject("Clouds_4"));
}

TEST_F(BattleRequestsTest, DefeatScreenLeadsToHeroUpgrades) {
  enterCity();
  tap("Panel_PlayerMainView/Button_Map");
  tap("Panel_WorldMap/Group_Stage/Button_Take");
  lose();
  // The screen advises the player to recruit soldiers for a hero.
  EXPECT_NE(read("Panel_BattleResultUI/Text_Lost").find("亲兵"), std::string::npos);
  tap("Panel_BattleResultUI/Button_Level");
  waitFor("Dialog_HeroLevelupInfo");
}

TEST_F(BattleRequestsTest, DefeatScreenLeadsToTheHeroThatItNames) {
  JsonObject heroes = tavern({"Her_yunque", "Her_tiechui"});
  for (int i = 0; i < 2; ++i) heroes["heros"].as_array()[i].as_object()["level"] = 1 + i;
  const JsonObject at{{"x", 0}, {"y", 0}};
  const JsonArray lineup{
      {{"heroId", 1}, {"attackIndex", 1}, {"pos", at}}, {{"heroId", 2}, {"attackIndex", 2}, {"pos", at}}};
  enterCity(writeJson(JsonObject{{"level", 9}, {"exp", 5000}, {"instances", JsonArray{heroes}},
      {"attackLineup", {{"lineupHeros", lineup}, {"spells", JsonArray()}}}}));
  tap("Panel_PlayerMainView/Button_Map");
  tap("Panel_WorldMap/Group_Stage/Button_Take");
  lose();
  EXPECT_EQ(read("Panel_BattleResultUI/Text_Lost"), "铁锤可以升级，升了再来！");
  tap("Panel_BattleResultUI/Button_Level");
  EXPECT_EQ(read("Dialog_HeroLevelupInfo/Text_Title"), "铁锤");
}

// The points were full for a long time. The time until the next one begins when the player spends some of them.
TEST_F(BattleRequestsTest, ClientAndServiceRefillActionPointsAtTheSameTime) {
  enterCity(R"({"recoverAtts": [{"codename": "Pnt_AP", "curPoint": 67, "maxPoint": 67, "lastRecoverMs": 0}]})");
  const auto held = [] { return PlayerInfo::Pd().GetPoints(TokenType::Pnt_AP); };
  const auto stored = [this] {
    const JsonObject city = local().city("ann");
    for (const Json& points : city.at("recoverAtts").as_array())
      if (points.at("codename") == TokenType::Pnt_AP) return points.as_object();
    return JsonObject();
  };
  pass(std::chrono::minutes(73));
  ASSERT_EQ(held().num, held().max);
  for (const int waited : {0, 6, 12}) {
    pass(std::chrono::minutes(waited));
    const WallTime before = session().serverNow();
    ASSERT_TRUE(StageViewModel::fight(BattleModeType::WorldMapStagePve, "Exp_Mission_1_Small_1"));
    PlayerTest::win();
    comeHome();
    EXPECT_EQ(stored().at("curPoint"), held().num);
    EXPECT_EQ(stored().at("lastRecoverMs"), held().recovered.time_since_epoch() / std::chrono::milliseconds(1));
    if (waited == 0) EXPECT_GE(held().recovered, before);
  }
}

TEST_F(BattleRequestsTest, PurchaseOfActionPointsCanBeCancelled) {
  enterCity(R"({"recoverAtts": [{"codename": "Pnt_AP", "curPoint": 1, "maxPoint": 62, "lastRecoverMs": 0}]})");
  tap("Panel_PlayerMainView/Button_Map");
  for (int i = 0; i < 2; ++i) {
    tap("Panel_WorldMap/Group_Stage/Button_Take");
    close("Dialog_MessageUse");
  }
}

// The levels outside the city change at midnight. If a battle began before, the player can still win it.
TEST_F(BattleRequestsTest, BattleThatBeganBeforeMidnightCanStillBeWon) {
  using namespace std::chrono;
  enterCity();
  pass(duration_cast<minutes>(rules::beginningOfWeek(rules::weekOf(wallTime) + 1) - wallTime) - minutes(1));
  openMap("山寨");
  takeFirst("Panel_WorldMap");
  attack();
  pass(minutes(2));
  beatEverybody();
  comeHome();
  waitFor("Dialog_ExplorerUI");
  // The new day has brought new levels, so the player can fight again.
  EXPECT_EQ(StageViewModel::of(BattleModeType::PlunderMonster).front().missing, "");
}

// The player has already opened the battlefield when the stage closes. The service must accept the battle.
TEST_F(BattleRequestsTest, StageThatClosesAtMidnightCanStillBeFought) {
  using namespace std::chrono;
  using enum BattleModeType;
  for (const auto mode : {ZivozideThreeArmyPve, EventStagePev, PlunderMonster}) {
    SCOPED_TRACE(static_cast<int>(mode));
    // The first floor of the tower is open in each week, but not the second one.
    enterCity(fmt::format(R"({{"tower": 1, "secrets": {{"week": {}}}}})", rules::weekOf(wallTime)));
    const std::vector<Offer> stages = StageViewModel::of(mode);
    const std::string stage = std::ranges::find(stages, "", &Offer::missing)->tid;
    ASSERT_TRUE(StageViewModel::fight(mode, stage));
    waitUntil([] { return battle() && battle()->IsInitOutHot; }, "the battlefield");
    pass(duration_cast<minutes>(rules::beginningOfWeek(rules::weekOf(wallTime) + 1) - wallTime) + minutes(1));
    win();
    EXPECT_FALSE(StageViewModel::hasPassed(stage));  // the victory counts for the last week
  }
}

TEST_F(BattleRequestsTest, LevelsOutsideTheCityAreReplacedAtMidnight) {
  using namespace std::chrono;
  enterCity();
  const std::string found = StageViewModel::of(BattleModeType::PlunderMonster).front().tid;
  pass(duration_cast<minutes>(rules::beginningOfWeek(rules::weekOf(wallTime) + 1) - wallTime) + minutes(1));
  const auto hasOthers = [&] {
    const Offer first = StageViewModel::of(BattleModeType::PlunderMonster).front();
    return first.time == "今日发现" && first.tid != found;
  };
  waitUntil(hasOthers, "the levels of the new day");
}

TEST_F(BattleRequestsTest, LootOfACampComesFromItsTableRow) {
  enterCity();
  for (const PlunderStageTableItem& row : ExcelData::GetPlunderStageDic()) {
    const std::string id(row.ListID);
    const auto camp =
        GameBattleHelper::FillBattleData_PVEByPlunderStageTable<BattleSceneParam>(BattleModeType::PlunderMonster, id);
    EXPECT_EQ(camp->Defender->MaxPlunderCoin, row.MineGoldNum + row.VaultGoldNum) << id;
    EXPECT_EQ(camp->Defender->MaxPlunderFood, row.MineElixirNum + row.VaultElixirNum) << id;
    const auto offers = StageViewModel::of(BattleModeType::PlunderMonster);
    EXPECT_THAT(std::ranges::find(offers, id, &Offer::tid)->info,
        testing::HasSubstr(
            fmt::format("寨中钱粮：金币×{}，粮食×{}", camp->Defender->MaxPlunderCoin, camp->Defender->MaxPlunderFood)));
  }
}

TEST_F(BattleRequestsTest, ExpeditionVictoryUnlocksTheNextCity) {
  enterCity();
  openMap("远征");
  takeFirst("Dialog_Expedition");
  win();
  waitFor("今日已攻下");
  EXPECT_EQ(StageViewModel::expedition()[1].missing, "");
  pass(std::chrono::hours(24));
  waitUntil([this] { return !sees("今日已攻下"); }, "the expedition of the next day");
}

TEST_F(BattleRequestsTest, RewardOfMilitaryAffairsCanBeTakenOnce) {
  enterCity();
  openMap("军务");
  takeFirst("Panel_WorldMap");
  win();
  EXPECT_TRUE(StageViewModel::hasPrizes());
  openMap("军务");
  tap("领取");
  waitFor("Panel_GetItem");
  close("Panel_GetItem");
  EXPECT_FALSE(sees("领取"));
  EXPECT_FALSE(StageViewModel::hasPrizes());
}

TEST_F(BattleRequestsTest, RuinedGateCanBeRepairedAfterAVictory) {
  enterCity();
  tapBuilding("GateRuin");
  tap("修复");
  tap("Dialog_BuildingBattle/Button_OK");
  win();
  tapBuilding("GateRuin");
  tap("修复");
  tap("Dialog_IconMessageUI/Button_OK");
  waitUntil([] { return bool(buildingOf("Gate")); }, "the gate");
}

TEST_F(BattleRequestsTest, AirshipStartsTheSearchForOpponents) {
  enterCity(R"({"level": 9, "exp": 5000, "instances": [{"instanceId": 10000, "level": 2},
      {"codename": "FeiTing", "pos": {"x": 15, "y": 14}}]})");
  tapBuilding("FeiTing");
  tap("探索");
  tap("Dialog_SearchEnemy/Button_Explore");
  waitFor("Dialog_ExplorerUI/Button_Take");
  close("Dialog_ExplorerUI");
  tapBuilding("FeiTing");
  tap("探索");
  tap("Dialog_SearchEnemy/Button_OK");
  waitUntil([] { return battle() && battle()->SceneType() == KvLib::GameSceneType::PlunderScene; }, "an opponent");
  waitUntil([] { return battle()->IsInitOutHot; }, "the opponent's city");
  waitFor(fmt::format("+{}", GameBattle::BattleData::Instance().Defender->CityWinHonor()));
}

// Every tenth paid search finds a camp. The player can plunder it like another player's city, or search for the next
// opponent.
TEST_F(BattleRequestsTest, SearchMayFindACamp) {
  const auto findACamp = [this] {
    tap("Panel_PlayerMainView/Button_Attack");  // the first search is free, so it doesn't count
    tap("Panel_BattleMainView/Button_ChangeEnemy");
    waitFor("半路遇上一处敌营，打！");
  };
  enterCity(R"({"secrets": {"searches": 9}})");
  findACamp();
  EXPECT_EQ(read("Panel_BattleMainView/Text_PlunderMoney"), "3000") << "the loot that the player can carry";
  win();
  EXPECT_TRUE(StageViewModel::hasPassed("PVE_6"));
  local().player("ann", R"({"secrets": {"searches": 19}})");
  findACamp();
  tap("Panel_BattleMainView/Button_ChangeEnemy");
  waitUntil([] { return battle() && battle()->SceneType() == KvLib::GameSceneType::PlunderScene; }, "a player's city");
}

// Only the game for reviewers leads to this stage. A hand shows where to tap.
TEST_F(BattleRequestsTest, VictoryInTheStageForAppReviewersIsSaved) {
  enterCity();
  // Added after the login. Otherwise the client's version check would turn on the review mode.
  local().add(R"({"always": {"audit": 2}})");
  PlayerScene::ChangeToBattleScene(BattleModeType::MajiaPve, "Examine_1");
  tap("Panel_MajiaPlayerGuide/Hand");
  win();
  EXPECT_TRUE(StageViewModel::hasPassed("Examine_1"));
  EXPECT_TRUE(local().city("ann").at("majiaMap").as_object().contains("Examine_1"));
}

TEST_F(BattleRequestsTest, StarsOfBothHornsAreShownBeforeABattle) {
  enterCity(R"({"level": 15, "exp": 20000, "instances": [{"instanceId": 10000, "level": 4}]})");
  openMap("远征");
  takeFirst("Dialog_Expedition");
  waitUntil([] { return battle() && battle()->IsInitOutHot; }, "the battlefield");
  // Gives the opponent a horn, because horns are shown only if at least one side has one.
  GameBattle::BattleData::Instance().Defender->PlayerData.bugleLevel = 1;
  tap("Button_StartPlunder");
  waitFor("Panel_UserHaojiaoBattle/Text_Own");
  waitUntil([&] { return !sees("Panel_UserHaojiaoBattle"); }, "the horns to close");
}

// The battle is paused during the dialogue.
TEST_F(BattleRequestsTest, DialoguePausesABossBattle) {
  listens = true;
  enterCity(R"({"level": 9, "exp": 5000, "stages": {"Exp_Mission_2_Small_4": {"star": 3, "times": 1}}})");
  StageViewModel::fight(BattleModeType::WorldMapStagePve, "Exp_Mission_2_Small_5");
  waitFor("Panel_Conversation");
  std::vector<std::string> speakers;
  while (sees("Panel_Conversation")) {
    EXPECT_TRUE(battle()->TimePause);
    const std::string speaker = read("Panel_Conversation/Text_Name");
    if (speakers.empty() || speakers.back() != speaker) speakers.push_back(speaker);
    tap("Panel_Conversation/Button_Next");
    frames(10, 0.05);
  }
  EXPECT_EQ(speakers, (std::vector<std::string>{"云雀", kInTheGame, "云雀"}));
  EXPECT_FALSE(battle()->TimePause);
}

}  // namespace
}  // namespace Ostra
