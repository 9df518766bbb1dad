#include "../fighters/SiegeTest.h"
#include "fighters/HeroMoveBack.h"
#include "raids/FlyArrowInSneak.h"

namespace Ostra::GameBattle {
namespace {

class SurpriseTest : public SiegeTest {};

TEST_F(SurpriseTest, ArrowFliesInAnArcAndDisappears) {
  constexpr float kSeconds = 1, kGravity = 24;
  const Ref<Object> arrow = makeObject("Arrow");
  arrow->add<FlyArrowInSneak>()->StartFly({10, 2, 5}, {0, 2, 5}, kSeconds, kGravity, -40);
  float top = 0, topAt = 0, last = 10;
  for (int i = 0; arrow; ++i, frames(1, 1 / 30.0)) {
    ASSERT_LT(i, 60) << "the arrow never lands";
    const vec3 place = arrow->transform.position();
    if (place.y > top) top = place.y, topAt = place.x;
    EXPECT_LE(place.x, last);
    last = place.x;
  }
  EXPECT_NEAR(top, 2 + kGravity * kSeconds * kSeconds / 8, 0.01f);
  EXPECT_NEAR(topAt, 5, 0.01f);
  EXPECT_LT(last, 0.5f);
}

TEST_F(SurpriseTest, HitGuardIsPushedBackButNotIntoTheCity) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  const struct {
    vec2 place;
    float way;
  } kCases[] = {{{34, 20}, 1}, {{30.5f, 20}, 0.5f}};
  for (const auto& [place, way] : kCases) {
    const Ref<Object> guard = makeObject("Guard");
    const vec2 world = GridQueries::GameToWorldCoordinate(place);
    guard->transform.setPosition({world.x, 0, world.y});
    guard->transform.setLocalAngles({0, 90, 0});  // the guard turns its back to the city
    guard->add<HeroMoveBack>()->HurtMoveBack();
    frames(30);
    EXPECT_NEAR(world.x - guard->transform.position().x, way, 0.11f);
  }
}

}  // namespace
}  // namespace Ostra::GameBattle
