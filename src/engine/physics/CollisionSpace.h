#pragma once

#include <btBulletCollisionCommon.h>

#include <memory>
#include <vector>

#include "physics/Casting.h"
#include "physics/Collider.h"
#include "values/Callback.h"

namespace Ostra {

inline btVector3 toBullet(glm::dvec3 v) {
  return {static_cast<btScalar>(v.x), static_cast<btScalar>(v.y), static_cast<btScalar>(v.z)};
}
inline glm::dvec3 fromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

// The position of an active collider, in double precision for rays and as a Bullet object for contacts.
struct PlacedCollider {
  explicit PlacedCollider(Collider& collider, uint64_t number) : collider(collider), number(number) {
    body.setUserPointer(this);
  }

  Collider& collider;
  uint64_t number;  // changes each time the collider is enabled, so that contacts start again
  bool outOfDate = false, reshaped = true;
  int group = 0;       // collision group in Bullet's world; 0: not in that world
  uint64_t mover = 0;  // id of the running MovingColliderMarker to which the collider belongs; 0: none
  glm::dvec3 position{0};
  glm::dmat3 rotation{1};
  vec3 scale{1};
  std::unique_ptr<btCollisionShape> shape;
  btCollisionObject body;
};

// All active colliders of the world. Changed colliders are only marked. They are updated before the next query.
class CollisionSpace : public CallbackReceiver {
public:
  CollisionSpace();

  std::unique_ptr<PlacedCollider> add(Collider& collider);
  void remove(PlacedCollider& placed);
  void markOutOfDate(PlacedCollider& placed);

  // Calls `visit` with each collider that the ray hits and the distance, in no particular order.
  template <class Visit>
  void cast(const Ray& ray, float length, int32_t layers, const Visit& visit);
  // Returns the colliders that touch the sphere, in the order in which they were enabled.
  std::vector<Ref<Collider>> touching(vec3 center, float radius, int32_t layers);

private:
  using Contact = std::pair<const PlacedCollider*, const PlacedCollider*>;

  void refresh();
  void refresh(PlacedCollider& placed);
  static std::unique_ptr<btCollisionShape> shapeOf(Collider& collider, vec3 scale);
  void findContacts();
  std::vector<Contact> contacts();

  btDefaultCollisionConfiguration configuration_;
  btCollisionDispatcher dispatcher_{&configuration_};
  btDbvtBroadphase broadphase_;
  btCollisionWorld world_{&dispatcher_, &broadphase_, &configuration_};

  std::vector<PlacedCollider*> outOfDate_;
  // Pairs of colliders that touch, by PlacedCollider::number; sorted.
  std::vector<std::pair<uint64_t, uint64_t>> touching_;
  uint64_t lastNumber_ = 0;
};

inline bool isInLayers(const Object& object, int32_t layers) {
  return static_cast<uint32_t>(layers) >> (static_cast<uint32_t>(object.layer) & 31) & 1;
}

template <class Visit>
void CollisionSpace::cast(const Ray& ray, float length, int32_t layers, const Visit& visit) {
  const glm::dvec3 way = ray.direction, origin = ray.origin;
  if (way == glm::dvec3(0)) return;
  refresh();

  struct RayCandidateTester final : btBroadphaseRayCallback {
    RayCandidateTester(glm::dvec3 origin, glm::dvec3 direction, float length, int32_t layers, const Visit& visit)
        : origin(origin), direction(direction), length(length), layers(layers), visit(visit) {
      for (int i = 0; i < 3; ++i) {
        const auto along = static_cast<btScalar>(direction[i]);
        m_rayDirectionInverse[i] = along == 0 ? btScalar(BT_LARGE_FLOAT) : 1 / along;
        m_signs[i] = m_rayDirectionInverse[i] < 0;
      }
      m_lambda_max = length;
    }

    bool process(const btBroadphaseProxy* proxy) override {
      const auto* body = static_cast<const btCollisionObject*>(proxy->m_clientObject);
      const auto& placed = *static_cast<const PlacedCollider*>(body->getUserPointer());
      if (placed.collider.isEnding() || !isInLayers(placed.collider.object(), layers)) return true;
      // A vector times a rotation matrix, in this order, applies the inverse rotation.
      const double distance = placed.collider.cast(
          {(origin - placed.position) * placed.rotation, direction * placed.rotation}, placed.scale);
      if (distance <= length) visit(placed, distance);
      return true;
    }

    const glm::dvec3 origin, direction;
    const double length;
    const int32_t layers;
    const Visit& visit;
  };
  RayCandidateTester candidates(origin, glm::normalize(way), length, layers, visit);
  broadphase_.rayTest(toBullet(origin), toBullet(origin), candidates);
}

}  // namespace Ostra
