#include "ui/widgets/ScrollViewPage.h"

#include <algorithm>
#include <cmath>

namespace Ostra {

void ScrollViewPage::Init(int32_t pageSize, float itemSize, float moveNextPageBy) {
  moveNextPage = moveNextPageBy;
  scrollRect_ = component<ScrollView>();
  pageSize = std::max(pageSize, 1);
  const auto items = static_cast<int32_t>(content->object().childCount());
  const float page = static_cast<float>(pageSize) * itemSize;
  content->setSizeDelta({static_cast<float>(items) * itemSize, RectTransform::of(object()).size().y});

  // If everything fits, there is only one page.
  const float way = content->size().x - page;
  pagePer_ = way > 0 ? page / way : 1;
  posList_ = {0};
  for (int32_t first = pageSize; first < items && way > 0; first += pageSize)
    posList_.push_back(std::min(static_cast<float>(first) * itemSize / way, 1.0f));
  currentPageIndex_ = std::min(currentPageIndex_, pageCount() - 1);
}

void ScrollViewPage::PageTo(int32_t index, bool playAnim) {
  if (index < 0 || index >= pageCount()) return;
  setPageIndex(index);
  if (playAnim)
    startMove(index);
  else
    scrollRect_->setNormalizedPosition(Axis::Horizontal, posList_[static_cast<size_t>(index)]);
}

void ScrollViewPage::setPageIndex(int32_t index) {
  if (index == currentPageIndex_) return;
  currentPageIndex_ = index;
  OnPageChanged(index);
}

void ScrollViewPage::startMove(int32_t pageIndex) {
  targethorizontal_ = posList_[static_cast<size_t>(pageIndex)];
  stopMove_ = false;
  isDrag_ = false;
  startTime_ = 0;
}

void ScrollViewPage::onFrame() {
  if (!scrollRect_ || isDrag_ || stopMove_) return;
  startTime_ += World::current().clock.delta();
  const float part = std::min(startTime_ * smooting, 1.0f);
  const float at = scrollRect_->normalizedPosition().x;
  scrollRect_->setNormalizedPosition(Axis::Horizontal, glm::mix(at, targethorizontal_, part));
  stopMove_ = part >= 1;
}

void ScrollViewPage::OnBeginDrag(const PointerEvent&) {
  isDrag_ = true;
  if (scrollRect_) startDragHorizontal_ = scrollRect_->normalizedPosition().x;
}

void ScrollViewPage::OnEndDrag(const PointerEvent&) {
  if (!scrollRect_) return;
  const float at = scrollRect_->normalizedPosition().x;
  const float dragged = std::clamp(at + (at - startDragHorizontal_) * sensitivity, 0.0f, 1.0f) - startDragHorizontal_;
  int32_t index = currentPageIndex_;
  if (std::abs(dragged) > pagePer_ * moveNextPage) index += dragged < 0 ? -1 : 1;
  // Beyond the ends, the scroll view springs back by itself.
  if (index < 0 || index >= pageCount()) return;
  setPageIndex(index);
  startMove(index);
}

float ScrollPage::width() const { return RectTransform::of(object()).sizeDelta().x; }

void ScrollPage::movePages(float way) {
  for (const Ref<Object>& page : pages_)
    page->transform.setLocalPosition(page->transform.localPosition() + vec3(way, 0, 0));
}

void ScrollPage::onStart() {
  pages_ = Rect_Pages->children();
  for (size_t i = 1; i < pages_.size(); ++i) {
    Transform& page = pages_[i]->transform;
    page.setLocalPosition(page.localPosition() + vec3(static_cast<float>(i) * width(), 0, 0));
  }
}

void ScrollPage::OnDragDelta(Ref<Object>, vec2 delta) {
  if (std::abs(delta.x) > std::abs(delta.y)) movePages(delta.x * DragSpeed);
}

void ScrollPage::OnBeginDragGo(Ref<Object>) {
  moveToNextIndexPage_ = kNone;
  backCurPage_ = false;
}

void ScrollPage::OnEndDragGo(Ref<Object>) {
  if (pages_.empty()) return;
  const float x = CurPage()->transform.localPosition().x;
  const int32_t next = curPageIndex_ + (x < 0 ? 1 : -1);
  const bool turns = std::abs(x / width()) > PageChangeRate && next >= 0 && next < static_cast<int32_t>(pages_.size());
  moveToNextIndexPage_ = turns ? next : kNone;
  backCurPage_ = !turns;
}

void ScrollPage::onFrame() {
  constexpr float kThere = 0.1f;
  const float way = MoveSpeed * World::current().clock.delta();
  if (moveToNextIndexPage_ != kNone) {
    const bool goesLeft = moveToNextIndexPage_ > curPageIndex_;
    movePages(goesLeft ? -way : way);
    const float x = pages_[static_cast<size_t>(moveToNextIndexPage_)]->transform.localPosition().x;
    if (goesLeft ? x < kThere : x > kThere) {
      OnMovePageEnd(curPageIndex_, moveToNextIndexPage_);
      curPageIndex_ = std::exchange(moveToNextIndexPage_, kNone);
      CorrectedPosition();
    }
  }
  if (backCurPage_) {
    const bool goesLeft = CurPage()->transform.localPosition().x > 0;
    movePages(goesLeft ? -way : way);
    const float x = CurPage()->transform.localPosition().x;
    if (goesLeft ? x < kThere : x > kThere) {
      backCurPage_ = false;
      CorrectedPosition();
    }
  }
}

void ScrollPage::OnMovePageEnd(int32_t lastPageIndex, int32_t curPageIndex) {
  if (!Rect_Num) return;
  Rect_Num->child(static_cast<size_t>(lastPageIndex))->setActive(false);
  Rect_Num->child(static_cast<size_t>(curPageIndex))->setActive(true);
}

// Corrects the positions after the animation, which overshoots slightly.
void ScrollPage::CorrectedPosition() {
  if (pages_.size() < 2) return;
  for (size_t i = 0; i < pages_.size(); ++i)
    pages_[i]->transform.setLocalPosition(
        {width() * (static_cast<float>(i) - static_cast<float>(curPageIndex_)), 0, 0});
}

const MemberTable<ScrollViewPage> kScrollViewPage = Members<&ScrollViewPage::content, &ScrollViewPage::smooting,
    &ScrollViewPage::sensitivity, &ScrollViewPage::moveNextPage, &ScrollViewPage::OnPageChanged, &ScrollViewPage::Init,
    &ScrollViewPage::PageTo, &ScrollViewPage::pageCount, &ScrollViewPage::currentPageIndex>{};

const MemberTable<ScrollPage> kScrollPage = Members<&ScrollPage::Rect_Pages, &ScrollPage::Rect_Num,
    &ScrollPage::DragSpeed, &ScrollPage::PageChangeRate, &ScrollPage::MoveSpeed, &ScrollPage::CurPageIndex,
    &ScrollPage::CurPage, &ScrollPage::OnDragDelta, &ScrollPage::OnBeginDragGo, &ScrollPage::OnEndDragGo>{};

}  // namespace Ostra
