#include "panels/FeatScrollRect.h"

#include <algorithm>

#include "canvas/CanvasGroup.h"
#include "core/EventHelper.h"
#include "panels/FeatImageItem.h"

namespace Ostra {

std::vector<Ref<FeatImageItem>> FeatScrollRect::featImages() const {
  std::vector<Ref<FeatImageItem>> images;
  for (int32_t i = 1; i <= lastChild(); ++i)
    images.push_back(content->object().child(static_cast<size_t>(i))->component<FeatImageItem>());
  return images;
}

void FeatScrollRect::SetAllSmall() {
  constexpr float kSmall = 0.9f;
  for (const Ref<FeatImageItem>& image : featImages()) image->SetScale(kSmall);
}

void FeatScrollRect::SetCanvasAlpha(bool isShow, int32_t index) {
  int32_t i = 0;
  for (const Ref<FeatImageItem>& image : featImages()) {
    const bool isNear = std::abs(i++ - index) <= 1;
    if (const Ref<CanvasGroup> group = image->component<CanvasGroup>()) group->alpha = isShow || isNear ? 1 : 0;
  }
}

void FeatScrollRect::SetShowMainIndex(int32_t index) {
  cacheIndex = index;
  const int32_t child = std::min(index + 1, lastChild());
  SetAllSmall();
  SetCanvasAlpha(false, child - 1);
  stopMovement();
  setContentPosition({static_cast<float>((1 - child) * itemSpan), 0});
  EventHelper::Do(OnCurIndexAction, child < lastChild() ? child : child - 1);
}

int32_t FeatScrollRect::GetCurMidIndex() const {
  const int32_t moved = toInt(static_cast<float>(itemSpan + itemSpan / 2) - content->anchoredPosition().x);
  return std::max(0, std::min(moved / itemSpan - 1, lastChild()));
}

void FeatScrollRect::OnBeginDrag(const PointerEvent& event) {
  ScrollView::OnBeginDrag(event);
  SetAllSmall();
  SetCanvasAlpha(true, 0);
  cachePosX = content->anchoredPosition().x;
}

void FeatScrollRect::OnEndDrag(const PointerEvent& event) {
  ScrollView::OnEndDrag(event);
  const float moved = content->anchoredPosition().x - cachePosX, way = std::abs(moved);
  const bool isSwipe = way > static_cast<float>(minAutoMoveDis) && way < static_cast<float>(itemSpan / 2);
  if (!isSwipe) return SetShowMainIndex(GetCurMidIndex());
  SetShowMainIndex(moved < 0 ? std::min(cacheIndex + 1, lastChild()) : std::max(cacheIndex - 1, 0));
}

const MemberTable<FeatScrollRect, ScrollView> kFeatScrollRect =
    Members<&FeatScrollRect::itemSpan, &FeatScrollRect::minAutoMoveDis, &FeatScrollRect::OnCurIndexAction,
        &FeatScrollRect::featImages, &FeatScrollRect::SetAllSmall, &FeatScrollRect::SetCanvasAlpha,
        &FeatScrollRect::SetShowMainIndex, &FeatScrollRect::GetCurMidIndex>{};

}  // namespace Ostra
