#pragma once

#include "drawing/Renderer.h"

namespace Ostra {

// Lines around the cells of an area: where troops may be put before a city.
class DrawMapGridLine : public Component {
public:
  vec3 startPos{0};
  int32_t row = 3, colomn = 10;          // cells along x and along z
  std::shared_ptr<Material> m_material;  // none: that of held areas
  float LineWidth = 0.02f;
  bool isAutoShow = false;  // else it waits for ShowGrid

  void ShowGrid(bool isTrue);

  void onStart() override;
  void onDestroyed() override;

private:
  Ref<Object> line_;
};

// A coloured tile with lines around its cells.
class DrawMapGridTip : public Component {
public:
  int32_t m_gridW = 100, m_gridH = 100;
  std::shared_ptr<Material> greenMaterial, redMaterial, GridTipsLine;
  Ref<MeshRenderer> Plan;
  Ref<Object> Line;  // of the lines; they are drawn once
  float LineWidth = 0.02f;

  void drawMaterial(std::string_view color);  // "green" or "red"; any other hides it
  void drawPlan();
  void drawLine();

  void onStart() override;
};

}  // namespace Ostra
