#include "hud/BattleTouch.h"

#include "camera/CameraMove.h"
#include "field/BattleScene.h"
#include "ground/CurrentScene.h"
#include "ground/GameSceneHelper.h"
#include "ground/GridQueries.h"
#include "ground/SceneHoldAreaDrawer.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"
#include "ui/TouchEvent.h"

namespace Ostra {

using GameBattle::BattleData;

void BattleTouch::onEnabled() {
  const Ref<TouchEvent> surface = TouchEvent::Instance();
  if (!surface) return;
  surface->onDrag += {this, &BattleTouch::OnDrag};
  surface->onPress += {this, &BattleTouch::OnPress};
  surface->onLongpress += {this, &BattleTouch::OnLongpress};
}

void BattleTouch::onDisabled() {
  const Ref<TouchEvent> surface = TouchEvent::Instance();
  if (!surface) return;
  surface->onDrag -= {this, &BattleTouch::OnDrag};
  surface->onPress -= {this, &BattleTouch::OnPress};
  surface->onLongpress -= {this, &BattleTouch::OnLongpress};
}

void BattleTouch::OnDrag(vec2 delta) { CameraMove::Instance()->OnDrag(delta); }

void BattleTouch::OnPress(bool isDown) {
  const vec2 place = CameraMove::GetTouchPos();
  if (isDown)
    lastPosion_ = place;
  else if (isTap(place))
    DropUnit(place);
  CameraMove::Instance()->OnPressed(isDown);
}

void BattleTouch::OnLongpress() {
  const auto scene = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
  if (!scene || !scene->IsInBattle || scene->sceneParam->BattleStyle != BattleStyle::MercenaryBattle) return;
  if (const vec2 place = CameraMove::GetTouchPos(); isTap(place)) DropUnit(place);
}

bool BattleTouch::isTap(vec2 place) const {
  // Share of the screen's diagonal. If the finger moves less than this, the touch counts as a tap.
  constexpr float kTrembling = 0.01f;
  if (!TouchEvent::Instance()->IsTap()) return false;
  return place != vec2(0) && glm::length(lastPosion_ - place) / CameraMove::Instance()->ScreenDiagonal() < kTrembling;
}

namespace {

// Returns true if the player can't deploy any more heroes.
bool isFull(const BattleScene& scene) {
  if (scene.sceneParam->BattleStyle == BattleStyle::MercenaryBattle)
    return false;  // the player deploys only soldiers in this kind of battle
  const GameBattle::BattleAttackerItem& attacker = *BattleData::Instance().Attacker;
  const int32_t heroes = attacker.GetBattleHeroNumber();
  return heroes == scene.sceneParam->MaxHeroNumber || heroes == std::ssize(attacker.BattleHeroDatas);
}

// Marks the places where no unit can be deployed.
void showBlockedPlaces() {
  constexpr float kShown = 1, kFading = 0.5f, kOutline = 1.3f;
  const Ref<SceneHoldAreaDrawer> taken = SceneHoldAreaDrawer::CityHoldDrawer();
  if (!taken) return;
  taken->ShowDropArea = [] { GameSceneHelper::Instance()->ShowDropArena(kOutline); };
  taken->ShowCityArea(kShown, kFading, true);
}

}  // namespace

bool BattleTouch::DropUnit(vec2 screenPos) {
  constexpr float kFading = 0.5f;
  const auto scene = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
  if (!scene || RecordFactory::IsRecording() || battleState().isBattleOver || isFull(*scene)) return false;
  auto place = CameraMove::Instance()->GetMapPosition(screenPos, true);
  if (!place) return false;
  place->y = GridQueries::SceneHeight() + static_cast<float>(GridQueries::GetGridHeight(place->x, place->z));
  if (CurrentScene::CurBattleStage() == BattleStage::OutCastle) {
    scene->DropUnit(*place);
    return false;
  }
  if (GridQueries::CheckPutSoliderStatus(*place) != 0) {
    showBlockedPlaces();
    return false;
  }
  scene->DropUnit(*place);
  if (const Ref<SceneHoldAreaDrawer> taken = SceneHoldAreaDrawer::CityHoldDrawer()) taken->FadeOut(kFading);
  return true;
}

const MemberTable<BattleTouch> kBattleTouch = {};

}  // namespace Ostra
