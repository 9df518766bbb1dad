#include "Bench.h"
#include "Visit.h"
#include "fight/Fight.h"
#include "fighters/Rosters.h"
#include "ground/GroundCells.h"
#include "heroes/BuildingAddress.h"
#include "match/GameBattleHelper.h"
#include "net/messages/Battles.h"
#include "raids/PlunderScene.h"
#include "raids/Raids.h"
#include "record/LocalRecordModel.h"
#include "record/Recorder.h"
#include "replay/PlunderRecordScene.h"
#include "scenes/GameSceneManager.h"

namespace Ostra::bench {
namespace {

using GameBattle::BattleManager, GameBattle::BaseObject, GameBattle::rosters;

constexpr size_t kASide = 100;
constexpr int32_t kSteps = 180 * BattleState::kStepsASecond;
constexpr const char* kKinds[] = {"Uni_daodun", "Uni_gongshou", "Uni_qibing"};

std::string lord() {
  JsonObject city = Fight::attackers(std::vector<int32_t>(8, 60));
  city["level"] = 60;
  JsonArray soldiers;  // those whom heroes lead are loaded with the battle
  for (Json& hero : city["instances"].at(0).at("heros").as_array()) {
    const int64_t id = 1 + static_cast<int64_t>(soldiers.size());
    hero.as_object()["supportUnitIds"] = {id, 0, 0, 0, 0};
    soldiers.push_back({{"instanceId", id}, {"codeName", kKinds[soldiers.size()]}, {"level", 1}, {"isLock", 0},
        {"speciality", JsonArray()}});
    if (soldiers.size() == std::size(kKinds)) break;
  }
  city["units"] = std::move(soldiers);
  city["instances"].as_array().push_back({{"instanceId", 10000}, {"level", 10}});
  return writeJson(city);
}

// Who falls is replaced, so that as many fight from the first step to the last.
void fightOn(Visit& visit) {
  const vec2 landing = GroundCells::GameToWorldCoordinate(Fight::together().front().place);
  const vec3 gate(landing.x, GroundCells::SceneHeight(), landing.y);
  const vec3 hall = ground().MapCenter->transform.position();
  const auto fill = [](const auto& side, BaseObject::Camp camp, vec3 place) {
    for (size_t i = side.size(); i < kASide; ++i)
      BattleManager::Instance().AddSoldier(
          std::string(kKinds[i % std::size(kKinds)]) + "1", place + vec3(i % 10, 0, i / 10), camp);
  };
  while (!battleState().isBattleOver) {
    fill(rosters().Players, BaseObject::Camp::Self, gate);
    fill(rosters().DefHeroAndSoldier, BaseObject::Camp::Enemy, hall);
    visit.step();
  }
}

template <class Work>
double milliseconds(const Work& work) {
  std::vector<double> times;
  for (int i = 0; i < 9; ++i) {
    const auto begun = std::chrono::steady_clock::now();
    work();
    times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begun).count());
  }
  return median(times);
}

// A raid of three minutes, seen again without a picture.
std::vector<double> replay() {
  Visit visit(lord());
  visit.logIn();
  visit.enterCity();
  Json match;
  BuildingAddress::townHall().ask<Json>(
      C2S_Search_opponents(), Callback<const Json&>([&](const Json& found) { match = found; }));
  visit.stepUntil([&] { return !match.is_null(); }, "an opponent");
  match.as_object()["sameClanFlag"] = 1;  // the service hears nothing of fights in a clan
  Recorder& recorder = Recorder::Instance();
  recorder.Clear();
  recorder.matchJson = writeJson(match);
  const auto param = GameBattleHelper::FillBattleData_PVP<PlunderSceneParam>(BattleModeType::PVP, match);
  param->RandomSeed = 1;
  Fight([&] { visit.step(); }).begin(std::make_shared<PlunderScene>(), param);
  fightOn(visit);

  const double writing = milliseconds([&] { recorder.MakeJson(); });
  const std::string mark = std::to_string(LocalRecordModel::all().front().ReportTime);
  const double reading = milliseconds([&] { recorder.LoadLocal(mark); });
  Raids::Replay(mark);
  const auto scene = [] { return KvLib::GameSceneManager::Instance().Cur<PlunderRecordScene>(); };
  visit.stepUntil([&] { return scene() && scene()->IsInBattle; }, "the replay");
  const double begun = visit.processorTime();
  while (!battleState().isBattleOver) visit.step();
  const double steps = static_cast<double>(battleState().Frame);
  return {(visit.processorTime() - begun) / steps * kSteps, writing, reading};
}

const Set kReplay("replay", [] {
  const std::vector<double> found = Visit::apart(&replay);
  figure("replay_of_three_minutes_with_200_who_fight", found[0], "s", 3);
  figure("writing_its_record", found[1], "ms", 30);
  figure("reading_its_record", found[2], "ms", 30);
});

}  // namespace
}  // namespace Ostra::bench
