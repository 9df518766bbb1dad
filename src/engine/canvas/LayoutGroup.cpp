#include "canvas/LayoutGroup.h"

namespace Ostra {

namespace {

// Places a child at a distance from the left or upper edge of its parent.
void placeFromStart(RectTransform& child, int axis, float start, float size) {
  vec2 low = child.anchorMin(), high = child.anchorMax(), delta = child.sizeDelta(), at = child.anchoredPosition();
  low[axis] = high[axis] = axis == 0 ? 0.0f : 1.0f;
  delta[axis] = size;
  at[axis] = axis == 0 ? start + size * child.pivot().x : -start - size * (1 - child.pivot().y);
  child.setAnchors(low, high);
  child.setSizeDelta(delta);
  child.setAnchoredPosition(at);
}

}  // namespace

std::vector<RectTransform*> LayoutGroup::rects() const {
  std::vector<RectTransform*> rects;
  for (size_t i = 0; i < object().childCount(); ++i) {
    const Ref<Object> child = object().child(i);
    if (!child->active()) continue;
    if (const Ref<RectTransform> rect = child->component<RectTransform>()) rects.push_back(rect.get());
  }
  return rects;
}

void LayoutGroup::fit(vec2 content) {
  RectTransform& own = RectTransform::of(object());
  if (fitWidth) own.setSize(Axis::Horizontal, content.x + padding.x + padding.z);
  if (fitHeight) own.setSize(Axis::Vertical, content.y + padding.y + padding.w);
}

vec2 LayoutGroup::begin(vec2 content) const {
  const vec2 room = RectTransform::of(object()).size() - vec2(padding.x + padding.z, padding.y + padding.w);
  return vec2(padding.x, padding.w) + (room - content) * roomBefore(childAlignment);
}

void LinearLayout::arrangeAlong(Axis axis) {
  const std::vector<RectTransform*> children = rects();
  const int along = axis == Axis::Horizontal ? 0 : 1, across = 1 - along;
  const auto isStretched = [&](const RectTransform& child) {
    return child.anchorMin()[across] != child.anchorMax()[across];
  };
  vec2 content(0);
  content[along] = spacing * static_cast<float>(std::max<int>(static_cast<int>(children.size()) - 1, 0));
  for (const RectTransform* child : children) {
    const vec2 size = child->size();
    content[along] += size[along];
    if (!isStretched(*child)) content[across] = std::max(content[across], size[across]);
  }
  fit(content);
  float next = begin(content)[along];
  for (RectTransform* child : children) {
    const vec2 size = child->size();
    placeFromStart(*child, along, next, size[along]);
    if (!isStretched(*child)) placeFromStart(*child, across, begin(size)[across], size[across]);
    next += size[along] + spacing;
  }
}

ivec2 GridLayout::cellCounts(int children) const {
  const int fixed = std::max(constraintCount, 1);
  const int others = 1 + std::max(children - 1, 0) / fixed;
  if (constraint == Constraint::FixedColumnCount) return {fixed, others};
  if (constraint == Constraint::FixedRowCount) return {others, fixed};
  const vec2 room = RectTransform::of(object()).size() - vec2(padding.x + padding.z, padding.y + padding.w);
  const vec2 pitch = cellSize + spacing;
  ivec2 counts(std::max(children, 1));
  for (int axis = 0; axis < 2; ++axis)
    if (pitch[axis] > 0)
      counts[axis] = std::clamp(toInt((room[axis] + spacing[axis] + 0.001f) / pitch[axis]), 1, counts[axis]);
  return counts;
}

void GridLayout::arrange() {
  const std::vector<RectTransform*> children = rects();
  if (children.empty()) return fit(vec2(0));
  const int count = static_cast<int>(children.size());
  const int first = startAxis == Axis::Horizontal ? 0 : 1, second = 1 - first;
  const int perLine = cellCounts(count)[first];
  ivec2 used;
  used[first] = std::min(perLine, count);
  used[second] = 1 + (count - 1) / perLine;
  const vec2 content = vec2(used) * cellSize + vec2(used - 1) * spacing;
  fit(content);
  const vec2 start = begin(content);
  for (int i = 0; i < count; ++i) {
    ivec2 cell;
    cell[first] = i % perLine;
    cell[second] = i / perLine;
    const vec2 at = start + vec2(cell) * (cellSize + spacing);
    for (int axis = 0; axis < 2; ++axis)
      placeFromStart(*children[static_cast<size_t>(i)], axis, at[axis], cellSize[axis]);
  }
}

const EnumTable<Axis> kAxes = Members<Axis::Horizontal, Axis::Vertical>{};

const EnumTable<GridLayout::Constraint> kConstraints = Members<GridLayout::Constraint::Flexible,
    GridLayout::Constraint::FixedColumnCount, GridLayout::Constraint::FixedRowCount>{};

const MemberTable<LayoutGroup> kLayoutGroup =
    Members<&LayoutGroup::padding, &LayoutGroup::childAlignment, &LayoutGroup::fitWidth, &LayoutGroup::fitHeight>{};

const MemberTable<LinearLayout, LayoutGroup> kLinearLayout = Members<&LinearLayout::spacing>{};
const MemberTable<HorizontalLayout, LinearLayout> kHorizontalLayout = {};
const MemberTable<VerticalLayout, LinearLayout> kVerticalLayout = {};

const MemberTable<GridLayout, LayoutGroup> kGridLayout = Members<&GridLayout::cellSize, &GridLayout::spacing,
    &GridLayout::startAxis, &GridLayout::constraint, &GridLayout::constraintCount>{};

}  // namespace Ostra
