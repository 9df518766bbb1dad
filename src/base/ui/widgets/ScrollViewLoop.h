#pragma once

#include <algorithm>

#include "canvas/ScrollView.h"

namespace Ostra {

// A scroll view for lists of any length. It only has as many cells as fit, plus one or two rows. Cells that leave the
// view on one side are refilled and used on the other side.
class ScrollViewLoop : public ScrollView {
public:
  float Spacing = 0;            // space between rows; in a ListView also between the cells of a row
  vec2 ChildSize{0};            // size of a cell
  int32_t GroupSize = 1;        // cells per row; less than 1 counts as 1
  int32_t MaxCount = 20;        // entries of the whole list
  bool LoopState = true;        // false: cells that leave the view aren't used again
  Ref<ScrollBar> NewScrollbar;  // Shows the position in the whole list. If the scroll view has its own bar, uses that.

  // Fills a cell with an entry. It is also called for indices beyond the last entry: hide the cell's content then.
  Callback<int32_t, Ref<Object>> OnUpdateItem;

  ScrollViewLoop() = default;
  ScrollViewLoop(const ScrollViewLoop&) = delete;

  // Rebuilds the list from the cells in its content and scrolls to the entry. If `forceIndex` is false and the entry's
  // row is between the first and the last row of cells, keeps the position.
  void InitScrollView(int32_t initIndex, bool forceIndex);
  void RefreshList();                           // fills the existing cells again
  int32_t UpIndex() const { return upIndex_; }  // row of the list that the first cell shows

  float position() const;  // how far the content is scrolled, without the rows before the first cell
  void ChangePosition(float space);

  void OnScrollValueChanged(vec2);
  void OnScrollBarValueChange(float value);

  void onStart() override { takeScrollbar(); }

protected:
  Bounds beyondContent() const override;
  int32_t perRow() const { return std::max(GroupSize, 1); }
  float itemSize() const { return Spacing + (horizontal ? ChildSize.x : ChildSize.y); }
  float viewSize() const { return horizontal ? view().size().x : view().size().y; }
  float GetCouldMoveSize() const;
  vec2 along(float space) const { return horizontal ? vec2(-space, 0) : vec2(0, space); }

private:
  static const MemberTable<ScrollViewLoop, ScrollView> kMembers;

  int32_t lastRow() const { return (MaxCount - 1) / perRow(); }

  void takeScrollbar();
  void showOnScrollbar();
  void moveRows(int32_t rows);
  void fill(int32_t index, const Ref<Object>& cell) const;

  bool started_ = false;
  float oldScrollbarValue_ = 0;           // last value that was written to or read from the scroll bar
  int32_t upIndex_ = 0, botomIndex_ = 0;  // rows of the list that the first and the last cell show
};

}  // namespace Ostra
