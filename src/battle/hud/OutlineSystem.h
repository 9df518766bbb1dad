#pragma once

#include <vector>

#include "drawing/Drawable.h"
#include "objects/Component.h"

namespace Ostra {

// Draws an outline around units. For that it draws them again in one colour, shifted a little to each side and behind
// them.
class OutlineSystem : public Component, public Drawable {
public:
  float outlineSize = 0.06f;  // in cells
  Color outlineColor;
  int32_t outlineLayer = 0;  // bit mask of layers; units of OnToggleOutline on these layers are outlined, too
  std::vector<Ref<Object>> outlined;

  void SetColor(Color color);
  void onCreated() override { SetColor(outlineColor); }
  void collect(std::vector<DrawItem>& items) override;

private:
  void add(const Ref<Object>& unit);

  std::shared_ptr<Material> line_;
  std::vector<DrawItem> bodies_;  // a member, so that its memory is reused
};

}  // namespace Ostra
