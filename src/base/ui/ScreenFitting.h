#pragma once

#include "objects/Component.h"
#include "world/Event.h"

namespace Ostra {

// These components adapt objects that were designed for the standard resolution to the actual screen, also when the
// size of the window changes.

// Sets the size of its object to that of the whole screen.
class FullResolutionScript : public Component {
public:
  void onCreated() override;

private:
  void fit();
  Subscription following_;
};

// Enlarges a background with the screen, so that it leaves no gap.
class BackgroundEnlargeMultipleScript : public Component {
public:
  enum class EnlargeType : int32_t {
    WidthAndHeight,
    Width,   // enlarges only the width, if the screen is wider than the design
    Height,  // enlarges only the height, if the screen is higher than the design
    XYZ      // enlarges width, height and depth
  };
  EnlargeType EnlType = EnlargeType::WidthAndHeight;

  void onCreated() override;

private:
  void fit();
  vec3 rawLocalScale_{1};
  Subscription following_;
};

}  // namespace Ostra
