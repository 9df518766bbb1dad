#pragma once

#include "objects/Component.h"
#include "objects/Routine.h"

namespace Ostra {

// An arrow of a surprise attack. It flies in an arc along the x axis, and is destroyed when it lands.
class FlyArrowInSneak : public Component {
public:
  float angle = -45;  // initial tilt in degrees
  float g = 800;

  void StartFly(vec3 startPos, vec3 endPos, float time, float g, float angle);

  // Returns the seconds from the start to the highest point. The flight takes `time` seconds and ends `tH` below its
  // start.
  static float CaculateT1(float time, float g, float tH) { return (time * time - 2 * tH / g) / (2 * time); }

private:
  Routine fly(vec3 start, vec3 end, float time);
};

}  // namespace Ostra
