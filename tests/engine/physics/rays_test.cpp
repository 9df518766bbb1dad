#include "WorldTest.h"
#include "physics/Queries.h"

namespace Ostra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A flat square with `cells` x `cells` cells of two triangles each.
std::shared_ptr<Mesh> square(float size, int cells) {
  auto mesh = std::make_shared<Mesh>();
  const auto row = static_cast<uint32_t>(cells + 1);
  for (int z = 0; z <= cells; ++z)
    for (int x = 0; x <= cells; ++x)
      mesh->vertices.push_back(
          {size * vec3(static_cast<float>(x) / cells - 0.5f, 0, static_cast<float>(z) / cells - 0.5f)});
  for (uint32_t z = 0; z + 1 < row; ++z)
    for (uint32_t x = 0; x + 1 < row; ++x) {
      const uint32_t corner = z * row + x;
      mesh->indices.insert(
          mesh->indices.end(), {corner, corner + row, corner + 1, corner + 1, corner + row, corner + row + 1});
    }
  return mesh;
}

class Rays : public WorldTest {
protected:
  template <class T>
  static Ref<T> place(const char* name, vec3 position, int32_t layer = 0) {
    const Ref<Object> object = makeObject(name);
    object->layer = layer;
    object->transform.setPosition(position);
    return object->add<T>();
  }

  static std::string hitBy(const Ray& ray, float length = kEndless, int32_t layers = kAllLayers) {
    const auto hit = castRay(ray, length, layers);
    return hit ? hit->object().name : "";
  }

  static constexpr Ray kDown{{0, 50, 0}, {0, -1, 0}};
};

// Tests the same ground as a thin box, a mesh and a plane, level and tilted. Each ray starts above the ground and aims
// at a point that is given in the local space of the ground.
TEST_F(Rays, RaysHitTheGroundWithinATenthOfAMillimetre) {
  struct Aim {
    vec3 from;  // in world space
    vec3 at;    // in the local space of the ground
    bool isOnSquare = true;
  };
  const std::vector<Aim> aims = {
      {{0, 60, 0}, {0, 0, 0}},
      {{0, 60, 0}, {49.99f, 0, 49.99f}},
      {{30, 45, -80}, {-49.9f, 0, 12.3f}},
      {{30, 45, -80}, {0.05f, 0, -0.05f}},
      {{-70, 90, 70}, {10, 0, 20}},  // this ray aims at a corner that several triangles of the mesh share
      {{-70, 90, 70}, {33.3f, 0, 5}},
      {{400, 300, 500}, {-1.234f, 0, 5.678f}},
      {{0, 60, 0}, {50.01f, 0, 0}, false},
      {{30, 45, -80}, {0, 0, 51}, false},
  };
  const std::vector<std::pair<vec3, vec3>> places = {
      {{0, 0, 0}, {0, 0, 0}}, {{-15.4f, 12.45f, 3.95f}, {0, 30, 0}}, {{7, -3, 11}, {10, 200, -15}}};

  const auto box = place<BoxCollider>("box", {}, 1);
  box->setSize({100, 0.01f, 100});
  box->setCenter({0, -0.005f, 0});
  place<MeshCollider>("mesh", {}, 2)->setMesh(square(100, 10));
  place<PlaneCollider>("plane", {}, 3);

  for (const auto& [position, angles] : places)
    for (const char* name : {"box", "mesh", "plane"}) {
      const Ref<Object> ground = findObject(name);
      ground->transform.setPosition(position);
      ground->transform.setAngles(angles);
      for (const Aim& aim : aims) {
        const vec3 target = ground->transform.toWorld(aim.at);
        const auto hit = castRay({aim.from, target - aim.from}, 20000, 1 << ground->layer);
        const std::string what = fmt::format("{} turned by {} at {}, {}", name, angles.y, aim.at.x, aim.at.z);
        ASSERT_EQ(hit.has_value(), aim.isOnSquare || ground->layer == 3) << what;
        if (hit) {
          EXPECT_LT(glm::distance(hit->point, target), 1e-4f) << what;
        }
      }
    }
}

TEST_F(Rays, RaysHitShapesOnlyFromOutside) {
  place<BoxCollider>("box", {0, 0, 0})->setSize({2, 4, 6});
  place<SphereCollider>("sphere", {10, 0, 0})->setRadius(1.5f);
  place<CapsuleCollider>("capsule", {20, 0, 0})->setSize(1, 5);
  place<PlaneCollider>("plane", {0, -10, 0});
  const auto scaled = place<SphereCollider>("scaled", {30, 0, 0});
  scaled->transform().setLocalScale({1, 4, 2});

  struct Case {
    Ray ray;
    std::string name;
    float distance;
  };
  const std::vector<Case> cases = {
      {{{0, 9, 0}, {0, -1, 0}}, "box", 7},
      {{{0, 0, 9}, {0, 0, -2}}, "box", 6},        // distances don't depend on the direction's length
      {{{0.5f, 1, 0}, {0, -1, 0}}, "plane", 11},  // the ray begins inside the box and doesn't hit it
      {{{10, 9, 0}, {0, -1, 0}}, "sphere", 7.5f},
      {{{11.6f, 9, 0}, {0, -1, 0}}, "plane", 19},
      {{{20, 9, 0}, {0, -1, 0}}, "capsule", 6.5f},
      {{{29, 1.4f, 0}, {-1, 0, 0}}, "capsule", 8},
      {{{20.6f, 9, 0}, {0, -1, 0}}, "capsule", 6.7f},  // on the rounded cap
      {{{20, 1, 0}, {0, 1, 0}}, "", 0},
      {{{30, 9, 0}, {0, -1, 0}}, "scaled", 7},  // the radius of the sphere is multiplied by its largest scale
      {{{0, -20, 0}, {0, 1, 0}}, "box", 18},    // the ray begins inside the ground and doesn't hit it
      {{{0, 9, 0}, {0, 1, 0}}, "", 0},
      {{{0, 9, 0}, {0, 0, 0}}, "", 0},
  };
  for (const Case& each : cases) {
    const auto hit = castRay(each.ray);
    const std::string what = fmt::format("from {}, {}, {}", each.ray.origin.x, each.ray.origin.y, each.ray.origin.z);
    EXPECT_EQ(hit ? hit->object().name : "", each.name) << what;
    EXPECT_NEAR(hit ? hit->distance : 0, each.distance, 1e-5) << what;
  }
}

TEST_F(Rays, RayCastsUseChangedCollidersAtOnce) {
  const Ref<Object> city = makeObject("city");
  const auto gate = place<BoxCollider>("gate", {0, 0, 0});
  gate->object().setParent(city);
  place<PlaneCollider>("ground", {0, -5, 0});
  EXPECT_EQ(hitBy(kDown), "gate");

  const std::vector<std::pair<const char*, std::pair<std::function<void()>, std::function<void()>>>> changes = {
      {"moved", {[&] { gate->transform().setPosition({3, 0, 0}); }, [&] { gate->transform().setPosition({0, 0, 0}); }}},
      {"ancestor moved",
          {[&] { city->transform.setPosition({0, 0, 9}); }, [&] { city->transform.setPosition({0, 0, 0}); }}},
      {"ancestor turned", {[&] {
                             gate->transform().setLocalPosition({0, 1, 0});
                             city->transform.setAngles({90, 0, 0});
                           },
                              [&] { city->transform.setAngles({0, 0, 0}); }}},
      {"size", {[&] { gate->setSize({0, 0, 0}), gate->setCenter({1, 0, 0}); },
                   [&] { gate->setSize({1, 1, 1}), gate->setCenter({0, 0, 0}); }}},
      {"scale",
          {[&] { city->transform.setLocalScale({1, -20, 1}); }, [&] { city->transform.setLocalScale({1, 1, 1}); }}},
      {"size by name", {[&] { gate->set("size", vec3(0.5f)), gate->set("center", vec3(1, 0, 0)); },
                           [&] { gate->set("size", vec3(1)), gate->set("center", vec3(0)); }}},
      {"switched off", {[&] { gate->setEnabled(false); }, [&] { gate->setEnabled(true); }}},
      {"ancestor inactive", {[&] { city->setActive(false); }, [&] { city->setActive(true); }}},
      {"new parent", {[&] {
                        gate->object().setParent(makeObject("elsewhere")),
                            gate->object().parent()->transform.setPosition({9, 0, 0});
                      },
                         [&] { gate->object().setParent(city), gate->transform().setPosition({0, 0, 0}); }}},
  };
  for (const auto& [what, change] : changes) {
    change.first();
    EXPECT_EQ(hitBy(kDown), "ground") << what;
    change.second();
    EXPECT_EQ(hitBy(kDown), "gate") << what;
  }
  gate->object().layer = 9;
  EXPECT_EQ(hitBy(kDown, kEndless, 1 << 0), "ground");
  EXPECT_EQ(hitBy(kDown, kEndless, 1 << 9), "gate");
  EXPECT_THAT(overlapSphere({0, 0, 0}, 1, 1 << 0), IsEmpty());
  destroy(gate);
  EXPECT_EQ(hitBy(kDown), "ground");
  EXPECT_THAT(overlapSphere({0, 0, 0}, 1), IsEmpty());
}

TEST_F(Rays, RaysFindTheNearestOrAllHitsWithinTheirLength) {
  place<BoxCollider>("low", {0, 0, 0});
  place<BoxCollider>("high", {0, 10, 0});
  place<BoxCollider>("twin", {0, 10, 0});
  place<BoxCollider>("aside", {5, 5, 0});
  const auto all = [](float length) {
    std::vector<std::string> names;
    for (const RayHit& hit : castRayThrough(kDown, length)) names.push_back(hit.object().name);
    return names;
  };
  EXPECT_EQ(hitBy(kDown), "high");
  EXPECT_EQ(hitBy(kDown, 39), "");
  EXPECT_THAT(all(kEndless), ElementsAre("high", "twin", "low"));
  EXPECT_THAT(all(45), ElementsAre("high", "twin"));
}

TEST_F(Rays, OverlapSphereFindsTouchingColliders) {
  place<BoxCollider>("box", {0, 0, 0})->setSize({2, 2, 2});
  place<SphereCollider>("sphere", {5, 0, 0})->setRadius(1);
  place<CapsuleCollider>("capsule", {10, 0, 0})->setSize(1, 4);
  place<MeshCollider>("mesh", {20, 0, 0})->setMesh(square(4, 2));
  place<PlaneCollider>("plane", {0, -10, 0});
  const auto touching = [](vec3 center, float radius) {
    std::vector<std::string> names;
    for (const Ref<Collider>& collider : overlapSphere(center, radius)) names.push_back(collider->object().name);
    return names;
  };
  EXPECT_THAT(touching({2.5f, 0, 0}, 1.4f), IsEmpty());
  EXPECT_THAT(touching({2.5f, 0, 0}, 1.6f), ElementsAre("box", "sphere"));
  EXPECT_THAT(touching({0, 0, 0}, 0.1f), ElementsAre("box"));     // the sphere is inside the box
  EXPECT_THAT(touching({-2, 2, -2}, 1.74f), ElementsAre("box"));  // the sphere just reaches a corner of the box
  EXPECT_THAT(touching({-2, 2, -2}, 1.73f), IsEmpty());
  EXPECT_THAT(touching({10, 3, 0}, 1.1f), ElementsAre("capsule"));
  EXPECT_THAT(touching({10, 3, 0}, 0.9f), IsEmpty());
  EXPECT_THAT(touching({20.5f, 1, 0.5f}, 1.1f), ElementsAre("mesh"));
  EXPECT_THAT(touching({20.5f, 1, 0.5f}, 0.9f), IsEmpty());
  EXPECT_THAT(touching({100, -9, 0}, 1.1f), ElementsAre("plane"));
  EXPECT_THAT(touching({0, 0, 0}, 1000), ElementsAre("box", "sphere", "capsule", "mesh", "plane"));
}

TEST_F(Rays, BrokenMeshIsLoggedAndNeverHit) {
  const auto mesh = std::make_shared<Mesh>();
  mesh->vertices.resize(3);
  mesh->indices = {0, 1, 3};
  place<MeshCollider>("broken", {})->setMesh(mesh);
  place<MeshCollider>("empty", {});
  EXPECT_EQ(hitBy(kDown), "");
  EXPECT_EQ(hitBy(kDown), "");
  EXPECT_TRUE(log.take("has the index 3, but only 3 vertices"));
}

TEST_F(Rays, ColliderFromATemplateKeepsItsSettingsInACopy) {
  const Ref<Object> made = make(R"({"name": "wall", "components": [
      {"type": "BoxCollider", "size": [4, 2, 1], "center": [0, 1, 0], "isTrigger": true}]})");
  const Ref<Object> copy = instantiate(*made);
  copy->transform.setPosition({10, 0, 0});
  EXPECT_NEAR(castRay({{11.9f, 50, 0}, {0, -1, 0}})->distance, 48, 1e-5);
  EXPECT_TRUE(copy->component<Collider>()->isTrigger());
}

}  // namespace
}  // namespace Ostra
