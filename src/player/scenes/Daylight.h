#pragma once

#include <optional>
#include <vector>

#include "objects/Component.h"
#include "world/Global.h"

namespace Ostra {

// Changes the light of a scene with the time of day. It sets the values of the component Sun in the same object. The
// time comes from the player's clock or from the scene. Indoors it is always noon.
class Daylight : public Component {
public:
  struct Light {
    float hour = 12;
    vec3 angles{50, -40, 0};  // direction of the sun or the moon, in degrees
    Color color, sky, ground;
    float lamps = 0;
    Color horizon{0.8f, 0.87f, 0.9f, 1}, zenith{0.36f, 0.6f, 0.85f, 1};
  };
  std::vector<Light> lights;  // sorted by hour; interpolated between entries

  static Global<std::optional<float>> Hour;  // fixed time of day for pictures and tests; none: the scene's time

  void onFrame() override;
  void shineAt(float hour);

private:
  float secondsToUpdate_ = 0;
  bool isIndoors_ = false;
};

}  // namespace Ostra
