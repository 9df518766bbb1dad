#pragma once

#include <memory>
#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// Colour of the floor below the selected building; empty: no floor.
enum class BuildGridColor : int32_t { empty, red, green };

// Four arrows around the selected building. They show that it can be moved.
class BuildArrowScript : public Component {
public:
  Ref<Object> lv_jiantou_Right, lv_jiantou_Left, lv_jiantou_Front, lv_jiantou_Back;

  void SetSize(int32_t width, int32_t height);
  void SetMaterial(const std::shared_ptr<Material>& material);
};

// The floor below the selected building, with the outlines of its cells. The floor follows the building.
class BuildEditStateFloorScript : public Component {
public:
  std::shared_ptr<Material> GreenMaterialArrow, RedMaterialArrow, GreenMaterialFloor, RedMaterialFloor, LineMaterial;
  float LineWidth = 0.02f;
  Ref<Object> Floor;
  Ref<MeshRenderer> Floor_Renderer;
  Ref<Object> LinePos;  // parent of the outlines
  Ref<BuildArrowScript> BuildArrow;

  void Show(Ref<Object> target, int32_t gridW, int32_t gridH, BuildGridColor color);

  void onLate() override;

private:
  void drawLines(int32_t gridW, int32_t gridH);
  void setLine(size_t index, vec3 from, vec3 to);

  std::vector<Ref<LineRenderer>> lines_;
  Ref<Object> target_;
};

}  // namespace Ostra
