#pragma once

namespace Ostra {

// An interface for components that take part in each frame's layout.
class LayoutPart {
public:
  virtual ~LayoutPart() = default;
  virtual void arrange() = 0;  // sets its own size and places its children; called after its descendants were arranged
};

}  // namespace Ostra
