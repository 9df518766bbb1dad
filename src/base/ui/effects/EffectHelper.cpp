#include "ui/effects/EffectHelper.h"

#include "assets/AssetItemManagers.h"
#include "core/EventHelper.h"
#include "core/WEFTHelper.h"
#include "drawing/Renderer.h"
#include "ui/SortingOrders.h"
#include "ui/widgets/UIUtils.h"

namespace Ostra {

void EffectHelper::onStart() {
  if (EffectName.empty()) return;
  const std::string name = DetailPath.empty() ? EffectName : DetailPath + "/" + EffectName;
  const std::shared_ptr<Template> effect = PosType == EffectPos::UI
                                               ? AssetItemManager_ParticleForUI::Instance().GetAssetItem(name)
                                               : AssetItemManager_ParticleForBattle::Instance().GetAssetItem(name);
  if (!effect) return;
  const Ref<Object> child = WEFTHelper::AddChild(object(), effect);
  child->setActive(true);
  if (PosType == EffectPos::UI) drawWithCanvas(child);
  child->transform.setLocalScale(vec3(ScaleNum));
  if (ChangeOrder) ChangeRendererSortingOrderScript::AddOrder(child, SortOrder);
}

const Ref<Animator>& EffectControlBase::Aim() {
  if (!aim) aim = component<Animator>();
  return aim;
}

void EffectControlBase::onFinish() {
  if (Aim()) aim->stop();
  EventHelper::Do(OnFinish);
}

void EffectControlBase::resetSortOrder(Ref<Object> obj) const {
  if (OrderOffset < 1 || !obj) return;
  for (const Ref<Renderer>& renderer : obj->componentsBelow<Renderer>(Search::Active))
    renderer->setSortingOrder(renderer->sortingOrder() + OrderOffset);
}

Ref<Object> EffectControlBase::addEffectBeside(const std::string& name) const {
  const std::shared_ptr<Template> effect = AssetItemManager_ParticleForUI::Instance().GetAssetItem(name);
  if (!effect) return {};
  const Ref<Object> made = WEFTHelper::AddChild(object().parent(), effect);
  drawWithCanvas(made);
  resetSortOrder(made);
  return made;
}

void EffectSpoil::Init(const std::string& codename, Callback<> finishCb) {
  Box->sprite = UIUtils::LoadSprite(codename);
  Box_Open->sprite = UIUtils::LoadSprite(codename + "_open");
  if (finishCb) OnFinish = std::move(finishCb);
}

void EffectSpoil::Finish() {
  if (!spoilEffect_) {
    spoilEffect_ = addEffectBeside("Effect_Spoil");
  } else {
    spoilEffect_->setActive(false);  // restarts the effect
    spoilEffect_->setActive(true);
  }
  onFinish();
}

void EffectSpoil::Reset() {
  if (spoilEffect_) spoilEffect_->setActive(false);
}

const EnumTable<EffectHelper::EffectPos> kEffectPos =
    Members<EffectHelper::EffectPos::UI, EffectHelper::EffectPos::Battle>{};

const MemberTable<EffectHelper> kEffectHelper = Members<&EffectHelper::PosType, &EffectHelper::DetailPath,
    &EffectHelper::EffectName, &EffectHelper::ScaleNum, &EffectHelper::ChangeOrder, &EffectHelper::SortOrder>{};

const MemberTable<EffectControlBase> kEffectControlBase =
    Members<&EffectControlBase::aim, &EffectControlBase::OrderOffset, &EffectControlBase::OnFinish>{};

const MemberTable<EffectSpoil, EffectControlBase> kEffectSpoil =
    Members<&EffectSpoil::Box, &EffectSpoil::Box_Open, &EffectSpoil::Init, &EffectSpoil::Finish, &EffectSpoil::Reset>{};

}  // namespace Ostra
