#pragma once

#include "canvas/ScrollView.h"

namespace Ostra {

// Beside a horizontal scroll view: it comes to rest on whole pages of some items each.
class ScrollViewPage : public Component, public BeginDragHandler, public EndDragHandler {
public:
  Ref<RectTransform> content;  // that of the scroll view: its children are the items
  float smooting = 4;          // glides for one second divided by this
  float sensitivity = 0;       // which part of a drag is added to it when it ends
  float moveNextPage = 0.2f;   // how much of a page must be dragged to turn it
  Callback<int32_t> OnPageChanged;

  ScrollViewPage() = default;
  ScrollViewPage(const ScrollViewPage&) = delete;

  void Init(int32_t pageSize, float itemSize, float moveNextPage);  // before all else; again when items come or go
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
  // In the scroll view's normalized position.
  std::vector<float> posList_;  // of each page
  float pagePer_ = 0;           // from one page to the next
  float targethorizontal_ = 0;
  float startDragHorizontal_ = 0;

  int32_t currentPageIndex_ = 0;
  bool isDrag_ = false;
  bool stopMove_ = true;
  float startTime_ = 0;  // seconds since the glide began
};

// The same without a scroll view: pages side by side, which it moves itself.
class ScrollPage : public Component, public DragHandler, public BeginDragHandler, public EndDragHandler {
public:
  Ref<Object> Rect_Pages;       // its children are the pages
  Ref<Object> Rect_Num;         // a child for each page: that of the shown one is seen
  float DragSpeed = 1;          // how far pages move for a pixel of the finger
  float PageChangeRate = 0.3f;  // which part of a page must be dragged to turn it
  float MoveSpeed = 100;        // units a second

  int32_t CurPageIndex() const { return curPageIndex_; }
  Ref<Object> CurPage() const { return pages_[static_cast<size_t>(curPageIndex_)]; }

  void OnDrag(const PointerEvent& event) override { OnDragDelta(event.dragged, event.delta); }
  void OnBeginDrag(const PointerEvent& event) override { OnBeginDragGo(event.dragged); }
  void OnEndDrag(const PointerEvent& event) override { OnEndDragGo(event.dragged); }
  // For drags of other objects.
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
