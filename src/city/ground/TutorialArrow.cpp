#include "ground/TutorialArrow.h"

#include "objects/Template.h"
#include "resources/Resources.h"
#include "ui/UTweener.h"

namespace Ostra {

namespace {

constexpr float kAway = 30;  // distance that the arrow moves while it bounces

Ref<Object> makeArrow(const char* arrow, const Object& beside, vec3 place, vec3 move) {
  const Ref<Object> made = instantiate(*loadResource<Template>(arrow), beside.parent());
  const Ref<UTweenPosition> bounce = made->component<UTweenPosition>();
  bounce->from = place;
  bounce->to = place + move;
  bounce->Play(true);
  return made;
}

}  // namespace

Ref<Object> AddTutorialArrow(Ref<Object> beside, float z) {
  constexpr float kHalf = 50;
  const vec3 place = beside->transform.localPosition(), half = beside->transform.localScale() * 0.5f;
  if (z == 0) z = place.z;
  const Ref<Object> made =
      makeArrow("GamePrefabs/TutorialArrow_d", *beside, {place.x, place.y + half.y + kHalf + kAway, z}, {0, -kAway, 0});
  made->layer = beside->layer;
  return made;
}

Ref<Object> AddTutorialArrowLd(Ref<Object> beside, float z) {
  constexpr float kSize = 100;
  const vec3 place = beside->transform.localPosition(), half = beside->transform.localScale() * 0.5f;
  if (z == 0) z = place.z;
  const Ref<Object> made = makeArrow("GamePrefabs/TutorialArrow_ld", *beside,
      {place.x + half.x, place.y + half.y + kSize * 0.5f + kAway, z}, {-kAway, -kAway, 0});
  made->transform.setLocalScale({kSize, kSize, 1});
  return made;
}

}  // namespace Ostra
