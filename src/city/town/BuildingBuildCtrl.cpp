#include "town/BuildingBuildCtrl.h"

#include "assets/AssetItemManagers.h"
#include "assets/SoundManager.h"
#include "core/EventHelper.h"
#include "core/WEFTHelper.h"
#include "town/BuildingInfo.h"
#include "ui/UTweener.h"

namespace Ostra {

namespace {

// Seconds in which the building's model grows; seconds in which it shrinks.
constexpr float kGrows = 0.6f, kShrinks = 0.8f;

void playSound(const char* name) { SoundManager::Instance().PlaySound(AssetType::Sound, name); }

Ref<BuildingInfo> buildingOf(const Object& control) {
  return control.parent() ? control.parent()->component<BuildingInfo>() : nullptr;
}

void remove(Ref<Object>& animation) {
  if (animation) destroy(animation);
  animation = nullptr;
}

void addEffect(Ref<Object> animation, const char* name) {
  WEFTHelper::AddChild(animation, AssetItemManager_ParticleForBattle::Instance().GetAssetItem(name));
}

}  // namespace

void BuildingBuildCtrl::onCreated() {
  if (Scale) Scale->onFinished += {this, &BuildingBuildCtrl::onScaled};
}

bool BuildingBuildCtrl::checkBuild() {
  if (body_) return true;
  const Ref<Object> building = object().parent();
  body_ = building ? building->child("Build") : nullptr;
  if (body_ && Scale) Scale->m_transform = body_;
  return bool(body_);
}

// Shows an animation, such as the scaffolding. The animation is as wide as the building.
void BuildingBuildCtrl::showAnimation(Ref<Object>& animation, const char* name) {
  if (!animation) {
    const auto shared = AssetItemManager_ScenePrefab::Instance().GetAssetItem("BuildEditor/BuildingAnimation");
    animation = WEFTHelper::AddChild(&object(), shared ? Prefab(shared->root().child(name)) : Prefab());
    constexpr float kWidth = 12;
    if (const Ref<BuildingInfo> building = buildingOf(object()); building && building->data)
      animation->transform.setLocalScale(
          vec3(static_cast<float>(building->data->gridW) / (kWidth * transform().localScale().x)));
  }
  animation->setActive(true);
}

// --- Work that takes time.

void BuildingBuildCtrl::PlayerLoopBuildAnimation() {
  if (!checkBuild() || IsLoopBuilding) return;
  showAnimation(loopStart_, "jianzhaogongdian_1");
  callLater("OnPlayAudio", 0.1f);
  callLater("PlayerLoopBuild", 2);
  IsLoopBuilding = true;
}

void BuildingBuildCtrl::PlayerLoopBuild() {
  if (!checkBuild()) return;
  remove(loopStart_);
  showAnimation(loop_, "jianzhaogongdian_2");
  IsLoopBuilding = true;
  addEffect(loop_, "Building/Effect_Bui_jianzhaogongdian_2");
}

void BuildingBuildCtrl::EndLoopBuild() {
  if (!checkBuild()) return;
  removeScaffolding();
  showAnimation(loopEnd_, "jianzhaogongdian_3");
  addEffect(loopEnd_, "Building/Effect_Bui_jianzhaogongdian_3");
  playSound("SOUND_EFFECT_BASE_BUILD_COMPLETE");
  IsBuilding = true;
  callLater("OnBuildAnimationEnd", 0.1f);
  callLater("OnBuildAnimationOver", 1.2f);
}

void BuildingBuildCtrl::StopLoopBuildAnimation() {
  if (!checkBuild()) return;
  removeScaffolding();
  remove(loopEnd_);
  grow();
  endWork();
}

void BuildingBuildCtrl::removeScaffolding() {
  cancelCalls("PlayerLoopBuild");
  remove(loopStart_);
  remove(loop_);
}

// --- Work without waiting time.

void BuildingBuildCtrl::PlayerBuildAnimation() {
  if (!checkBuild()) return;
  if (IsBuilding) {
    remove(animation_);
    cancelCalls("OnBuildAnimationEnd");
    cancelCalls("OnBuildAnimationOver");
  }
  showAnimation(animation_, "Effect_Bui_jianzao");
  callLater("OnPlayAudio", 0.1f);
  callLater("OnBuildAnimationEnd", 2.5f);
  callLater("OnBuildAnimationOver", 5.6f);
  IsBuilding = true;
}

void BuildingBuildCtrl::OnPlayAudio() { playSound("SOUND_EFFECT_BASE_BUILD_BEGIN"); }

void BuildingBuildCtrl::OnBuildAnimationEnd() {
  if (!checkBuild()) return;
  body_->setActive(true);
  grow();
}

void BuildingBuildCtrl::OnBuildAnimationOver() {
  removeScaffolding();
  remove(animation_);
  remove(loopEnd_);
  endWork();
  EventHelper::Do(OnAnimationOver);
}

void BuildingBuildCtrl::endWork() {
  IsLoopBuilding = IsBuilding = false;
  const Ref<BuildingInfo> building = buildingOf(object());
  if (building && building->data) building->data->is_Creating = 0;
}

// --- The building's model.

void BuildingBuildCtrl::grow() {
  IsBuilding = true;
  if (!Scale) return onScaled();
  Scale->from = vec3(0);
  Scale->to = buildScale;
  Scale->m_duration = kGrows;
  Scale->Play();
}

void BuildingBuildCtrl::PlayerScaleAnimationReverse() {
  if (!checkBuild()) return;
  IsRmoving = true;
  playSound("SOUND_EFFECT_BASE_REMOVE");
  if (!Scale) return onScaled();
  Scale->from = buildScale;
  Scale->to = vec3(0);
  Scale->m_duration = kShrinks;
  Scale->Play();
}

void BuildingBuildCtrl::onScaled() {
  const bool isGone = std::exchange(IsRmoving, false);
  EventHelper::Do(isGone ? OnRemoveAnimationEnd : OnScaleAnimationEnd);
}

struct BuildingBuildCtrlMembers {
  static inline const MemberTable<BuildingBuildCtrl> kTable = Members<&BuildingBuildCtrl::Scale,
      &BuildingBuildCtrl::buildScale, &BuildingBuildCtrl::PlayerLoopBuildAnimation, &BuildingBuildCtrl::PlayerLoopBuild,
      &BuildingBuildCtrl::EndLoopBuild, &BuildingBuildCtrl::PlayerBuildAnimation, &BuildingBuildCtrl::OnPlayAudio,
      &BuildingBuildCtrl::OnBuildAnimationEnd, &BuildingBuildCtrl::OnBuildAnimationOver>{};
};

}  // namespace Ostra
