#include "ui/widgets/UIMask.h"

#include "drawing/ParticleSystem.h"

namespace Ostra::WEFT {

void UIMask::onStart() {
  if (!leftBottom) leftBottom = corner("_leftBottom", vec2(0));
  if (!rightTop) rightTop = corner("_rightTop", vec2(1));
  RefreshParticleRange();
}

Ref<RectTransform> UIMask::corner(const std::string& name, vec2 anchor) {
  const Ref<Object> known = object().child(name);
  const Ref<RectTransform> rect = known ? known->component<RectTransform>() : Ref<RectTransform>();
  return rect ? rect : CreateChild(name, anchor, anchor);
}

Ref<RectTransform> UIMask::CreateChild(const std::string& name, vec2 anchorMin, vec2 anchorMax) {
  RectTransform& rect = RectTransform::of(*makeObject(name, object()));
  rect.setAnchors(anchorMin, anchorMax);
  rect.setSizeDelta(vec2(1));
  rect.setAnchoredPosition(vec2(0));
  return rect;
}

vec4 UIMask::range() const {
  return {vec2(leftBottom->transform().position()), vec2(rightTop->transform().position())};
}

void UIMask::RefreshParticleRange() {
  if (!leftBottom || !rightTop) return;
  written_ = range();
  for (const Ref<ParticleSystem>& particles : object().componentsBelow<ParticleSystem>(Search::All)) {
    if (particles->sharedMaterials.empty()) continue;
    const std::shared_ptr<Material>& material = particles->sharedMaterials.front();
    if (!material || !material->has("_MinX")) continue;
    material->set("_MinX", written_.x);
    material->set("_MaxX", written_.z);
    material->set("_MinY", written_.y);
    material->set("_MaxY", written_.w);
  }
}

// Updates the area also while the mask moves, for example while a dialog scales up.
void UIMask::onLate() {
  const bool moved = leftBottom && rightTop && range() != written_;
  if (std::exchange(isDirty_, false) || moved) RefreshParticleRange();
}

const MemberTable<UIMask, Mask> kUIMask = Members<&UIMask::leftBottom, &UIMask::rightTop, &UIMask::RefreshRange,
    &UIMask::RefreshParticleRange, &UIMask::CreateChild>{};

}  // namespace Ostra::WEFT
