#include "physics/CollisionSpace.h"

#include <algorithm>

#include "objects/Objects.h"
#include "physics/Trigger.h"
#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

namespace {

// Collision groups of Bullet. A contact needs a trigger and a moving collider; one collider can be both.
enum Group : int { Still = 1, StillTrigger = 2, Moving = 4, MovingTrigger = 8 };

int meets(int group) {
  switch (group) {
    case Still: return MovingTrigger;
    case StillTrigger: return Moving | MovingTrigger;
    case Moving: return StillTrigger | MovingTrigger;
    default: return Still | StillTrigger | Moving | MovingTrigger;
  }
}

uint64_t moverOf(const Collider& collider) {
  const Ref<MovingColliderMarker> mover = collider.object().componentAbove<MovingColliderMarker>(Search::All);
  return mover && mover->running() ? mover.id() : 0;
}

void tell(const Ref<Collider>& listening, const Ref<Collider>& other) {
  if (!listening) return;
  const Ref<Object> object = listening->object();
  for (TriggerVolumeListener* listener : object->components<TriggerVolumeListener>()) {
    if (!listening || !other) return;  // an earlier listener has destroyed a collider
    try {
      listener->onTriggerEntered(*other);
    } catch (...) {
      Log::currentException(fmt::format("onTriggerEntered of {}", pathOf(object)));
    }
  }
}

}  // namespace

CollisionSpace::CollisionSpace() {
  World::current().at(Stage::Contacts) += Callback<>(this, &CollisionSpace::findContacts);
}

std::unique_ptr<PlacedCollider> CollisionSpace::add(Collider& collider) {
  auto placed = std::make_unique<PlacedCollider>(collider, ++lastNumber_);
  markOutOfDate(*placed);
  return placed;
}

void CollisionSpace::remove(PlacedCollider& placed) {
  if (placed.outOfDate) std::erase(outOfDate_, &placed);
  if (placed.group) world_.removeCollisionObject(&placed.body);
}

void CollisionSpace::markOutOfDate(PlacedCollider& placed) {
  if (placed.outOfDate) return;
  placed.outOfDate = true;
  outOfDate_.push_back(&placed);
}

// Creates the collider's shape. If that fails, logs the error and returns null.
std::unique_ptr<btCollisionShape> CollisionSpace::shapeOf(Collider& collider, vec3 scale) {
  try {
    return collider.makeShape(scale);
  } catch (...) {
    Log::currentException(collider.path());
    return nullptr;
  }
}

void CollisionSpace::refresh() {
  for (size_t i = 0; i < outOfDate_.size(); ++i) refresh(*outOfDate_[i]);  // the list may grow during the loop
  outOfDate_.clear();
}

void CollisionSpace::refresh(PlacedCollider& placed) {
  Collider& collider = placed.collider;
  const Transform& transform = collider.transform();
  const vec3 scale = transform.scale();
  placed.outOfDate = false;
  placed.position = transform.toWorld(collider.center());
  const glm::dquat rotation = glm::normalize(glm::dquat(transform.rotation()));
  placed.rotation = glm::mat3_cast(rotation);
  placed.body.setWorldTransform(
      btTransform(btQuaternion(static_cast<btScalar>(rotation.x), static_cast<btScalar>(rotation.y),
                      static_cast<btScalar>(rotation.z), static_cast<btScalar>(rotation.w)),
          toBullet(placed.position)));

  const bool reshaped = placed.reshaped || placed.scale != scale;
  placed.mover = moverOf(collider);
  const int group = collider.isTrigger() ? placed.mover ? MovingTrigger : StillTrigger : placed.mover ? Moving : Still;
  if (reshaped || group != placed.group) {
    if (placed.group) world_.removeCollisionObject(&placed.body);
    placed.group = 0;
    if (reshaped) placed.shape = shapeOf(collider, scale);
    placed.scale = scale;
    placed.reshaped = false;
    if (!placed.shape) return;
    placed.body.setCollisionShape(placed.shape.get());
    world_.addCollisionObject(&placed.body, group, meets(group));
    placed.group = group;
  }
  world_.updateSingleAabb(&placed.body);
}

std::vector<Ref<Collider>> CollisionSpace::touching(vec3 center, float radius, int32_t layers) {
  refresh();

  struct ContactCollector final : btCollisionWorld::ContactResultCallback {
    bool needsCollision(btBroadphaseProxy* proxy) const override {
      const auto* body = static_cast<const btCollisionObject*>(proxy->m_clientObject);
      const Collider& collider = static_cast<const PlacedCollider*>(body->getUserPointer())->collider;
      return !collider.isEnding() && isInLayers(collider.object(), layers);
    }
    btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
        const btCollisionObjectWrapper* b, int, int) override {
      const void* placed = a->getCollisionObject()->getUserPointer();
      if (!placed) placed = b->getCollisionObject()->getUserPointer();
      if (point.getDistance() <= 0) all.push_back(static_cast<const PlacedCollider*>(placed));
      return 0;
    }
    int32_t layers = 0;
    std::vector<const PlacedCollider*> all;
  } found;
  found.layers = layers;

  btSphereShape sphere(radius);
  btCollisionObject body;
  body.setCollisionShape(&sphere);
  body.setWorldTransform(btTransform(btQuaternion::getIdentity(), toBullet(center)));
  world_.contactTest(&body, found);

  std::sort(found.all.begin(), found.all.end(),
      [](const PlacedCollider* a, const PlacedCollider* b) { return a->number < b->number; });
  found.all.erase(std::unique(found.all.begin(), found.all.end()), found.all.end());
  std::vector<Ref<Collider>> colliders;
  for (const PlacedCollider* placed : found.all) colliders.emplace_back(placed->collider);
  return colliders;
}

std::vector<CollisionSpace::Contact> CollisionSpace::contacts() {
  // Contact points that Bullet keeps from the previous frame may be out of date.
  for (int i = 0; i < dispatcher_.getNumManifolds(); ++i) dispatcher_.getManifoldByIndexInternal(i)->clearManifold();
  world_.computeOverlappingPairs();
  dispatcher_.dispatchAllCollisionPairs(broadphase_.getOverlappingPairCache(), world_.getDispatchInfo(), &dispatcher_);

  std::vector<Contact> all;
  for (int i = 0; i < dispatcher_.getNumManifolds(); ++i) {
    const btPersistentManifold& manifold = *dispatcher_.getManifoldByIndexInternal(i);
    bool touch = false;
    for (int point = 0; point < manifold.getNumContacts(); ++point)
      touch = touch || manifold.getContactPoint(point).getDistance() <= 0;
    const auto* a = static_cast<const PlacedCollider*>(manifold.getBody0()->getUserPointer());
    const auto* b = static_cast<const PlacedCollider*>(manifold.getBody1()->getUserPointer());
    const bool isOneBody = a->mover && a->mover == b->mover;
    if (!touch || isOneBody || a->collider.isEnding() || b->collider.isEnding()) continue;
    all.push_back(a->number < b->number ? Contact(a, b) : Contact(b, a));
  }
  std::sort(all.begin(), all.end(), [](const Contact& x, const Contact& y) {
    return std::pair(x.first->number, x.second->number) < std::pair(y.first->number, y.second->number);
  });
  all.erase(std::unique(all.begin(), all.end()), all.end());
  return all;
}

void CollisionSpace::findContacts() {
  refresh();
  std::vector<std::pair<uint64_t, uint64_t>> touching;
  std::vector<std::pair<Ref<Collider>, Ref<Collider>>> begun;
  for (const auto& [a, b] : contacts()) {
    const std::pair both(a->number, b->number);
    if (!std::binary_search(touching_.begin(), touching_.end(), both)) begun.emplace_back(a->collider, b->collider);
    touching.push_back(both);
  }
  touching_ = std::move(touching);
  for (const auto& [a, b] : begun) {
    tell(a, b);
    tell(b, a);
  }
}

}  // namespace Ostra
