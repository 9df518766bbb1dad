#include <cstdlib>
#include <iostream>
#include <map>
#include <memory>
#include <mutex>
#include <numeric>
#include <random>
#include <set>
#include <thread>

#include "../BattleTest.h"
#include "Finger.h"
#include "account/GameHelper.h"
#include "account/PlayerInfo.h"
#include "app/OperatingSystem.h"
#include "buildings/MapRawData.h"
#include "ground/CurrentScene.h"
#include "objects/ObjectSearch.h"
#include "scenes/GameSceneManager.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {
namespace {

int numberFrom(const char* variable, int otherwise) {
  const char* const text = std::getenv(variable);
  return text ? std::atoi(text) : otherwise;
}

// A city with enough resources for every action.
constexpr const char* kCity = R"({"level": 30, "exp": 400000, "gold": 900000, "food": 900000, "gem": 90000,
    "item": {"goods": [{"type": "Ite_sneak_1", "num": 500}]},
    "recoverAtts": [{"codename": "Pnt_AP", "curPoint": 500, "maxPoint": 92, "lastRecoverMs": 0},
        {"codename": "Pnt_EP", "curPoint": 500, "maxPoint": 27, "lastRecoverMs": 0},
        {"codename": "Pnt_FP", "curPoint": 500, "maxPoint": 11, "lastRecoverMs": 0}],
    "instances": [{"instanceId": 10000, "level": 6}, {"instanceId": 10003, "level": 9}, {"instanceId": 10004, "level": 9},
        {"codename": "Work", "pos": {"x": 9, "y": 26}}]})";

// Collects the service's log lines. The service calls hear() on its own thread, until the test object is destroyed.
class ServiceLog {
public:
  void hear(const std::string& said) {
    const std::scoped_lock lock(mutex_);
    if (said.find(' ') == said.npos)
      ++answered_[said];
    else
      refused_.push_back(said);
  }
  int count(std::initializer_list<const char*> messages) {
    const std::scoped_lock lock(mutex_);
    return std::accumulate(
        messages.begin(), messages.end(), 0, [this](int sum, auto* each) { return sum + answered_[each]; });
  }
  std::vector<std::string> refused() {
    const std::scoped_lock lock(mutex_);
    return refused_;
  }

private:
  std::mutex mutex_;
  std::map<std::string, int> answered_;
  std::vector<std::string> refused_;
};

// Taps at random, like a beginner.
class RandomPlay : public BattleTest {
protected:
  struct RandomAction {
    const char* name;
    int weight;
    void (RandomPlay::*make)();
  };
  static const std::vector<RandomAction> kActions, kBattleActions;

  explicit RandomPlay(std::shared_ptr<ServiceLog> service = std::make_shared<ServiceLog>())
      : BattleTest(
            parseJson(kCity, "the city").as_object(), [service](const std::string& said) { service->hear(said); }),
        heard(std::move(service)) {}

  void doSomething() {
    const std::vector<RandomAction>& moves = isInABattle() ? kBattleActions : kActions;
    int at =
        below(std::accumulate(moves.begin(), moves.end(), 0, [](int sum, auto& move) { return sum + move.weight; }));
    const RandomAction* move = moves.data();
    while ((at -= move->weight) >= 0) ++move;
    lastActions = lastActions.substr(lastActions.size() > 300 ? lastActions.find(',') + 2 : 0) + ", " + move->name;
    (this->*move->make)();
  }

  int below(size_t end) { return std::uniform_int_distribution(0, static_cast<int>(end) - 1)(random); }
  vec2 anywhere() { return vec2(below(kScreen.x), below(kScreen.y)); }

  // --- Random touches.

  void tapAnywhere() { Finger().click(anywhere()); }
  void tapAButton() {
    if (const auto buttons = reachable(""); !buttons.empty()) Finger().click(buttons[below(buttons.size())]);
  }
  void dragAnywhere() { Finger().drag(anywhere(), anywhere()); }
  void goBack() { press(Key::Escape); }
  void loseTheConnection() { local().closeGameConnections(); }
  void passTime() {  // moves the clock forward by up to a day
    pass(std::chrono::minutes(below(24 * 60)));
    rest();
  }

  // --- Actions that random touches would reach too rarely.

  void build() {
    goHome() && touch("Button_Build") && touch("Tabs_Kind") && touch("Button_Take") && touch("CreateGroup");
  }
  void useABuilding() { goHome() && touchABuilding() && touch("BottomButtonGroup") && touch("Button_OK"); }
  void upgradeABuilding() { goHome() && touchABuilding() && touch("shengji") && touch("Button_OK"); }
  void moveABuilding() {
    if (!goHome() || !touchABuilding()) return;
    rest();
    Finger().drag(touched, touched + vec2(below(300), below(300)) - 150.f);
  }
  void changeALayout() {
    if (!goHome() || !touch("Button_Layout") || !touch("Button_Edit", kPatience)) return;
    moveABuilding();
    touch("Button_Save") && touch("Button_OK") && touch("Button_Close");
  }
  void raid() { goHome() && touch("Button_Attack"); }
  void startBattleFromMap() {  // starts a stage, a camp, the arena or the drill
    static constexpr std::string_view kArena = "Button_Arena", kDrill = "Button_Drill",
                                      kWays[] = {"Group_Stage", "Button_Tower", "Button_Events", "Button_Affairs",
                                          "Button_Camps", "Button_Expedition", "Button_Expedition", kArena, kArena,
                                          kDrill, kDrill};
    const std::string_view way = kWays[below(std::size(kWays))];
    if (!goHome() || !touch("Button_Map") || !touch(way)) return;
    if (way == kArena || way == kDrill) touch("Button_LineUp", kPatience);
    touch("Button_Take");
  }
  void duel() { goHome() && touch("Button_Ranks") && touch("Button_Duel") && touch("Button_Take", kPatience); }
  void attackBySurprise() { touch("Button_Sneak", 1) && touch("Button_Take") && touch("Button_OK"); }
  void begin() { touch("Button_StartPlunder", 1); }
  void deployHeroes() {
    touch("Rect_MSoldierSelectBar", 1);
    for (int i = 0; i < 5; ++i) tapAnywhere();
  }
  void watch() {
    for (int frame = 0; frame < 1800 && isInABattle() && reachable("Button_OK").empty(); ++frame) step();
  }
  void leaveABattle() {  // also leaves a replay, because a paused replay never ends
    if (isInABattle())
      (touch("Button_Exit", 1) && touch("Button_OK")) || touch("Button_Return", 1) || touch("Button_Home", 1) ||
          touch("Button_Close", 1);
  }
  static bool isInABattle() { return CurrentScene::IsBattleScene(); }

  static bool isVisiting() { return PlayerInfo::Pd().IsLogin() && !PlayerInfo::Instance().IsMyCity(); }

  bool goHome() {
    if (isVisiting()) touch("Button_Home", 1);
    while (isInTheGame() && !reachable("Button_Close").empty()) touch("Button_Close");
    return isInTheGame();
  }

  // Returns the middles of all buttons that can be touched and that have this name, or are below an object with this
  // name. An empty name finds all buttons.
  static std::vector<vec2> reachable(std::string_view name) {
    const auto isNamed = [name](const Ref<GameButton>& button) {
      for (Ref<Object> each = &button->object(); each; each = each->parent())
        if (name.empty() || each->name == name) return true;
      return false;
    };
    std::vector<vec2> places;
    for (const Ref<GameButton>& button : findComponents<GameButton>())
      if (isNamed(button) && isReached(button->object())) places.push_back(Finger::middleOf(button->object()));
    return places;
  }
  // Taps a button with this name, or below an object with this name, as soon as one can be touched. Returns false if
  // none can be touched after `patience` attempts.
  bool touch(std::string_view name, int patience = 4) {
    for (int i = 0; i < patience && PlayerInfo::Pd().IsLogin(); ++i) {
      rest();
      const std::vector<vec2> places = reachable(name);
      if (places.empty()) continue;
      Finger().click(places[below(places.size())]);
      return true;
    }
    return false;
  }
  bool touchABuilding() {
    const auto& city = PlayerInfo::Instance().MapRawData();
    const auto all = city ? city->GetBuildingDatas() : std::vector<MapRawData::Building>();
    for (int i = 0; i < 20 && !all.empty(); ++i) {
      const MapRawData::Building& building = all[below(all.size())];
      touched = pixelOf({building->PosX + 1, building->PosY + 1});
      if (touched != glm::clamp(touched, vec2(0), kScreen)) continue;
      Finger().click(touched);
      return true;
    }
    return false;
  }
  void rest() { step(10); }

  // --- Limits and state.

  static constexpr vec2 kScreen{1136, 640};
  static constexpr int kPatience = 20;  // attempts to touch a button of a scene that is still loading
  // If the player hasn't returned to the city after this many actions, the test waits until a way back appears. Usually
  // random actions find it much sooner.
  static constexpr int kMaxActionsAway = 600;
  std::mt19937 random;
  std::string lastActions;
  vec2 touched{0};
  const std::shared_ptr<ServiceLog> heard;
};

const std::vector<RandomPlay::RandomAction> RandomPlay::kActions = {
    {"a tap anywhere", 20, &RandomPlay::tapAnywhere},
    {"a tap on a button", 30, &RandomPlay::tapAButton},
    {"a drag", 8, &RandomPlay::dragAnywhere},
    {"the back key", 2, &RandomPlay::goBack},
    {"a new building", 10, &RandomPlay::build},
    {"a building's menu", 12, &RandomPlay::useABuilding},
    {"an upgrade", 8, &RandomPlay::upgradeABuilding},
    {"a moved building", 15, &RandomPlay::moveABuilding},
    {"a raid", 12, &RandomPlay::raid},
    {"a battle from the map", 24, &RandomPlay::startBattleFromMap},
    {"a duel", 6, &RandomPlay::duel},
    {"a layout", 5, &RandomPlay::changeALayout},
    {"a break of up to a day", 2, &RandomPlay::passTime},
    {"a lost connection", 2, &RandomPlay::loseTheConnection},
};
const std::vector<RandomPlay::RandomAction> RandomPlay::kBattleActions = {
    {"a tap anywhere", 6, &RandomPlay::tapAnywhere},
    {"a tap on a button", 20, &RandomPlay::tapAButton},
    {"a drag", 3, &RandomPlay::dragAnywhere},
    {"the back key", 1, &RandomPlay::goBack},
    {"a surprise attack", 15, &RandomPlay::attackBySurprise},
    {"the start of the attack", 10, &RandomPlay::begin},
    {"deployed heroes", 20, &RandomPlay::deployHeroes},
    {"watching the fight", 10, &RandomPlay::watch},
    {"a retreat", 2, &RandomPlay::leaveABattle},
    {"a break of up to a day", 1, &RandomPlay::passTime},
    {"a lost connection", 1, &RandomPlay::loseTheConnection},
};

// The environment variable OSTRA_SEED sets the seed of the random actions. OSTRA_MINUTES sets the length of the test in
// minutes of game time.
TEST_F(RandomPlay, RandomActionsNeverTrapThePlayer) {
  const int seed = numberFrom("OSTRA_SEED", 1), minutes = numberFrom("OSTRA_MINUTES", 5);
  random.seed(seed);
  haveRole();
  start();
  const FrameClock& clock = World::current().clock;
  const auto enter = [&] {
    while (!isInTheGame() && !isInABattle() && goOn() != kInTheGame && !isInTheGame()) tap("Button_OK");
  };
  std::set<std::string> unassignedHooks;             // log lines about hooks to which no function is assigned
  int actionsAway = 0;                               // actions since the player was last in the city
  for (double played = 0; played < minutes * 60;) {  // the time of the login doesn't count
    SCOPED_TRACE(fmt::format("Game {}, after{}", seed, lastActions));
    enter();
    const double begin = clock.exactUnscaledTime();
    doSomething();
    for (int frame = below(30); frame > 0; --frame) step();
    played += clock.exactUnscaledTime() - begin;
    service<OperatingSystem>().quitting = false;  // a random tap may have confirmed the question whether to quit
    // These two errors are expected, because the test closes connections and interrupts Goto.
    while (log.take("SocketError:") || log.take("当前正在跳转中")) {
    }
    ASSERT_THAT(log.faults(), testing::IsEmpty());
    for (const LogLine& line : log.lines())
      if (line.text.starts_with("No function is assigned to the hook")) unassignedHooks.insert(line.text);
    log.clear();
    actionsAway = isInTheGame() ? 0 : actionsAway + 1;
    if (actionsAway == kMaxActionsAway) waitUntil([this] { return isInTheGame(); }, "a way back to the city");
  }

  const auto waitForLastAnswers = [this] {
    for (int frame = 0; frame < 90; ++frame) {
      step();
      std::this_thread::sleep_for(std::chrono::milliseconds(5));  // the service answers in real time
    }
  };
  const auto comeBack = [&] {
    const auto hasSettled = [] {
      return KvLib::GameSceneManager::Instance().Status() != KvLib::LoadGameSceneStatus::Loading;
    };
    do {  // repeated, because a late answer of the service may start another battle
      waitUntil(hasSettled, "the scene to load");
      waitUntil(
          [&] {
            leaveABattle();
            if (isInABattle()) touch("Button_OK", 1);  // closes the result
            if (isVisiting()) touch("Button_Home", 1);
            return !isInABattle() && !isVisiting();
          },
          fmt::format("the way home from a battle of kind {} after{}",
              static_cast<int>(KvLib::GameSceneManager::Instance().CurSceneType()), lastActions));
      enter();
      waitUntil(hasSettled, "the city");
      waitForLastAnswers();
    } while (isInABattle() || !hasSettled());
  };
  const auto leaveAndComeBack = [&] {
    GameHelper::LogoutAndReloadLoginScene();
    waitFor("Panel_LoginWindow");
    comeBack();
  };
  comeBack();
  // If a layout is being edited or a message is open, logs in again. The following checks must start in the city.
  if (sees(kLayouts) || sees("Dialog_MessageUI")) leaveAndComeBack();
  goHome();
  if (sees("Panel_InternalView")) tap("Panel_InternalView/Button_Back");
  pass(std::chrono::hours(24));
  waitUntil(&isRested, "all work to end and all points to recover");
  pass(std::chrono::minutes(0));
  waitForLastAnswers();
  const Json kept = playerData();
  leaveAndComeBack();
  EXPECT_EQ(differences(playerData(), kept), "");
  while (log.take("SocketError:")) {
  }

  // If the device sleeps during a login, the login arrives too late and the service refuses it.
  EXPECT_THAT(heard->refused(), testing::Each(testing::HasSubstr("didn't ask for the game server's address")));
  EXPECT_THAT(unassignedHooks, testing::Each(testing::HasSubstr("reminders")));  // a desktop shows no reminders
  const std::pair<const char*, int> kDone[] = {{"built", heard->count({"C2S_Building_Create", "C2S_Building_Decos"})},
      {"moved", heard->count({"C2S_Building_Move", "C2S_Building_Decos_Move"})},
      {"upgraded", heard->count({"C2S_Building_Upgrade"})}, {"collected", heard->count({"C2S_Collect_Resource"})},
      {"saved layouts", heard->count({"C2S_Save_Building_LineUp"})}, {"raids", heard->count({"C2S_Search_opponents"})},
      {"stages",
          heard->count({"C2S_PVE_Result", "C2S_PVE_Level_Result", "C2S_PVE_Event_Result", "C2S_Explore_Event_End"})},
      {"expeditions", heard->count({"C2S_Expedition_Attack_Result"})},
      {"arena", heard->count({"C2S_Arena_Battle_Result"})}, {"drills", heard->count({"C2S_ArenaRank_Battle_Result"})},
      {"duels", heard->count({"C2S_BattleCityPvp_Result", "C2S_UserBattle_Attack_Result"})},
      {"surprises", heard->count({"C2S_Sneak_Raid"})}};
  std::cout << fmt::format("Game {}, {} minutes:", seed, minutes);
  for (const auto& [what, times] : kDone) {
    std::cout << fmt::format(" {} {}", what, times);
    EXPECT_GE(times, minutes / 120) << what;
  }
  std::cout << std::endl;
}

}  // namespace
}  // namespace Ostra
