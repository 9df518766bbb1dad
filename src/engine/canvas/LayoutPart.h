#pragma once

namespace Ostra {

// Beside Component: has a say in the layout of each frame.
class LayoutPart {
public:
  virtual ~LayoutPart() = default;
  virtual void arrange() = 0;  // its own size, and the places of its children, when all below it are arranged
};

}  // namespace Ostra
