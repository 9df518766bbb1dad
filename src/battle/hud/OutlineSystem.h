#pragma once

#include <vector>

#include "drawing/Drawable.h"
#include "objects/Component.h"

namespace Ostra {

// Draws outlines around units. For that, it draws the units again, in a single colour, behind the original and shifted
// a little to each side.
class OutlineSystem : public Component, public Drawable {
public:
  float outlineSize = 0.06f;  // in cells
  Color outlineColor;
  // Bit mask of layers. Units that OnToggleOutline has moved to one of these layers also get an outline.
  int32_t outlineLayer = 0;
  std::vector<Ref<Object>> outlined;

  void SetColor(Color color);
  void onCreated() override { SetColor(outlineColor); }
  void collect(std::vector<DrawItem>& items) override;

private:
  void add(const Ref<Object>& unit);

  std::shared_ptr<Material> outlineMaterial_;
  std::vector<DrawItem> bodies_;  // a member, so that its memory is reused in each frame
};

}  // namespace Ostra
