#include "../PlayerTest.h"
#include "camera/CameraMove.h"
#include "scenes/GameSceneManager.h"
#include "ui/UIManager.h"
#include "ui/UIRootScript.h"

namespace Ostra {
namespace {

using Arrival = PlayerTest;

TEST_F(Arrival, CameraDoesntJumpAfterTheLoadingScreen) {
  using Status = SwitchSceneAnim::UIRoot_SwitchSceneScript::Status;
  haveRole();
  start();
  std::optional<vec3> before;
  float furthest = 0, way = 0;
  const auto look = [&] {
    const Ref<CameraMove> camera = CameraMove::Instance();
    if (!camera) return;
    const Status clouds = KvLib::UIManager::Instance().GetUIRootScript()->SwitchScene->status();
    if (clouds == Status::Start || clouds == Status::Run) return;
    const float step = before ? glm::distance(*before, camera->GetPosition()) : 0;
    before = camera->GetPosition();
    furthest = std::max(furthest, step);
    way += step;
  };
  const Subscription looking = World::current().at(Stage::Drawing).add(look);
  ASSERT_EQ(goOn(), kInTheGame);
  frames(20, 0.05);
  EXPECT_GT(way, 50) << "the camera must fly into the city";
  EXPECT_LT(furthest, 3);
}

}  // namespace
}  // namespace Ostra
