#pragma once

#include <optional>
#include <vector>

#include "objects/Component.h"
#include "world/Global.h"

namespace Ostra {

// Beside a Sun: lets it follow the hour that the player's clock shows, or that the scene has for itself. Indoors it is
// always noon.
class Daylight : public Component {
public:
  struct Light {
    float hour = 12;
    vec3 angles{50, -40, 0};  // of the sun, or of the moon
    Color color, sky, ground;
    float lamps = 0;
    Color horizon{0.8f, 0.87f, 0.9f, 1}, zenith{0.36f, 0.6f, 0.85f, 1};
  };
  std::vector<Light> lights;  // by their hours; from one to the next it changes slowly

  static Global<std::optional<float>> Hour;  // for pictures and tests: in place of what the clock shows

  void onFrame() override;
  void shineAt(float hour);

private:
  float wait_ = 0;  // seconds until the next look at the clock
  bool isIndoors_ = false;
};

}  // namespace Ostra
