#include "core/SceneComponents.h"

#include "WorldTest.h"
#include "app/Input.h"
#include "core/BezierCurve.h"
#include "drawing/ParticleSystem.h"

namespace Ostra {
namespace {

using namespace ostra_util;

class SceneComponents : public WorldTest {};

TEST_F(SceneComponents, DelayComponentsShowHideAndDestroyObjects) {
  const Ref<Object> later = make(R"({"name": "later", "components": [{"type": "Delay", "delayTime": 0.25}]})");
  const Ref<Object> hidden = make(R"({"name": "hidden", "components": [{"type": "DelayHideObj"}]})");
  const Ref<Object> gone = make(R"({"name": "gone", "components": [{"type": "DelayDestory", "DelayTime": 0.15}]})");
  frames();
  EXPECT_FALSE(later->active());
  EXPECT_TRUE(gone);
  frames();
  EXPECT_FALSE(hidden->active());
  frames(2);
  EXPECT_TRUE(later->active());
  EXPECT_FALSE(gone);
}

TEST_F(SceneComponents, DestroyListenerReceivesTheCompleteObject) {
  const Ref<Object> object = makeObject("building");
  std::string name;
  object->add<GameObjectEventListener>()->OnGameObjectDestroy += [&](Ref<Object> dying) { name = dying->name; };
  destroy(object);
  frames();
  EXPECT_EQ(name, "building");
}

TEST_F(SceneComponents, TriangleDrawerBuildsItsOwnMesh) {
  const Ref<TriangleDrawer> drawer = makeObject("mark")->add<TriangleDrawer>();
  const Ref<MeshRenderer> renderer = drawer->component<MeshRenderer>();
  drawer->Rebuild();
  EXPECT_TRUE(renderer->mesh->indices.empty());
  drawer->Rebuild({{0, 0, 0}, {0, 0, 1}, {1, 0, 0}}, {0, 1, 2});
  EXPECT_EQ(renderer->mesh->vertices.at(2).position, vec3(1, 0, 0));
  EXPECT_EQ(renderer->mesh->indices, (std::vector<uint32_t>{0, 1, 2}));
  drawer->SetTriangles({0, 1, 3});
  EXPECT_THROW(drawer->Rebuild(), Error);
  drawer->Active(false);
  EXPECT_FALSE(renderer->enabled());
  drawer->Clear();
  EXPECT_TRUE(renderer->mesh->vertices.empty());

  const Ref<Object> copy = instantiate(drawer->object());
  copy->component<TriangleDrawer>()->Rebuild({{0, 0, 0}}, {});
  // The copy has its own mesh, so the mesh of the original is still empty.
  EXPECT_TRUE(renderer->mesh->vertices.empty());
}

TEST_F(SceneComponents, SpaceKeyPlaysParticlesBelowTheObject) {
  const Ref<Object> tool = makeObject("tool");
  tool->add<ClickSpacePlay>();
  const Ref<ParticleSystem> smoke = makeObject("smoke", tool)->add<ParticleSystem>();
  smoke->stop();
  service<Input>().pressed = {Key::Space};
  frames();
  EXPECT_TRUE(smoke->isPlaying());
  EXPECT_TRUE(log.take("list1-====0"));
  EXPECT_TRUE(log.take("list2-====1"));
}

TEST_F(SceneComponents, ShiftAndKeypadSetTheTimeScale) {
  makeObject()->add<TimeScaleScript>();
  auto& held = service<Input>().held;
  held = {Key::Keypad5, Key::Keypad2, Key::KeypadPeriod};
  frames();
  EXPECT_EQ(World::current().clock.timeScale(), 1);
  held.insert(Key::LeftShift);
  frames();
  EXPECT_EQ(World::current().clock.timeScale(), 0.5f);
}

TEST_F(SceneComponents, BezierCurvesPassThroughTheirEndsAndExtrapolate) {
  const auto at = [](float x) { return vec3(x, 0, 0); };
  const std::vector<vec3> points = {at(0), at(0), at(4), at(4)};
  const BezierCurve4 curve(points);
  EXPECT_EQ(curve.Evaluate(0), at(0));
  EXPECT_EQ(curve.Evaluate(0.5f), at(2));
  EXPECT_EQ(curve.Evaluate(1), at(4));
  EXPECT_EQ(BezierCurve2({at(0), at(4)}).Evaluate(2), at(8));

  BezierCurve3 other({at(1), at(2), at(3)});
  try {
    other.SetPoints(std::span(points).first(2));
    FAIL();
  } catch (const Error& error) {
    EXPECT_STREQ(error.what(), "BezierCurve3 must have 3 points.");
  }
  EXPECT_EQ(other.Evaluate(0.5f), at(2));
}

}  // namespace
}  // namespace Ostra
