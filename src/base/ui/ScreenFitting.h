#pragma once

#include "objects/Component.h"
#include "values/Event.h"

namespace Ostra {

// What was designed for the standard screen and has to follow the real one. Where the size of the window can change, so
// do these.

// Its rectangle is as large as the whole screen.
class FullResolutionScript : public Component {
public:
  void onCreated() override;

private:
  void fit();
  Subscription following_;
};

// Grows with the screen, so that a background leaves no gap.
class BackgroundEnlargeMultipleScript : public Component {
public:
  enum class EnlargeType : int32_t {
    WidthAndHeight,
    Width,   // when the screen is wider than the design
    Height,  // when it is higher
    XYZ
  };
  EnlargeType EnlType = EnlargeType::WidthAndHeight;

  void onCreated() override;

private:
  void fit();
  vec3 rawLocalScale_{1};
  Subscription following_;
};

}  // namespace Ostra
