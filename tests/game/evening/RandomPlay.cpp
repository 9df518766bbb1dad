#include "RandomPlay.h"

#include <cstdlib>
#include <numeric>
#include <regex>
#include <set>
#include <thread>

#include "Finger.h"
#include "account/GameHelper.h"
#include "account/PlayerInfo.h"
#include "app/OperatingSystem.h"
#include "buildings/MapRawData.h"
#include "canvas/Text.h"
#include "ground/CurrentScene.h"
#include "net/SendHeartMessageManager.h"
#include "objects/ObjectSearch.h"
#include "rules/Days.h"
#include "scenes/GameSceneManager.h"
#include "tables/TimeHelper.h"
#include "town/BuildingBuilder.h"
#include "ui/widgets/GameButton.h"
#include "world/Files.h"

namespace Ostra {

using namespace std::chrono_literals;
using std::chrono::milliseconds;

namespace {

constexpr vec2 kScreen{1136, 640};
constexpr int kFramesWithoutClicks = 9;       // a click blocks all buttons for 0.3 s
constexpr int kAttemptsWhileLoading = 20;     // attempts to touch a button of a scene that is still loading
constexpr int kMostLogins = 5;                // number of logins in a row that may fail
constexpr milliseconds kAnswerTime{4};        // real time that the service takes to answer an impatient player
constexpr int kRequestsShown = 10;            // number of requests in the report of a refusal
constexpr size_t kLongestRequestShown = 300;  // characters
// If the player hasn't returned to the city after this many actions, the test fails, unless the game returns there by
// itself. Usually random actions find a way back much sooner.
constexpr int kMaxActionsAway = 600;

// Lines of the service's log.
constexpr const char *kRaidBegins = "A bot raids an absent player", *kRaidEnds = "The bot's raid has ended";

int numberFrom(const char* variable, int otherwise) {
  const char* const text = std::getenv(variable);
  return text ? std::atoi(text) : otherwise;
}

bool isInABattle() { return CurrentScene::IsBattleScene(); }
bool isVisiting() { return PlayerInfo::Pd().IsLogin() && !PlayerInfo::Instance().IsMyCity(); }
bool hasSettled() { return KvLib::GameSceneManager::Instance().Status() != KvLib::LoadGameSceneStatus::Loading; }

std::vector<MapRawData::Building> buildings() {
  const auto& city = PlayerInfo::Instance().MapRawData();
  return city ? city->GetBuildingDatas() : std::vector<MapRawData::Building>();
}

// Returns when the work on a building ends.
WallTime endOfWork(const MapRawData::Building& building, WallTime now) {
  return now + std::chrono::duration_cast<WallTime::duration>(building->GetLeftBuildTime(now));
}

// Adds all times in `data` to `times`.
void findTimes(const Json& data, std::vector<WallTime>& times) {
  // Numbers in this range are times in ms since 1970. Larger ones are ids.
  constexpr int64_t kFirstTime = 1'000'000'000'000, kLastTime = 10 * kFirstTime;
  if (const JsonArray* const list = data.if_array())
    for (const Json& each : *list) findTimes(each, times);
  if (const JsonObject* const object = data.if_object())
    for (const auto& each : *object) findTimes(each.value(), times);
  if (data.is_int64() && data.get_int64() >= kFirstTime && data.get_int64() < kLastTime)
    times.push_back(WallTime(milliseconds(data.get_int64())));
}

// Returns the duration in a text such as "限时1小时15分"; 0: there is none. The texts of longer durations are rounded
// down.
std::chrono::seconds durationIn(const std::string& text) {
  static const std::regex kDuration("(\\d+)(天|小时|分|秒)");
  static const std::map<std::string, std::chrono::seconds> kUnits = {
      {"天", std::chrono::days(1)}, {"小时", std::chrono::hours(1)}, {"分", std::chrono::minutes(1)}, {"秒", 1s}};
  std::chrono::seconds sum{0};
  for (std::sregex_iterator part(text.begin(), text.end(), kDuration); part != std::sregex_iterator(); ++part)
    sum += std::stoi(part->str(1)) * kUnits.at(part->str(2));
  return sum;
}

}  // namespace

// --- What the service says.

void ServiceLog::hear(const std::string& line) {
  const std::scoped_lock lock(mutex_);
  // The line of an accepted request is only its type.
  if (line.find(' ') == line.npos || line == kRaidBegins || line == kRaidEnds)
    ++answered_[line];
  else
    refused_.push_back(line);
}

int ServiceLog::count(const std::vector<const char*>& messages) {
  const std::scoped_lock lock(mutex_);
  return std::accumulate(
      messages.begin(), messages.end(), 0, [this](int sum, auto* each) { return sum + answered_[each]; });
}

std::vector<std::string> ServiceLog::takeRefused() {
  const std::scoped_lock lock(mutex_);
  return std::exchange(refused_, {});
}

// Reports all refusals since the last call, with the newest requests.
void RandomPlay::expectNoRefusal() {
  for (const std::string& refusal : service_->takeRefused()) {
    // If the device sleeps during a login, the login arrives too late and the service refuses it.
    if (refusal.find("didn't ask for the game server's address") != refusal.npos) continue;
    std::string asked;
    const std::vector<JsonObject> requests = local().requests();
    int left = kRequestsShown;
    for (auto each = requests.rbegin(); each != requests.rend() && left > 0; ++each) {
      const Json* const message = each->if_contains("message");
      if (!message || *message == "C2S_PING" || *message == "C2S_Get_Point_Count") continue;
      asked = "\n  " + writeJson(*each).substr(0, kLongestRequestShown) + asked;
      --left;
    }
    ADD_FAILURE() << refusal << asked;
  }
}

void RandomPlay::checkFaults() {
  // These two errors are expected: the test closes connections, and starts a Goto before the last one has ended.
  while (log.take("SocketError:") || log.take("当前正在跳转中")) {
  }
  EXPECT_THAT(log.faults(), testing::IsEmpty());
  for (const LogLine& line : log.lines())
    if (line.text.starts_with("No function is assigned to the hook"))
      EXPECT_THAT(line.text, testing::HasSubstr("reminders"));  // a desktop shows no reminders
  log.clear();
  expectNoRefusal();
}

std::vector<std::pair<const char*, int>> RandomPlay::done() const {
  static const std::vector<std::pair<const char*, std::vector<const char*>>> kRequests = {
      {"built", {"C2S_Building_Create", "C2S_Building_Decos"}},
      {"moved", {"C2S_Building_Move", "C2S_Building_Decos_Move"}},
      {"upgraded", {"C2S_Building_Upgrade"}},
      {"collected", {"C2S_Collect_Resource"}},
      {"saved layouts", {"C2S_Save_Building_LineUp"}},
      {"raids", {"C2S_Search_opponents"}},
      {"stages", {"C2S_PVE_Result", "C2S_PVE_Level_Result", "C2S_PVE_Event_Result", "C2S_Explore_Event_End"}},
      {"expeditions", {"C2S_Expedition_Attack_Result"}},
      {"arena", {"C2S_Arena_Battle_Result"}},
      {"drills", {"C2S_ArenaRank_Battle_Result"}},
      {"duels", {"C2S_BattleCityPvp_Result", "C2S_UserBattle_Attack_Result"}},
      {"surprises", {"C2S_Sneak_Raid"}},
      {"raids while away", {kRaidEnds}},
      {"revenges", {"C2S_Revenge"}},
  };
  std::vector<std::pair<const char*, int>> all;
  for (const auto& [what, messages] : kRequests) all.emplace_back(what, service_->count(messages));
  return all;
}

// --- The course of a game.

RandomPlay::RandomPlay(std::shared_ptr<ServiceLog> service)
    : PlayerTest([service](const std::string& line) { service->hear(line); },
          std::filesystem::canonical("/proc/self/exe").parent_path() / "fight"),
      service_(std::move(service)) {}

void RandomPlay::play(const Game& game) {
  game_ = game;
  game_.seed = numberFrom("OSTRA_SEED", game.seed);
  game_.minutes = numberFrom("OSTRA_MINUTES", game.minutes);
  random_.seed(game_.seed);

  const Json cities = parseJson(readFile("tests/game/evening/cities.json").value(), "cities.json");
  const JsonObject& city = cities.at(game.city).as_object();
  haveRole();
  if (!city.empty()) local().player("ann", writeJson(warrior(city)));
  if (!game_.isPatient) {
    local().add(JsonObject{{"when", {{"message", "C2S_*"}}}, {"but", {{"wait", kAnswerTime.count()}}}});
    longestFrameOfWaiting = static_cast<int>(kAnswerTime.count()) / 2;
    isHasty = true;
  }
  start();

  const FrameClock& clock = World::current().clock;
  int actionsAway = 0;                                     // actions since the player was last in the city
  for (double played = 0; played < game_.minutes * 60;) {  // the time of the login doesn't count
    SCOPED_TRACE(fmt::format("Game {}, after{}", game_.seed, lastActions_));
    enter();
    const double begin = clock.exactUnscaledTime();
    doSomething();
    for (int frame = below(30); frame > 0; --frame) step();
    played += clock.exactUnscaledTime() - begin;
    service<OperatingSystem>().quitting = false;  // a random tap may have confirmed the question whether to quit
    checkFaults();
    actionsAway = isInTheGame() ? 0 : actionsAway + 1;
    if (actionsAway == kMaxActionsAway)
      waitUntil([this] { return isInTheGame(); }, fmt::format("a way back to the city after{}", lastActions_));
  }
  game_.isPatient = true;  // from now on, another hasty tap could start a battle
  comeBack();
  expectSameDataAfterLogin();
  checkFaults();

  fmt::print("City '{}', game {}, {} minutes:", game_.city, game_.seed, game_.minutes);
  for (const auto& [what, times] : done()) fmt::print(" {} {}", what, times);
  fmt::print("\n");
}

void RandomPlay::doSomething() {
  const std::vector<Action>& actions = isInABattle() ? kBattleActions : kActions;
  const auto weightOf = [this](const Action& each) {
    return game_.isPatient ? each.weightIfPatient : each.weightIfImpatient;
  };
  int left = below(
      std::accumulate(actions.begin(), actions.end(), 0, [&](int sum, auto& each) { return sum + weightOf(each); }));
  const Action* action = actions.data();
  while ((left -= weightOf(*action)) >= 0) ++action;
  lastActions_ = lastActions_.substr(lastActions_.size() > 300 ? lastActions_.find(',') + 2 : 0) + ", " + action->name;
  (this->*action->make)();
}

void RandomPlay::enter() {
  for (int i = 0; !isInTheGame() && !isInABattle(); ++i) {
    const std::string message = goOn();
    if (message == kInTheGame || isInTheGame()) return;
    if (i == kMostLogins) throw Error("The player can't enter the city: {}", message);
    tap("Button_OK");
  }
}

void RandomPlay::waitForLastAnswers() {
  for (int frame = 0; frame < 90; ++frame) {
    step();
    std::this_thread::sleep_for(milliseconds(5));  // the service answers in real time
  }
}

void RandomPlay::comeBack() {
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
            static_cast<int>(KvLib::GameSceneManager::Instance().CurSceneType()), lastActions_));
    enter();
    waitUntil(hasSettled, "the city");
    waitForLastAnswers();
  } while (isInABattle() || !hasSettled());
}

void RandomPlay::leaveAndComeBack() {
  GameHelper::LogoutAndReloadLoginScene();
  waitFor("Panel_LoginWindow");
  comeBack();
}

void RandomPlay::expectSameDataAfterLogin() {
  waitUntil([this] { return goHome(); }, "the city");
  SendHeartMessageManager::Instance().sendHeart();  // if the connection is lost, the client shows a message now
  waitForLastAnswers();
  // An open message may say that the connection is lost. Then the client's data may be outdated.
  if (sees("Dialog_MessageUI")) leaveAndComeBack();
  if (sees("Panel_InternalView")) tap("Panel_InternalView/Button_Back");
  waitUntil(
      [this] { return service_->count({kRaidBegins}) == service_->count({kRaidEnds}); }, "the end of a bot's raid");
  pass(std::chrono::hours(24));
  waitUntil(&isRested, "all work to end and all points to recover");
  pass(std::chrono::minutes(0));
  waitForLastAnswers();
  const Json before = playerData();
  // A raid would change the city during the login. Bots don't raid new players.
  local().player("ann", writeJson(JsonObject{{"createTime", TimeHelper::DateTimeToJavaLongTime(wallTime)}}));
  leaveAndComeBack();
  EXPECT_EQ(differences(playerData(), before), "");
}

// --- Random touches.

vec2 RandomPlay::anywhere() { return vec2(below(kScreen.x), below(kScreen.y)); }
void RandomPlay::tapAnywhere() { Finger().click(anywhere()); }
void RandomPlay::tapAButton() {
  if (const auto buttons = reachable(""); !buttons.empty()) tapOneOf(buttons);
}
void RandomPlay::dragAnywhere() { Finger().drag(anywhere(), anywhere()); }
void RandomPlay::goBack() { press(Key::Escape); }
void RandomPlay::loseTheConnection() { local().closeGameConnections(); }
void RandomPlay::passTime() {  // moves the clock forward by up to a day
  pass(std::chrono::minutes(below(24 * 60)));
  rest();
}

// --- Impatience.

// Clicks one of the buttons with this name, if there are any.
void RandomPlay::click(std::string_view name) {
  if (const auto buttons = reachable(name); !buttons.empty())
    Finger().click(Finger::middleOf(*buttons[below(buttons.size())]));
}

// Taps one of these buttons. Half of the time, an impatient player chooses the button that was tapped least often. So
// the player also finds what is rarely offered, for example to sell or to dismiss something.
void RandomPlay::tapOneOf(const std::vector<Ref<Object>>& buttons) {
  Ref<Object> button = buttons[below(buttons.size())];
  if (!game_.isPatient && below(2))
    for (const Ref<Object>& other : buttons)
      if (taps_[other->path()] < taps_[button->path()]) button = other;
  ++taps_[button->path()];
  way_.push_back([this, name = button->name] { return touch(name, 2); });
  tapAt(Finger::middleOf(*button));
}

// Taps here. An impatient player sometimes waits until something is about to end first, and sometimes taps the same
// button or other buttons again before the answer is there, or two buttons with two fingers.
void RandomPlay::tapAt(vec2 place) {
  if (game_.isPatient) return Finger().click(place);
  if (below(10) == 0) {
    if (below(2))
      waitForAnEnd();
    else
      waitForACountdown();
  }
  if (below(20) == 0) {
    const auto others = reachable("");
    return clickTogether(place, others.empty() ? place : Finger::middleOf(*others[below(others.size())]));
  }
  Finger().click(place);
  switch (below(5)) {
    case 0:  // the same button
      for (int i = below(12); i > 0; --i) {
        step(below(2 * kFramesWithoutClicks));
        Finger().click(place);
      }
      break;
    case 1:  // other buttons
      for (int i = 0; i < 2; ++i) {
        step(kFramesWithoutClicks);
        click("");
      }
      break;
  }
}

// Chooses something that ends within two days, such as work, a chest or the day, and moves the clock close to its end.
void RandomPlay::waitForAnEnd() {
  if (!PlayerInfo::Pd().IsLogin()) return;
  std::vector<WallTime> ends{rules::midnight(rules::dayOf(wallTime) + 1)};
  findTimes(local().city("ann"), ends);
  for (const MapRawData::Building& building : buildings())
    if (building->is_Creating) ends.push_back(endOfWork(building, wallTime));
  std::erase_if(ends, [this](WallTime end) {
    return end < wallTime + std::chrono::seconds(2) || end > wallTime + std::chrono::days(2);
  });
  if (!ends.empty()) moveClockCloseTo(ends[below(ends.size())]);
}

// Chooses a countdown on the screen, and moves the clock close to its end.
void RandomPlay::waitForACountdown() {
  std::vector<Ref<Text>> countdowns;
  for (const Ref<Text>& text : findComponents<Text>())
    if (text->object().activeInTree() && durationIn(text->text) > 2s) countdowns.push_back(text);
  if (countdowns.empty()) return;
  const Ref<Text> countdown = countdowns[below(countdowns.size())];
  // A countdown of days shows no minutes, and one of hours no seconds. So its end is only known after some steps.
  for (std::chrono::seconds left = durationIn(countdown->text); left > 0s && countdown;
      left = durationIn(countdown->text)) {
    if (left < 1min) return moveClockCloseTo(wallTime + left);
    moveClock(wallTime + left - 2s);
    step(45);  // the screens update their countdowns once per second
    if (!countdown || durationIn(countdown->text) >= left) return;  // it was the duration of an offer
  }
}

// Moves the clock to a moment between 1.5 s before and 0.5 s after this time.
void RandomPlay::moveClockCloseTo(WallTime end) {
  moveClock(end + milliseconds(below(2000) - 1500));
  lastActions_ += " (at an end)";
}

void RandomPlay::moveClock(WallTime to) {
  pass(0min);  // waits for the answers to all requests
  std::atomic_ref(wallTime).store(std::max(to, wallTime));
}

// Opens the menu of a building at work, and taps its buttons shortly before or after the end of the work.
void RandomPlay::actAtTheEndOfWork() {
  if (!goHome() || !BuildingBuilder::Instance()) return;
  for (const MapRawData::Building& building : buildings()) {
    if (!building->is_Creating || !building->buildingInfo || below(2)) continue;
    const WallTime end = endOfWork(building, wallTime);
    BuildingBuilder::Instance()->SelectBuilding(building->buildingInfo);
    const bool isAsked = below(2) && touch("BottomButtonGroup");
    rest();
    if (end > wallTime) moveClockCloseTo(end);
    touch(isAsked ? "Button_OK" : "BottomButtonGroup") && touch("Button_OK", 2);
    return;
  }
}

// Opens a screen of a building and taps the buttons in it.
void RandomPlay::exploreABuilding() {
  static constexpr const char* kWithScreens[] = {
      "Draft", "Work", "Altar", "TechLab", "Market", "TrainHero", "Tower", "FeiTing", "ClanBld", "Shenqi", "TownHall"};
  const auto& city = PlayerInfo::Instance().MapRawData();
  if (!goHome() || !city || !BuildingBuilder::Instance()) return;
  const char* const name = kWithScreens[below(std::size(kWithScreens))];
  lastActions_ += fmt::format(" ({})", name);
  way_.push_back([name] {
    const MapRawData::Building again = PlayerInfo::Instance().MapRawData()->GetBuildingDataByBuildCodeName(name);
    if (again && again->buildingInfo) BuildingBuilder::Instance()->SelectBuilding(again->buildingInfo);
    return again && again->buildingInfo;
  });
  if (way_.back()() && touch("BottomButtonGroup")) explore();
}

void RandomPlay::exploreTheMenu() {
  if (goHome()) explore();
}

// Leaves the screens, does something else, and returns to the same screens on the same way.
void RandomPlay::returnToAScreen() {
  if (!goHome()) return;
  const auto way = lastWay_;
  if (below(2))
    exploreABuilding();
  else
    exploreTheMenu();
  if (!goHome()) return;
  for (const auto& goOn : way)
    if (!PlayerInfo::Pd().IsLogin() || !goOn()) break;
  explore();
}

// Logs out for so long that a bot may raid the city, and looks at the reports afterwards.
void RandomPlay::stayAway() {
  GameHelper::LogoutAndReloadLoginScene();
  waitFor("Panel_LoginWindow");
  pass(std::chrono::hours(24 + below(48)));
  comeBack();
  readReports();
}

void RandomPlay::readReports() {
  goHome() && touch("Button_Reports") && touch(below(2) ? "Button_Revenge" : "Button_Take");
}

void RandomPlay::explore() {
  for (int i = below(15); i > 0 && PlayerInfo::Pd().IsLogin(); --i) {
    rest();
    const auto offers = reachable(below(2) ? "Button_Take" : "Button_OK");
    if (!offers.empty() && below(4))
      tapOneOf(offers);
    else
      tapAButton();
  }
}

// Leaves or looks for another opponent, and tries a surprise attack before the answer is there.
void RandomPlay::attackWhileLeaving() {
  if (!touch(below(2) ? "Button_Exit" : "Button_ChangeEnemy", 1)) return;
  for (const char* const next : {"Button_Sneak", "Button_Take"}) {
    step(kFramesWithoutClicks);
    click(next);
  }
}

// --- Actions that random touches would reach too rarely.

void RandomPlay::build() {
  goHome() && touch("Button_Build") && touch("Tabs_Kind") && touch("Button_Take") && touch("CreateGroup");
}
void RandomPlay::useABuilding() { goHome() && touchABuilding() && touch("BottomButtonGroup") && touch("Button_OK"); }
void RandomPlay::upgradeABuilding() { goHome() && touchABuilding() && touch("shengji") && touch("Button_OK"); }
void RandomPlay::moveABuilding() {
  if (goHome()) dragABuilding();
}
void RandomPlay::dragABuilding() {
  if (!touchABuilding()) return;
  rest();
  Finger().drag(touched_, touched_ + vec2(below(300), below(300)) - 150.f);
}
void RandomPlay::changeALayout() {
  if (!goHome() || !touch("Button_Layout") || !touch("Button_Edit", kAttemptsWhileLoading)) return;
  dragABuilding();
  touch("Button_Save") && touch("Button_OK") && touch("Button_Close");
}
void RandomPlay::raid() { goHome() && touch("Button_Attack"); }
void RandomPlay::startBattleFromMap() {  // chooses a kind of battle, such as a stage or the arena
  static constexpr std::string_view kArena = "Button_Arena", kDrill = "Button_Drill",
                                    kWays[] = {"Group_Stage", "Button_Tower", "Button_Events", "Button_Affairs",
                                        "Button_Camps", "Button_Expedition", "Button_Expedition", kArena, kArena,
                                        kDrill, kDrill};
  const std::string_view way = kWays[below(std::size(kWays))];
  if (!goHome() || !touch("Button_Map") || !touch(way)) return;
  if (way == kArena || way == kDrill) touch("Button_LineUp", kAttemptsWhileLoading);
  touch("Button_Take");
}
void RandomPlay::duel() {
  goHome() && touch("Button_Ranks") && touch("Button_Duel") && touch("Button_Take", kAttemptsWhileLoading);
}
void RandomPlay::attackBySurprise() { touch("Button_Sneak", 1) && touch("Button_Take") && touch("Button_OK"); }
void RandomPlay::begin() { touch("Button_StartPlunder", 1); }
void RandomPlay::deployHeroes() {
  touch("Rect_MSoldierSelectBar", 1);
  for (int i = 0; i < 5; ++i) tapAnywhere();
}
void RandomPlay::watch() {
  for (int frame = 0; frame < 1800 && isInABattle() && reachable("Button_OK").empty(); ++frame) step();
}
void RandomPlay::leaveABattle() {  // also leaves a replay, because a paused replay never ends
  if (isInABattle())
    (touch("Button_Exit", 1) && touch("Button_OK")) || touch("Button_Return", 1) || touch("Button_Home", 1) ||
        touch("Button_Close", 1);
}

void RandomPlay::leaveTheLayoutEditor() {
  for (int i = 0; i < kAttemptsWhileLoading && sees(kLayouts); ++i)
    if (!touch("Button_OK", 1) && !touch("Button_Close", 1) && !touch("Button_Cancel", 1))
      tapAnywhere();  // if the editor is hidden, this shows it again
}

bool RandomPlay::goHome() {
  if (!way_.empty()) lastWay_ = way_;
  if (isVisiting()) touch("Button_Home", 1);
  leaveTheLayoutEditor();
  while (isInTheGame() && !reachable("Button_Close").empty()) touch("Button_Close");
  way_.clear();
  return isInTheGame();
}

// Returns all buttons that can be touched and that have this name, or are below an object with this name. An empty name
// finds all buttons.
std::vector<Ref<Object>> RandomPlay::reachable(std::string_view name) {
  const auto isNamed = [name](const Ref<GameButton>& button) {
    for (Ref<Object> each = &button->object(); each; each = each->parent())
      if (name.empty() || each->name == name) return true;
    return false;
  };
  std::vector<Ref<Object>> found;
  for (const Ref<GameButton>& button : findComponents<GameButton>())
    if (isNamed(button) && isReached(button->object())) found.emplace_back(&button->object());
  return found;
}

// Taps a button with this name, or below an object with this name, as soon as one can be touched. Returns false if none
// can be touched after `patience` attempts, or if the player is logged out.
bool RandomPlay::touch(std::string_view name, int patience) {
  for (int i = 0; i < patience && PlayerInfo::Pd().IsLogin(); ++i) {
    rest();
    const auto buttons = reachable(name);
    if (buttons.empty()) continue;
    tapOneOf(buttons);
    return true;
  }
  return false;
}

bool RandomPlay::touchABuilding() {
  const auto all = buildings();
  for (int i = 0; i < 20 && !all.empty(); ++i) {
    const MapRawData::Building& building = all[below(all.size())];
    touched_ = pixelOf({building->PosX + 1, building->PosY + 1});
    if (touched_ != glm::clamp(touched_, vec2(0), kScreen)) continue;
    Finger().click(touched_);
    return true;
  }
  return false;
}

const std::vector<RandomPlay::Action> RandomPlay::kActions = {
    {"a tap anywhere", 20, 5, &RandomPlay::tapAnywhere},
    {"a tap on a button", 30, 30, &RandomPlay::tapAButton},
    {"a drag", 8, 2, &RandomPlay::dragAnywhere},
    {"the back key", 2, 2, &RandomPlay::goBack},
    {"a building's screen", 0, 40, &RandomPlay::exploreABuilding},
    {"a tap at the end of work", 0, 15, &RandomPlay::actAtTheEndOfWork},
    {"the menu", 0, 30, &RandomPlay::exploreTheMenu},
    {"a return to a screen", 0, 15, &RandomPlay::returnToAScreen},
    {"a new building", 10, 10, &RandomPlay::build},
    {"a building's menu", 12, 12, &RandomPlay::useABuilding},
    {"an upgrade", 8, 8, &RandomPlay::upgradeABuilding},
    {"a moved building", 15, 4, &RandomPlay::moveABuilding},
    {"a raid", 12, 4, &RandomPlay::raid},
    {"a battle from the map", 24, 8, &RandomPlay::startBattleFromMap},
    {"a duel", 6, 3, &RandomPlay::duel},
    {"a layout", 5, 2, &RandomPlay::changeALayout},
    {"the reports", 2, 4, &RandomPlay::readReports},
    {"days of absence", 1, 1, &RandomPlay::stayAway},
    {"a break of up to a day", 2, 2, &RandomPlay::passTime},
    {"a lost connection", 2, 2, &RandomPlay::loseTheConnection},
};
const std::vector<RandomPlay::Action> RandomPlay::kBattleActions = {
    {"a tap anywhere", 6, 6, &RandomPlay::tapAnywhere},
    {"a tap on a button", 20, 20, &RandomPlay::tapAButton},
    {"a drag", 3, 3, &RandomPlay::dragAnywhere},
    {"the back key", 1, 1, &RandomPlay::goBack},
    {"a surprise attack", 15, 15, &RandomPlay::attackBySurprise},
    {"a surprise attack while leaving", 0, 10, &RandomPlay::attackWhileLeaving},
    {"the start of the attack", 10, 10, &RandomPlay::begin},
    {"deployed heroes", 20, 20, &RandomPlay::deployHeroes},
    {"watching the fight", 10, 2, &RandomPlay::watch},
    {"a retreat", 2, 15, &RandomPlay::leaveABattle},
    {"a break of up to a day", 1, 1, &RandomPlay::passTime},
    {"a lost connection", 1, 1, &RandomPlay::loseTheConnection},
};

}  // namespace Ostra
