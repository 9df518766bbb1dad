#pragma once

#include "canvas/ScrollView.h"

namespace Ostra {

// A view on a list of any length. It has as many cells as fit, and a row or two more: those that leave it on one side
// are filled anew and come in on the other.
class ScrollViewLoop : public ScrollView {
public:
  float Spacing = 0;            // between cells, along the way that it scrolls
  vec2 ChildSize{0};            // of a cell
  int32_t GroupSize = 1;        // cells in a row
  int32_t MaxCount = 20;        // entries in the whole list
  bool LoopState = true;        // false: an ordinary scroll view
  Ref<ScrollBar> NewScrollbar;  // shows the place in the whole list; that of the scroll view, if it has one

  // Fills a cell with an entry. In the last row it is also called for cells beyond the last entry: hide what they show.
  Callback<int32_t, Ref<Object>> OnUpdateItem;

  ScrollViewLoop() = default;
  ScrollViewLoop(const ScrollViewLoop&) = delete;

  // Builds the list anew, from the cells in its content, with this entry in sight. Without `forceIndex` it stays where
  // it is when the entry is seen already.
  void InitScrollView(int32_t initIndex, bool forceIndex);
  void RefreshList();                           // fills the cells again
  int32_t UpIndex() const { return upIndex_; }  // the first row that has cells

  float position() const;  // how far the content has gone from the beginning of its cells
  void ChangePosition(float space);

  void OnScrollValueChanged(vec2);
  void OnScrollBarValueChange(float value);

  void onStart() override { takeScrollbar(); }

protected:
  Bounds beyondContent() const override;
  float itemSize() const { return Spacing + (horizontal ? ChildSize.x : ChildSize.y); }
  float viewSize() const { return horizontal ? view().size().x : view().size().y; }
  float GetCouldMoveSize() const;

private:
  static const Described<ScrollViewLoop, ScrollView> kMembers;

  int32_t lastRow() const { return (MaxCount - 1) / GroupSize; }
  vec2 along(float space) const { return horizontal ? vec2(-space, 0) : vec2(0, space); }

  void takeScrollbar();
  void showOnScrollbar();
  void moveRows(int32_t rows);
  void fill(int32_t index, const Ref<Object>& cell) const;

  bool started_ = false;
  float oldScrollbarValue_ = 0;           // as the list set it last, or took it from the bar
  int32_t upIndex_ = 0, botomIndex_ = 0;  // the first and the last row that have cells
};

}  // namespace Ostra
