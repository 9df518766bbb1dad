#include <btBulletCollisionCommon.h>

#include <random>

#include "Bench.h"
#include "physics/Queries.h"
#include "world/World.h"

namespace Ostra::bench {
namespace {

constexpr int kColliders = 500, kMoved = 10, kRays = 1000;

// A city of boxes with different sizes and angles on a ground of 100 x 100, and rays from above.
struct BoxCity {
  struct Building {
    vec3 position, angles, size;
  };
  std::vector<Building> buildings;
  std::vector<Ray> rays;

  BoxCity() {
    std::mt19937 random(1);
    const auto between = [&](float low, float high) { return std::uniform_real_distribution(low, high)(random); };
    buildings.push_back({{0, 0, 0}, {0, 0, 0}, {100, 0.01f, 100}});
    while (buildings.size() < kColliders)
      buildings.push_back({{between(-50, 50), between(0, 3), between(-50, 50)}, {0, between(0, 360), 0},
          {between(1, 4), between(1, 6), between(1, 4)}});
    for (int i = 0; i < kRays; ++i) {
      const vec3 eye(between(-20, 20), 60, -60);
      rays.push_back({eye, glm::normalize(vec3(between(-50, 50), 0, between(-50, 50)) - eye)});
    }
  }
};

// The boxes of a BoxCity in the physics library Bullet, without the engine.
class BulletCity {
public:
  explicit BulletCity(const BoxCity& city) : bodies_(city.buildings.size()) {
    world_.setForceUpdateAllAabbs(false);
    for (size_t i = 0; i < bodies_.size(); ++i) {
      const BoxCity::Building& building = city.buildings[i];
      shapes_.push_back(std::make_unique<btBoxShape>(btVector3(building.size.x, building.size.y, building.size.z) / 2));
      bodies_[i].setCollisionShape(shapes_.back().get());
      const quat turn = rotationFromAngles(building.angles);
      bodies_[i].setWorldTransform(btTransform(btQuaternion(turn.x, turn.y, turn.z, turn.w)));
      world_.addCollisionObject(&bodies_[i], btBroadphaseProxy::StaticFilter, btBroadphaseProxy::DefaultFilter);
      move(i, building.position);
    }
  }

  void move(size_t index, vec3 position) {
    bodies_[index].getWorldTransform().setOrigin({position.x, position.y, position.z});
    world_.updateSingleAabb(&bodies_[index]);
  }

  float cast(const Ray& ray, float length) const {
    const btVector3 from(ray.origin.x, ray.origin.y, ray.origin.z);
    const btVector3 to = from + length * btVector3(ray.direction.x, ray.direction.y, ray.direction.z);
    btCollisionWorld::ClosestRayResultCallback hit(from, to);
    hit.m_collisionFilterGroup = btBroadphaseProxy::DefaultFilter;
    world_.rayTest(from, to, hit);
    return hit.hasHit() ? hit.m_closestHitFraction * length : 0;
  }

private:
  std::vector<std::unique_ptr<btBoxShape>> shapes_;
  std::vector<btCollisionObject> bodies_;
  btDefaultCollisionConfiguration configuration_;
  btCollisionDispatcher dispatcher_{&configuration_};
  btDbvtBroadphase broadphase_;
  btCollisionWorld world_{&dispatcher_, &broadphase_, &configuration_};
};

const BenchmarkSuite kRaysSet("rays", [] {
  const World world;
  const BoxCity city;
  BulletCity plain(city);
  std::vector<Ref<Object>> objects;
  for (const BoxCity::Building& building : city.buildings) {
    objects.push_back(makeObject());
    objects.back()->transform.setLocalPosition(building.position);
    objects.back()->transform.setLocalAngles(building.angles);
    objects.back()->add<BoxCollider>()->setSize(building.size);
  }

  constexpr float kLength = 200;
  // The engine's distances may differ from those of Bullet by up to 0.05, and by more where a ray grazes an edge.
  int differing = 0;
  for (const Ray& ray : city.rays) {
    const auto hit = castRay(ray, kLength);
    differing += std::abs((hit ? hit->distance : 0) - plain.cast(ray, kLength)) > 0.05f;
  }
  if (differing > kRays / 100) throw Error("{} of {} rays have a different result in Bullet", differing, kRays);

  // Ten buildings move each time before all rays are cast.
  int ourStep = 0, plainStep = 0;
  const auto walk = [&](int& step, const auto& move) {
    const vec3 aside(0.1f * static_cast<float>(++step % 5), 0, 0);
    for (size_t i = 1; i <= kMoved; ++i) move(i, city.buildings[i].position + aside);
  };
  ratio(
      "rays_to_bullet", 1.5,
      [&] {
        walk(ourStep, [&](size_t i, vec3 position) { objects[i]->transform.setLocalPosition(position); });
        for (const Ray& ray : city.rays) benchmark::DoNotOptimize(castRay(ray, kLength));
      },
      [&] {
        walk(plainStep, [&](size_t i, vec3 position) { plain.move(i, position); });
        for (const Ray& ray : city.rays) benchmark::DoNotOptimize(plain.cast(ray, kLength));
      });
});

}  // namespace
}  // namespace Ostra::bench
