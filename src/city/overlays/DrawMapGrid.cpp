#include "overlays/DrawMapGrid.h"

#include "resources/Resources.h"

namespace Ostra {

namespace {

struct LineLook {
  std::shared_ptr<Material> material;
  float width;
  Color color;
};

// Draws lines for `alongX` by `alongZ` cells slightly above the ground.
void drawGrid(Object& parent, int32_t alongX, int32_t alongZ, const LineLook& look) {
  constexpr float kHeight = 0.11f;
  const auto add = [&](vec3 from, vec3 to) {
    const Ref<Object> made = makeObject("NewLine");
    made->setParent(parent, Object::Keep::LocalPlace);
    made->layer = parent.layer;
    LineRenderer& line = *made->add<LineRenderer>();
    line.sharedMaterials = {look.material};
    line.inWorld = false;
    line.points = {from, to};
    line.width = line.endWidth = look.width;
    line.color = line.endColor = look.color;
  };
  for (int32_t i = 0; i <= alongX; ++i) add({i, kHeight, 0}, {i, kHeight, alongZ});
  for (int32_t i = 0; i <= alongZ; ++i) add({0, kHeight, i}, {alongX, kHeight, i});
}

}  // namespace

void DrawMapGridLine::onStart() {
  if (!m_material) m_material = std::make_shared<Material>(*loadResource<Material>("Materials/SceneHoldLine"));
  line_ = makeObject("MapGrid");
  line_->transform.setPosition(startPos);
  drawGrid(*line_, row, colomn, {m_material, LineWidth, {}});
  ShowGrid(isAutoShow);
}

void DrawMapGridLine::ShowGrid(bool isTrue) {
  isAutoShow = isTrue;  // if the grid isn't drawn yet, onStart uses this value
  if (line_) line_->setActive(isTrue);
}

void DrawMapGridLine::onDestroyed() {
  if (line_) destroy(line_);
}

void DrawMapGridTip::onStart() {
  drawMaterial("green");
  drawPlan();
  drawLine();
}

void DrawMapGridTip::drawMaterial(std::string_view color) {
  const auto material = color == "green" ? greenMaterial : color == "red" ? redMaterial : nullptr;
  object().setActive(bool(material));
  if (material) Plan->sharedMaterials = {material};
}

void DrawMapGridTip::drawPlan() {
  const auto mesh = std::make_shared<Mesh>();
  const vec2 size(m_gridH, m_gridW);  // number of cells along x and along z
  for (const vec2 corner : {vec2(0, size.y), size, vec2(size.x, 0), vec2(0)})
    mesh->vertices.push_back({.position = {corner.x, 0, corner.y}});
  mesh->indices = {0, 1, 2, 2, 3, 0};
  Plan->mesh = mesh;
}

void DrawMapGridTip::drawLine() {
  if ((m_gridW == 1 && m_gridH == 1) || Line->childCount() > 0) return;
  drawGrid(*Line, m_gridH, m_gridW, {GridTipsLine, LineWidth, {1, 1, 1, 0.5f}});
}

const MemberTable<DrawMapGridLine> kDrawMapGridLine =
    Members<&DrawMapGridLine::startPos, &DrawMapGridLine::row, &DrawMapGridLine::colomn, &DrawMapGridLine::m_material,
        &DrawMapGridLine::LineWidth, &DrawMapGridLine::isAutoShow, &DrawMapGridLine::ShowGrid>{};

const MemberTable<DrawMapGridTip> kDrawMapGridTip = Members<&DrawMapGridTip::m_gridW, &DrawMapGridTip::m_gridH,
    &DrawMapGridTip::greenMaterial, &DrawMapGridTip::redMaterial, &DrawMapGridTip::GridTipsLine, &DrawMapGridTip::Plan,
    &DrawMapGridTip::Line, &DrawMapGridTip::LineWidth, &DrawMapGridTip::drawMaterial>{};

}  // namespace Ostra
