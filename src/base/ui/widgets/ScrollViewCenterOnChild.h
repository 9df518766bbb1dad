#pragma once

#include "canvas/ScrollView.h"

namespace Ostra {

// An addition to a scroll view with a row of cells. After a drag, the nearest cell moves to the centre. Cells are
// smaller the farther they are from the centre.
class ScrollViewCenterOnChild : public Component, public BeginDragHandler, public EndDragHandler {
public:
  using OnCenterBeginHandler = Callback<Ref<Object>>;
  using OnCenterHandler = Callback<Ref<Object>>;

  float ScrollSpeed = 8;
  int32_t CellWidth = 0;
  int32_t CellMaxWidth = 0;   // width of the largest cell
  int32_t ShiftingValue = 0;  // offset of the selected cell from the centre
  int32_t TouchPoint = 1;     // number of cells around the centre that SetShowIndex() accepts, such as 1, 3 or 5
  Ref<RectTransform> Content;
  // The cell at the centre has the scale 1. Each cell farther out is smaller by this value.
  float m_fScaleSpeed = 0.15f;
  float m_fMinScale = 0.5f;

  TemplateBoundEvent<Ref<Object>> OnCenterBegin;  // receives the cell that leaves the centre
  TemplateBoundEvent<Ref<Object>> OnCenter;       // receives the cell that moves to the centre

  ScrollViewCenterOnChild() = default;
  ScrollViewCenterOnChild(const ScrollViewCenterOnChild&) = delete;

  // Places the first cell this far from the centre, without an animation. From there, the view scrolls to its target.
  void InitPosition(float position);
  void SetPosition(int32_t index, float position);
  void SetShowIndex(int32_t changeNum, int32_t index);
  Routine SetShowIndexSecond(int32_t index);

  // Returns the distance between the centres of two neighbouring cells. The outer cell is `index` cells away from the
  // middle cell.
  float GetLenthByIndex(int32_t index) const;
  float GetScaleByLenth(float lenth) const;
  // For each cell, the position of the content that centres the cell.
  const std::vector<float>& PageArray() const { return pageArray_; }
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
  void raise(const TemplateBoundEvent<Ref<Object>>& event) const;

  Ref<ScrollView> scrollRect_;
  std::vector<float> pageArray_;
  float targetPagePosition_ = 0;
  bool isDrag_ = false;
  int32_t currentPage_ = 0;
  float gridSpacing_ = 0;
};

}  // namespace Ostra
