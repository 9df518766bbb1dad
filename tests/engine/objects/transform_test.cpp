#include "objects/Transform.h"

#include "WorldTest.h"
#include "objects/Camera.h"

namespace Ostra {
namespace {

void expectNear(vec3 actual, vec3 expected, float tolerance = 1e-4f) {
  EXPECT_LT(glm::length(actual - expected), tolerance) << actual.x << ", " << actual.y << ", " << actual.z;
}

class Transforms : public WorldTest {
protected:
  Ref<Object> parent = makeObject("parent");
  Ref<Object> child = makeObject("child", parent);
};

TEST_F(Transforms, WorldIsLeftHandedAndPositiveYawTurnsRight) {
  parent->transform.setLocalAngles({0, 90, 0});
  expectNear(parent->transform.forward(), {1, 0, 0});
  parent->transform.setLocalAngles({90, 0, 0});
  expectNear(parent->transform.forward(), {0, -1, 0});
  parent->transform.setLocalAngles({0, 0, 90});
  expectNear(parent->transform.right(), {0, 1, 0});
  parent->transform.lookAt({-5, 0, 0});
  expectNear(parent->transform.angles(), {0, 270, 0});
}

TEST_F(Transforms, WorldYawIsTheSumOfAllYawsIfAncestorsRotateOnlyAboutY) {
  parent->transform.setLocalAngles({0, 300, 0});
  child->transform.setLocalAngles({30, 100, -10});
  EXPECT_EQ(child->transform.localAngles(), vec3(30, 100, 350));
  expectNear(child->transform.angles(), {30, 40, 350});
  child->transform.setAngles({10, 20, 30});
  expectNear(child->transform.localAngles(), {10, 80, 30});
}

TEST_F(Transforms, ReparentingKeepsTheWorldOrLocalPosition) {
  parent->transform.setLocalPosition({1, 2, 3});
  parent->transform.setLocalAngles({20, 40, 60});
  parent->transform.setLocalScale(vec3(2));
  child->transform.setLocalPosition({5, 0, 0});
  const vec3 place = child->transform.position();
  const vec3 ahead = child->transform.forward();

  child->setParent(nullptr, Object::Keep::WorldPlace);
  expectNear(child->transform.position(), place);
  expectNear(child->transform.forward(), ahead);
  expectNear(child->transform.localScale(), vec3(2));
  child->setParent(parent, Object::Keep::LocalPlace);
  expectNear(child->transform.localPosition(), place);
  EXPECT_THROW(parent->setParent(child), Error);
}

TEST_F(Transforms, MovedParentNotifiesItsChildrenOnceUntilTheirPositionIsRead) {
  class Watcher : public Component {
  public:
    int told = 0;
    void onMoved() override { ++told; }
  };
  const Ref<Watcher> watcher = child->add<Watcher>();
  expectNear(child->transform.position(), vec3(0));
  parent->transform.setLocalPosition({1, 0, 0});
  parent->transform.setLocalPosition({2, 0, 0});
  EXPECT_EQ(watcher->told, 1);
  expectNear(child->transform.position(), {2, 0, 0});
  parent->transform.turnAround({0, 0, 0}, {0, 1, 0}, 90);
  EXPECT_EQ(watcher->told, 2);
  expectNear(child->transform.position(), {0, 0, -2});
}

TEST_F(Transforms, ChildOfAParentWithScaleZeroKeepsItsPosition) {
  parent->transform.setLocalPosition({1, 0, 0});
  parent->transform.setLocalScale({0, 2, 2});
  child->transform.setPosition({3, 4, 6});
  const Ref<Object> moved = makeObject("moved");
  moved->transform.setPosition({3, 4, 6});
  moved->setParent(parent);
  parent->transform.setLocalScale({2, 2, 2});
  for (const Ref<Object>& each : {child, moved}) expectNear(each->transform.position(), {1, 4, 6});
}

TEST_F(Transforms, CameraConvertsBetweenWorldAndScreenPositions) {
  const Ref<Camera> camera = parent->add<Camera>();
  parent->tag = "MainCamera";
  parent->transform.setLocalPosition({3, 4, 5});
  parent->transform.setLocalAngles({10, 200, 0});
  for (const auto& [orthographic, screen] :
      {std::pair(false, ScreenSize{1000, 500}), {true, ScreenSize{1000, 500}}, {false, ScreenSize{500, 1000}}}) {
    camera->orthographic = orthographic;
    service<ScreenSize>() = screen;
    const vec3 pixel(0.1f * static_cast<float>(screen.width), 0.8f * static_cast<float>(screen.height), 7);
    const vec3 point = camera->screenToWorld(pixel);
    expectNear(camera->worldToScreen(point), pixel, 0.01f);
    const Ray ray = camera->screenRay(pixel);
    expectNear(glm::cross(ray.direction, point - ray.origin), vec3(0), 0.001f);
    vec4 clip = camera->projectionMatrix() * camera->viewMatrix() * vec4(point, 1);
    expectNear(vec3(clip) / clip.w, {-0.8f, 0.6f, clip.z / clip.w}, 0.001f);
  }
  EXPECT_EQ(Camera::main(), camera);
  EXPECT_EQ(Camera::find("parent"), camera);
  camera->setEnabled(false);
  EXPECT_FALSE(Camera::main());
}

TEST_F(Transforms, NarrowWindowShowsTheSameWidthAsAWindowOf4To3) {
  const Ref<Camera> camera = parent->add<Camera>();
  const auto viewAt = [&](int width, int height) {  // half the width and height of the view
    service<ScreenSize>() = {width, height};
    return vec2(camera->screenToWorld({width, height, 10}));
  };
  const vec2 standard = viewAt(800, 600), narrow = viewAt(800, 1200), wide = viewAt(1600, 600);
  EXPECT_FLOAT_EQ(narrow.x, standard.x);
  EXPECT_FLOAT_EQ(narrow.y, standard.y * 2);
  EXPECT_FLOAT_EQ(wide.x, standard.x * 2);
  EXPECT_FLOAT_EQ(wide.y, standard.y);
}

TEST(Geometry, CurveCanExceedItsKeyValuesAndIsConstantBeyondItsEnds) {
  const Curve curve{{{0, 0, 0, 0}, {1, 1, 0, 0}, {2, 1, 0, 4}, {3, 1, -4, 0}}};
  EXPECT_EQ(curve.at(-1), 0);
  EXPECT_EQ(curve.at(0.5f), 0.5f);
  EXPECT_EQ(curve.at(2.5f), 2);
  EXPECT_EQ(curve.at(9), 1);
}

TEST(Geometry, ExtremeNumbersGiveDefinedResults) {
  EXPECT_EQ(wrapDegrees(-1e-9f), 0);
  EXPECT_EQ(wrapDegrees(-90), 270);
  EXPECT_EQ(wrapDegrees(725), 5);
  EXPECT_EQ(toInt(1e20), INT32_MAX);
  EXPECT_EQ(toInt(-2.9), -2);
  EXPECT_EQ(toInt(std::nan("")), 0);
  expectNear(rotationBetween({0, 0, 1}, {0, 0, -1}) * vec3(0, 0, 1), {0, 0, -1});
  EXPECT_EQ(lookRotation({0, 0, 0}), quat(1, 0, 0, 0));
}

}  // namespace
}  // namespace Ostra
