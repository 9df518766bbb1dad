#include "raids/FlyArrowInSneak.h"

#include "world/World.h"

namespace Ostra {

void FlyArrowInSneak::StartFly(vec3 startPos, vec3 endPos, float time, float gravity, float tilt) {
  angle = tilt;
  g = gravity;
  object().transform.setPosition(startPos);
  object().setActive(true);
  start(fly(startPos, endPos, time));
}

Routine FlyArrowInSneak::fly(vec3 start, vec3 end, float time) {
  constexpr float kFalling = 45, kAlongX = -90;
  const float top = CaculateT1(time, g, start.y - end.y), height = start.y + 0.5f * g * top * top;
  const auto share = [](float part, float whole) { return whole > 0 ? std::clamp(part / whole, 0.0f, 1.0f) : 1.0f; };
  for (float t = 0; t < time; t += World::current().clock.delta()) {
    const float rise = share(t, top), fall = share(t - top, time - top);
    const float tilt = t < top ? glm::mix(angle, 0.0f, rise) : glm::mix(0.0f, kFalling, share(t - top, top));
    const float y = t < top ? glm::mix(start.y, height, rise) : glm::mix(height, end.y, fall);
    object().transform.setLocalAngles({tilt, kAlongX, 0});
    object().transform.setPosition({glm::mix(start.x, end.x, share(t, time)), y, start.z});
    co_await nextFrame();
  }
  destroy(object());
}

const MemberTable<FlyArrowInSneak> kFlyArrowInSneak =
    Members<&FlyArrowInSneak::angle, &FlyArrowInSneak::g, &FlyArrowInSneak::StartFly>{};

}  // namespace Ostra
