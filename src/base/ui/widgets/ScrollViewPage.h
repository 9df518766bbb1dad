#pragma once

#include "canvas/ScrollView.h"

namespace Ostra {

// Moves a horizontal scroll view to a whole page of items after a drag.
class ScrollViewPage : public Component, public BeginDragHandler, public EndDragHandler {
public:
  Ref<RectTransform> content;  // the scroll view's content; its children are the items
  float smooting = 4;          // the animation takes 1 / smooting seconds
  float sensitivity = 0;       // makes drags count as longer: 0.1 adds 10 % to the distance
  float moveNextPage = 0.2f;   // fraction of a page that must be dragged to change the page
  Callback<int32_t> OnPageChanged;

  ScrollViewPage() = default;
  ScrollViewPage(const ScrollViewPage&) = delete;

  // Call it first, and again when the number of items changes.
  void Init(int32_t pageSize, float itemSize, float moveNextPage);
  void PageTo(int32_t index, bool playAnim);
  int32_t pageCount() const { return static_cast<int32_t>(posList_.size()); }
  int32_t currentPageIndex() const { return currentPageIndex_; }

  void OnBeginDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void onFrame() override;

private:
  void setPageIndex(int32_t index);
  void startMove(int32_t pageIndex);

  Ref<ScrollView> scrollRect_;
  // The positions below are fractions of the scroll range: 0 is the left end, 1 the right end.
  std::vector<float> posList_;  // position of each page
  float pagePer_ = 0;           // distance between pages
  float targethorizontal_ = 0;
  float startDragHorizontal_ = 0;

  int32_t currentPageIndex_ = 0;
  bool isDrag_ = false;
  bool stopMove_ = true;
  float startTime_ = 0;  // seconds since the start of the animation
};

// Shows one of several pages and changes the page when the player drags it sideways. It needs no scroll view.
class ScrollPage : public Component, public DragHandler, public BeginDragHandler, public EndDragHandler {
public:
  Ref<Object> Rect_Pages;       // its children are the pages
  Ref<Object> Rect_Num;  // object with a child for each page, e.g. a dot; only the child of the current page is visible
  float DragSpeed = 1;          // movement of the pages per pixel of the pointer
  float PageChangeRate = 0.3f;  // fraction of a page that must be dragged to change the page
  float MoveSpeed = 100;        // speed of the pages after a drag, in units per second

  int32_t CurPageIndex() const { return curPageIndex_; }
  Ref<Object> CurPage() const { return pages_.empty() ? nullptr : pages_[static_cast<size_t>(curPageIndex_)]; }

  void OnDrag(const PointerEvent& event) override { OnDragDelta(event.dragged, event.delta); }
  void OnBeginDrag(const PointerEvent& event) override { OnBeginDragGo(event.dragged); }
  void OnEndDrag(const PointerEvent& event) override { OnEndDragGo(event.dragged); }
  // Call these when the player drags another object that should move the pages.
  void OnDragDelta(Ref<Object> dragged, vec2 delta);
  void OnBeginDragGo(Ref<Object> dragged);
  void OnEndDragGo(Ref<Object> dragged);

  void onStart() override;
  void onFrame() override;

private:
  void OnMovePageEnd(int32_t lastPageIndex, int32_t curPageIndex);
  void CorrectedPosition();
  float width() const;
  void movePages(float way);

  static constexpr int32_t kNone = -1;
  std::vector<Ref<Object>> pages_;
  int32_t curPageIndex_ = 0;
  int32_t moveToNextIndexPage_ = kNone;
  bool backCurPage_ = false;
};

}  // namespace Ostra
