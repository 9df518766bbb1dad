#include "../BattleTest.h"
#include "Finger.h"
#include "abilities/Ability.h"
#include "account/PlayerInfo.h"
#include "camera/CameraMove.h"
#include "core/KvEventManager.h"
#include "core/RunTimer.h"
#include "field/BattleScene.h"
#include "fighters/BattleUnits.h"
#include "fighters/FighterAttacks.h"
#include "fighters/Movement.h"
#include "ground/BuildingLookup.h"
#include "ground/Gates.h"
#include "ground/Ground.h"
#include "heroes/HeroData.h"
#include "hud/SoldierSelectBar.h"
#include "match/BattleData.h"
#include "match/GameBattleHelper.h"
#include "net/SendJsonDataToServerHelper.h"
#include "raids/DuelBattleScene.h"
#include "raids/PlunderMonsterScene.h"
#include "raids/PlunderScene.h"
#include "raids/RaidViewModel.h"
#include "raids/Raids.h"
#include "record/BattleReportModel.h"
#include "record/LocalRecordModel.h"
#include "record/Recorder.h"
#include "replay/PlunderRecordScene.h"
#include "scenes/GameSceneManager.h"
#include "state/CityPropertyValueData.h"
#include "state/VipData.h"
#include "tables/Texts.h"

namespace Ostra {
namespace {

class Raid : public BattleTest {
protected:
  static std::shared_ptr<PlunderScene> raid() { return KvLib::GameSceneManager::Instance().Cur<PlunderScene>(); }

  void search() {
    tap("Panel_PlayerMainView/Button_Attack");
    waitFor("Panel_BattleMainView/Card_4");
    waitUntil([] { return raid()->IsInitOutHot; }, "the cards to stand still");
  }

  Course watch(const std::function<void()>& lead = [] {}) {
    return courseOf([&] {
      for (int i = 0; i < 6000 && !battleState().isBattleOver; ++i) {
        lead();
        step();
      }
    });
  }

  // Uses up all free raids of the day. `account`: the account that is logged in.
  void useUpFreeRaids(const std::string& account) {
    constexpr int kFree = 10;
    JsonObject counts = local().city(account).at("propertyIntValue").as_object();
    counts["DailyPvpTimes"] = kFree;
    local().player(account, writeJson(JsonObject{{"propertyIntValue", counts}}));
    GameData::CityPropertyValueData::Instance().SetIntValue(CityPropertyValueType::DailyPvpTimes, kFree);
  }
  static constexpr const char* kPrice = "今天的10次掠夺已经用完。花费10";  // part of the question before a further raid

  // Breaks the gate, if the city has one. Then one tap deploys all heroes.
  void attack() {
    if (!Gates::IsHasGate()) {  // the city has no gate, so a tap on the ground starts the fight
      Finger().click(freeGround());
      return waitUntil([] { return raid()->IsInBattle; }, "the fight");
    }
    tap("Button_StartPlunder");
    const Ref<Object> gate = BuildingLookup::GetBuildingByTid(BuildTID::GATE)->buildingInfo->object();
    waitUntil([] { return Gates::ChengmenGroup()->IsGateBreak(); }, "the gate to break");
    EXPECT_FALSE(gate->child("Build")->active());
    EXPECT_TRUE(gate->child("NoStaticBatching")->child(size_t{0})->activeInTree());  // the ruin of the gate is visible
    waitUntil([] { return raid()->IsInBattle; }, "the fight");
    EXPECT_FALSE(gate->active());
    const Ref<Object> wall = Gates::ChengmenGroup()->object();
    EXPECT_TRUE(wall->active());  // the wall's object stays active, because it also contains the ruin
    EXPECT_FALSE(wall->child("wall_group_2/Wall")->active());
    Finger().click(freeGround());
  }
  Course fight() {
    attack();
    return watch([this] { castSkills(); });
  }

  // Uses the skill of each hero once, and the tactic as soon as there are enough points. For this, it taps the card. If
  // the skill must be aimed, it then taps the field. It drags the area of the tactic to a hero.
  void castSkills() {
    using GameBattle::Fighter;
    const auto& cards = SoldierSelectBar::Instance()->UnitItems();
    const auto aims = [](const Ref<Fighter>& who) { return who && who->ActiveATKAbility->IsSelectingArea(); };
    const auto aiming = std::ranges::find_if(cards, [&](const auto& card) { return aims(card->Unit()); });
    if (aiming != cards.end()) {
      return Finger().click(pixelOf(*(*aiming)->Unit()));
    }
    if (!GameBattle::battleUnits().Spells.empty() && aims(GameBattle::battleUnits().Spells.front())) {
      const vec2 place = pixelOf(*GameBattle::battleUnits().Players.front());
      return Finger().drag(place - vec2(50, 0), place);
    }
    // The player is already aiming another skill or tactic.
    if (GameBattle::BattleManager::Instance().Battle_Touch_Type != 0) return;
    if (battleState().StrategyPoint >= 3 && !std::exchange(hasUsedTactic_, true)) return tap("Tactic_0");
    for (const Ref<BattleUIUnitItem>& card : cards)
      if (card->IsSkillCardState() && casts_.insert(card->GUID()).second)
        return Finger().click(Finger::middleOf(card->object()));
  }
  static vec2 pixelOf(const GameBattle::Fighter& who) {
    return vec2(
        CameraMove::Instance()->GetCamera()->worldToScreen(who.transform().position() + who.transform().forward()));
  }
  std::set<int64_t> casts_;
  bool hasUsedTactic_ = false;
};

TEST_F(Raid, VictoryBringsLootAndAReplay) {
  enterCity();
  const int32_t gold = PlayerInfo::Pd().gold();
  search();
  const auto scene = raid();
  const Course fought = fight();
  EXPECT_TRUE(scene->IsBattleWin);
  EXPECT_TRUE(RunTimer::Instance().IsUpdate);
  tap("Panel_BattleResultUI/Button_Facts");
  const std::string deeds = read("Panel_BattleResultUI/Text_Done");
  tap("Panel_BattleResultUI/Button_Facts");
  scene->OnResult();  // the answer of the service may arrive while the list of heroes is hidden

  tap("Panel_BattleResultUI/Button_Replay");
  const int32_t loot = scene->result.PlunderGoldNum;
  EXPECT_GT(loot, 0);
  const auto replay = [] { return KvLib::GameSceneManager::Instance().Cur<PlunderRecordScene>(); };
  waitUntil([&] { return replay() && replay()->IsInBattle; }, "the replay");
  EXPECT_EQ(watch(), fought);
  EXPECT_FALSE(findObject("Panel_BattleResultUI")) << "the result of the replay replaces it at once";
  tap("Panel_RecordResultUI/Button_Facts");
  EXPECT_EQ(read("Panel_RecordResultUI/Text_Done"), deeds);

  comeHome();
  EXPECT_FALSE(RunTimer::Instance().IsUpdate);
  EXPECT_EQ(PlayerInfo::Pd().gold(), gold + loot);
}

// After a successful surprise attack, the heroes start inside the wall. The replay must show the same.
TEST_F(Raid, SurpriseAttackIsTheSameInItsReplay) {
  enterCity(R"({"level": 9, "exp": 5000, "item": {"goods": [{"type": "Ite_sneak_1", "num": 1}]}})");
  local().add(R"({"when": {"message": "C2S_Sneak_Raid"}, "answer": {"data": "1"}})");
  search();
  ASSERT_TRUE(Gates::IsHasGate());
  tap("Button_Sneak");
  tapFirst("Dialog_SneakItemChoose/Box/List_Offers", "Button_Take");
  tap("Panel_SneakView/Button_OK");
  waitUntil([] { return raid()->IsInBattle; }, "the fight");
  const auto hall = BuildingLookup::GetBuildingByTid(BuildTID::TownHall);
  // A position inside the city. It must be visible, so that a tap can deploy heroes there.
  const vec2 inside = PlayerTest::pixelOf(vec2(hall->PosX - 4, hall->PosY + 2));
  EXPECT_TRUE(inside.x > 200 && inside.x < 1000 && inside.y > 150 && inside.y < 500) << inside.x << ", " << inside.y;
  Finger().click(freeGround());
  step(5);
  EXPECT_FALSE(GameBattle::battleUnits().Players.empty());
  const Course fought = watch([this] { castSkills(); });

  tap("Panel_BattleResultUI/Button_Replay");
  waitUntil([] { return battleState().isReplay && battle()->IsInBattle; }, "the replay");
  EXPECT_EQ(watch(), fought);
  comeHome();
}

TEST_F(Raid, SecondSurpriseAttackInARaidIsIgnored) {
  enterCity(R"({"level": 9, "exp": 5000, "item": {"goods": [{"type": "Ite_sneak_1", "num": 2}]}})");
  search();
  tap("Button_Sneak");
  tapFirst("Dialog_SneakItemChoose/Box/List_Offers", "Button_Take");
  RaidViewModel::surprise("Ite_sneak_1");  // tries it a second time, before the service has answered
  waitFor("Panel_SneakView");
  EXPECT_FALSE(sees("Button_Sneak"));
  RaidViewModel::surprise("Ite_sneak_1");
  pass(std::chrono::minutes(0));
  EXPECT_EQ(local().count("C2S_Sneak_Raid"), 1);
}

// The player retreats before the attack. Until the result appears, the opponent's city is still visible, but nothing
// can be done there any more.
TEST_F(Raid, NothingCanBeStartedAfterARetreat) {
  enterCity(R"({"level": 9, "exp": 5000, "item": {"goods": [{"type": "Ite_sneak_1", "num": 1}]}})");
  search();
  EXPECT_TRUE(sees("Button_Sneak"));
  tap("Button_Exit");
  tap("Dialog_MessageUI/Button_OK");
  for (const char* const button : {"Button_Sneak", "Button_StartPlunder", "Button_ChangeEnemy", "Button_Exit"})
    EXPECT_FALSE(sees(button)) << button;
  RaidViewModel::surprise("Ite_sneak_1");
  Raids::Attack();
  EXPECT_FALSE(GameBattle::BattleManager::Instance().IsBattleStart);
  waitFor("Panel_BattleResultUI");
  EXPECT_EQ(local().count("C2S_Sneak_Raid"), 0);
}

// When the fight begins, the camera must already be within its limits. Otherwise the first touch would tilt it.
TEST_F(Raid, FirstTouchDoesntTiltTheCamera) {
  enterCity();
  search();
  attack();
  step(30);
  const CameraMove& camera = *CameraMove::Instance();
  const vec3 angles = camera.GetRotation(), place = camera.GetPosition();
  Finger().drag(vec2(560, 330), vec2(574, 330), 2);
  EXPECT_LT(glm::distance(camera.GetRotation(), angles), 0.2f);
  EXPECT_LT(glm::distance(camera.GetPosition(), place), 1);
}

// At its preset positions, the camera can't be dragged. One tap returns it to the usual position.
TEST_F(Raid, CameraCanBeSwitchedAndReset) {
  enterCity();
  search();
  attack();
  EXPECT_FALSE(sees("Button_ResetCamera"));
  tap("Button_SwitchCamera");
  EXPECT_FALSE(CameraMove::Instance()->ActionEnable());
  tap("Button_ResetCamera");
  EXPECT_TRUE(CameraMove::Instance()->ActionEnable());
  EXPECT_FALSE(sees("Button_ResetCamera"));
}

TEST_F(Raid, VictoryWithOneStarHasItsOwnTitle) {
  enterCity();
  search();
  attack();
  step(60);
  GameBattle::BattleManager::Instance().KillTownHall();
  battle()->BattleOver(true, GameBattle::BattleEndStyle::TimeEnd);
  EXPECT_EQ(read("Rect_CastleWin/Text"), "胜利");
}

TEST_F(Raid, RetreatWithAStarIsAVictory) {
  enterCity();
  search();
  attack();
  GameBattle::BattleManager::Instance().KillTownHall();
  step(10);
  tap("撤退");
  tap("确定");
  waitFor("Panel_BattleResultUI");
  EXPECT_TRUE(raid()->IsBattleWin);
  EXPECT_EQ(battleState().BattleStar, 1);
}

// The gold storage is already full before the raid, so the gold is lost. The food isn't lost, because its storage
// becomes full only with this food.
TEST_F(Raid, ResultSaysThatTheGoldStorageIsFull) {
  enterCity(R"({"gold": 20000, "food": 19990})");
  search();
  attack();
  beatEverybody();
  waitFor("国库已满，装不下的金币没能带回来。");
  EXPECT_GE(PlayerInfo::Pd().food(), PlayerInfo::Pd().max_food());
}

// While the computer sleeps before the attack, another player may spend the gold. Bots don't.
TEST_F(Raid, LootRemainsDuringALongSleepUnlessTheDefenderIsAPlayer) {
  enterCity();
  for (const bool isPlayer : {false, true}) {
    SCOPED_TRACE(isPlayer);
    if (isPlayer)
      local().player("bob", R"({"name": "乙", "gold": 3000, "food": 2000, "propertyIntValue": {
          "ResetTownHallLevel": 1, "UnitDraft1": 0, "UnitDraft2": 0, "UnitDraft3": 0, "Honor": 100}})");
    search();
    EXPECT_EQ(GameBattle::BattleData::Instance().Defender->PlayerData.name == "乙", isPlayer);
    const int32_t gold = PlayerInfo::Pd().gold();
    pass(std::chrono::minutes(11));
    attack();
    beatEverybody();
    waitFor("Panel_BattleResultUI/Gain_1");
    comeHome();
    const int32_t taken = LocalRecordModel::all().front().GetGold;
    EXPECT_EQ(taken > 0, !isPlayer);
    EXPECT_EQ(PlayerInfo::Pd().gold(), gold + taken);
  }
}

TEST_F(Raid, BackKeyLeavesAPausedReplay) {
  enterCity();
  search();
  lose();
  tap("Panel_BattleResultUI/Button_Replay");
  tap("Panel_RecorderView/Button_RecorderAccelerate");
  EXPECT_EQ(read("Panel_RecorderView/Button_RecorderAccelerate/Text"), "x2");
  KvEventManager::Inst().CallEvent("BattleScene.ResetRecorderView");
  EXPECT_EQ(read("Panel_RecorderView/Button_RecorderAccelerate/Text"), "x1");
  EXPECT_EQ(World::current().clock.timeScale(), 1);
  tap("Panel_RecorderView/Button_Pause");
  press(Key::Escape);
  waitFor("Panel_RecordResultUI");
  EXPECT_FALSE(sees("Panel_RecordResultUI/Button_Level"));  // there is no advice after a replay
  EXPECT_FALSE(sees("Panel_RecordResultUI/Button_Facts"));  // the player has seen only a part of the battle
  comeHome();
}

// Every third victory brings a chest, which the player can open at the altar.
TEST_F(Raid, ThirdVictoryBringsAChest) {
  enterCity(R"({"secrets": {"raidsWon": 2},
      "instances": [{"codename": "Altar", "pos": {"x": 25, "y": 14}}]})");
  search();
  attack();
  beatEverybody();
  waitFor("Panel_BattleResultUI/Gain_4");
  comeHome();
  tapBuilding("Altar");
  tap("战利品");
  tapFirst("Panel_Spoil/Box/List_Offers", "Button_Take");
}

// The connection is lost at different moments of a raid. After the next login, the player has the loot only if the
// service has received the victory.
TEST_F(Raid, InterruptedRaidKeepsOnlyAConfirmedVictory) {
  constexpr const char *kLog = "C2S_Battle_Log", *kLast = "4";
  enterCity();
  for (const int messages : {0, 1, 2, 3, 5, 1000}) {
    const int32_t gold = PlayerInfo::Pd().gold();
    search();
    const auto scene = raid();
    const int before = local().count(kLog);
    if (messages > 0) attack();
    while (local().count(kLog) < before + messages && !battleState().isBattleOver) step();
    const bool isOver = battleState().isBattleOver;
    EXPECT_EQ(isOver, messages == 1000);
    if (isOver) waitUntil([&] { return local().request(kLog).at("param0") == kLast; }, "the last message of the raid");
    local().closeGameConnections();
    EXPECT_NE(message(), "") << messages;
    tap("确定");
    ASSERT_EQ(goOn(), kInTheGame) << messages;
    if (messages > 0 && !isOver) tap("Dialog_MessageUI/Button_OK");  // the message that the fight was lost
    EXPECT_EQ(PlayerInfo::Pd().gold(), gold + (isOver ? scene->result.PlunderGoldNum : 0)) << messages;
  }
  while (log.take("SocketError")) {
  }
}

TEST_F(Raid, InterruptedRaidIsReportedAtTheNextLogin) {
  enterCity();
  search();
  attack();
  const std::string opponent = GameBattle::BattleData::Instance().Defender->PlayerData.name;
  pass(std::chrono::minutes(2));
  start();  // restarts the client, as after a crash
  ASSERT_EQ(goOn(), kInTheGame);
  pass(std::chrono::minutes(0));
  EXPECT_EQ(message(), fmt::format("战报: 攻打{}时断线了，这一战按失败计算。 [确定]", opponent));
}

// Before the attack the camera can't be moved, and the player must decide whether the city is worth an attack. So they
// must see all buildings, also on the highest terrace.
TEST_F(Raid, AllBuildingsAreVisibleBeforeTheAttack) {
  constexpr vec2 kLowest(0, 120), kHighest(1136, 600);  // between the cards of the heroes and the clock, in pixels
  local().player("bob", R"({"instances": [{"instanceId": 10000, "pos": {"x": 35, "y": 25}},
      {"instanceId": 10002, "pos": {"x": 30, "y": 3}}, {"instanceId": 10003, "pos": {"x": 30, "y": 36}},
      {"codename": "Gate", "pos": {"x": 2, "y": 22}}]})");
  enterCity();
  search();
  EXPECT_GT(ground().BuildingList.size(), 5u);
  for (const auto& [id, building] : ground().BuildingList) {
    const vec2 pixel(
        CameraMove::Instance()->GetCamera()->worldToScreen(building->buildingInfo->transform().position()));
    EXPECT_TRUE(glm::clamp(pixel, kLowest, kHighest) == pixel)
        << building->CodeName << " is at " << pixel.x << ", " << pixel.y;
  }
}

// When the gate has fallen, the camera must show the town, even if the town is on the terraces.
TEST_F(Raid, CameraShowsTheTownBehindTheGate) {
  constexpr float kBelowTheClock = 560;
  local().player("bob", R"({"instances": [{"instanceId": 10000, "pos": {"x": 36, "y": 22}},
      {"instanceId": 10002, "pos": {"x": 30, "y": 27}}, {"codename": "Gate", "pos": {"x": 2, "y": 22}}]})");
  enterCity();
  search();
  attack();
  frames(60, 1. / 30);
  const vec3 tavern = buildingOf("TrainHero")->transform().position();
  EXPECT_LT(CameraMove::Instance()->GetCamera()->worldToScreen(tavern).y, kBelowTheClock);
}

// The gate is still broken from an earlier raid. So the fight begins at once, and the camera must already be inside the
// wall, also in the replay. When the gate has been repaired, later replays show how it is broken.
TEST_F(Raid, ReplayShowsTheFightBehindABrokenGate) {
  const int64_t end = (wallTime + std::chrono::minutes(30)).time_since_epoch() / std::chrono::milliseconds(1);
  local().player("bob", writeJson(JsonObject{{"instances",
                            JsonArray{{{"codename", "Gate"}, {"pos", {{"x", 2}, {"y", 22}}}, {"endTime", end}}}}}));
  enterCity();
  search();
  const auto viewOfFight = [this] {
    waitUntil([] { return battle()->IsInBattle; }, "the fight");
    step(30);
    return CameraMove::Instance()->GetPosition();
  };
  tap("Button_StartPlunder");
  const vec3 view = viewOfFight();
  Finger().click(freeGround());
  beatEverybody();
  for (const bool isRepaired : {false, true}) {
    if (isRepaired) pass(std::chrono::minutes(40));
    tap(isRepaired ? "Panel_RecordResultUI/Button_Replay" : "Panel_BattleResultUI/Button_Replay");
    waitUntil([] { return battleState().isReplay && battle()->IsLoad(); }, "the replay");
    EXPECT_LT(glm::distance(viewOfFight(), view), 1) << isRepaired;
    watch();
  }
}

TEST_F(Raid, SearchWithoutAResultOffersStrongerOpponents) {
  enterCity();
  local().add(R"({"when": {"message": "C2S_Search_opponents"}, "answer": {"data": null}, "times": 2})");
  tap("Panel_PlayerMainView/Button_Attack");
  waitFor("更强的对手");
  EXPECT_FALSE(sees("更弱的对手"));  // the player is in the lowest honour section
  tap("更强的对手");
  waitUntil([&] { return local().count("C2S_Search_opponents") == 2; }, "another search");
  EXPECT_EQ(local().request("C2S_Search_opponents").at("param1"), "1");
  tap("Dialog_MatchTipUI/Button_Close");
  search();

  // During a raid, the player can still attack the last opponent.
  local().add(R"({"when": {"message": "C2S_Search_opponents"}, "answer": {"data": null}, "times": 1})");
  tap("Button_ChangeEnemy");
  waitFor(textOf("UI_NoOpponentTips"));
  attack();
}

// Duels and attacks on visited cities send only one report. A battle against a camp sends several reports, so the test
// doesn't count them.
TEST_F(Raid, DuelsAndCampsReportTheirStars) {
  enterCity();
  search();
  const Json match = parseJson(Recorder::Instance().matchJson, "a match");
  const auto open = [&]<class Scene, class Param>() {
    KvLib::GameSceneManager::Instance().LoadScene2<Scene>(KvLib::GameSceneManager::kClouds, {},
        std::shared_ptr<BattleSceneParam>(GameBattleHelper::FillBattleData_PVP<Param>(BattleModeType::PVP, match)));
  };
  const struct {
    const char* report;
    std::function<void()> open;
    // The request `report` must have the value `stars` in its field `place`, such as "param0".
    const char *place, *stars;
  } kKinds[] = {
      {"C2S_BattleCityPvp_Result", [&] { open.operator()<DuelBattleScene, DuelBattleSceneParam>(); }, "param0", "3"},
      {"C2S_UserBattle_Attack_Result", [&] { open.operator()<CityBattleScene, CityBattleSceneParam>(); }, "param0",
          "3"},
      {"C2S_Explore_Stage_Log", [&] { open.operator()<PlunderMonsterScene, BattleSceneParam>(); }, "param1", "3"},
  };
  for (const auto& kind : kKinds) {
    local().add({{"when", {{"message", kind.report}}}, {"answer", {{"data", JsonObject()}}}});
    const auto before = battle();
    kind.open();
    waitUntil(
        [&] { return battle() && battle() != before && battle()->IsLoad() && battle()->IsInitOutHot; }, kind.report);
    tap("Button_StartPlunder");
    waitUntil([] { return battle()->IsInBattle; }, "the fight");
    beatEverybody();
    waitFor("Panel_BattleResultUI");
    EXPECT_EQ(local().request(kind.report).at(kind.place), kind.stars);
    if (kind.place == std::string("param0")) EXPECT_EQ(local().count(kind.report), 1);
  }
}

// The defender reads the report, watches the replay and takes revenge. The replay must be the same as on the attacker's
// device.
TEST_F(Raid, DefenderGetsAReportAReplayAndRevenge) {
  constexpr const char* kAccount = "Panel_Login/Input_Name";
  local().player("bob", R"({"name": "乙", "gold": 3000, "food": 2000, "propertyIntValue": {
      "ResetTownHallLevel": 1, "UnitDraft1": 0, "UnitDraft2": 0, "UnitDraft3": 0, "Honor": 100}})");
  enterCity();
  search();
  const Course fought = fight();
  comeHome();
  leave();

  enter(kAccount, "bob");
  enter("Panel_Login/Input_Password", "pw");
  tap("进入游戏");
  tap("确定");  // the question whether Bob's account may replace Ann's on this device
  waitUntil([&] { return isInReach("Button_BeginGame"); }, "the answer to the login");
  ASSERT_EQ(goOn(), kInTheGame);
  EXPECT_NE(message(), "");  // the message about the attack
  tap("确定");
  tap("Button_Reports");
  waitFor("守城失败  ★★★");
  EXPECT_EQ(read("Panel_BattleReport/Cost_1/Text_Count").front(), '-');
  EXPECT_EQ(read("Panel_BattleReport/Cost_3/Text_Count"), "-30");
  EXPECT_EQ(PlayerInfo::Pd().Honor(), 70);
  tapFirst("Panel_BattleReport/Box/List_Reports", "Button_Take");
  const auto replay = [] { return KvLib::GameSceneManager::Instance().Cur<PlunderRecordScene>(); };
  waitUntil([&] { return replay() && replay()->IsInBattle; }, "the replay");
  EXPECT_GT(replay()->MaxBattleTime, 0);  // without this, the clock of the replay wouldn't run
  EXPECT_EQ(read("Defender/Text_Honor") + " " + read("Defender/Text_HonorChange"), "100 -30");
  EXPECT_EQ(watch(), fought);
  EXPECT_EQ(read("Rect_CastleLose/Text"), "守城失败");
  EXPECT_EQ(read("Panel_RecordResultUI/Text_Title"), "守城失败");
  EXPECT_EQ(read("Panel_RecordResultUI/Gain_1/Text_Count").front(), '-');
  tap("Panel_RecordResultUI/Button_Replay");
  waitUntil([&] { return replay() && replay()->IsInBattle; }, "the replay once more");
  EXPECT_EQ(watch(), fought);

  // The log of an interrupted raid has no result. Its replay must not show the loot of the raid before.
  const auto last = replay();
  const std::string match = Recorder::Instance().matchJson;
  Recorder::Instance().Clear();
  Raids::ReplayReport(parseJson(match, "the match"));
  waitUntil([&] { return replay() && replay() != last && battleState().isBattleOver; }, "the end of the replay");
  EXPECT_EQ(read("Rect_CastleWin/Text"), "守城成功");
  waitFor("Panel_RecordResultUI");
  EXPECT_EQ(read("Panel_RecordResultUI/Text_Title"), "守城成功");
  EXPECT_FALSE(sees("Panel_RecordResultUI/Button_Facts"));
  waitUntil([this] { return read("Panel_RecordResultUI/Gain_1/Text_Count") == "+15"; }, "the honour");
  EXPECT_FALSE(sees("Panel_RecordResultUI/Gain_2"));
  comeHome();

  for (auto& [time, report] : BattleReportModel::DefenceBattleReports())
    report.replayVersion = 0;  // as if the replay had the format of an older version
  tap("Button_Reports");
  EXPECT_NE(read("Panel_BattleReport/Text_Context").find("无法回放"), std::string::npos);
  EXPECT_FALSE(sees("Panel_BattleReport/Button_Take"));
  useUpFreeRaids("bob");
  tap("复仇");
  EXPECT_NE(message().find("护盾还剩"), std::string::npos);  // since Ann's raid, Bob has a shield
  tap("确定");
  EXPECT_NE(message().find(kPrice), std::string::npos);
  tap("取消");
  EXPECT_EQ(local().count("C2S_Revenge"), 0);
  tap("复仇");
  tap("确定");
  tap("确定");
  waitUntil([] { return raid() && raid()->IsLoad(); }, "the attacker's city");
  EXPECT_EQ(raid()->sceneParam->BattleMode, BattleModeType::Revenge);
}

TEST_F(Raid, HeroesAreDeployedByTapOrDrag) {
  enterCity();
  VipData::Instance().RefreshVipLevel(10);  // the highest VIP level allows all speeds
  search();
  const auto place = [](const char* name) { return Finger::middleOf(*findObject(name)); };
  const auto onField = [] {
    std::string heroes;
    for (const Ref<BattleUIUnitItem>& card : SoldierSelectBar::Instance()->UnitItems())
      heroes += card->isOnField() ? 'x' : '.';
    return heroes;
  };
  for (const char* const speed : {"x2", "x4", "x1"}) {
    tap("Button_Accelerate");
    EXPECT_EQ(read("Button_Accelerate/Text"), speed);
  }
  tap("Button_AutoBattle");
  EXPECT_EQ(read("Text_AutoBattle"), "手动");
  tap("Button_StartPlunder");
  waitUntil([] { return raid()->IsInBattle; }, "the fight");

  Finger().click(place("Card_1"));
  Finger().click(freeGround());
  EXPECT_EQ(onField(), ".x...");
  Finger().drag(place("Card_4"), freeGround());
  EXPECT_EQ(onField(), ".x..x");
  // The card was dropped on another card, which cancels the deployment.
  Finger().drag(place("Card_2"), place("Card_0"));
  Finger().drag(place("Card_1"), freeGround());  // this hero is already on the field, so nothing happens
  EXPECT_EQ(onField(), ".x..x");
  EXPECT_EQ(read("Text_SelectHeroNumber"), "2/5");
}

TEST_F(Raid, PlayerCanChangeTheOpponentOrRetreat) {
  enterCity(R"({"propertyIntValue": {
      "ResetTownHallLevel": 1, "UnitDraft1": 0, "UnitDraft2": 0, "UnitDraft3": 0, "Honor": 10}})");
  search();
  const auto first = raid();
  const int32_t gold = PlayerInfo::Pd().gold(), cost = std::stoi(read("Button_ChangeEnemy/Text_Cost"));
  tap("Button_ChangeEnemy");
  waitUntil([&] { return raid() && raid() != first && sees("Text_PlunderPlayerName"); }, "another opponent");
  EXPECT_EQ(PlayerInfo::Pd().gold(), gold - cost);

  // x2 is the highest speed of this player. The next tap only explains how to get a higher one.
  const auto tapThrough = [this](std::initializer_list<std::pair<const char*, float>> speeds) {
    for (const auto& [label, timeScale] : speeds) {
      tap("Button_Accelerate");
      EXPECT_EQ(read("Button_Accelerate/Text"), label);
      EXPECT_EQ(World::current().clock.timeScale(), timeScale);
    }
  };
  tapThrough({{"x2", 1.5f}, {"x2", 1.5f}, {"x1", 1}});

  tap("Button_Exit");
  EXPECT_EQ(message(), "撤退: 现在撤退，拿到星才算胜利，没有星按失败计算。确定撤退吗？ [取消] [确定]");
  tap("确定");
  waitFor("Panel_BattleResultUI");
  EXPECT_FALSE(raid()->IsBattleWin);
  const auto lost = [this] { return read("Gain_1/Text_Count"); };
  waitUntil([&] { return lost() == "-10"; }, "the loss of all 10 honour, but not more");
  // Meanwhile, another player has raided the city.
  SendJsonDataToServerHelper::Instance().responseMessage(ServerJsonPackage(
      R"({"messageType": "C2S_Cost_Push", "error": 1, "data": {"mgsId": "S2C_City_Attacked", "data": [
          {"catalog": "Honor", "type": "Honor", "num": 30, "extend": "", "extend2": "", "extendinfo": null}]}})"));
  step();
  EXPECT_EQ(lost(), "-10");
  comeHome();
}

TEST_F(Raid, RaidsBeyondTheDailyLimitCostGems) {
  enterCity();
  useUpFreeRaids("ann");
  tap("Panel_PlayerMainView/Button_Attack");
  EXPECT_NE(message().find(kPrice), std::string::npos);
  tap("确定");
  waitFor("Panel_BattleMainView/Card_4");
  waitUntil([] { return raid()->IsInitOutHot; }, "the cards to stand still");
  tap("Button_StartPlunder");
  waitUntil([] { return PlayerInfo::Pd().Gem() == 40; }, "the price to be paid");
}

}  // namespace
}  // namespace Ostra
