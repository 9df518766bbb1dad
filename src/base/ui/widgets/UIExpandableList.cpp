#include "ui/widgets/UIExpandableList.h"

#include <algorithm>

#include "canvas/Button.h"
#include "canvas/Image.h"
#include "canvas/Text.h"
#include "core/Utility.h"

namespace Ostra {

namespace {

// Alignment of the cells in a list that opens to one side. The cells are aligned to the edge that moves while it opens.
struct ExpandableListAlignment {
  Axis startAxis;
  std::array<Alignment, 3> fitting;  // allowed alignments; the first is used if the template has another one
};
constexpr ExpandableListAlignment kSettings[] = {
    {Axis::Horizontal, {Alignment::MiddleLeft, Alignment::LowerLeft, Alignment::UpperLeft}},
    {Axis::Horizontal, {Alignment::MiddleRight, Alignment::LowerRight, Alignment::UpperRight}},
    {Axis::Vertical, {Alignment::UpperCenter, Alignment::UpperLeft, Alignment::UpperRight}},
    {Axis::Vertical, {Alignment::LowerCenter, Alignment::LowerLeft, Alignment::LowerRight}},
};

}  // namespace

void UIExpandableList::onCreated() {
  if (!m_scrollRect) m_scrollRect = object().componentBelow<ScrollView>(Search::All);
  if (!m_gridLayout) m_gridLayout = object().componentBelow<GridLayout>(Search::All);
  if (!m_scrollRect || !m_gridLayout) return;
  scrollRectTran_ = RectTransform::of(m_scrollRect->object());
  initSize_ = scrollRectTran_->sizeDelta();
  UpdateSettingByDirection(m_direction);
  ResetToMin();
}

void UIExpandableList::UpdateSettingByDirection(Direction direction) {
  if (!m_gridLayout) return;
  const ExpandableListAlignment& setting = kSettings[static_cast<size_t>(direction)];
  m_gridLayout->startAxis = setting.startAxis;
  if (std::ranges::find(setting.fitting, m_gridLayout->childAlignment) == setting.fitting.end())
    m_gridLayout->childAlignment = setting.fitting[0];
}

void UIExpandableList::UpdateSize(float size) {
  if (!scrollRectTran_) return;
  scrollRectTran_->setSize(axis() == 0 ? Axis::Horizontal : Axis::Vertical, size);
  Transform& transform = scrollRectTran_->transform();
  vec3 place = transform.localPosition();
  switch (m_direction) {
    case Direction::Left: place.x = -0.5f * size - m_boundary.right; break;
    case Direction::Right: place.x = 0.5f * size + m_boundary.left; break;
    case Direction::Up: place.y = 0.5f * size + m_boundary.bottom; break;
    case Direction::Down: place.y = -0.5f * size - m_boundary.top; break;
  }
  transform.setLocalPosition(place);
}

float UIExpandableList::GetCurSize() const { return scrollRectTran_ ? scrollRectTran_->sizeDelta()[axis()] : 0; }

float UIExpandableList::GetMaxSize() const {
  switch (m_constraint) {
    case Constraint::Adaptive: return GetAdaptiveSize();
    case Constraint::Contain: return GetContainerSize();
    default: return GetInitSize();
  }
}

float UIExpandableList::GetAdaptiveSize() const {
  const auto capped = [this](float size) { return m_container ? std::min(size, GetContainerSize()) : size; };
  if (!m_scrollRect || !m_gridLayout || m_gridLayout->constraint == GridLayout::Constraint::Flexible)
    return capped(GetInitSize());
  // Computes how many cells the list has in the direction in which it opens.
  const int32_t count = m_gridLayout->constraintCount;
  const bool isFixed = (m_gridLayout->constraint == GridLayout::Constraint::FixedColumnCount) == (axis() == 0);
  auto cells = static_cast<int32_t>(m_gridLayout->object().childCount());
  if (isFixed && count >= 1)
    cells = count;
  else if (!isFixed && count >= 2)
    cells = (cells + count - 1) / count;
  float size = static_cast<float>(cells) * m_gridLayout->cellSize[axis()] +
               static_cast<float>(cells - 1) * m_gridLayout->spacing[axis()];
  if (const Ref<RectTransform> viewport = m_scrollRect->viewport)
    size += viewport->offsetMin()[axis()] - viewport->offsetMax()[axis()];
  return capped(size);
}

float UIExpandableList::GetContainerSize() const {
  if (!m_container) return 0;
  const vec2 size = m_container->size();
  return axis() == 0 ? size.x - m_boundary.left - m_boundary.right : size.y - m_boundary.top - m_boundary.bottom;
}

bool UIExpandableList::IsExpanded() const {
  return !isMoving_ && GenUtil::Util::Utility::IsEqual(GetCurSize(), GetMaxSize());
}

void UIExpandableList::animate(float size, float time, Callback<> onFinish) {
  if (time > 0) m_duration = time;
  m_duration = std::max(m_duration, 0.00001f);
  onFinish_ = std::move(onFinish);
  sizeFrom_ = GetCurSize();
  sizeTo_ = size;
  time_ = 0;
  isMoving_ = true;
  setEnabled(true);
}

void UIExpandableList::onFrame() {
  if (!isMoving_) return;
  const FrameClock& clock = World::current().clock;
  time_ += m_ignoreTimeScale ? clock.unscaledDelta() : clock.delta();
  UpdateSize(glm::mix(sizeFrom_, sizeTo_, std::min(time_ / m_duration, 1.0f)));
  if (time_ < m_duration) return;
  isMoving_ = false;
  setEnabled(false);
  const Callback<> onFinish = onFinish_;  // a copy, because the callback may start the next animation
  onFinish();
}

void UIExpandableListTest::onStart() {
  const Ref<Object> canvas = makeObject("UIExpandableListTest");
  canvas->layer = object().layer;
  canvas->add<Canvas>()->sortingOrder = 1000;
  float x = 70;
  for (const char* name : {"Expand", "Contract", "Min", "Max"}) {
    const Ref<Object> button = makeObject(name, canvas);
    button->layer = canvas->layer;
    RectTransform& place = RectTransform::of(*button);
    place.setAnchors({0, 1}, {0, 1});
    place.setSizeDelta({110, 40});
    place.setAnchoredPosition({x, -30});
    x += 120;
    button->add<Image>()->color = {0.2f, 0.2f, 0.2f, 0.8f};
    button->add<Button>()->onClick += [self = Ref<UIExpandableListTest>(this), name] {
      if (self) self->call(name);
    };
    const Ref<Text> text = makeObject("Text", button)->add<Text>();
    text->object().layer = canvas->layer;
    text->text = name;
    text->fontSize = 20;
    text->alignment = Alignment::MiddleCenter;
  }
}

const EnumTable<UIExpandableList::Direction> kDirections = Members<UIExpandableList::Direction::Left,
    UIExpandableList::Direction::Right, UIExpandableList::Direction::Up, UIExpandableList::Direction::Down>{};

const EnumTable<UIExpandableList::Constraint> kConstraints = Members<UIExpandableList::Constraint::Fixed,
    UIExpandableList::Constraint::Adaptive, UIExpandableList::Constraint::Contain>{};

const MemberTable<UIExpandableList::Rect> kRect = Members<&UIExpandableList::Rect::left, &UIExpandableList::Rect::right,
    &UIExpandableList::Rect::top, &UIExpandableList::Rect::bottom>{};

const MemberTable<UIExpandableList> kUIExpandableList = Members<&UIExpandableList::m_direction,
    &UIExpandableList::m_constraint, &UIExpandableList::m_scrollRect, &UIExpandableList::m_gridLayout,
    &UIExpandableList::m_ignoreTimeScale, &UIExpandableList::m_duration, &UIExpandableList::m_container,
    &UIExpandableList::m_boundary, &UIExpandableList::Expand, &UIExpandableList::Contract,
    &UIExpandableList::ResetToMin, &UIExpandableList::ResetToMax, &UIExpandableList::IsExpanding,
    &UIExpandableList::IsContracting, &UIExpandableList::IsExpanded, &UIExpandableList::GetCurSize,
    &UIExpandableList::GetInitSize, &UIExpandableList::GetMinSize, &UIExpandableList::GetMaxSize,
    &UIExpandableList::GetAdaptiveSize, &UIExpandableList::GetContainerSize,
    &UIExpandableList::UpdateSettingByDirection, &UIExpandableList::UpdateSize, &UIExpandableList::ScrollRectTran>{};

const MemberTable<UIExpandableListTest> kUIExpandableListTest =
    Members<&UIExpandableListTest::list, &UIExpandableListTest::Expand, &UIExpandableListTest::Contract,
        &UIExpandableListTest::Min, &UIExpandableListTest::Max>{};

}  // namespace Ostra
