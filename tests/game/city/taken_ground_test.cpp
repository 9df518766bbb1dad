#include "../PlayerTest.h"
#include "Finger.h"
#include "camera/CameraMove.h"
#include "ground/GameSceneHelper.h"
#include "ground/SceneHoldAreaDrawer.h"

namespace Ostra {

using TakenGround = PlayerTest;

TEST_F(TakenGround, ShowsWhileABuildingIsMoved) {
  haveRole();
  start();
  ASSERT_EQ(goOn(), kInTheGame);
  const Ref<SceneHoldAreaDrawer> area = GameSceneHelper::CityHoldDrawer();
  const auto isShown = [&] {
    const Ref<MeshRenderer> cover = area->component<MeshRenderer>();
    return cover && cover->enabled() && cover->mesh && !cover->mesh->vertices.empty();
  };
  EXPECT_FALSE(isShown());
  tapBuilding("TownHall");
  Finger finger;
  finger.press(
      vec2(CameraMove::Instance()->GetCamera()->worldToScreen(buildingOf("TownHall")->transform().position())));
  for (int i = 0; i < 5; ++i) finger.moveBy({12, 6});
  waitUntil(isShown, "the cover over what is taken");
  finger.release();
}

}  // namespace Ostra
