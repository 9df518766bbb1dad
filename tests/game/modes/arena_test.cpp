#include "../BattleTest.h"
#include "Finger.h"
#include "account/PlayerInfo.h"
#include "camera/CameraMove.h"
#include "canvas/Text.h"
#include "core/ClientData.h"
#include "field/BattleManager.h"
#include "fighters/BattleUnits.h"
#include "ground/Ground.h"
#include "heroes/PerformingData.h"
#include "heroes/PlayerHeroData.h"
#include "match/BattleState.h"
#include "modes/arena/ArenaListModel.h"
#include "modes/arena/ArenaScene.h"
#include "modes/arena/ArenaViewModel.h"
#include "modes/arena/PerformingHelper.h"
#include "objects/ObjectSearch.h"
#include "overlays/Panel_BloodControllerFollowObject.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "panels/InternalHeroPos.h"
#include "panels/LineupEditor.h"
#include "rules/Days.h"
#include "scenes/GameSceneManager.h"
#include "town/PlayerScene.h"

namespace Ostra {
namespace {

class ArenaTest : public BattleTest {
protected:
  ArenaTest() : BattleTest({{"level", 9}, {"exp", 5000}}) {}  // level 9 is enough for the arena and the drill

  static std::shared_ptr<ArenaScene> arena() { return KvLib::GameSceneManager::Instance().Cur<ArenaScene>(); }

  void enter(const std::string& button) {
    tap("Panel_PlayerMainView/Button_Map");
    tap("Panel_WorldMap/" + button);
  }
};

TEST_F(ArenaTest, ArenaVictoryImprovesTheRank) {
  constexpr auto kMode = BattleModeType::Arena;
  enterCity();
  enter("Button_Arena");
  tap("Panel_Arena/Button_LineUp");
  const ArenaViewModel& offers = ArenaViewModel::Instance();
  const int32_t place = offers.place(kMode), tries = offers.triesLeft(kMode);
  waitFor("Panel_Arena/Text_Place");
  const auto lists = [this] { return local().count("/server/1/jsonp/XqUserCenterDwr/getRankLadder"); };
  const int before = lists();
  ArenaViewModel::Instance().challenge(kMode, 1);  // as if a battle of others had changed the ranks
  waitFor("名次变了，请重新选择对手");
  waitUntil([&] { return lists() > before; }, "the new list");
  EXPECT_EQ(offers.triesLeft(kMode), tries);
  tapFirst("Panel_Arena/Box/List_Opponents", "Button_Take");
  waitFor("Panel_BattleMainView/Card_1");
  waitUntil([] { return arena()->IsInBattle; }, "the fight");
  const vec3 own = ground().OutSideMapCenter + vec3(5, 0, 7);
  Finger().click(vec2(CameraMove::Instance()->GetCamera()->worldToScreen(own)));
  step(100);
  EXPECT_FALSE(GameBattle::battleUnits().Players.empty());
  for (int i = 0; i < 6000 && !battleState().isBattleOver; ++i) step();
  const bool isWin = arena()->IsBattleWin;
  comeHome();
  EXPECT_EQ(offers.triesLeft(kMode), tries - 1);
  EXPECT_EQ(offers.place(kMode) < place, isWin);
}

// The only hero on the field dies, while others wait in reserve. Then all enemies die, as if by a late attack of the
// dead hero.
TEST_F(ArenaTest, VictoryWithoutALivingHeroOnTheFieldImprovesTheRank) {
  enterCity();
  GameData::ClientData::Instance().AutoBattleSettings(false);  // one tap deploys one hero
  enter("Button_Arena");
  tap("Panel_Arena/Button_LineUp");
  const int32_t place = ArenaViewModel::Instance().place(BattleModeType::Arena);
  tapFirst("Panel_Arena/Box/List_Opponents", "Button_Take");
  waitUntil([] { return arena() && arena()->IsInBattle; }, "the fight");
  const vec3 own = ground().OutSideMapCenter + vec3(5, 0, 7);
  Finger().click(vec2(CameraMove::Instance()->GetCamera()->worldToScreen(own)));
  const auto& onField = GameBattle::battleUnits().Players;
  waitUntil([&] { return onField.size() == 1; }, "a hero on the field");
  step(60);  // the service rejects a battle that is won at once
  onField.front()->Kill();
  waitUntil([&] { return onField.empty(); }, "the death of the hero");
  EXPECT_FALSE(battleState().isBattleOver);
  GameBattle::BattleManager::Instance().KillAllEnemy();
  waitFor("Panel_BattleResultUI");
  EXPECT_TRUE(arena()->IsBattleWin);
  EXPECT_EQ(battleState().BattleStar, 1);
  comeHome();
  EXPECT_LT(ArenaViewModel::Instance().place(BattleModeType::Arena), place);
}

TEST_F(ArenaTest, LevelAboveAHeroAndCombatPowerAreUpdated) {
  enterCity();
  for (const auto& [button, screen] :
      {std::pair("Button_Arena", "Panel_Arena"), {"Button_Drill", "Panel_Performing"}}) {
    SCOPED_TRACE(screen);
    enter(button);
    tap(std::string(screen) + "/Button_LineUp");
    const auto first = [] { return findComponent<LineupEditor>()->HeroPos.front(); };
    waitUntil([&] { return first()->heroModel && first()->heroModel->HaveBloodUI(); }, "the levels above the heroes");
    const auto shown = [&] {
      return Panel_BloodControllerScript::Instance()->GetBloodUIByObj(first()->heroModel->object())->Text_Lv->text;
    };
    const std::string own = std::string(screen) + "/Text_Own", before = shown(), power = read(own);
    GameData::PlayerHeroData::Instance().ChangeLevel(first()->heroBuildData->AssociateHeroKey, 5);
    EXPECT_NE(shown(), before);
    EXPECT_NE(read(own), power);
    tap(std::string(screen) + "/Button_Home");
    waitFor(kLord);
  }
}

TEST(ArenaOpponents, OpponentsHaveHigherAndLowerRanksThanThePlayer) {
  std::vector<ArenaListModel> ladder(1000);
  for (size_t i = 0; i < ladder.size(); ++i) ladder[i].Index = static_cast<int32_t>(i) + 1;
  const std::pair<int32_t, std::vector<int32_t>> cases[] = {
      {1, {2, 64, 126, 188, 251}}, {350, {175, 281, 387, 493, 600}}, {1001, {500, 625, 750, 875, 1000}}};
  for (const auto& [own, expected] : cases) {
    std::vector<int32_t> places;
    for (const ArenaListModel& opponent : ArenaListModel::opponents(ladder, own)) places.push_back(opponent.Index);
    EXPECT_EQ(places, expected) << own;
  }
}

// In a drill, the heroes are on the field from the beginning.
TEST_F(ArenaTest, DrillRequiresAllowedHeroes) {
  constexpr auto kMode = BattleModeType::Preforming;
  enterCity(R"({"attackLineup": {"lineupHeros": [], "spells": []}})");
  enter("Button_Drill");
  waitFor("Panel_Performing/Text_Place");
  const ArenaViewModel& offers = ArenaViewModel::Instance();
  EXPECT_NE(offers.missing(kMode), "");
  tap("Panel_Performing/Button_LineUp");
  EXPECT_EQ(offers.missing(kMode), "");
  std::vector<std::string>& barred = GameData::PerformingData::Instance().LimitCareers;
  // Simulates a season in which no hero of the lineup is allowed.
  const std::vector<std::string> now = std::exchange(barred, {"1", "2", "3", "4", "5"});
  EXPECT_EQ(offers.missing(kMode), "有英雄本周不能参加，换人或一键上阵");
  barred = now;
  const int32_t place = offers.place(kMode);
  const int32_t tries = offers.triesLeft(kMode);
  tap("Panel_Performing/Button_Take");
  waitFor("00:02");                                            // the battle begins in two seconds
  EXPECT_FALSE(sees("Panel_BattleMainView/Text_AutoBattle"));  // there are no heroes to deploy
  waitUntil([] { return arena()->IsInBattle; }, "the fight");
  EXPECT_EQ(GameBattle::battleUnits().Players.size(), 5u);
  for (const auto* const side : {&GameBattle::battleUnits().Players, &GameBattle::battleUnits().OutBattleEnemeys})
    for (const Ref<GameBattle::Fighter>& hero : *side)
      EXPECT_TRUE(Panel_BloodControllerScript::Instance()->GetBloodUIByObj(hero->object())->Group_Hp->active());
  beatEverybody();
  const auto hasRisen = [&] { return offers.place(kMode) < place; };
  waitUntil(hasRisen, "a better rank");
  EXPECT_EQ(read("Panel_BattleResultUI/Text_Hint"), fmt::format("名次：{} → {}", place, offers.place(kMode)));
  tap("Panel_BattleResultUI/Button_OK");
  waitFor("连胜1场");  // the player is back at the drill
  EXPECT_EQ(offers.triesLeft(kMode), tries - 1);
}

// The lineup of the last season has a hero that the new season forbids. The client sends the lineup after each change,
// so the service must accept it even while the hero is still there.
TEST_F(ArenaTest, ServiceAcceptsEachChangeOfTheDrillLineup) {
  constexpr int32_t kFreePlace = 6, kTiechui = 2;
  constexpr std::chrono::days kWeek(7);
  PerformingHelper& lineup = PerformingHelper::Instance();
  const auto places = [&] {
    std::string all;
    for (const GameData::LineupHero& hero : lineup.HeroFormList())
      all += fmt::format("{} in {}, ", hero.heroId, hero.attackIndex);
    return all;
  };
  // In each second week, the drill forbids the career of the hero Tiechui.
  if (rules::weekOf(wallTime) % 2 == 0) std::atomic_ref(wallTime).store(wallTime + kWeek);
  enterCity();
  enter("Button_Drill");
  tap("Panel_Performing/Button_LineUp");
  if (!GameData::LineupData::Instance().IsInLineup(PerformingHelper::battleLineupType, kTiechui))
    lineup.HeroReplace(kTiechui, lineup.HeroFormList().back().heroId, 0);
  ASSERT_TRUE(lineup.isReady());
  pass(kWeek);
  waitUntil([&] { return !lineup.isReady(); }, "the new season");

  const auto first = lineup.HeroFormList();
  lineup.HeroReplace(first[0].heroId, -1, kFreePlace);
  lineup.HeroReplace(first[1].heroId, first[2].heroId, first[2].attackIndex);
  EXPECT_FALSE(lineup.isReady());
  for (const GameData::LineupHero& old : lineup.HeroFormList())
    if (!lineup.isReady())
      lineup.HeroReplace(lineup.heroesFor(old.attackIndex).front()->GUID, old.heroId, old.attackIndex);
  EXPECT_TRUE(lineup.isReady());
  const std::string chosen = places();
  tap("Panel_Performing/Button_Home");
  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  enter("Button_Drill");
  waitFor("Panel_Performing/Text_Place");
  EXPECT_EQ(places(), chosen);
}

// The next season has other rules and a new opponent, so the player must see them first.
TEST_F(ArenaTest, DrillAsksForTheNewSeasonBeforeABattle) {
  enterCity();
  enter("Button_Drill");
  tap("Panel_Performing/Button_LineUp");
  const vec2 button = aim([] { return findObject("Button_Take"); }, "the opponent");
  const GameData::PerformingData& drill = GameData::PerformingData::Instance();
  const int asked = local().count("C2S_ArenaRank_Get_Info");
  std::atomic_ref(wallTime).store(wallTime + std::chrono::seconds(drill.secondsLeft() + 2));
  Finger().click(button);
  waitUntil([&] { return drill.secondsLeft() > 0; }, "the new season");
  EXPECT_GT(local().count("C2S_ArenaRank_Get_Info"), asked);
  EXPECT_EQ(local().count("C2S_Battle_Begin"), 0);
}

TEST_F(ArenaTest, ExtraDrillAttemptCostsGems) {
  enterCity();
  enter("Button_Drill");
  waitFor("Panel_Performing/Button_Take");
  local().player("ann", R"({"arenaRank": {"attackTimes": 5, "buyCount": 0}})");  // all attempts of today are used
  GameData::PerformingData::Instance().AttackCount = 5;
  ArenaViewModel::Instance().OnChange();
  const int32_t gems = PlayerInfo::Pd().Gem();
  tap("增加次数");
  EXPECT_EQ(message(), "演武: 今天的次数用完了。花费20钻石，再挑战一次？ [取消] [确定]");
  tap("确定");
  waitUntil([&] { return PlayerInfo::Pd().Gem() == gems - 20; }, "the price to be paid");
  EXPECT_EQ(ArenaViewModel::Instance().triesLeft(BattleModeType::Preforming), 1);
}

// Each attempt counts as soon as the battle begins. It isn't refunded if the player leaves after more than a minute.
TEST_F(ArenaTest, AttemptIsUsedWhenTheBattleBegins) {
  enterCity();
  for (const auto& [mode, button, list] : {std::tuple(BattleModeType::Arena, "Button_Arena", "Panel_Arena"),
           std::tuple(BattleModeType::Preforming, "Button_Drill", "Panel_Performing")}) {
    SCOPED_TRACE(list);
    const ArenaViewModel& offers = ArenaViewModel::Instance();
    enter(button);
    tap(std::string(list) + "/Button_LineUp");
    const int32_t tries = offers.triesLeft(mode);
    tapFirst(std::string(list) + "/Box/List_Opponents", "Button_Take");
    waitUntil([] { return arena() && arena()->IsInBattle; }, "the fight");
    pass(std::chrono::minutes(2));
    PlayerScene::ChangeToBattleScene(mode);
    waitFor(std::string(list) + "/Button_Home");
    EXPECT_EQ(offers.triesLeft(mode), tries - 1);
    tap(std::string(list) + "/Button_Home");
    waitFor(kLord);
    EXPECT_EQ(offers.triesLeft(mode), tries - 1);
  }
}

}  // namespace
}  // namespace Ostra
