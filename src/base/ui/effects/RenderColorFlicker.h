#pragma once

#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// Lets all that is seen of an object flash up in a colour and fade back.
class RenderColorFlicker : public Component {
public:
  float FlickerCD = 0.3f;  // at least so many seconds from one flash to the next
  bool Enable = true;

  RenderColorFlicker() = default;
  RenderColorFlicker(const RenderColorFlicker&) = delete;

  void StartFlicker(Color srcColor, Color dstClolor, float time);
  void SetColor(Color color);
  void SetRawColor();
  void Clear() { SetRawColor(); }

  void onCreated() override;
  void onFrame() override;

private:
  struct Flickering {
    std::shared_ptr<Material> material;
    Color rawColor;
  };
  std::vector<Flickering> renderMaterials_;
  Color srcColor_;    // shown now
  vec4 addColor_{0};  // its change in a second
  float addFlickerCD_ = 0;
  float runTime_ = 0, addTime_ = 0;
  bool isRun_ = false;
};

}  // namespace Ostra
