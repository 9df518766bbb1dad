#pragma once

namespace Ostra {

// An interface for components that take part in each frame's layout.
class LayoutPart {
public:
  virtual ~LayoutPart() = default;
  // For example sets its own size and places its children. Called after its descendants were arranged.
  virtual void arrange() = 0;
};

}  // namespace Ostra
