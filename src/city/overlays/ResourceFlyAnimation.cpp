#include "overlays/ResourceFlyAnimation.h"

#include "app/Input.h"
#include "camera/CameraMove.h"
#include "town/BuildingInfo.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

constexpr float kSeconds = 0.75f, kPause = 0.05f;  // seconds: duration of a flight; delay between two icons

}  // namespace

void ResourceFlyAnimation::onStart() {
  Image_Gain->object().setActive(false);
  *BuildingInfo::OnGain += {this, &ResourceFlyAnimation::startFlights};
}

void ResourceFlyAnimation::onDestroyed() { *BuildingInfo::OnGain -= {this, &ResourceFlyAnimation::startFlights}; }

ResourceFlyAnimation::Flight& ResourceFlyAnimation::freeFlight() {
  const auto free =
      std::ranges::find_if(flights_, [](const Flight& each) { return !each.flyingIcon->object().active(); });
  if (free != flights_.end()) return *free;
  return flights_.emplace_back(Flight{instantiate(Image_Gain->object(), &object())->component<Image>()});
}

void ResourceFlyAnimation::startFlights(Ref<BuildingInfo> building, const std::string& icon, int32_t amount) {
  constexpr int32_t kLeast = 4, kMost = 12, kEach = 200;  // minimum and maximum number of icons; amount for each icon
  // Pixels by which the curved paths spread; height of their control points above the building, in pixels.
  constexpr float kSpread = 46, kRise = 150;
  const std::shared_ptr<Sprite> sprite = iconOf(IconType::TokenIcon, icon);
  const auto goal = std::ranges::find_if(goals, [&](const Ref<Image>& each) { return each->sprite == sprite; });
  const Ref<Camera> eye = CameraMove::Instance()->GetCamera(), interface = Canvas::cameraOf(object());
  if (amount <= 0 || goal == goals.end() || !eye || !interface) return;
  const vec2 start(eye->worldToScreen(building->transform().position()));
  const auto at = [&](vec2 pixel) {
    return interface->screenToWorld({pixel, CameraCanvasPlacer::distanceOf(object())});
  };
  for (int32_t i = 0, count = std::clamp(amount / kEach, kLeast, kMost); i < count; ++i) {
    const auto number = static_cast<float>(i);
    const vec2 aside = vec2(std::sin(number * 2.4f), std::cos(number * 2.4f)) * kSpread;
    Flight& flight = freeFlight();
    flight.from = at(start);
    flight.controlPoint = at(start + aside * 2.0f + vec2(0, kRise));
    flight.to = (*goal)->transform().position();
    flight.age = -kPause * number;
    flight.speed = 1;
    flight.flyingIcon->sprite = sprite;
    flight.flyingIcon->transform().setPosition(flight.from);
    flight.flyingIcon->transform().setLocalScale(vec3(0));
    flight.flyingIcon->object().setActive(true);
  }
}

void ResourceFlyAnimation::onFrame() {
  constexpr float kTappedSpeed = 5;
  const bool isTapped = service<Input>().anyPressed();
  for (Flight& flight : flights_) {
    if (!flight.flyingIcon->object().active()) continue;
    if (isTapped) flight.speed = kTappedSpeed;
    flight.age += World::current().clock.delta() * flight.speed;
    const float way = std::max(flight.age / kSeconds, 0.0f);
    if (way >= 1) {
      flight.flyingIcon->object().setActive(false);
      continue;
    }
    const float eased = way * way;  // the icon starts slowly
    flight.flyingIcon->transform().setPosition(glm::mix(
        glm::mix(flight.from, flight.controlPoint, eased), glm::mix(flight.controlPoint, flight.to, eased), eased));
    flight.flyingIcon->transform().setLocalScale(vec3(std::min(way * 6, 1.0f)));
  }
}

const MemberTable<ResourceFlyAnimation> kResourceFlyAnimation =
    Members<&ResourceFlyAnimation::Image_Gain, &ResourceFlyAnimation::goals>{};

}  // namespace Ostra
