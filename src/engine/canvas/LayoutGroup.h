#pragma once

#include "canvas/Alignment.h"
#include "canvas/LayoutPart.h"
#include "canvas/RectTransform.h"

namespace Ostra {

// Puts its active children in order, once a frame and whenever arrange() is called.
class LayoutGroup : public Component, public LayoutPart {
public:
  vec4 padding{0};  // left, bottom, right, top
  Alignment childAlignment = Alignment::UpperLeft;
  bool fitWidth = false, fitHeight = false;  // as large as its content

protected:
  std::vector<RectTransform*> rects() const;  // of the children that take part
  void fit(vec2 content);
  vec2 begin(vec2 content) const;  // from the corner at the top left to where the content begins, right and down
};

// In a row or a column, each child in its own size. One that is stretched across keeps that.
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

// In cells of one size, from the top left.
class GridLayout : public LayoutGroup {
public:
  enum class Constraint { Flexible, FixedColumnCount, FixedRowCount };  // flexible: as many as there is room for

  vec2 cellSize{100};
  vec2 spacing{0};
  Axis startAxis = Axis::Horizontal;  // along which cells are filled first
  Constraint constraint = Constraint::Flexible;
  int32_t constraintCount = 2;

  void arrange() override;

private:
  ivec2 cellCounts(int children) const;
};

}  // namespace Ostra
