#pragma once

#include "drawing/Renderer.h"

namespace Ostra {

// Draws grid lines over an area. No template of the game uses this class.
class DrawMapGridLine : public Component {
public:
  vec3 startPos{0};
  int32_t row = 3, colomn = 10;          // number of cells along x and along z
  std::shared_ptr<Material> m_material;  // null: Materials/SceneHoldLine
  float LineWidth = 0.02f;
  bool isAutoShow = false;  // false: hidden until ShowGrid(true)

  void ShowGrid(bool isTrue);

  void onStart() override;
  void onDestroyed() override;

private:
  Ref<Object> line_;
};

// A coloured tile with grid lines.
class DrawMapGridTip : public Component {
public:
  int32_t m_gridW = 100, m_gridH = 100;
  std::shared_ptr<Material> greenMaterial, redMaterial, GridTipsLine;
  Ref<MeshRenderer> Plan;
  Ref<Object> Line;  // parent of the grid lines, which are drawn once
  float LineWidth = 0.02f;

  void drawMaterial(std::string_view color);  // "green" or "red"; any other text hides the tile
  void drawPlan();
  void drawLine();

  void onStart() override;
};

}  // namespace Ostra
