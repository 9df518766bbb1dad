#pragma once

#include "canvas/LayoutGroup.h"
#include "canvas/ScrollView.h"

namespace Ostra {

// Opens and closes a scroll view with a grid like a drop-down list. It grows from a fixed edge.
class UIExpandableList : public Component {
public:
  enum class Direction : int32_t { Left, Right, Up, Down };
  enum class Constraint : int32_t {
    Fixed,  // opens to its size in the template
    // Opens to the size of its cells, at most that of the container. If the grid is flexible, it works like Fixed.
    Adaptive,
    Contain  // fills the container
  };
  struct Rect {
    float left = 0, right = 0, top = 0, bottom = 0;
  };

  Direction m_direction = Direction::Left;
  Constraint m_constraint = Constraint::Fixed;
  Ref<ScrollView> m_scrollRect;  // null: the first scroll view below this object
  Ref<GridLayout> m_gridLayout;  // null: the first grid below this object
  bool m_ignoreTimeScale = false;
  float m_duration = 1;
  Ref<RectTransform> m_container;  // limits the size, except for Constraint::Fixed
  Rect m_boundary;                 // distances from the container's edges

  UIExpandableList() = default;
  UIExpandableList(const UIExpandableList&) = delete;

  // `time` is in seconds; 0: the previous duration.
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

// A tool for developers with four buttons that open and close a list.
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
