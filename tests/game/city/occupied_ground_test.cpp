#include "../PlayerTest.h"
#include "Finger.h"
#include "camera/CameraMove.h"
#include "ground/SceneHoldAreaDrawer.h"
#include "town/BuildingBuilder.h"

namespace Ostra {

using OccupiedGround = PlayerTest;

TEST_F(OccupiedGround, OccupiedGroundIsShownWhileABuildingIsMoved) {
  enterCity();
  const Ref<SceneHoldAreaDrawer> area = SceneHoldAreaDrawer::CityHoldDrawer();
  const auto isShown = [&] {
    const Ref<MeshRenderer> cover = area->component<MeshRenderer>();
    return cover && cover->enabled() && cover->mesh && !cover->mesh->vertices.empty();
  };
  EXPECT_FALSE(isShown());
  tapBuilding("TownHall");
  step(5);  // the camera may still be moving
  const BuildingInfo& hall = *buildingOf("TownHall");
  const vec3 middle = hall.transform().position() + vec3(hall.gridW, 0, hall.gridH) * 0.5f;
  Finger finger;
  finger.press(vec2(CameraMove::Instance()->GetCamera()->worldToScreen(middle)));
  for (int i = 0; i < 5; ++i) finger.moveBy({12, 6});
  waitUntil(isShown, "the cover over occupied cells");
  step(10);

  const auto colorOf = [](const Ref<Renderer>& renderer) {
    return renderer->sharedMaterials.at(0)->get<Color>("_Color");
  };
  for (const Ref<SceneHoldAreaDrawer>& terrace : {area, area->layer2, area->layer3})
    EXPECT_EQ(colorOf(terrace->component<MeshRenderer>()), (Color{1, 0, 0, 0.2f})) << terrace->object().name;
  EXPECT_EQ(colorOf(Camera::main()->object().component<LineDrawer>()), (Color{1, 1, 0, 1}));
  finger.release();
}

// The ground at this pixel lies behind the building, but the tap must select the building.
TEST_F(OccupiedGround, TapOnARoofSelectsTheBuilding) {
  enterCity();
  tapBuilding("TownHall");  // moves the building into view
  Finger().click(vec2(300, 100));
  const BuildingInfo& hall = *buildingOf("TownHall");
  constexpr float kRidge = 1.9f;
  const vec3 roof = hall.Build->transform.position() + vec3(0, kRidge, 0);
  waitUntil(
      [&] {
        if (!BuildingBuilder::Instance()->GetSelectBuilding())
          Finger().click(vec2(CameraMove::Instance()->GetCamera()->worldToScreen(roof)));
        return bool(BuildingBuilder::Instance()->GetSelectBuilding());
      },
      "the building to be selected");
  EXPECT_EQ(BuildingBuilder::Instance()->GetSelectBuilding()->data->CodeName, "TownHall");
}

}  // namespace Ostra
