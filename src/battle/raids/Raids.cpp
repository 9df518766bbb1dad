#include "raids/Raids.h"

#include "account/CommonMessageHandle.h"
#include "account/GameHelper.h"
#include "account/PlayerInfo.h"
#include "assets/PoolManager.h"
#include "assets/SoundManager.h"
#include "core/EventHelper.h"
#include "ground/Gates.h"
#include "heroes/BuildingAddress.h"
#include "match/BattleState.h"
#include "match/GameBattleHelper.h"
#include "net/Messages.h"
#include "net/ServerPath.h"
#include "net/messages/Battles.h"
#include "raids/FlyArrowInSneak.h"
#include "raids/PlunderScene.h"
#include "raids/Shield.h"
#include "record/BattleReportModel.h"
#include "record/Recorder.h"
#include "replay/PlunderRecordScene.h"
#include "scenes/GameSceneManager.h"
#include "town/CityWall.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

using KvLib::GameSceneManager, KvLib::UIManager;

namespace {

constexpr const char* kNoOpponents = "0";
constexpr const char *kAttacker = "exInfo", *kCity = "cityInfo";  // keys of a report

template <class Scene>
void open(std::shared_ptr<BattleSceneParam> param) {
  BattleScene::open(std::make_shared<Scene>(), std::move(param));
}

// Searches for an opponent. Excludes the opponents in CacheSearchUsers.
void search(int32_t direction) {
  BuildingAddress::townHall().send(C2S_Search_opponents{PlayerInfo::Instance().CacheSearchUsers, direction});
}

void beginSearch(int32_t direction) {
  PlayerInfo& player = PlayerInfo::Instance();
  player.CacheSearchUsers = kNoOpponents;
  player.MatchType = direction;
  search(direction);
}

void openRaid(const Json& match, BattleModeType mode) {
  Recorder::Instance().Clear();
  Recorder::Instance().matchJson = writeJson(match);
  open<PlunderScene>(GameBattleHelper::FillBattleData_PVP<PlunderSceneParam>(mode, match));
}

void receiveOpponent(const Json& match) {
  if (match.is_null()) return screens().DriftAlertName("UI_NoOpponentTips");
  Raids::StartPVPByJson(match, BattleModeType::PVP);
}

void receiveRevenge(const Json& match) {
  if (!match.is_null()) openRaid(match, BattleModeType::Revenge);
}

// Calls `start`, which starts a raid. First asks for what the raid costs the player: the shield, and a price if today's
// free raids are used up.
void startRaid(const Callback<>& start) {
  Shield::confirmAttack([start] {
    if (GameHelper::CheckPlunderTimes(start)) start();
  });
}

// Parses a JSON text inside a report. Some reports contain it with a backslash before each quote.
Json parseInner(const Json& report, std::string_view name) {
  std::string text = jsonText(report.as_object().at(name));
  try {
    return parseJson(text, name);
  } catch (const Error&) {
    std::erase(text, '\\');
    return parseJson(text, name);
  }
}

// If `work` throws, tells the player that the replay is damaged. The current scene then stays open.
template <class Work>
void reportIfDamaged(const Work& work) {
  try {
    work();
  } catch (const std::exception& error) {
    Recorder::Instance().Clear();
    Log::error("The replay can't be shown: {}", error.what());
    screens().DriftAlertName("UI_Replay_Damaged");
  }
}

}  // namespace

void Raids::Search(int32_t direction) {
  startRaid([direction] { beginSearch(direction); });
}

void Raids::SearchAgain(int32_t direction) {
  const GameSceneManager& scenes = GameSceneManager::Instance();
  if (scenes.Cur<PlunderScene>() || scenes.Cur<PlunderRecordScene>()) {
    std::string& opponents = PlayerInfo::Instance().CacheSearchUsers;
    const std::string id = std::to_string(GameBattle::BattleData::Instance().Defender->PlayerData.userId);
    opponents = opponents == kNoOpponents ? id : opponents + "," + id;
  }
  search(direction);
}

void Raids::SearchBeside(int32_t direction) { search(direction); }

void Raids::Revenge(const std::string& raidId, bool force, int32_t gems) {
  startRaid([=] { BuildingAddress::townHall().send(C2S_Revenge{raidId, force, gems}); });
}

bool Raids::IsSurprised() { return Recorder::Instance().BattleState == 1; }

void Raids::ShootAtGuards() {
  constexpr int32_t kArrows = 12;
  constexpr float kAway = 14, kApart = 0.6f, kSeconds = 0.9f, kGravity = 24, kTilt = -40;
  const Ref<ICityGate> gate = Gates::ChengmenGroup();
  const auto place = gate ? gate->GetGatePos() : std::nullopt;
  for (int32_t i = 0; place && i < kArrows; ++i) {
    const vec3 aside(0, 0, kApart * (static_cast<float>(i) - kArrows / 2.0f)),
        late(0.3f * static_cast<float>(i % 4), 0, 0);
    PoolInstantiater::Spawn("Skill/Arrow", *place)
        ->add<FlyArrowInSneak>()
        ->StartFly(*place + vec3(kAway, 0, 0) + aside + late, *place + aside + late, kSeconds, kGravity, kTilt);
  }
}

void Raids::Attack() {
  if (const auto replay = GameSceneManager::Instance().Cur<PlunderRecordScene>()) return replay->BattleStart();
  GameBattle::BattleManager::Instance().StartBattle();
}

void Raids::StartPVPByJson(const Json& match, BattleModeType mode) {
  if (const Json* const stage = member(match, "stageCodename"); stage && !jsonText(*stage).empty())
    battleHooks().leaveForStage(BattleModeType::PVEForPVP, jsonText(*stage));
  else
    openRaid(match, mode);
  SoundManager::Instance().PlayMusic("MUSIC_OBSERVE", true);
}

bool Raids::CanReplay() { return battleState().isRecorded || battleState().isReplay; }

void Raids::Replay(const std::string& rootName) {
  reportIfDamaged([&] {
    Recorder& recorder = Recorder::Instance();
    if (!rootName.empty()) recorder.LoadLocal(rootName);
    recorder.OnRecorderStart();
    const Json match = parseJson(recorder.matchJson, "the match of a record");
    if (member(match, kAttacker)) return ReplayReport(match);
    open<PlunderRecordScene>(GameBattleHelper::FillBattleData_PVP<BattleSceneParam>(BattleModeType::Record, match));
  });
}

// The service has stored the log of the raid: the texts that BattleLog sends.
void Raids::Watch(const std::string& reportId) {
  CommonMessageHandle::Instance().GetHttp(
      ServerPath::GetBattleLog({reportId}), Callback<const std::string&>([](const std::string& answer) {
        reportIfDamaged([&] {
          const Json kept = parseJson(answer, "the log of a battle");
          if (!member(kept, "city")) throw Error("The service no longer has this replay");
          Recorder& recorder = Recorder::Instance();
          recorder.Clear();
          for (const auto& [phase, isOutCity] : {std::pair("gate", true), std::pair("city", false)}) {
            std::vector<std::string> log;
            for (const Json& text : kept.as_object().at(phase).as_array()) log.push_back(jsonText(text));
            recorder.LoadServer(log, isOutCity);
          }
          // All raids break the same parts of the wall.
          recorder.GateBreakType = CityWallCompleteScript::ATTACK_GATE_TYPE_1_2_M_3_4;
          ReplayReport(kept);
        });
      }));
}

void Raids::ReplayReport(const Json& report) {
  reportIfDamaged([&] {
    Recorder& recorder = Recorder::Instance();
    recorder.OnRecorderStart();
    const Json attacker = parseInner(report, kAttacker), city = parseInner(report, kCity);
    recorder.matchJson =
        // In a report, both sides are stored as texts.
        writeJson(JsonObject{{kAttacker, writeJson(attacker)}, {kCity, writeJson(city)}});
    std::shared_ptr<BattleSceneParam> param = GameBattleHelper::FillBattleData_Report(attacker, city);
    // The log of an interrupted raid has no result. Such a raid counts as lost, and brings no loot.
    CityFightResult& result = recorder.cityResult;
    if (result.CityBattleResult == 0)
      result = {.CityOverFrame = result.CityOverFrame, .Honour = param->Defender->CityFailHonor()};
    open<PlunderRecordScene>(std::move(param));
  });
}

namespace {

void leaveCity(BattleModeType mode, const std::string& stage, const Json& json) {
  switch (mode) {
    case BattleModeType::PVP: return beginSearch(0);
    case BattleModeType::PVEForPVP: return Log::error("未实现的BattleModeType:PVEForPVP");
    case BattleModeType::Revenge: {
      const JsonObject& price = json.as_object();
      return BuildingAddress::townHall().send(
          C2S_Revenge{stage, jsonInteger<int32_t>(price.at("forceFlag")), jsonInteger<int32_t>(price.at("costGem"))});
    }
    case BattleModeType::Record: return stage.empty() ? Raids::ReplayReport(json) : Raids::Replay(stage);
    default: battleHooks().leaveForStage(mode, stage);
  }
}

}  // namespace

namespace {

void addReport(const Json& raid) {
  BattleReportModel report(raid);
  BattleReportModel::DefenceBattleReports()[report.ReportTime] = std::move(report);
}

void readReports(const Json& city) {
  BattleReportModel::DefenceBattleReports().clear();
  if (const Json* const raids = member(city, "reports"))
    for (const Json& raid : raids->as_array()) EventHelper::Do([&] { addReport(raid); });
}

}  // namespace

void Raids::start() {
  onReply<Json>("C2S_Search_opponents", &receiveOpponent);
  onReply<Json>("C2S_Revenge", &receiveRevenge);
  battleHooks().leaveCity = &leaveCity;
  battleHooks().wasRaided = &addReport;
  battleHooks().readRaids = &readReports;
  KvEventManager::Inst().AddEventHandler("BattleScene.GoToRecordScene", [](const ValueList&) {
    if (CanReplay()) Replay({});
  });
}

const MemberTable<Raids> kRaids = Members<&Raids::Search, &Raids::SearchAgain, &Raids::IsSurprised,
    &Raids::ShootAtGuards, &Raids::Attack, &Raids::Revenge, &Raids::CanReplay, &Raids::Replay, &Raids::Watch,
    &Raids::StartPVPByJson, &Raids::ReplayReport>{};

}  // namespace Ostra
