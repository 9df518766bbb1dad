#pragma once

#include <vector>

#include "drawing/Drawable.h"
#include "objects/Component.h"

namespace Ostra {

// A line around whoever is aimed at: what is seen of him once more in one colour, a little to each side and behind him.
class OutlineSystem : public Component, public Drawable {
public:
  float outlineSize = 0.06f;  // in the world
  Color outlineColor;
  int32_t outlineLayer = 0;  // of units that were toggled, by bits: see OnToggleOutline
  std::vector<Ref<Object>> outlined;

  void SetColor(Color color);
  void onCreated() override { SetColor(outlineColor); }
  void collect(std::vector<DrawItem>& items) override;

private:
  void add(const Ref<Object>& unit);

  std::shared_ptr<Material> line_;
  std::vector<DrawItem> bodies_;  // kept for its memory
};

}  // namespace Ostra
