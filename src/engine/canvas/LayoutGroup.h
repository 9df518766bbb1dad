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
  bool fitWidth = false, fitHeight = false;  // adapts its size to the content

protected:
  std::vector<RectTransform*> rects() const;  // of the children that are arranged
  void fit(vec2 content);
  vec2 begin(vec2 content) const;  // offset of the content from the top left corner; right and down are positive
};

// Arranges its children in a row or a column. The children keep their sizes. Children that are stretched across the
// direction stay stretched.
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
  enum class Constraint { Flexible, FixedColumnCount, FixedRowCount };  // Flexible: as many columns as fit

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
