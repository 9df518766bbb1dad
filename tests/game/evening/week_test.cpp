#include "../PlayerTest.h"
#include "Finger.h"
#include "field/BattleScene.h"
#include "match/BattleState.h"
#include "modes/StageOffers.h"
#include "modes/StageProgress.h"
#include "modes/arena/ArenaOffers.h"
#include "ranks/Duels.h"
#include "rules/Days.h"
#include "state/CityPropertyValueData.h"

namespace Ostra {
namespace {

using std::chrono::days, std::chrono::hours, std::chrono::minutes;

class Week;

// A kind of battle: how the player gets there from his city, and the screen that he finds again afterwards.
struct Kind {
  const char* name;
  void (*go)(Week& player);
  const char* back = nullptr;
};

// What a new player does in his first week, by finger. The clock moves on while he sleeps.
class Week : public PlayerTest {
public:
  void openMap(const char* way) {
    tap("Panel_PlayerMainView/Button_Map");
    tap(way);
  }
  void takeFirst(const std::string& screen, const char* list = "List_Offers") {
    tapFirst(screen + "/Box/" + list, "Button_Take");
  }
  template <const auto& tab>
  static void stage(Week& player) {
    player.openMap(tab);
    player.takeFirst("Panel_WorldMap");
  }

  static void raid(Week& player) { player.tap("Panel_PlayerMainView/Button_Attack"); }
  static void camp(Week& player) {
    player.openMap("山寨");
    player.take("山贼营地");
  }
  static void expedition(Week& player) {
    player.openMap("远征");
    player.takeFirst("Dialog_Expedition");
  }
  static void arena(Week& player) {
    player.openMap("Button_Arena");
    player.tap("Panel_Arena/Button_LineUp");
    player.takeFirst("Panel_Arena", "List_Opponents");
  }
  static void drill(Week& player) {
    player.openMap("Button_Drill");
    player.tap("Panel_Performing/Button_LineUp");
    player.tap("Panel_Performing/Button_Take");
  }
  static void duel(Week& player) {
    player.tap("Panel_PlayerMainView/Button_Ranks");
    player.tap("Panel_Rank/Button_Duel");
    player.tapFirst("Panel_Duel/Box/List_Players", "Row/Button_Take");
  }
  static void cityOfTheBest(Week& player) {
    player.tap("Panel_PlayerMainView/Button_Ranks");
    const char* const best = "Panel_Rank/Box/List_Players/Content/Cell/Row/Button_Take";
    const auto visit = [&] {  // the list may still change
      if (player.sees(best)) Finger().click(best);
      return player.isInReach("Panel_PlayerMainView/Button_Duel");
    };
    player.waitUntil(visit, "the city of the best");
    player.tap("Panel_PlayerMainView/Button_Duel");
  }
  static void gate(Week& player) {
    player.tapBuilding("GateRuin");
    player.tap("修复");
    player.tap("Dialog_BuildingBattle/Button_OK");
  }

protected:
  static constexpr WallTime kMonday = rules::beginningOfWeek(2933);  // 2026-03-16
  static constexpr days kWednesday{2}, kSunday{6};
  Week() {
    wallTime = kMonday + hours(8);
    followGuide();
  }

  void fightAll(const std::function<void()>& end);
  void sleepUntil(days day, hours time);
  int32_t placeAtTheDrill();

  // How often he may still fight today, and what else a new day sets back.
  static std::string limits() {
    using enum BattleModeType;
    const ArenaOffers& arena = ArenaOffers::Instance();
    const StageProgress& progress = StageProgress::Instance();
    return fmt::format(
        "{} raids today; {} tries left in the arena, {} at the drill, {} duels; {} finds explored, {} cities taken",
        GameData::CityPropertyValueData::Instance().GetIntValue(CityPropertyValueType::DailyPvpTimes),
        arena.triesLeft(Arena), arena.triesLeft(Preforming), Duels::triesLeft(),
        std::ranges::count_if(progress.finds(), [](const Find& find) { return find.times > 0; }),
        progress.expedition());
  }
};

constexpr const char kCampaign[] = "战役", kTower[] = "千层塔", kEvents[] = "奇遇", kAffairs[] = "政务",
                     kFinds[] = "山寨";
const Kind kKinds[] = {
    {"a raid", &Week::raid},
    {"the campaign", &Week::stage<kCampaign>},
    {"the tower", &Week::stage<kTower>},
    {"an event", &Week::stage<kEvents>},
    {"an affair", &Week::stage<kAffairs>},
    {"a find", &Week::stage<kFinds>, "Dialog_ExplorerUI"},
    {"a camp", &Week::camp, "Dialog_ExplorerUI"},
    {"an expedition", &Week::expedition, "Dialog_Expedition"},
    {"the arena", &Week::arena},
    {"the drill", &Week::drill},
    {"a duel", &Week::duel, "Panel_Duel"},
    {"the city of the best", &Week::cityOfTheBest, "Panel_Rank"},
    {"who stands at the gate", &Week::gate},
};

void Week::fightAll(const std::function<void()>& end) {
  for (const Kind& kind : kKinds) {
    SCOPED_TRACE(kind.name);
    kind.go(*this);
    end();
    comeHome();
    if (!kind.back) continue;
    waitFor(kind.back);
    close(kind.back);
  }
}

// Until all that he waits for is there. What the client made of the new day is what the next login tells.
void Week::sleepUntil(days day, hours time) {
  pass(std::chrono::duration_cast<minutes>(kMonday + day + time - wallTime));
  waitUntil(&isRested, "his points to be there");
  const Json kept = whatHeHas();
  const std::string today = limits();
  leave();
  comeBack();
  EXPECT_EQ(differences(whatHeHas(), kept), "");
  EXPECT_EQ(limits(), today);
}

int32_t Week::placeAtTheDrill() {
  openMap("Button_Drill");
  waitFor("Panel_Performing/Text_Place");
  pass(minutes(0));
  const int32_t place = ArenaOffers::Instance().place(BattleModeType::Preforming);
  tap("Panel_Performing/Button_Home");
  waitFor(kLord);
  return place;
}

TEST_F(Week, IsLostAndWonInEveryWay) {
  start();
  signUp();
  follow([] { return battleState().isBattleOver; }, "the end of the first battle");
  tap("跳过");  // what the prelude tells next
  tap("确定");
  tap("Panel_SetName/Button_OK");
  waitUntil([] { return hand().has_value(); }, "the first lesson");
  tap("Panel_PlayerGuide/Button_Skip");  // he knows such games
  tap("Dialog_MessageUI/Button_OK");
  for (int number = 1; number <= 5; ++number) {
    if (number > 1) tap("Panel_PlayerMainView/Button_Map");  // at first it is open
    takeFirst("Panel_WorldMap");
    win();
    comeHome();
    EXPECT_TRUE(StageOffers::hasPassed(fmt::format("Exp_Mission_1_Small_{}", number)));
  }
  pass(minutes(0));
  const std::string fresh = limits();
  leave();
  local().player("player1001", writeJson(warrior({{"level", 9}, {"exp", 5000}})));  // he plays on into the night
  pass(days(1));
  comeBack();

  constexpr const char* kFought = "1 raids today; 4 tries left in the arena, 4 at the drill, 3 duels; 1 finds explored";
  fightAll([this] { lose(); });
  EXPECT_EQ(limits(), kFought + std::string(", 0 cities taken"));
  sleepUntil(kWednesday, hours(8));
  EXPECT_EQ(limits(), fresh);
  fightAll([this] { win(); });
  EXPECT_EQ(limits(), kFought + std::string(", 1 cities taken"));

  const auto isTowerClimbed = [] { return StageOffers::hasPassed("Tower_1"); };
  sleepUntil(kSunday, hours(21));
  const int32_t place = placeAtTheDrill();
  pass(hours(1));  // another season
  EXPECT_GT(placeAtTheDrill(), place);
  EXPECT_TRUE(isTowerClimbed());
  sleepUntil(kSunday + days(1), hours(8));
  EXPECT_FALSE(isTowerClimbed());
  stage<kTower>(*this);
  win();
  comeHome();
  EXPECT_TRUE(isTowerClimbed());
}

}  // namespace
}  // namespace Ostra
