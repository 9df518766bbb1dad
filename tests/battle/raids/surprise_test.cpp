#include "../fighters/SiegeTest.h"
#include "raids/FlyArrowInSneak.h"

namespace Ostra::GameBattle {
namespace {

class SurpriseTest : public SiegeTest {};

TEST_F(SurpriseTest, AnArrowFliesInAnArcAndIsGoneWhereItLands) {
  constexpr float kSeconds = 1, kGravity = 24;
  const Ref<Object> arrow = makeObject("Arrow");
  arrow->add<FlyArrowInSneak>()->StartFly({10, 2, 5}, {0, 2, 5}, kSeconds, kGravity, -40);
  float top = 0, topAt = 0, last = 10;
  for (int i = 0; arrow; ++i, frames(1, 1 / 30.0)) {
    ASSERT_LT(i, 60) << "it never lands";
    const vec3 place = arrow->transform.position();
    if (place.y > top) top = place.y, topAt = place.x;
    EXPECT_LE(place.x, last);
    last = place.x;
  }
  EXPECT_NEAR(top, 2 + kGravity * kSeconds * kSeconds / 8, 0.01f);
  EXPECT_NEAR(topAt, 5, 0.01f);
  EXPECT_LT(last, 0.5f);
}

}  // namespace
}  // namespace Ostra::GameBattle
