#include "modes/arena/ArenaScene.h"

#include <algorithm>

#include "assets/SoundManager.h"
#include "camera/CameraMove.h"
#include "ground/Ground.h"
#include "match/GameBattleHelper.h"
#include "modes/arena/ArenaViewModel.h"
#include "resources/Resources.h"
#include "scenes/GameSceneManager.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

using GameBattle::BattleData, GameBattle::BattleManager;
using KvLib::GameSceneType;

namespace {

constexpr ArenaModeConfig kModes[] = {
    {BattleModeType::Arena, GameSceneType::Arena, "Panel_Arena",
        &GameBattleHelper::FillBattleData_Arena<ArenaSceneParam>, &ArenaViewModel::endArena, "City/ArenaLineup"},
    {BattleModeType::Preforming, GameSceneType::PerformingScene, "Panel_Performing",
        &GameBattleHelper::FillBattleData_Performing<ArenaSceneParam>, &ArenaViewModel::endDrill, "City/DrillLineup",
        true},
};

}  // namespace

const ArenaModeConfig* ArenaModeConfig::of(BattleModeType mode) {
  const auto* const found = std::ranges::find(kModes, mode, &ArenaModeConfig::mode);
  return found == std::end(kModes) ? nullptr : found;
}

void ArenaScene::open(const ArenaModeConfig& mode) { enter(mode, false, {}, {}); }

void ArenaScene::fight(const ArenaModeConfig& mode, const Json& sides) {
  const JsonObject& both = sides.as_object();
  enter(mode, true, both.at("selfArena"), both.at("oppArena"));
}

void ArenaScene::enter(const ArenaModeConfig& mode, bool isEnterBattle, const Json& own, const Json& opponent) {
  std::shared_ptr<ArenaSceneParam> param = mode.fill(isEnterBattle, own, opponent);
  param->IsEnterBattle = isEnterBattle;
  auto& scenes = KvLib::GameSceneManager::Instance();
  scenes.LoadScene2(std::make_shared<ArenaScene>(mode), scenes.kClouds, {}, std::shared_ptr<BattleSceneParam>(param));
}

void ArenaScene::load() {
  if (IsEnterBattle())
    CityAttackScene::load();
  else
    showLineup();
}

void ArenaScene::showLineup() {
  // Moves the lineup to the left half of the picture, because the UI covers the right half. All places must also be
  // visible in a window of 4:3.
  constexpr vec3 kBesideScreen{-7, 7, -5};
  SoundManager::Instance().PlayMusic("MUSIC_ATENA_WAIT", true);
  instantiate(*loadResource<Template>(mode_.lineup), ground().outCenterTran);
  CameraMove::Instance()->Shift(kBesideScreen);
  showBars(true);
  screens().Show(mode_.screen);
}

void ArenaScene::begin() {
  SoundManager::Instance().PlayMusic("MUSIC_ATENA_BATTLE", true);
  CityAttackScene::begin();
  if (mode_.startsDeployed) return deployHeroes();
  constexpr vec3 kWholeField{-3.5f, 3.6f, 0};  // the camera shows the whole field between the clock and the cards
  CameraMove::Instance()->Shift(kWholeField);
}

// Deploys each hero at the position of its slot in the lineup.
void ArenaScene::deployHeroes() {
  const Ref<Object> middle = ground().outCenterTran;
  const Ref<Object> formation = middle ? middle->child("ZhenXing_Enemy2") : nullptr;
  if (!formation) return;
  IsInitOutHot = true;
  for (const GameBattle::BattleAttackerHeroItem& hero : BattleData::Instance().Attacker->BattleHeroDatas)
    if (const Ref<Object> point = formation->child(fmt::format("player{}", hero.index - 1)))
      dropUnit(point->transform.position(), std::to_string(hero.HeroData->GUID));
}

void ArenaScene::BattleStart() {
  if (!mode_.startsDeployed) ShowOutCityPutHeroArea();
  BattleManager::Instance().OutCityStartBattle();
}

void ArenaScene::onFixedUpdate() {
  if (IsEnterBattle()) CityAttackScene::onFixedUpdate();
}

void ArenaScene::onBattleOver(bool isWin, BattleEndStyle) { mode_.end(isWin ? battleState().BattleStar : 0); }

}  // namespace Ostra
