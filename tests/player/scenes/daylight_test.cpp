#include "scenes/Daylight.h"

#include "WorldTest.h"
#include "drawing/Renderer.h"
#include "scenes/SceneHooks.h"

namespace Ostra {
namespace {

class DaylightTest : public WorldTest {
protected:
  const Ref<Object> object = make(R"({"Sun": {}, "Daylight": {"lights": [
      {"hour": 6, "angles": [40, 0, 0], "color": [1, 1, 1]},
      {"hour": 20, "angles": [60, 0, 0], "color": [0, 0, 1], "lamps": 1}]}})");
  const Ref<Sun> sun = object->component<Sun>();
};

TEST_F(DaylightTest, LightIsInterpolatedBetweenTheHoursOfTheTable) {
  struct Case {
    float hour, red, lamps, pitch;
  };
  for (const Case& c : {Case{6, 1, 0, 40}, {13, 0.5f, 0.5f, 50}, {20, 0, 1, 60}, {1, 0.5f, 0.5f, 50}}) {
    SCOPED_TRACE(c.hour);
    object->component<Daylight>()->shineAt(c.hour);
    EXPECT_NEAR(sun->color.r, c.red, 0.01f);
    EXPECT_NEAR(sun->lamps, c.lamps, 0.01f);
    EXPECT_NEAR(sun->transform().localAngles().x, c.pitch, 0.1f);
  }
}

TEST_F(DaylightTest, LightFollowsThePlayersClockUnlessAnHourIsSet) {
  using namespace std::chrono;
  wallTime = WallTime(hours(12));  // 20:00 in the time zone of the tests
  frames();
  EXPECT_EQ(sun->lamps, 1);
  wallTime += hours(10);
  frames(200);
  EXPECT_NEAR(sun->lamps, 0, 0.001f);
  *Daylight::Hour = 20;
  frames(200);
  EXPECT_EQ(sun->lamps, 1);
  sceneHooks().isIndoors = [] { return true; };
  frames();
  EXPECT_LT(sun->lamps, 0.5f);
}

}  // namespace
}  // namespace Ostra
