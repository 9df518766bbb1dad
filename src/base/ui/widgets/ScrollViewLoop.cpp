#include "ui/widgets/ScrollViewLoop.h"

#include <algorithm>
#include <cmath>

#include "core/EventHelper.h"

namespace Ostra {

float ScrollViewLoop::position() const {
  const vec2 at = content->anchoredPosition();
  return horizontal ? -at.x : at.y;
}

void ScrollViewLoop::ChangePosition(float space) { setContentPosition(content->anchoredPosition() + along(space)); }

float ScrollViewLoop::GetCouldMoveSize() const {
  return itemSize() * static_cast<float>((MaxCount + perRow() - 1) / perRow()) - viewSize();
}

// Returns how far the list goes on beyond the existing cells. So the view only springs back at the ends of the whole
// list.
ScrollViewLoop::Bounds ScrollViewLoop::beyondContent() const {
  if (!LoopState) return {};
  const float before = static_cast<float>(upIndex_) * itemSize();
  const float after = static_cast<float>(std::max(lastRow() - botomIndex_, 0)) * itemSize();
  return horizontal ? Bounds{{before, 0}, {after, 0}} : Bounds{{0, after}, {0, before}};
}

void ScrollViewLoop::fill(int32_t index, const Ref<Object>& cell) const { EventHelper::Do(OnUpdateItem, index, cell); }

// Takes the scroll bar from the base class, because this class controls the bar itself.
void ScrollViewLoop::takeScrollbar() {
  if (started_) return;
  started_ = true;
  onValueChanged += {this, &ScrollViewLoop::OnScrollValueChanged};
  for (Ref<ScrollBar>* bar : {&horizontalScrollbar, &verticalScrollbar})
    if (*bar) NewScrollbar = std::exchange(*bar, nullptr);
  if (NewScrollbar) NewScrollbar->onValueChanged += {this, &ScrollViewLoop::OnScrollBarValueChange};
}

void ScrollViewLoop::showOnScrollbar() {
  const float way = GetCouldMoveSize();
  oldScrollbarValue_ = way > 0 ? 1 - (position() + static_cast<float>(upIndex_) * itemSize()) / way : 1;
  NewScrollbar->setValue(oldScrollbarValue_);
}

void ScrollViewLoop::InitScrollView(int32_t initIndex, bool forceIndex) {
  takeScrollbar();
  const std::vector<Ref<Object>> cells = content->object().children();
  const auto count = static_cast<int32_t>(cells.size());
  const int32_t wanted = initIndex / perRow();
  const bool stays = !forceIndex && upIndex_ < wanted && wanted < botomIndex_;

  const bool isLonger = count < MaxCount;
  // Near the end of the list, the first cell shows an earlier row than `wanted`. Otherwise the last cells would stay
  // empty.
  upIndex_ = isLonger ? std::min(stays ? upIndex_ : wanted, (MaxCount - 1 - count) / perRow() + 1) : 0;
  botomIndex_ = upIndex_ + (count - 1) / perRow();
  // Updates the content's length at once. Otherwise the scroll view would spring back from the old end.
  for (LayoutPart* layout : content->object().components<LayoutPart>()) layout->arrange();
  if (!stays) {
    stopMovement();
    const float beyondView = static_cast<float>(wanted + 1 - upIndex_) * itemSize() - Spacing - viewSize();
    content->setAnchoredPosition(content->anchoredPosition() + along(std::max(beyondView, 0.0f) - position()));
  }
  if (NewScrollbar) {
    NewScrollbar->object().setActive(true);
    NewScrollbar->setSize(isLonger ? viewSize() / (GetCouldMoveSize() + viewSize()) : 0.3f);
    showOnScrollbar();
  }
  RefreshList();
}

void ScrollViewLoop::RefreshList() {
  int32_t index = upIndex_ * perRow();
  for (const Ref<Object>& cell : content->object().children()) fill(index++, cell);
}

void ScrollViewLoop::OnScrollValueChanged(vec2) {
  if (!LoopState || itemSize() <= 0 || content->object().childCount() == 0) return;
  const int32_t gone = toInt(std::floor(position() / itemSize()));
  moveRows(gone > 0 ? std::clamp(lastRow() - botomIndex_, 0, gone) : std::max(gone, -upIndex_));
  if (NewScrollbar && NewScrollbar->object().active()) showOnScrollbar();
}

void ScrollViewLoop::moveRows(int32_t rows) {
  if (rows == 0) return;
  const float way = -static_cast<float>(rows) * itemSize();
  ChangePosition(way);
  shiftDrag(along(way));
  upIndex_ += rows;
  botomIndex_ += rows;

  // After a long jump, each cell is filled once, not for each skipped row.
  const int32_t moved = std::min(std::abs(rows), botomIndex_ - upIndex_ + 1) * perRow();
  Object& list = content->object();
  const size_t last = list.childCount() - 1;
  const auto move = [&](size_t from, size_t to, int32_t index) {
    const Ref<Object> cell = list.child(from);
    cell->setActive(false);  // deactivated and activated again, so that its components restart
    cell->setPlaceAmongSiblings(to);
    cell->setActive(true);
    fill(index, cell);
  };
  if (rows > 0)
    for (int32_t i = moved; i > 0; --i) move(0, last, (botomIndex_ + 1) * perRow() - i);
  else
    for (int32_t i = moved; i > 0; --i) move(last, 0, upIndex_ * perRow() + i - 1);
}

void ScrollViewLoop::OnScrollBarValueChange(float value) {
  if (value == oldScrollbarValue_) return;
  const float way = (oldScrollbarValue_ - value) * GetCouldMoveSize();
  oldScrollbarValue_ = value;
  content->setAnchoredPosition(content->anchoredPosition() + along(way));
  OnScrollValueChanged({});
}

const MemberTable<ScrollViewLoop, ScrollView> ScrollViewLoop::kMembers = Members<&ScrollViewLoop::Spacing,
    &ScrollViewLoop::ChildSize, &ScrollViewLoop::GroupSize, &ScrollViewLoop::MaxCount, &ScrollViewLoop::LoopState,
    &ScrollViewLoop::NewScrollbar, &ScrollViewLoop::OnUpdateItem, &ScrollViewLoop::InitScrollView,
    &ScrollViewLoop::RefreshList, &ScrollViewLoop::UpIndex, &ScrollViewLoop::position, &ScrollViewLoop::ChangePosition,
    &ScrollViewLoop::OnScrollValueChanged, &ScrollViewLoop::OnScrollBarValueChange>{};

}  // namespace Ostra
