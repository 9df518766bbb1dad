#include "../ground/GroundTest.h"
#include "app/Input.h"
#include "camera/CameraMove.h"
#include "camera/CameraShots.h"
#include "core/KvEventManager.h"
#include "scenes/GameSceneManager.h"
#include "ui/TouchEvent.h"

namespace Ostra {
namespace {

// The camera over a ground of 40 x 40 cells, with the default limits.
class CameraTest : public GroundTest {
protected:
  CameraTest() {
    draw(std::vector<std::string>(40, std::string(40, '.')));
    camera = CameraMove::Instance();
    camera->m_param = makeObject("Param")->add<CameraMoveParam>();
    camera->Init(map->child("MapRoot"));
    CameraShots::Instance()->StartCameraAnimEnd();
    limit = camera->component<CameraMoveLimit>();
    TouchEvent::Instance()->onPress += {&*camera, &CameraMove::OnPressed};
    TouchEvent::Instance()->onDrag += {&*camera, &CameraMove::OnDrag};
  }

  vec3 under(vec2 pixel) const { return *camera->GetMapPosition(pixel, false); }
  // Checks that at most a narrow strip outside the allowed area is visible.
  void expectInside() const {
    const Hexagon seen = limit->screenRect(), &area = limit->sceneRect();
    // Width of the strip in cells. It can be visible because the camera turns a little when it moves sideways. Then the
    // borders of the area aren't parallel to the edges of the view.
    constexpr float kNearly = 2;
    EXPECT_GE(seen.TL.x, area.TL.x - kNearly);
    EXPECT_LE(seen.TR.x, area.TR.x + kNearly);
    EXPECT_GE(std::min(seen.TL.z, seen.TR.z), area.TL.z - kNearly);
    EXPECT_LE(std::max(seen.BL.z, seen.BR.z), area.BL.z + kNearly);
  }

  Ref<CameraMove> camera;
  Ref<CameraMoveLimit> limit;
  Finger finger, second{1};
};

TEST_F(CameraTest, GroundStaysUnderTheFinger) {
  finger.press(vec2(500, 300));
  finger.moveTo(vec2(510, 300));
  const vec3 held = under({510, 300});
  for (int i = 1; i <= 8; ++i) {
    finger.moveTo(vec2(510 + 12 * i, 300 - 6 * i));
    EXPECT_LT(glm::distance(under({510 + 12 * i, 300 - 6 * i}), held), 0.1f);
  }
  const vec3 position = camera->GetPosition();
  finger.moveBy({1, 0});  // a movement of 1 pixel is too small to move the camera
  EXPECT_EQ(camera->GetPosition(), position);
  finger.release();
  EXPECT_FALSE(camera->IsDragging());
  frames(5, 0.02);
  EXPECT_EQ(camera->GetPosition(), position);
}

TEST_F(CameraTest, ViewStaysInsideTheAllowedArea) {
  const vec2 ways[] = {{600, 0}, {-600, 0}, {0, 500}, {0, -500}, {600, 500}, {-600, -500}};
  for (const float distance : {22.0f, 40.0f, 64.0f}) {
    for (const vec2 way : ways) {
      camera->ZoomTo(distance);
      for (int i = 0; i < 6; ++i) {
        finger.drag(vec2(568, 320) - way * 0.5f, vec2(568, 320) + way * 0.5f, 4);
        expectInside();
      }
    }
  }
}

// At the far distance, a wide screen shows more than the allowed area.
TEST_F(CameraTest, CameraStaysInTheMiddleOnAWideScreen) {
  service<ScreenSize>().width = 1400;
  frames(1, 0.02);
  camera->ZoomTo(limit->GetCameraFar());
  finger.press(vec2(700, 320));
  finger.moveBy({40, 0});
  const float rested = camera->GetPosition().z;
  for (const float way : {-5.0f, 5.0f, -5.0f, 5.0f}) {
    finger.moveBy({way, 0});
    EXPECT_NEAR(camera->GetPosition().z, rested, 0.5f);
  }
  finger.release();
}

TEST_F(CameraTest, TwoFingersZoomTheCamera) {
  const float before = camera->GetCameraDistance(true);
  finger.press(vec2(500, 320));
  second.press(vec2(600, 320));
  second.moveBy({20, 0});
  second.moveBy({5, 0});
  EXPECT_NEAR(camera->GetCameraDistance(true), before, 0.01f) << "the fingers moved too little for a zoom";
  second.moveBy({95, 0});
  EXPECT_NEAR(camera->GetCameraDistance(true), before - 100 * camera->m_zoomStep, 0.05f);
  second.moveBy({-100, 0});
  EXPECT_NEAR(camera->GetCameraDistance(true), before, 0.05f);
  camera->ActionEnable(false);
  second.moveBy({100, 0});
  EXPECT_NEAR(camera->GetCameraDistance(true), before, 0.05f);
  second.release();
  finger.release();
}

TEST_F(CameraTest, MapStaysUnderTheFingerThatIsLiftedLastAfterAZoom) {
  finger.press(vec2(400, 320));
  second.press(vec2(600, 320));
  second.moveBy({100, 0});
  const vec3 position = camera->GetPosition();
  service<Input>().touches[0].phase = Touch::Phase::Ended;  // in the same frame, the other finger still moves
  second.moveBy({2, 0});
  second.moveBy({2, 0});
  second.release();
  EXPECT_LT(glm::distance(camera->GetPosition(), position), 1);
}

TEST_F(CameraTest, WheelZoomsWithinTheLimits) {
  const auto turn = [&](float notches) {
    service<Input>().mouse = {568, 320};
    service<Input>().scroll = {0, notches};
    frames(1, 0.02);
    service<Input>().endFrame();
    frames(60, 0.02);
    return camera->GetCameraDistance(true);
  };
  const float before = camera->GetCameraDistance(true), near = turn(1);
  EXPECT_LT(near, before);
  EXPECT_NEAR(turn(-1), before, 0.1f);
  EXPECT_NEAR(turn(99), limit->GetCameraNear(), 0.1f);
  EXPECT_NEAR(turn(-99), limit->GetCameraFar(), 0.1f);
  camera->ActionEnable(false);
  EXPECT_NEAR(turn(1), limit->GetCameraFar(), 0.1f);
}

TEST_F(CameraTest, ZoomBeyondTheLimitSpringsBack) {
  int begun = 0, ended = 0;
  const Subscription begins = CameraMove::OnBeginMove->add([&] { ++begun; });
  const Subscription ends = CameraMove::OnEndMove->add([&] { ++ended; });
  limit->OnZoomStart();
  camera->ZoomTo(500);
  EXPECT_NEAR(camera->GetCameraDistance(true), limit->GetCameraFar() + 6, 0.01f);
  frames(5, 0.05);
  EXPECT_NEAR(camera->GetCameraDistance(true), limit->GetCameraFar() + 6, 0.01f) << "the finger holds the camera there";
  limit->OnZoomEnd();
  frames(1, 0.05);
  EXPECT_NEAR(camera->GetCameraDistance(true), limit->GetCameraFar() + 4.5f, 0.01f);
  frames(10, 0.05);
  EXPECT_NEAR(camera->GetCameraDistance(true), limit->GetCameraFar(), 0.01f);
  EXPECT_EQ(begun, 1);
  EXPECT_EQ(ended, 1);
  expectInside();
}

// If the zoom didn't spring back, players couldn't move the camera any more after they zoom out in a paused replay.
TEST_F(CameraTest, ZoomSpringsBackWhileTheGameIsPaused) {
  World::current().clock.setTimeScale(0);
  limit->OnZoomStart();
  camera->ZoomTo(500);
  limit->OnZoomEnd();
  frames(10, 0.05);
  EXPECT_NEAR(camera->GetCameraDistance(true), limit->GetCameraFar(), 0.01f);
}

TEST_F(CameraTest, CentringTakesTwentyFrames) {
  std::string heard;
  const Subscription ends = CameraMove::OnEndMove->add([&] { heard += "end "; });
  const vec3 target = at(25, 25);
  camera->CenterTarget(target, [&] { heard += "done"; });
  frames(19, 0.02);
  EXPECT_EQ(heard, "");
  frames(1, 0.02);
  EXPECT_EQ(heard, "end done");
  EXPECT_LT(glm::distance(camera->GetScreenCenter(), {target.x, camera->GetScreenCenter().y, target.z}), 0.3f);
}

TEST_F(CameraTest, CameraFollowsAMovingObject) {
  const Ref<Object> cart = makeObject("Cart");
  cart->transform.setPosition(at(10, 20));
  camera->CenterTarget(cart, 1);
  for (int i = 0; i < 60; ++i) {
    cart->transform.setPosition(cart->transform.position() + vec3(0.05f, 0, 0));
    frames(1, 0.02);
  }
  EXPECT_LT(glm::distance(camera->GetCameraFocus(), cart->transform.position()), 1.5f);
}

TEST_F(CameraTest, CameraReportsTheStartAndEndOfItsMovement) {
  std::string heard;
  const Subscription begins = CameraMove::OnBeginChangePos->add([&] { heard += "begin "; });
  const Subscription ends = CameraMove::OnEndChangePos->add([&] { heard += "end "; });
  frames(20, 0.05);
  heard.clear();
  for (int i = 0; i < 4; ++i) {
    camera->SetPosition(camera->GetPosition() + vec3(0.6f, 0, 0));
    frames(1, 0.05);
    if (i == 0) EXPECT_EQ(heard, "") << "a small movement isn't reported, because it can be a shake";
  }
  frames(8, 0.05);
  EXPECT_EQ(heard, "begin ");
  frames(4, 0.05);
  EXPECT_EQ(heard, "begin end ");
}

CameraMoveParam::BezierPath leg(float time, vec3 from, vec3 to) {
  return {time, {from, from + (to - from) / 3.0f, from + (to - from) * 0.6666667f, to}, {{45, 90, 0}}, {}};
}

TEST_F(CameraTest, TapSkipsOnePartOfTheOpeningShot) {
  const vec3 home = camera->GetPosition(), a(-60, 40, 10), b(-50, 40, 20), c(-40, 45, 24);
  camera->m_param->startAnimPlunder.bezierPath = {{false, {leg(1, a, b), leg(2, b, c)}}, {false, {leg(1, c, a)}}};
  CameraShots::PrepareScene(true);
  EXPECT_EQ(camera->GetPosition(), a);
  int over = 0;
  manager().StartSwitchSceneAnim({});  // the mask of the scene change receives all touches
  EXPECT_TRUE(CameraShots::PlayOpeningShot([&] { ++over; }));
  EXPECT_EQ(camera->GetPosition(), a);
  frames(3, 0.25);
  EXPECT_LT(glm::distance(camera->GetPosition(), glm::mix(a, b, 0.75f)), 0.01f);
  frames(2, 0.25);
  EXPECT_LT(glm::distance(camera->GetPosition(), glm::mix(b, c, 0.125f)), 0.01f)
      << "the rest of the frame counts for the next path";
  camera->SetCameraSpeed(2);
  finger.click(vec2(500, 300));  // skips to the second part of the shot
  frames(1, 0.1);
  EXPECT_LT(glm::distance(camera->GetPosition(), c), 10);
  EXPECT_EQ(over, 0);
  manager().SetSwitchMaskHide();
  finger.click(vec2(500, 300));  // without the mask, the camera receives the tap
  EXPECT_EQ(over, 1);
  EXPECT_EQ(World::current().clock.timeScale(), 1);
  EXPECT_LT(glm::distance(camera->GetPosition(), home), 0.01f);
  CameraShots::Instance()->StartCameraAnimEnd();
  EXPECT_EQ(over, 1);
}

// The camera doesn't jump during a shot, nor when the normal limits apply again.
TEST_F(CameraTest, CameraFlightsMoveSmoothly) {
  const Ref<Object> prepared = instantiate(*loadResource<Template>(camera->ParamPrefabPath));
  camera->m_param = prepared->component<CameraMoveParam>();
  const auto expectSmooth = [&](const std::string& shot) {
    const auto place = [&] { return camera->GetPosition(); };
    float furthest = 0, mostTurned = 0;
    for (int i = 0; i < 250; ++i) {
      const vec3 before = place(), angles = camera->GetRotation();
      frames(1, 0.02);
      furthest = std::max(furthest, glm::distance(before, place()));
      mostTurned = std::max(mostTurned, glm::distance(angles, camera->GetRotation()));
    }
    EXPECT_LT(furthest, 2) << shot;
    EXPECT_LT(mostTurned, 3) << shot;
    EXPECT_TRUE(camera->ActionEnable()) << shot;
  };
  const auto expectSmoothOpening = [&](const std::string& city) {
    CameraShots::Instance()->call("Switch" + city, {0.0f});
    EXPECT_TRUE(CameraShots::Instance()->IsFlying()) << city;
    expectSmooth(city);
  };
  for (const char* city : {"IntoMyCity_1", "IntoMyCity_2", "IntoMyCity_3", "SearchToCity"}) expectSmoothOpening(city);
  struct Raid : KvLib::GameSceneBase {
    KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::PlunderScene; }
  };
  KvLib::GameSceneManager::Instance().LoadScene<Raid>();
  frames(100);
  for (const char* city : {"IntoBattleCity_1", "IntoBattleCity_2", "IntoBattleCity_3", "GateIntoCity_1",
           "GateIntoCity_2", "GateIntoCity_3"})
    expectSmoothOpening(city);
  for (const char* part : {"SwitchShowToOut", "SwitchShowToCastle"}) {
    CameraShots::Instance()->call(part, {0.0f});
    expectSmooth(part);
  }
  camera->LoadLimits("prologue_2");
  for (const char* part : {"2To2_1", "2To3", "3To5", "5To3", "3To4"}) {
    CameraShots::Instance()->call(std::string("SwitchFromPrologue") + part, {0.0f, Callback<>()});
    expectSmooth(part);
  }
}

TEST_F(CameraTest, LimitsOfTheCityAreChosenAtOnceAndLoadedAfterTheDelay) {
  const std::string folder = "CameraPrefab/CameraMoveLimitParam_";
  CameraShots::Instance()->SwitchFromCityToInternal(0, {});
  CameraShots::Instance()->SwitchFromInternalToCity(0.5f, {});
  EXPECT_EQ(camera->LimitPrefabPath, folder + "player_castle_layer_3");
  EXPECT_EQ(limit->PrefabPath(), folder + "internal");
  frames(6, 0.1);
  EXPECT_EQ(limit->PrefabPath(), folder + "player_castle_layer_3");
}

TEST_F(CameraTest, FlightTurnsByTheSmallerAngle) {
  EXPECT_EQ(CameraShots::checkRotation({10, 0, 0}, {350, 0, 0}), vec3(370, 0, 0));
  EXPECT_EQ(CameraShots::checkRotation({350, 0, 0}, {10, 0, 0}), vec3(350, 0, 0));
  const vec3 from = camera->GetPosition(), target = from + vec3(6, 0, 0);
  std::string heard;
  const Subscription ends = CameraMove::OnFinishedMoveToTargetPosition->add([&] { heard += "there"; });
  camera->MoveToTargetPosition(target, camera->GetRotation(), 12, false, 0, [&] { heard += "next "; });
  EXPECT_FALSE(camera->ActionEnable());
  frames(2, 0.1);
  EXPECT_LT(glm::distance(camera->GetPosition(), from + vec3(2.4f, 0, 0)), 0.01f);
  frames(4, 0.1);
  EXPECT_EQ(heard, "next there");
  EXPECT_TRUE(camera->ActionEnable());
}

TEST_F(CameraTest, CameraReturnsAfterAViewOfOneObject) {
  const Ref<Object> hero = makeObject("Hero");
  hero->transform.setPosition(at(20, 20));
  const vec3 position = camera->GetPosition(), rotation = camera->GetRotation();
  bool isOver = false;
  using Type = CameraShots::FeatureType;
  CameraShots::Instance()->PlayFeature(
      {{Type::Right, 0.5f}, {Type::None, 9}, {Type::Pause, 0.5f}}, hero, [&] { isOver = true; });
  EXPECT_LT(glm::distance(camera->GetPosition(), at(20, 20) + vec3(9, 5.5f, 0)), 0.01f);
  EXPECT_FALSE(limit->LimitRange);
  frames(8, 0.1);
  EXPECT_FALSE(isOver);
  frames(5, 0.1);
  EXPECT_TRUE(isOver);
  EXPECT_TRUE(limit->LimitRange);
  EXPECT_LT(glm::distance(camera->GetPosition(), position) + glm::distance(camera->GetRotation(), rotation), 0.01f);
}

TEST_F(CameraTest, ShakeEndsAtTheOldPosition) {
  const vec3 position = camera->GetPosition();
  camera->PlayShakeScreen(0, 0.5f, 1);
  float most = 0;
  for (int i = 0; i < 15; ++i) {
    frames(1, 0.02);
    most = std::max(most, std::abs(camera->GetPosition().y - position.y));
  }
  EXPECT_GT(most, 0.4f);
  frames(20, 0.02);
  EXPECT_EQ(camera->GetPosition(), position);
}

TEST_F(CameraTest, FullScreenWindowHidesTheScene) {
  declare("Map", {.style = UIStyleType::FullMaskPanel});
  camera->Init(map->child("MapRoot"));
  show("Map");
  frames(5);
  EXPECT_FALSE(camera->TargetCamera->object().active());
  manager().Close("Map");
  frames(5);
  EXPECT_TRUE(camera->TargetCamera->object().active());
}

}  // namespace
}  // namespace Ostra
