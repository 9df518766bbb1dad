#pragma once

#include "canvas/LayoutPart.h"
#include "objects/Alignment.h"
#include "objects/RectTransform.h"

namespace Ostra {

// Arranges its active children, once per frame and whenever arrange() is called.
class LayoutGroup : public Component, public LayoutPart {
public:
  vec4 padding{0};  // left, bottom, right, top
  Alignment childAlignment = Alignment::UpperLeft;
  bool fitWidth = false, fitHeight = false;  // true: the group is as large as its content and padding

protected:
  std::vector<RectTransform*> rects() const;  // the rectangles of all active children
  void fit(vec2 content);
  // Returns where content of this size begins: its offset from the top left corner of the group. Right and down are
  // positive.
  vec2 begin(vec2 content) const;
};

// Arranges its children in a row or a column. The children keep their sizes. If the anchors of a child stretch it
// across the row or column, it stays stretched.
class LinearLayout : public LayoutGroup {
public:
  float spacing = 0;

protected:
  void arrangeAlong(Axis axis);
};

class HorizontalLayout : public LinearLayout {
public:
  void arrange() override { arrangeAlong(Axis::Horizontal); }
};

class VerticalLayout : public LinearLayout {
public:
  void arrange() override { arrangeAlong(Axis::Vertical); }
};

// Arranges its children in cells of equal size, starting at the top left.
class GridLayout : public LayoutGroup {
public:
  // Flexible: as many cells as fit are in each row, or in each column if `startAxis` is Vertical.
  enum class Constraint { Flexible, FixedColumnCount, FixedRowCount };

  vec2 cellSize{100};
  vec2 spacing{0};
  Axis startAxis = Axis::Horizontal;  // direction in which cells are filled first
  Constraint constraint = Constraint::Flexible;
  int32_t constraintCount = 2;

  void arrange() override;

private:
  ivec2 cellCounts(int children) const;
};

}  // namespace Ostra
