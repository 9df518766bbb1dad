#include "scenes/Daylight.h"

#include <algorithm>
#include <utility>

#include "core/LogTime.h"
#include "drawing/Renderer.h"
#include "scenes/GameSceneManager.h"
#include "scenes/SceneHooks.h"

namespace Ostra {

Global<std::optional<float>> Daylight::Hour;

namespace {

constexpr float kDay = 24;                  // hours
constexpr float kIndoors = 12;              // indoors, the light is always that of this hour
constexpr float kSecondsBetweenUpdates = 10;  // each change of the sun redraws the whole shadow map

float hourOfScene() {
  if (const auto scene = KvLib::GameSceneManager::Instance().Cur<KvLib::GameSceneBase>())
    if (const std::optional<float> own = scene->Hour()) return *own;
  const auto now = localNow();
  const std::chrono::duration<float, std::ratio<3600>> hours = now - date::floor<date::days>(now);
  return hours.count();
}

Color mix(const Color& from, const Color& to, float blend) {
  return {glm::mix(from.r, to.r, blend), glm::mix(from.g, to.g, blend), glm::mix(from.b, to.b, blend),
      glm::mix(from.a, to.a, blend)};
}

}  // namespace

void Daylight::onFrame() {
  secondsToUpdate_ -= World::current().clock.unscaledDelta();
  const bool wasIndoors = std::exchange(isIndoors_, sceneHooks().isIndoors());
  if (secondsToUpdate_ > 0 && isIndoors_ == wasIndoors) return;
  secondsToUpdate_ = kSecondsBetweenUpdates;
  shineAt(isIndoors_ ? kIndoors : Hour->value_or(hourOfScene()));
}

void Daylight::shineAt(float hour) {
  const Ref<Sun> sun = component<Sun>();
  if (!sun || lights.empty()) return;
  const auto after = std::ranges::upper_bound(lights, hour, {}, &Light::hour);
  const Light& next = after == lights.end() ? lights.front() : *after;
  const Light& last = after == lights.begin() ? lights.back() : *std::prev(after);
  const auto hoursTo = [&](float to) { return to < last.hour ? to + kDay - last.hour : to - last.hour; };
  const float between = hoursTo(next.hour);
  const float blend = between > 0 ? glm::smoothstep(0.0f, 1.0f, hoursTo(hour) / between) : 0;
  transform().setLocalAngles(glm::mix(last.angles, next.angles, blend));
  sun->color = mix(last.color, next.color, blend);
  sun->sky = mix(last.sky, next.sky, blend);
  sun->ground = mix(last.ground, next.ground, blend);
  sun->lamps = glm::mix(last.lamps, next.lamps, blend);
  sun->horizon = mix(last.horizon, next.horizon, blend);
  sun->zenith = mix(last.zenith, next.zenith, blend);
}

const MemberTable<Daylight::Light> kLight =
    Members<&Daylight::Light::hour, &Daylight::Light::angles, &Daylight::Light::color, &Daylight::Light::sky,
        &Daylight::Light::ground, &Daylight::Light::lamps, &Daylight::Light::horizon, &Daylight::Light::zenith>{};

const MemberTable<Daylight> kDaylight = Members<&Daylight::lights>{};

}  // namespace Ostra
