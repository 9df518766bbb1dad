#pragma once

#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// Lets the renderers of an object flash in a colour.
class RenderColorFlicker : public Component {
public:
  float FlickerCD = 0.3f;  // minimum seconds between the starts of two flashes
  bool Enable = true;

  RenderColorFlicker() = default;
  RenderColorFlicker(const RenderColorFlicker&) = delete;

  void StartFlicker(Color srcColor, Color dstClolor, float time);  // srcColor has no effect
  void SetColor(Color color);
  void SetRawColor();
  void Clear() { SetRawColor(); }

  void onCreated() override;
  void onFrame() override;

private:
  struct FlickeringMaterial {
    std::shared_ptr<Material> material;
    Color rawColor;
  };
  std::vector<FlickeringMaterial> renderMaterials_;
  Color srcColor_;    // the current colour
  vec4 addColor_{0};  // colour that is subtracted per second, so that the original colour returns
  float addFlickerCD_ = 0;
  float runTime_ = 0, addTime_ = 0;
  bool isRun_ = false;
};

}  // namespace Ostra
