#pragma once

#include "canvas/LayoutGroup.h"
#include "canvas/ScrollView.h"

namespace Ostra {

// Opens and closes a scroll view with a grid like a drop-down list: it grows from one edge, which stays where it is.
class UIExpandableList : public Component {
public:
  enum class Direction : int32_t { Left, Right, Up, Down };
  enum class Constraint : int32_t {
    Fixed,     // opens to the size that it has in the template
    Adaptive,  // as large as its cells need, but no larger than the container
    Contain    // fills the container
  };
  struct Rect {
    float left = 0, right = 0, top = 0, bottom = 0;
  };

  Direction m_direction = Direction::Left;
  Constraint m_constraint = Constraint::Fixed;
  Ref<ScrollView> m_scrollRect;  // none: the first one below
  Ref<GridLayout> m_gridLayout;  // none: the first one below
  bool m_ignoreTimeScale = false;
  float m_duration = 1;
  Ref<RectTransform> m_container;  // where the list must stay
  Rect m_boundary;                 // how far from its edges

  UIExpandableList() = default;
  UIExpandableList(const UIExpandableList&) = delete;

  // In so many seconds; 0 stands for as many as last time.
  void Expand(float time, Callback<> onFinish = {}) { animate(GetMaxSize(), time, std::move(onFinish)); }
  void Contract(float time, Callback<> onFinish = {}) { animate(GetMinSize(), time, std::move(onFinish)); }
  void ResetToMin() { UpdateSize(GetMinSize()); }
  void ResetToMax() { UpdateSize(GetMaxSize()); }
  bool IsExpanding() const { return isMoving_ && sizeFrom_ < sizeTo_; }
  bool IsContracting() const { return isMoving_ && sizeFrom_ > sizeTo_; }
  bool IsExpanded() const;

  float GetCurSize() const;
  float GetInitSize() const { return initSize_[axis()]; }
  float GetMinSize() const { return 0; }
  float GetMaxSize() const;
  float GetAdaptiveSize() const;
  float GetContainerSize() const;
  void UpdateSettingByDirection(Direction direction);
  void UpdateSize(float size);
  Ref<RectTransform> ScrollRectTran() const { return scrollRectTran_; }

  void onCreated() override;
  void onFrame() override;

private:
  int axis() const { return m_direction == Direction::Left || m_direction == Direction::Right ? 0 : 1; }
  void animate(float size, float time, Callback<> onFinish);

  Ref<RectTransform> scrollRectTran_;
  vec2 initSize_{0};
  bool isMoving_ = false;
  float time_ = 0;
  float sizeFrom_ = 0, sizeTo_ = 0;
  Callback<> onFinish_;
};

// For developers: four buttons on the screen that move a list.
class UIExpandableListTest : public Component {
public:
  Ref<UIExpandableList> list;

  void onStart() override;
  void Expand() { list->Expand(0); }
  void Contract() { list->Contract(0); }
  void Min() { list->ResetToMin(); }
  void Max() { list->ResetToMax(); }
};

}  // namespace Ostra
