#include "ui/widgets/ScrollViewCenterOnChild.h"

#include <algorithm>
#include <cmath>

#include "canvas/LayoutGroup.h"
#include "world/Log.h"

namespace Ostra {

void ScrollViewCenterOnChild::onCreated() {
  scrollRect_ = component<ScrollView>();
  if (!scrollRect_) Log::error("CenterOnChild: No ScrollRect");
}

void ScrollViewCenterOnChild::onEnabled() {
  if (!scrollRect_ || !Content) return;
  scrollRect_->movementType = ScrollView::MovementType::Unrestricted;
  pageArray_.assign(Content->object().childCount(), 0);
  if (pageArray_.empty()) return;
  const Ref<LinearLayout> layout = Content->component<LinearLayout>();
  gridSpacing_ = layout ? layout->spacing : 0;

  // Computes the positions of the cells, from the middle cell outwards. If the number of cells is even, the middle cell
  // is the right one of the two in the middle.
  const int32_t middle = pageCount() / 2;
  const auto page = [this](int32_t i) -> float& { return pageArray_[static_cast<size_t>(i)]; };
  if (pageCount() % 2 == 0) page(middle) = -static_cast<float>(CellWidth / 2) - gridSpacing_ * 0.5f;
  for (int32_t i = middle; i > 0; --i) page(i - 1) = page(i) + GetLenthByIndex(middle - i + 1);
  for (int32_t i = middle; i + 1 < pageCount(); ++i) page(i + 1) = page(i) - GetLenthByIndex(i - middle + 1);
}

void ScrollViewCenterOnChild::onFrame() {
  if (!scrollRect_ || !Content) return;
  if (!isDrag_) {
    const float part = std::clamp(ScrollSpeed * World::current().clock.delta(), 0.0f, 1.0f);
    setContentX(glm::mix(Content->anchoredPosition().x, targetPagePosition_, part));
  }
  const size_t cells = std::min(pageArray_.size(), Content->object().childCount());
  for (size_t i = 0; i < cells; ++i) {
    Transform& cell = Content->object().child(i)->transform;
    const float scale = GetScaleByLenth(std::abs(pageArray_[i] - Content->anchoredPosition().x));
    cell.setLocalScale({scale, scale, cell.localScale().z});
  }
}

float ScrollViewCenterOnChild::GetLenthByIndex(int32_t index) const {
  const auto half = static_cast<float>(CellWidth / 2), steps = static_cast<float>(index);
  return half * (1 - steps * m_fScaleSpeed) + gridSpacing_ + half * (1 - (steps - 1) * m_fScaleSpeed);
}

float ScrollViewCenterOnChild::GetScaleByLenth(float lenth) const {
  float scale = 1;
  for (int32_t i = 1; i <= 3 && lenth >= 0; ++i) {
    const float step = GetLenthByIndex(i);
    if (lenth < step) return std::max(scale - m_fScaleSpeed / step * lenth, m_fMinScale);
    lenth -= step;
    scale -= m_fScaleSpeed;
  }
  return m_fMinScale;
}

void ScrollViewCenterOnChild::InitPosition(float position) {
  if (!pageArray_.empty()) setContentX(pageArray_[0] + position);
}

void ScrollViewCenterOnChild::SetPosition(int32_t index, float position) {
  if (index >= 0 && index < pageCount()) targetPagePosition_ = pageArray_[static_cast<size_t>(index)] + position;
}

void ScrollViewCenterOnChild::raise(const TemplateBoundEvent<Ref<Object>>& event) const {
  const auto current = static_cast<size_t>(currentPage_);
  if (Content && current < Content->object().childCount()) event(Content->object().child(current));
}

void ScrollViewCenterOnChild::centre(int32_t index) {
  currentPage_ = index;
  SetPosition(index, static_cast<float>(ShiftingValue));
  isDrag_ = false;
  raise(OnCenter);
}

void ScrollViewCenterOnChild::OnBeginDrag(const PointerEvent&) {
  isDrag_ = true;
  raise(OnCenterBegin);
}

void ScrollViewCenterOnChild::OnEndDrag(const PointerEvent&) {
  isDrag_ = false;
  if (pageArray_.empty()) return;
  const float x = Content->anchoredPosition().x;
  const auto nearest = std::min_element(
      pageArray_.begin(), pageArray_.end(), [x](float a, float b) { return std::abs(a - x) < std::abs(b - x); });
  // A drag removes the offset that SetShowIndex() has set.
  ShiftingValue = 0;
  centre(static_cast<int32_t>(nearest - pageArray_.begin()));
}

void ScrollViewCenterOnChild::SetShowIndex(int32_t, int32_t index) {
  if (index < 0 || index >= pageCount() || CellWidth == 0) return;
  const int32_t wider = CellMaxWidth / 2 - CellWidth / 2;
  const auto sign = [](int32_t number) { return (number > 0) - (number < 0); };
  const int32_t shifted = (ShiftingValue - sign(ShiftingValue) * wider) / CellWidth;  // the present offset in cells
  const int32_t shift = index - currentPage_ + shifted;
  if (std::abs(shift) <= TouchPoint / 2) ShiftingValue = shift * CellWidth + sign(shift) * wider;
  if ((index == 0 && ShiftingValue > 0) || (index == pageCount() - 1 && ShiftingValue < 0)) ShiftingValue = 0;

  raise(OnCenterBegin);
  centre(std::min(static_cast<int32_t>(Content->object().childCount() / 2), pageCount() - 1));
}

Routine ScrollViewCenterOnChild::SetShowIndexSecond(int32_t index) {
  co_await seconds(0.3f);
  if (index >= 0 && index < pageCount()) centre(index);
}

const MemberTable<ScrollViewCenterOnChild> kScrollViewCenterOnChild = {
    Members<&ScrollViewCenterOnChild::ScrollSpeed, &ScrollViewCenterOnChild::CellWidth,
        &ScrollViewCenterOnChild::CellMaxWidth, &ScrollViewCenterOnChild::ShiftingValue,
        &ScrollViewCenterOnChild::TouchPoint, &ScrollViewCenterOnChild::Content,
        &ScrollViewCenterOnChild::m_fScaleSpeed, &ScrollViewCenterOnChild::m_fMinScale,
        &ScrollViewCenterOnChild::OnCenterBegin, &ScrollViewCenterOnChild::OnCenter,
        &ScrollViewCenterOnChild::InitPosition, &ScrollViewCenterOnChild::SetPosition,
        &ScrollViewCenterOnChild::SetShowIndex, &ScrollViewCenterOnChild::GetLenthByIndex,
        &ScrollViewCenterOnChild::GetScaleByLenth, &ScrollViewCenterOnChild::PageArray,
        &ScrollViewCenterOnChild::CurrentPage>{},
    {"SetShowIndexSecond",
        +[](ScrollViewCenterOnChild& view, int32_t index) { view.start(view.SetShowIndexSecond(index)); }},
};

}  // namespace Ostra
