#pragma once

#include "objects/Component.h"
#include "objects/Routine.h"

namespace Ostra {

// An arrow of an attack by surprise: it flies in an arc along x, and is gone where it lands.
class FlyArrowInSneak : public Component {
public:
  float angle = -45;  // in which it leaves the bow
  float g = 800;

  void StartFly(vec3 startPos, vec3 endPos, float time, float g, float angle);

  // When it is at the top, if it flies for so long and ends so much below its start.
  static float CaculateT1(float time, float g, float tH) { return (time * time - 2 * tH / g) / (2 * time); }

private:
  Routine fly(vec3 start, vec3 end, float time);
};

}  // namespace Ostra
