#include "fight/HeadlessClient.h"

#include <unistd.h>

#include "account/PlayerInfo.h"
#include "boot/Client.h"
#include "fight/Fight.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/LineupHelper.h"
#include "heroes/PlayerBattleSkillData.h"
#include "heroes/PlayerHeroData.h"
#include "net/messages/Battles.h"
#include "scenes/BeforInGameLoadManager.h"
#include "scenes/GameSceneManager.h"
#include "scenes/GameScenes.h"
#include "scenes/SceneHooks.h"
#include "service/Defaults.h"
#include "service/Match.h"
#include "service/WebHandlers.h"
#include "state/PlayerData.h"
#include "tables/PVP_Limit_BattleTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/heroTableItem.h"
#include "world/Files.h"
#include "world/Log.h"

namespace Ostra {

namespace {

constexpr PlayerId kPlayerId{9, 1};

// Prints errors, except for errors about the server connection: this client has no connection.
void print(const LogLine& line) {
  const bool isFault = line.kind == LogKind::Error || line.kind == LogKind::Exception;
  const auto isAbout = [&](const char* what) { return line.text.find(what) != std::string::npos; };
  if (isFault && !isAbout("NotConnected") && !isAbout("http://")) fmt::print(stderr, "{}\n", line.text);
}

}  // namespace

HeadlessClient::HeadlessClient(const ContentFolders& folders)
    : data_{std::filesystem::temp_directory_path() / fmt::format("ostra-fight-{}", getpid())},
      tables_(folders.content),
      cities_(
          tables_, parseJson(readFile(folders.content / "service/cities/new.json").value(), "a new city"), database_),
      faults_(Log::listen(Log::From::AnyThread, &print)) {
  Log::setPrinting(false);
  sceneHooks().firstScene = [] { return std::make_shared<PlainEngineScene>(OstraSceneNames::Login); };
  startClient({.data = data_.path, .package = folders.package});
  const auto& scenes = KvLib::GameSceneManager::Instance();
  stepUntil([&] { return scenes.Status() == KvLib::LoadGameSceneStatus::LoadFinished; });
  bool isReady = false;
  BeforInGameLoadManager::Instance().Load({}, [&] { isReady = true; });
  stepUntil([&] { return isReady; });
  cities_.change(kPlayerId, {{"level", 2}, {"instances", JsonArray{Fight::airship()}}});
  PlayerInfo::Instance().Login(ServerJsonPackage(writeJson(ask("1", {}))));
  stepUntil([] { return player().IsLogin(); });
}

void HeadlessClient::step(double seconds) { world_.step(seconds); }

void HeadlessClient::stepUntil(const std::function<bool()>& isSo) {
  while (!isSo()) step();
}

Json HeadlessClient::ask(std::string_view message, std::vector<std::string> parameters) {
  later_ += std::chrono::minutes(1);  // the service refuses victories soon after the start of a battle
  const JsonArray said =
      cities_.answer(kPlayerId, {std::string(message), 0, world_.clock.now() + later_, "", std::move(parameters)});
  const auto answer =
      std::ranges::find_if(said, [&](const Json& each) { return each.at("messageType").as_string() == message; });
  return answer == said.end() ? JsonObject{{"data", nullptr}} : *answer;
}

Json HeadlessClient::match(const std::vector<int32_t>& levels, int32_t luck) {
  cities_.change(kPlayerId, Fight::attackers(levels));
  // Sets the seed of the service's random numbers.
  JsonObject city = cities_.get(kPlayerId);
  city.at("secrets").as_object()["seed"] = luck;
  cities_.set(kPlayerId, city);
  return ask("C2S_Search_opponents", {"0", "0"}).at("data");
}

Json HeadlessClient::sideOf(const std::vector<std::string>& heroes, int32_t level) {
  JsonObject lineup = Fight::attackers(std::vector(heroes.size(), level));
  JsonArray& named = lineup["instances"].at(0).at("heros").as_array();
  for (size_t i = 0; i < heroes.size(); ++i) {
    JsonObject& hero = named.at(i).as_object();
    hero["codeName"] = heroes[i];
    completeHero(tables_, hero);
  }
  cities_.change(kPlayerId, lineup);
  StoredCity stored = cities_.get(kPlayerId);
  const City::Request nothing;
  City city(cities_, tables_, stored, nothing, kPlayerId.longId());
  JsonObject side = arenaSideOf(city, field::kAttackers);
  side["index"] = 1;  // the player's place in the arena ranking
  return side;
}

namespace {

// The player's tactics. Their level depends on that of the heroes against stages, and on that of the city against other
// players. Against stages, heroes of level 1 fight without tactics.
constexpr const char* kTactics[] = {"Spe_huojian", "Spe_zhiliao"};
int32_t tacticsLevel(int32_t heroLevel) { return std::min(1 + heroLevel / 10, 5); }

std::shared_ptr<std::vector<std::string>> tactics(int32_t level) {
  if (level == 1) return std::make_shared<std::vector<std::string>>();
  const auto names = std::make_shared<std::vector<std::string>>(std::begin(kTactics), std::end(kTactics));
  std::vector<std::shared_ptr<BattleSkillData>> studied;
  for (const std::string& name : *names)
    studied.push_back(std::make_shared<BattleSkillData>(name, tacticsLevel(level)));
  PlayerBattleSkillData::Instance().Load(*names, studied);
  return names;
}

}  // namespace

void HeadlessClient::wakeUp(int32_t level, const std::vector<int32_t>& heroes, int32_t luck) {
  constexpr int64_t kTownHall = 10000, kLab = 10001;
  int32_t hall = 1;
  for (const buildingsTableItem& row : tables_.get<buildingsTableItem>())
    if (row.BuildingCodenameClient == "TownHall" && row.CityLevel <= level) hall = std::max(hall, row.Level);
  JsonObject more = Fight::attackers(heroes, luck);
  more["level"] = level;
  JsonArray studied, taken;
  for (const char* const tactic : kTactics) {
    studied.push_back({{key::kCodeName, tactic}, {key::kLevel, tacticsLevel(level)}});
    taken.push_back(tactic);
  }
  listIn(more, field::kThings).push_back({{key::kId, kTownHall}, {key::kLevel, hall}});
  listIn(more, field::kThings)
      .push_back({{"instanceId", kLab}, {"codename", "TechLab"}, {"pos", {{"x", 0}, {"y", 0}}},
          {"techLabLevels", std::move(studied)}});
  groupIn(more, field::kAttackers)[key::kUsedTactics] = std::move(taken);
  const Json lineup = more[field::kAttackers];
  more[field::kArenaLineup] = lineup;
  more[field::kDrillLineup] = lineup;
  cities_.change(kPlayerId, more);
  JsonObject city = cities_.get(kPlayerId);
  city.at("secrets").as_object()["seed"] = luck;
  city.at("propertyIntValue").as_object()["Honor"] = 1;  // with honour 0 the service would offer weaker opponents
  cities_.set(kPlayerId, city);
  later_ += std::chrono::days(1);
  ask("1", {});
}

void HeadlessClient::lineUpForDrill() {
  const JsonObject city = cities_.get(kPlayerId);
  const std::vector<std::string> kinds = Fight::heroes();
  const std::vector<int32_t> levels(kinds.size(), city.at("level").to_number<int32_t>());
  cities_.change(kPlayerId, {{"instances", Fight::attackers(levels).at("instances")}});

  const Json season = ask(C2S_ArenaRank_Get_Info{});
  const auto* const terms = tables_.get<PVP_Limit_BattleTableItem>().find(jsonText(season.at("type")));
  const JsonArray& barred = season.at("heroType").as_array();
  C2S_ArenaRank_Set_Lineup lineup;
  for (int32_t id = 1; const std::string& kind : kinds) {
    const Json career(std::to_string(tables_.get<heroTableItem>().find(kind)->PVPLimitCareer));
    if (std::ssize(lineup.heroes) < terms->HeroNum && std::ranges::count(barred, career) == 0)
      lineup.heroes.push_back({id, static_cast<int32_t>(lineup.heroes.size()) + 1});
    ++id;
  }
  ask(lineup);
}

std::vector<ArenaListModel> HeadlessClient::opponents() {
  const JsonObject asked = {{"param0", std::to_string(kPlayerId.longId())}};
  const Json ladder = WebHandlers::find("getRankLadder")->answer({cities_, asked, world_.clock.now()});
  std::vector<ArenaListModel> players;
  for (const Json& player : ladder.as_array()) players.emplace_back().FillFromArena(player);
  return ArenaListModel::opponents(
      players, static_cast<int32_t>(cities_.ladder(kPlayerId.longId(), 0).placeOf(kPlayerId.longId())));
}

int32_t HeadlessClient::lineUp(int32_t count, int32_t level, int32_t firstKind) {
  const std::vector<std::string> kinds = Fight::heroes();
  std::vector<int64_t> ids;
  std::vector<std::shared_ptr<HeroData>> heroes;
  const auto lineup = std::make_shared<std::vector<GameData::LineupHero>>();
  for (int32_t i = 0; i < count; ++i) {
    const int32_t id = i + 1;
    ids.push_back(id);
    heroes.push_back(HeroDataHelper::NewHeroData(id, kinds[static_cast<size_t>(firstKind + i) % kinds.size()], level));
    lineup->push_back({.attackIndex = id, .heroId = id});
  }
  GameData::PlayerHeroData::Instance().Load(ids, heroes);
  GameData::LineupData::Instance().Load({BattleLineupType::Attack}, {{lineup, tactics(level)}});
  return LineupHelper::GetLineupBattleValue(BattleLineupType::Attack);
}

}  // namespace Ostra
