#include "ui/widgets/MapView.h"

#include "CanvasTest.h"
#include "values/Json.h"

namespace Ostra {
namespace {

constexpr const char* kScreen = R"({
  "name": "Map", "anchor": "Fill", "active": false,
  "children": [{
    "name": "Land", "anchor": "Fill", "Image": {}, "MapView": {"Least": [-30, -20], "Most": [30, 20]},
    "children": [{"name": "Camp", "size": [40, 40]}, {"name": "Gate", "size": [40, 40]}]
  }]
})";
constexpr const char* kLand = R"({
  "name": "Country", "position": [500, 0, 0],
  "children": [
    {"name": "Camera", "Camera": {"fieldOfView": 30, "layers": 4096}},
    {"name": "Camp", "position": [-10, 0.8, 2.5]}, {"name": "Gate", "position": [12, 0.8, 2.5]}, {"name": "Clouds", "children": [{"name": "West", "position": [-3, 6, 0]}, {"name": "East", "position": [3, 6, 0]}]}
  ]
})";

class MapViewTest : public CanvasTest {
protected:
  MapViewTest() {
    makeCanvas();
    screen = put(kScreen);
    land = screen->componentBelow<MapView>(Search::All);
    land->Land = Template::read("Country", parseJson(kLand, "Country"));
    screen->setActive(true);
    frames(1);
  }
  vec2 sign(const char* name) const { return RectTransform::of(*land->object().child(name)).anchoredPosition(); }

  Ref<Object> screen;
  Ref<MapView> land;
};

TEST_F(MapViewTest, SignsStayAboveTheirObjectsOnTheMap) {
  land->LookAt("Camp", true);
  frames(1);
  EXPECT_NEAR(sign("Camp").x, 0, 15);
  EXPECT_GT(sign("Camp").y, 0);  // LookAt() shows the place a little above the middle of the screen
  EXPECT_GT(sign("Gate").x, 200);
}

TEST_F(MapViewTest, MapFollowsTheFinger) {
  land->LookAt("Camp", true);
  frames(1);
  int pulls = 0;
  const auto listening = land->OnLookedAround.add([&] { ++pulls; });
  const vec2 before = sign("Gate");
  Finger finger;
  finger.press(vec2(700, 330));
  for (int i = 0; i < 10; ++i) finger.moveBy(vec2(-20, 0));
  EXPECT_NEAR(sign("Gate").x, before.x - 200, 50);  // the first pixels only start the drag
  finger.release();
  EXPECT_EQ(pulls, 1);
}

TEST_F(MapViewTest, MapStaysWithinItsBounds) {
  for (int i = 0; i < 12; ++i) Finger().drag(vec2(900, 330), vec2(100, 330));
  frames(60, 0.1);
  const float end = sign("Camp").x;
  Finger().drag(vec2(900, 330), vec2(100, 330));
  frames(60, 0.1);
  EXPECT_NEAR(sign("Camp").x, end, 1);
}

TEST_F(MapViewTest, CloudsDriftApartAndDisappear) {
  land->DriftApart("Clouds");
  frames(10, 0.1);
  EXPECT_GT(findObject("East")->transform.localPosition().x, 4);
  EXPECT_LT(findObject("West")->transform.localPosition().x, -4);
  frames(30, 0.1);
  EXPECT_FALSE(findObject("Clouds"));
}

TEST_F(MapViewTest, MapExistsOnlyWhileItsScreenIsOpen) {
  EXPECT_TRUE(findObject("Clouds"));
  land->SetShown("Clouds", false);
  EXPECT_FALSE(findObject("Clouds"));
  screen->setActive(false);
  frames(1);
  EXPECT_FALSE(findObject("Country"));
}

}  // namespace
}  // namespace Ostra
