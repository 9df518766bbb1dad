#include "guide/HollowOut.h"

#include "core/OstraUtil.h"

namespace Ostra {

// --- Four masks.

void HollowOutHelper::SetHollowPos(float x, float y, float z, bool isLocal) {
  Transform& hole = Rect_HollowOut->transform();
  if (isLocal)
    hole.setLocalPosition({x, y, z});
  else
    hole.setPosition({x, y, hole.position().z});
  OstraUtil::DelayFrameCall(1, this, {this, &HollowOutHelper::RefreshAllSize});
}

void HollowOutHelper::RefreshAllSize() {
  const vec2 whole = RectTransform::of(object()).size(), hole = Rect_HollowOut->size();
  const Rect own = Rect_HollowOut->rect();
  const vec2 corner = whole * 0.5f + vec2(Rect_HollowOut->transform().localPosition()) + vec2(own.x, own.y);
  const auto size = [](const Ref<Image>& mask, Axis axis, float length) {
    RectTransform::of(mask->object()).setSize(axis, length);
  };
  size(Image_MaskLeft, Axis::Horizontal, corner.x);
  size(Image_MaskRight, Axis::Horizontal, whole.x - hole.x - corner.x);
  size(Image_MaskTop, Axis::Horizontal, hole.x);
  size(Image_MaskTop, Axis::Vertical, whole.y - hole.y - corner.y);
  size(Image_MaskBottom, Axis::Horizontal, hole.x);
  size(Image_MaskBottom, Axis::Vertical, corner.y);
}

// --- One mask.

void HollowOutMask::SetTarget(Ref<RectTransform> target) {
  target_ = target;
  follows_ = canRefresh_ = true;
  RefreshView();
}

void HollowOutMask::SetTarget(vec3 min, vec3 max) {
  targetMin_ = min;
  targetMax_ = max;
}

void HollowOutMask::RefreshView() {
  if (!std::exchange(canRefresh_, false)) return;
  if (!target_) {  // closes the hole of a control that was destroyed; a hole that was set by its corners stays
    if (std::exchange(follows_, false)) SetTarget(vec3(0), vec3(0));
    return;
  }
  const auto [min, max] = rectTransform().boundsOf(*target_);
  SetTarget(min, max);
}

void HollowOutMask::onFrame() {
  canRefresh_ = true;
  RefreshView();
}

void HollowOutMask::fill(CanvasVertices& vertices) {
  const Rect whole = rect();
  if (targetMin_ == targetMax_) return addQuad(vertices, whole, {}, color);
  const vec2 min(whole.x, whole.y), max = min + vec2(whole.width, whole.height), low(targetMin_), high(targetMax_);
  const vec2 corners[] = {{min.x, max.y}, max, {max.x, min.y}, min, {low.x, high.y}, high, {high.x, low.y}, low};
  constexpr int kAround[] = {4, 0, 1, 4, 1, 5, 5, 1, 2, 5, 2, 6, 6, 2, 3, 6, 3, 7, 7, 3, 0, 7, 0, 4};
  for (const int corner : kAround) vertices.push_back({vec3(corners[corner], 0), color, {}});
}

const MemberTable<HollowOutHelper> kHollowOutHelper = Members<&HollowOutHelper::Rect_HollowOut,
    &HollowOutHelper::Image_MaskLeft, &HollowOutHelper::Image_MaskTop, &HollowOutHelper::Image_MaskRight,
    &HollowOutHelper::Image_MaskBottom, &HollowOutHelper::SetHollowPos, &HollowOutHelper::RefreshAllSize>{};
const MemberTable<HollowOutMask, Graphic> kHollowOutMask = {
    {"SetTarget", taking<Ref<RectTransform>>(&HollowOutMask::SetTarget)},
    {"SetTarget", taking<vec3, vec3>(&HollowOutMask::SetTarget)},
    {"RefreshView", &HollowOutMask::RefreshView},
};

}  // namespace Ostra
