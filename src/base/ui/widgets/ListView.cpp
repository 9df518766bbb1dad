#include "ui/widgets/ListView.h"

#include "canvas/LayoutGroup.h"

namespace Ostra {

void ListView::Show(int32_t count, Callback<int32_t, Ref<Object>> fill, int32_t first) {
  MaxCount = std::max(count, 0);
  if (!horizontal) makeRoomForBar();
  arrangeCells();
  fillWith(std::move(fill));
  addCells();
  stopMovement();
  InitScrollView(std::clamp(first, 0, std::max(MaxCount - 1, 0)), true);
  if (NewScrollbar) NewScrollbar->object().setActive(GetCouldMoveSize() > 0);
}

void ListView::Fill(int32_t count, Callback<int32_t, Ref<Object>> fill, bool stays) {
  // If the number of entries is the same, the cells don't move either: the player may be touching one of them.
  if (stays && cell_ && count == MaxCount) {
    fillWith(std::move(fill));
    return RefreshList();
  }
  const float above = static_cast<float>(UpIndex()) * itemSize(), pulled = cell_ && stays ? position() + above : 0;
  Show(count, std::move(fill));
  shiftDrag(along(above));  // the content begins with the first row again
  ChangePosition(std::clamp(pulled, 0.0f, std::max(GetCouldMoveSize(), 0.0f)));
  OnScrollValueChanged({});
}

void ListView::fillWith(Callback<int32_t, Ref<Object>> fill) {
  OnUpdateItem = [this, fill = std::move(fill)](int32_t index, Ref<Object> cell) {
    cell->setActive(index < MaxCount);
    if (index < MaxCount) fill(index, cell);
  };
}

// If the list can be scrolled, reserves the width that the template provides for the scroll bar.
void ListView::makeRoomForBar() {
  if (!barRoom_) barRoom_ = -content->sizeDelta().x;
  const float room = GetCouldMoveSize() > 0 ? *barRoom_ : 0;
  content->setSizeDelta({-room, content->sizeDelta().y});
  content->setAnchoredPosition({-room / 2, content->anchoredPosition().y});
}

// Cells without a width share the width of the list. If the list scrolls horizontally, cells without a height share its
// height.
void ListView::arrangeCells() {
  GridLayout* layout = content->object().component<GridLayout>().get();
  if (!layout) layout = content->object().add<GridLayout>().get();
  const int along = horizontal ? 0 : 1, across = 1 - along;
  const auto cells = static_cast<float>(perRow());
  if (ChildSize[across] <= 0) fillsWidth_ = true;
  if (fillsWidth_) ChildSize[across] = (content->size()[across] - Spacing * (cells - 1)) / cells;
  layout->cellSize = ChildSize;
  layout->spacing = vec2(Spacing);
  layout->startAxis = horizontal ? Axis::Vertical : Axis::Horizontal;
  layout->constraint = horizontal ? GridLayout::Constraint::FixedRowCount : GridLayout::Constraint::FixedColumnCount;
  layout->constraintCount = perRow();
  (horizontal ? layout->fitWidth : layout->fitHeight) = true;
}

// Creates as many cells as are visible at once, plus two rows, but not more than the list has entries.
void ListView::addCells() {
  Object& cells = content->object();
  if (!cell_) cell_ = cells.child(0);
  const int32_t rows = toInt(std::ceil(viewSize() / std::max(itemSize(), 1.0f))) + 2;
  const size_t wanted = static_cast<size_t>(std::min(rows * perRow(), std::max(MaxCount, 1)));
  while (cells.childCount() < wanted) instantiate(*cell_, cells);
}

const MemberTable<ListView, ScrollViewLoop> kListView = Members<&ListView::Fill>{};

}  // namespace Ostra
