#include <map>

#include "../PlayerTest.h"
#include "Finger.h"
#include "field/BattleScene.h"
#include "match/BattleState.h"
#include "modes/StageProgress.h"
#include "modes/StageViewModel.h"
#include "modes/arena/ArenaViewModel.h"
#include "raids/RaidViewModel.h"
#include "ranks/Duels.h"
#include "rules/Days.h"
#include "state/CityPropertyValueData.h"
#include "tasks/RandomTaskData.h"

namespace Ostra {
namespace {

using std::chrono::days, std::chrono::hours, std::chrono::minutes;

class FirstWeekTest;

// A kind of battle: how the player starts it from the city, and the screen that is open again afterwards, if there is
// one.
struct PlayedBattle {
  const char* name;
  void (*go)(FirstWeekTest& player);
  const char* back = nullptr;
};

// The first week of a new player, played by touch. Between the days, the test moves the clock forward.
class FirstWeekTest : public PlayerTest {
public:
  void openMap(const char* way) {
    tap("Panel_PlayerMainView/Button_Map");
    tap(way);
  }
  void takeFirst(const std::string& screen, const char* list = "List_Offers") {
    tapFirst(screen + "/Box/" + list, "Button_Take");
  }
  template <const auto& tab>
  static void stage(FirstWeekTest& player) {
    player.openMap(tab);
    player.takeFirst("Panel_WorldMap");
  }

  // Starts the next stage of the campaign.
  static void campaign(FirstWeekTest& player) { player.openMap("Panel_WorldMap/Group_Stage/Button_Take"); }
  static void raid(FirstWeekTest& player) { player.tap("Panel_PlayerMainView/Button_Attack"); }
  static void camp(FirstWeekTest& player) {
    player.openMap("山寨");
    player.take("山贼营地");
  }
  static void expedition(FirstWeekTest& player) {
    player.openMap("远征");
    player.takeFirst("Dialog_Expedition");
  }
  static void arena(FirstWeekTest& player) {
    player.openMap("Button_Arena");
    player.tap("Panel_Arena/Button_LineUp");
    player.takeFirst("Panel_Arena", "List_Opponents");
  }
  static void drill(FirstWeekTest& player) {
    player.openMap("Button_Drill");
    player.tap("Panel_Performing/Button_LineUp");
    player.tap("Panel_Performing/Button_Take");
  }
  static void duel(FirstWeekTest& player) {
    player.tap("Panel_PlayerMainView/Button_Ranks");
    player.tap("Panel_Rank/Button_Duel");
    player.tapFirst("Panel_Duel/Box/List_Players", "Row/Button_Take");
  }
  static void cityOfTheBestPlayer(FirstWeekTest& player) {
    player.tap("Panel_PlayerMainView/Button_Ranks");
    player.tapFirst("Panel_Rank/Box/List_Players", "Row/Button_Take");
    player.tap("Panel_PlayerMainView/Button_Duel");
  }
  static void gate(FirstWeekTest& player) {
    player.tapBuilding("GateRuin");
    player.tap("修复");
    player.tap("Dialog_BuildingBattle/Button_OK");
  }

protected:
  static constexpr WallTime kMonday = rules::beginningOfWeek(2933);  // 2026-03-16
  static constexpr days kWednesday{2}, kSunday{6};
  FirstWeekTest() {
    wallTime = kMonday + hours(8);
    followGuide();
  }

  void fightAll(const std::function<void()>& end);
  void sleepUntil(days day, hours time);
  void playTheFirstStages();
  void takeABounty();
  void raidAndWatchIt();
  int32_t rankInTheDrill();

  // Returns the counters that a new day resets: the attempts that are left, and what the player has done today.
  using Limits = std::map<std::string, int32_t>;
  static Limits limits() {
    using enum BattleModeType;
    const ArenaViewModel& arena = ArenaViewModel::Instance();
    const auto isExplored = [](const DailyBonusStage& find) { return find.times > 0; };
    return {{"arena", arena.triesLeft(Arena)}, {"drill", arena.triesLeft(Preforming)}, {"duels", Duels::triesLeft()},
        {"raids", GameData::CityPropertyValueData::Instance().GetIntValue(CityPropertyValueType::DailyPvpTimes)},
        {"finds", static_cast<int32_t>(std::ranges::count_if(StageProgress::Instance().finds(), isExplored))},
        {"cities", StageProgress::Instance().expedition()}, {"boards", RandomTaskData::Instance().renewals}};
  }
};

constexpr const char kTower[] = "登云塔", kEvents[] = "奇遇", kAffairs[] = "军务", kFinds[] = "山寨";
const PlayedBattle kBattles[] = {
    {"a raid", &FirstWeekTest::raid},
    {"the campaign", &FirstWeekTest::campaign},
    {"the tower", &FirstWeekTest::stage<kTower>},
    {"an event stage", &FirstWeekTest::stage<kEvents>},
    {"the military affairs", &FirstWeekTest::stage<kAffairs>},
    {"a found level", &FirstWeekTest::stage<kFinds>, "Dialog_ExplorerUI"},
    {"a camp", &FirstWeekTest::camp, "Dialog_ExplorerUI"},
    {"an expedition", &FirstWeekTest::expedition, "Dialog_Expedition"},
    {"the arena", &FirstWeekTest::arena},
    {"the drill", &FirstWeekTest::drill},
    {"a duel", &FirstWeekTest::duel, "Panel_Duel"},
    {"the best player's city", &FirstWeekTest::cityOfTheBestPlayer, "Panel_Rank"},
    {"the enemies at the gate", &FirstWeekTest::gate},
};

void FirstWeekTest::fightAll(const std::function<void()>& end) {
  for (const PlayedBattle& kind : kBattles) {
    SCOPED_TRACE(kind.name);
    kind.go(*this);
    end();
    comeHome();
    if (!kind.back) continue;
    waitFor(kind.back);
    close(kind.back);
  }
}

// Moves the clock forward, and waits until isRested() returns true. Then checks that the player's data is the same
// after the next login.
void FirstWeekTest::sleepUntil(days day, hours time) {
  pass(std::chrono::ceil<minutes>(kMonday + day + time - wallTime));
  frames(30, 0.1);  // the client notices the new day
  step(10);
  waitUntil(&isRested, "all points to recover");
  pass(minutes(0));  // also waits for the rewards of an event that has ended
  const Json kept = playerData();
  const Limits today = limits();
  leave();
  comeBack();
  EXPECT_EQ(differences(playerData(), kept), "");
  EXPECT_EQ(limits(), today);
}

int32_t FirstWeekTest::rankInTheDrill() {
  openMap("Button_Drill");
  waitFor("Panel_Performing/Text_Place");
  pass(minutes(0));
  const int32_t place = ArenaViewModel::Instance().place(BattleModeType::Preforming);
  tap("Panel_Performing/Button_Home");
  waitFor(kLord);
  return place;
}

// Registers, plays the first battle of the tutorial, skips the lessons and wins the first five stages.
void FirstWeekTest::playTheFirstStages() {
  start();
  signUp();
  follow([] { return battleState().isBattleOver; }, "the end of the first battle");
  tap("跳过");  // the next part of the prelude
  tap("确定");
  tap("Panel_SetName/Button_OK");
  waitUntil([] { return hand().has_value(); }, "the first lesson");
  tap("Panel_PlayerGuide/Button_Skip");
  tap("Dialog_MessageUI/Button_OK");
  for (int number = 1; number <= 5; ++number) {
    // Before the first stage, the map is already open.
    if (number > 1)
      campaign(*this);
    else
      tap("Panel_WorldMap/Group_Stage/Button_Take");
    win();
    comeHome();
    EXPECT_TRUE(StageViewModel::hasPassed(fmt::format("Exp_Mission_1_Small_{}", number)));
  }
}

void FirstWeekTest::takeABounty() {
  tap("Panel_PlayerMainView/Button_Tasks");
  tapFirst("Panel_RandomTask/Box/List_Tasks", "Button_Take");
  close("Panel_RandomTask");
}

void FirstWeekTest::raidAndWatchIt() {
  raid(*this);
  win();
  tap("Panel_BattleResultUI/Button_Replay");
  waitUntil([] { return battleState().isReplay && battleState().isBattleOver; }, "the end of the replay");
  comeHome();
}

TEST_F(FirstWeekTest, PlayerLosesAndWinsEachKindOfBattle) {
  playTheFirstStages();
  pass(minutes(0));
  Limits fresh = limits();
  fresh["duels"] = 5;  // duels are still locked now, but later the player has five attempts per day
  leave();
  // Changes the player's data, as if the player had reached level 9 in the meantime.
  const JsonArray hall{{{"instanceId", 10000}, {"level", 2}}};
  local().player("player1001", writeJson(warrior({{"level", 9}, {"exp", 5000}, {"instances", hall}})));
  pass(days(1));
  comeBack();

  takeABounty();
  fightAll([this] { lose(); });
  Limits fought{{"arena", 4}, {"drill", 4}, {"duels", 3}, {"raids", 1}, {"finds", 1}, {"cities", 0}, {"boards", 1}};
  EXPECT_EQ(limits(), fought);
  sleepUntil(kWednesday, hours(8));
  EXPECT_EQ(limits(), fresh);
  fightAll([this] { win(); });
  fought["cities"] = 1;
  fought["boards"] = 0;
  EXPECT_EQ(limits(), fought);
  raidAndWatchIt();

  const auto isTowerClimbed = [] { return StageViewModel::hasPassed("Tower_1"); };
  sleepUntil(kSunday, hours(21));
  const int32_t place = rankInTheDrill();
  pass(hours(1));  // the next season has begun
  EXPECT_GT(rankInTheDrill(), place);
  EXPECT_TRUE(isTowerClimbed());
  sleepUntil(kSunday + days(1), hours(8));
  EXPECT_FALSE(isTowerClimbed());
  stage<kTower>(*this);
  win();
  comeHome();
  EXPECT_TRUE(isTowerClimbed());
}

// The player gets the reward, but the new day and the new week begin without progress.
TEST_F(FirstWeekTest, BattlesOverMidnightLeaveTheNewWeekUntouched) {
  followGuide(false);
  const JsonArray hall{{{"instanceId", 10000}, {"level", 2}}};
  enterCity(writeJson(warrior({{"level", 9}, {"exp", 5000}, {"gem", 200}, {"instances", hall}})));
  const Limits fresh = limits();
  for (const PlayedBattle& kind : kBattles) {
    SCOPED_TRACE(kind.name);
    const WallTime midnight = rules::beginningOfWeek(rules::weekOf(wallTime) + 1);
    pass(std::chrono::floor<minutes>(midnight - wallTime) - minutes(2));
    frames(30, 0.1);
    waitUntil(&isRested, "all points to recover");
    kind.go(*this);
    attack();
    pass(minutes(3));
    beatEverybody();
    waitFor("Panel_BattleResultUI");
    pass(minutes(0));
    EXPECT_TRUE(battle()->IsBattleWin);
    EXPECT_FALSE(RaidViewModel::outcome().gains.empty());
    comeHome();
    if (kind.back) {
      waitFor(kind.back);
      close(kind.back);
    }
    pass(minutes(0));
    const Json kept = playerData();
    EXPECT_EQ(limits(), fresh);
    EXPECT_FALSE(StageViewModel::hasPassed("Tower_1"));
    EXPECT_FALSE(StageViewModel::hasPrizes());
    leave();
    ASSERT_EQ(goOn(), kInTheGame);
    EXPECT_EQ(differences(playerData(), kept), "");
    EXPECT_EQ(limits(), fresh);
  }
}

}  // namespace
}  // namespace Ostra
