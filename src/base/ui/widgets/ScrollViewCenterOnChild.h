#pragma once

#include "canvas/ScrollView.h"

namespace Ostra {

// Beside a scroll view with a row of cells: the one nearest the middle glides there after a drag, and the others are
// the smaller the further they are from it.
class ScrollViewCenterOnChild : public Component, public BeginDragHandler, public EndDragHandler {
public:
  using OnCenterBeginHandler = Callback<Ref<Object>>;
  using OnCenterHandler = Callback<Ref<Object>>;

  float ScrollSpeed = 8;
  int32_t CellWidth = 0;
  int32_t CellMaxWidth = 0;   // of the widest one
  int32_t ShiftingValue = 0;  // how far beside the middle the chosen cell comes to rest
  int32_t TouchPoint = 1;     // SetShowIndex goes at most half so many cells from the middle
  Ref<RectTransform> Content;
  float m_fScaleSpeed = 0.15f;  // what each cell of distance takes from the scale
  float m_fMinScale = 0.5f;

  BoundEvent<Ref<Object>> OnCenterBegin;  // with the cell that leaves the middle
  BoundEvent<Ref<Object>> OnCenter;       // with the cell that is to come there

  ScrollViewCenterOnChild() = default;
  ScrollViewCenterOnChild(const ScrollViewCenterOnChild&) = delete;

  void InitPosition(float position);  // of the first cell, at once
  void SetPosition(int32_t index, float position);
  void SetShowIndex(int32_t changeNum, int32_t index);
  Routine SetShowIndexSecond(int32_t index);

  float GetLenthByIndex(int32_t index) const;  // from the middle of one cell to that of the next further out
  float GetScaleByLenth(float lenth) const;
  const std::vector<float>& PageArray() const { return pageArray_; }  // where the content centres each cell
  int32_t CurrentPage() const { return currentPage_; }

  void OnBeginDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void onCreated() override;
  void onEnabled() override;
  void onFrame() override;

private:
  int32_t pageCount() const { return static_cast<int32_t>(pageArray_.size()); }
  void setContentX(float x) { Content->setAnchoredPosition({x, Content->anchoredPosition().y}); }
  void centre(int32_t index);
  void raise(const BoundEvent<Ref<Object>>& event) const;

  Ref<ScrollView> scrollRect_;
  std::vector<float> pageArray_;
  float targetPagePosition_ = 0;
  bool isDrag_ = false;
  int32_t currentPage_ = 0;
  float gridSpacing_ = 0;
};

}  // namespace Ostra
