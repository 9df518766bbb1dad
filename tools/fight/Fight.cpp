#include "fight/Fight.h"

#include <chrono>
#include <set>
#include <thread>

#include "abilities/Ability.h"
#include "abilities/UnitManager.h"
#include "fighters/BattleUnits.h"
#include "fighters/FighterAttacks.h"
#include "ground/GridQueries.h"
#include "heroes/BattleSkillData.h"
#include "heroes/HeroData.h"
#include "match/BattleData.h"
#include "match/BattleState.h"
#include "match/GameBattleHelper.h"
#include "record/Recorder.h"
#include "replay/PlunderRecordScene.h"
#include "scenes/GameSceneManager.h"
#include "state/LocalGameData.h"
#include "tables/ExcelData.h"
#include "tables/heroTableItem.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

using GameBattle::BattleData, GameBattle::BattleManager;

std::vector<std::string> Fight::heroes() {
  std::vector<std::string> ids;
  for (const heroTableItem& row : ExcelData::GetheroDic()) ids.emplace_back(row.ListID);
  return ids;
}

JsonObject Fight::attackers(
    const std::vector<int32_t>& levels, size_t firstKind, const std::vector<std::string>& kinds) {
  constexpr int kTavern = 10002;
  JsonArray heroes, lineup;
  for (int64_t id = 1; const int32_t level : levels) {
    heroes.push_back({{"instanceId", id}, {"codeName", kinds.at(firstKind++ % kinds.size())}, {"level", level}});
    lineup.push_back({{"heroId", id}, {"attackIndex", id}, {"pos", {{"x", 0}, {"y", 0}}}});
    ++id;
  }
  return {{"instances", JsonArray{{{"instanceId", kTavern}, {"heros", heroes}}}},
      {"attackLineup", {{"lineupHeros", lineup}, {"spells", JsonArray()}}}};
}

JsonObject Fight::airship() { return {{"codename", "FeiTing"}, {"level", 1}, {"pos", {{"x", 33}, {"y", 10}}}}; }

void Fight::step() {
  step_();
  // A conversation would stop the battle until the player taps it.
  if (screens().IsShow("Panel_Conversation")) screens().Close("Panel_Conversation");
}

void Fight::wait(const std::function<bool()>& isSo, const char* what) {
  using Clock = std::chrono::steady_clock;
  const Clock::time_point end = Clock::now() + std::chrono::minutes(1);
  while (!isSo()) {
    if (Clock::now() > end) throw Error("Waited more than a minute for {}", what);
    step();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));  // other threads load resources meanwhile
  }
}

void Fight::begin(std::shared_ptr<BattleScene> scene, std::shared_ptr<BattleSceneParam> param, bool isByHand) {
  using enum BattleHeroSkillTypeAutoType;
  GameData::AutoSkillData::Instance().SetBattleAllAutoSkill(
      isByHand ? BATTLE_HERO_SKILL_TYPE_AUTO_NO : BATTLE_HERO_SKILL_TYPE_AUTO_ALL);
  auto& scenes = KvLib::GameSceneManager::Instance();
  scenes.LoadScene2(scene, {}, {}, std::move(param));
  wait([&] { return scenes.CurScene() == scene && scene->IsInitOutHot; }, "the battle's scene");
  BattleManager::Instance().StartBattle();
  wait([&] { return scene->IsInBattle; }, "the start of the battle");
}

void Fight::replay(const Json& match) {
  Recorder::Instance().OnRecorderStart();
  const auto scene = std::make_shared<PlunderRecordScene>();
  KvLib::GameSceneManager::Instance().LoadScene2(
      scene, {}, {}, GameBattleHelper::FillBattleData_PVP<BattleSceneParam>(BattleModeType::Record, match));
  wait([&] { return scene->IsInBattle; }, "the replay");
}

void Fight::play(const std::vector<Deployment>& deployments) {
  const auto scene = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
  const auto& heroes = BattleData::Instance().Attacker->BattleHeroDatas;
  for (int32_t last = -1; !battleState().isBattleOver;) {  // a frame can run no step or several steps
    const int32_t now = battleState().Frame;
    for (const Deployment& drop : deployments)
      if (drop.step > last && drop.step <= now && scene->CanDropUnit()) {
        const vec2 place = GridQueries::GameToWorldCoordinate(drop.place);
        scene->dropUnit(
            {place.x, GridQueries::SceneHeight(), place.y}, std::to_string(heroes.at(drop.hero).HeroData->GUID));
      }
    last = now;
    useTactics();
    castByHand();
    step();
  }
}

// Casts the skills that heroes don't cast by themselves, as a player would. If a skill waits for its target area,
// confirms the area first. Sometimes stops a skill that has begun.
void Fight::castByHand() {
  constexpr int32_t kStepsBetweenStops = 100;
  if (!battleState().IsInBattle || battleState().isReplay) return;
  for (const Ref<GameBattle::Fighter>& hero : GameBattle::BattleUnits::List(GameBattle::battleUnits().Players)) {
    const auto skill = hero && hero->ObjType == GameBattle::BaseObject::Kind::Hero ? hero->ActiveATKAbility : nullptr;
    if (!skill || skill->IsAutoCast) continue;
    if (skill->IsRuning() && battleState().Frame % kStepsBetweenStops == 0) hero->combat->CancelSkill();
    if (skill->IsSelectingArea()) return skill->CheckSelectArea();
    if (skill->IsCD() && !skill->IsRuning() && !hero->combat->IsManualSkill()) hero->combat->CastSkill();
  }
}

// --- Tactics.

namespace {

using GameLib::KvUnit::Ability, GameLib::KvUnit::Unit, GameLib::KvUnit::UnitManager;

// Moves the target area of the tactic to the unit around which it reaches the most targets, and confirms the area.
void aim(Ability& tactic) {
  const Unit& caster = *tactic.SrcUnit;
  vec3& place = tactic.SelectArea->Position;
  vec3 best = place;
  size_t most = 0;
  for (const Ref<Unit>& unit : std::vector(caster.Scene->SceneUnits())) {
    if (!unit) continue;
    place = unit->transform().position();
    const size_t reached =
        UnitManager::GetSceneUnits(caster, tactic.AbilityCamp, tactic.AbilityUnitType, "", tactic.SelectArea.get())
            .size();
    if (reached <= most) continue;
    most = reached;
    best = place;
  }
  place = best;
  tactic.CheckSelectArea();
}

}  // namespace

// If a tactic waits for its target area, aims it. Otherwise taps the card of the cheapest tactic that isn't running, as
// soon as it can be paid.
void Fight::useTactics() {
  if (!battleState().IsInBattle || battleState().isReplay) return;  // a replay runs by itself
  std::set<std::string> striking;
  for (const Ref<GameBattle::Fighter>& caster : GameBattle::battleUnits().Spells) {
    if (!caster || !caster->ActiveATKAbility) continue;
    if (caster->ActiveATKAbility->IsSelectingArea()) return aim(*caster->ActiveATKAbility);
    if (caster->ActiveATKAbility->IsRuning()) striking.insert(caster->listID);
  }
  if (BattleManager::Instance().Battle_Touch_Type != 0) return;  // a hero's skill or a tactic is being aimed
  size_t cheapest = 0, number = 0;
  int32_t price = battleState().StrategyPoint + 1;
  for (const auto& [id, tactic] : BattleData::Instance().Attacker->BattleSkillDatas) {
    if (tactic->GetStrategyPoint() < price && !striking.contains(id)) {
      price = tactic->GetStrategyPoint();
      cheapest = number;
    }
    ++number;
  }
  if (price > battleState().StrategyPoint) return;
  if (const Ref<Object> card = findObject(fmt::format("Tactic_{}", cheapest)))
    card->component<GameButton>()->onEnableClick();
}

// --- Deployment plans.

namespace {

// Returns the cell at which all units are deployed. If heroes fight without a city, an object of the scene marks this
// cell. Otherwise it is the cell closest to the centre at which units may be deployed.
vec2 deploymentCell() {
  const auto cellOf = [](vec3 point) { return GridQueries::WorldToGameCoordinate({point.x, point.z}); };
  if (const Ref<Object> marked = findObject("OutCityPutArea")) return cellOf(marked->transform.position());
  const vec2 size(ground().Grid_X, ground().Grid_Y);
  vec2 best{0};
  for (vec2 cell{0}; cell.x < size.x; ++cell.x)
    for (cell.y = 0; cell.y < size.y; ++cell.y) {
      const vec2 point = GridQueries::GameToWorldCoordinate(cell);
      const bool isFree = GridQueries::CheckPutSoliderStatus({point.x, GridQueries::SceneHeight(), point.y}) == 0;
      if (isFree && glm::distance(cell, size / 2.f) < glm::distance(best, size / 2.f)) best = cell;
    }
  return best;
}

}  // namespace

void Fight::deployLentSoldiers() {
  const auto scene = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
  const vec2 place = GridQueries::GameToWorldCoordinate(deploymentCell());
  for (const auto& kind : BattleData::Instance().Attacker->BattleSolderDatas)
    for (int32_t i = 0; i < kind->MaxNum; ++i)
      scene->dropUnit({place.x, GridQueries::SceneHeight(), place.y}, kind->SoldierListID);
}

std::vector<Fight::Deployment> Fight::oneHeroPerStep() {
  const vec2 place = deploymentCell();
  std::vector<Deployment> deployments;
  for (size_t hero = 0; hero < BattleData::Instance().Attacker->BattleHeroDatas.size(); ++hero)
    deployments.push_back({1 + static_cast<int32_t>(hero), hero, place});
  return deployments;
}

}  // namespace Ostra
