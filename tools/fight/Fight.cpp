#include "fight/Fight.h"

#include <chrono>
#include <thread>

#include "fighters/Arms.h"
#include "ground/GameSceneHelper.h"
#include "heroes/HeroData.h"
#include "hud/BattleSkillManager.h"
#include "match/BattleData.h"
#include "match/BattleState.h"
#include "scenes/GameSceneManager.h"
#include "state/LocalGameData.h"
#include "ui/UIManager.h"

namespace Ostra {

using GameBattle::BattleData, GameBattle::BattleManager;

JsonObject Fight::attackers(const std::vector<int32_t>& levels) {
  constexpr int kTavern = 10002;
  JsonArray heroes, lineup;
  for (int64_t id = 1; const int32_t level : levels) {
    heroes.push_back({{"instanceId", id}, {"codeName", kHeroes[id - 1]}, {"level", level}});
    lineup.push_back({{"heroId", id}, {"attackIndex", id}, {"pos", {{"x", 0}, {"y", 0}}}});
    ++id;
  }
  return {{"instances", JsonArray{{{"instanceId", kTavern}, {"heros", heroes}}}},
      {"attackLineup", {{"lineupHeros", lineup}, {"spells", JsonArray()}}}};
}

void Fight::step() {
  step_();
  auto& screens = KvLib::UIManager::Instance();
  if (screens.IsShow("Panel_Conversation")) screens.Close("Panel_Conversation");  // nobody reads it
}

void Fight::wait(const std::function<bool()>& isSo, const char* what) {
  using Clock = std::chrono::steady_clock;
  const Clock::time_point end = Clock::now() + std::chrono::minutes(1);
  while (!isSo()) {
    if (Clock::now() > end) throw Error("A fight waited in vain for {}", what);
    step();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));  // others load what it needs
  }
}

void Fight::begin(std::shared_ptr<BattleScene> scene, std::shared_ptr<BattleSceneParam> param) {
  GameData::AutoSkillData::Instance().SetBattleAllAutoSkill(
      BattleHeroSkillTypeAutoType::BATTLE_HERO_SKILL_TYPE_AUTO_ALL);
  auto& scenes = KvLib::GameSceneManager::Instance();
  scenes.LoadScene2(scene, {}, {}, std::move(param));
  wait([&] { return scenes.CurScene() == scene && scene->IsInitOutHot; }, "the field");
  BattleManager::Instance().StartBattle();
  wait([&] { return scene->IsInBattle; }, "its beginning");
}

void Fight::play(const std::vector<Drop>& drops, const std::vector<Cast>& casts) {
  const auto scene = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
  scene->Group_SceneSelector = nullptr;  // nobody aims with a finger
  const auto& heroes = BattleData::Instance().Attacker->BattleHeroDatas;
  while (!battleState().isBattleOver) {
    for (const Drop& drop : drops)
      if (drop.step == battleState().Frame && scene->CanDropUnit()) {
        const vec2 place = GameSceneHelper::GameToWorldCoordinate(drop.place);
        scene->dropUnit(
            {place.x, GameSceneHelper::SceneHeight(), place.y}, std::to_string(heroes.at(drop.hero).HeroData->GUID));
      }
    for (const Cast& cast : casts)
      if (cast.step == battleState().Frame && scene->IsInBattle)
        BattleSkillManager::spell(cast.tactic)->arms->CastSkill();
    step();
  }
}

namespace {

// The marked place where heroes fight alone, else free ground before the city.
vec2 landing() {
  const auto cellOf = [](vec3 point) { return GameSceneHelper::WorldToGameCoordinate({point.x, point.z}); };
  if (const Ref<Object> marked = findObject("OutCityPutArea")) return cellOf(marked->transform.position());
  const vec2 size(ground().Grid_X, ground().Grid_Y);
  vec2 best{0};
  for (vec2 cell{0}; cell.x < size.x; ++cell.x)
    for (cell.y = 0; cell.y < size.y; ++cell.y) {
      const vec2 point = GameSceneHelper::GameToWorldCoordinate(cell);
      const bool isFree =
          GameSceneHelper::CheckPutSoliderStatus({point.x, GameSceneHelper::SceneHeight(), point.y}) == 0;
      if (isFree && glm::distance(cell, size / 2.f) < glm::distance(best, size / 2.f)) best = cell;
    }
  return best;
}

}  // namespace

void Fight::sendLent() {
  const auto scene = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
  const vec2 place = GameSceneHelper::GameToWorldCoordinate(landing());
  for (const auto& kind : BattleData::Instance().Attacker->BattleSolderDatas)
    for (int32_t i = 0; i < kind->MaxNum; ++i)
      scene->dropUnit({place.x, GameSceneHelper::SceneHeight(), place.y}, kind->SoldierListID);
}

std::vector<Fight::Drop> Fight::together() {
  const vec2 place = landing();
  std::vector<Drop> drops;
  for (size_t hero = 0; hero < BattleData::Instance().Attacker->BattleHeroDatas.size(); ++hero)
    drops.push_back({1 + static_cast<int32_t>(hero), hero, place});
  return drops;
}

}  // namespace Ostra
