#include "ui/widgets/ModelPlayer.h"

#include "animation/Animator.h"
#include "app/Input.h"
#include "assets/AssetManager.h"
#include "canvas/Canvas.h"
#include "core/OstraUtil.h"
#include "drawing/ParticleSystem.h"
#include "ui/EventTriggerListener.h"
#include "ui/SortingOrders.h"

namespace Ostra {

namespace {

// Hides all objects below a model that have "Effect" in their names.
void hideEffects(Ref<Object> model) {
  for (const Ref<Object>& child : model->children()) {
    if (!child->active()) continue;
    if (child->name.find("Effect") != std::string::npos)
      child->setActive(false);
    else
      hideEffects(child);
  }
}

}  // namespace

void ModelPlayer::InitInfo(AssetType assetType, const std::string& assetName, vec3 position, vec3 scale, vec3 angle,
    bool rotate, bool hideEffect) {
  if (assetName == lastAssetName_) return;
  lastAssetName_ = assetName;
  WEFTHelper::Destroy(modelObj_);
  modelObj_ = {};
  if (assetType != AssetType::HeroModel && assetType != AssetType::UnitModel && assetType != AssetType::BuildModel)
    return Log::error("未实现的模型加载");
  const auto model = AssetManager::Instance().GetAssetItem<Template>(assetType, assetName);
  if (!model) return;

  modelObj_ = WEFTHelper::AddChild(ModelPoss, model);
  modelObj_->transform.setLocalPosition(position);
  modelObj_->transform.setLocalScale(scale);
  modelObj_->transform.setLocalAngles(angle);
  modelObj_->setActive(true);
  drawWithCanvas(modelObj_);
  if (assetType == AssetType::BuildModel && hideEffect) hideEffects(modelObj_);
  listen(rotate);

  animationList_ = modelObj_->componentsBelow<Animation>(Search::All);
  if (!animationList_.empty()) callLater("PlayModelAnimation", 2, 2);
}

void ModelPlayer::listen(bool rotate) {
  const Ref<EventTriggerListener> listener = EventTriggerListener::Get(ModelTransImg);
  listener->onDragBegin = {this, &ModelPlayer::OnModelEnter};
  listener->onDragEnd = {this, &ModelPlayer::OnModelExit};
  listener->onClick = {this, &ModelPlayer::OnClickModel};
  ModelTransImg->setActive(rotate);
}

void ModelPlayer::HideEffect() {
  for (const Ref<ParticleSystem>& particles : ModelPoss->componentsBelow<ParticleSystem>(Search::Active))
    particles->object().setActive(false);
}

void ModelPlayer::PlayModelAnimation() {
  for (const Ref<Animation>& animation : animationList_)
    if (animation && !animation->isPlaying()) animation->play();
}

void ModelPlayer::OnClickModel(Ref<Object>) {
  if (isShowAnim_ || isRotating_ || !modelObj_) return;
  isShowAnim_ = true;
  float length = 0;
  if (const Ref<Animator> animator = modelObj_->component<Animator>()) {
    length = animator->state().length;
    animator->crossFade("Attack1", length);
  }
  callLater("ResetModelAnimState", length + 0.5f);
}

void ModelPlayer::Cheer() {
  if (const Ref<Animator> animator = modelObj_ ? modelObj_->component<Animator>() : nullptr)
    animator->setTrigger("Win");
}

void ModelPlayer::onFrame() {
  if (!isRotating_ || !modelObj_) return;
  constexpr float kUnits = 0.1f;  // m_fTransXSpeed is the angle for ten pixels, not for one
  const Input& input = service<Input>();
  const float moved = input.touches.empty() ? input.mouseDelta.x : input.touches.front().delta.x;
  const vec3 angles = modelObj_->transform.localAngles();
  modelObj_->transform.setLocalAngles(angles - vec3(0, moved * kUnits * m_fTransXSpeed, 0));
}

const MemberTable<ModelPlayer> kModelPlayer = Members<&ModelPlayer::ModelPoss, &ModelPlayer::ModelTransImg,
    &ModelPlayer::couldRotate, &ModelPlayer::m_fTransXSpeed, &ModelPlayer::InitInfo, &ModelPlayer::ModelObj,
    &ModelPlayer::Cheer, &ModelPlayer::HideEffect, &ModelPlayer::PlayModelAnimation, &ModelPlayer::ResetModelAnimState,
    &ModelPlayer::OnModelEnter, &ModelPlayer::OnModelExit, &ModelPlayer::OnClickModel>{};

}  // namespace Ostra
