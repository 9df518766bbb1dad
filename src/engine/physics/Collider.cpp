#include "physics/Collider.h"

#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>

#include "physics/CollisionMesh.h"
#include "physics/CollisionSpace.h"
#include "physics/Queries.h"
#include "physics/Trigger.h"
#include "world/Global.h"
#include "world/Log.h"

namespace Ostra {

using glm::dvec3;

// --- All colliders.

Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::onEnabled() { placed_ = service<CollisionSpace>().add(*this); }

void Collider::onDisabled() {
  service<CollisionSpace>().remove(*placed_);
  placed_ = nullptr;
}

void Collider::onMoved() {
  if (placed_) service<CollisionSpace>().markOutOfDate(*placed_);
}

void Collider::reshape() {
  if (placed_) placed_->reshaped = true;
  onMoved();
}

void Collider::setCenter(vec3 center) {
  center_ = center;
  onMoved();
}

void Collider::setTrigger(bool isTrigger) {
  isTrigger_ = isTrigger;
  onMoved();
}

// --- The shapes. makeShape() is for Bullet, cast() for rays.

void BoxCollider::setSize(vec3 size) {
  size_ = size;
  reshape();
}

std::unique_ptr<btCollisionShape> BoxCollider::makeShape(vec3 scale) {
  auto shape = std::make_unique<btBoxShape>(toBullet(glm::abs(size_ * scale) / 2.0f));
  shape->setMargin(0);  // a margin would round the corners
  return shape;
}

double BoxCollider::cast(const LocalRay& ray, dvec3 scale) const {
  return castAtBox(ray, glm::abs(dvec3(size_) * scale) / 2.0);
}

// A scaled sphere stays a sphere: its radius follows the largest scale of the three axes.
template <class Vector>
static auto widest(Vector scale) {
  return std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
}

void SphereCollider::setRadius(float radius) {
  radius_ = radius;
  reshape();
}

std::unique_ptr<btCollisionShape> SphereCollider::makeShape(vec3 scale) {
  return std::make_unique<btSphereShape>(radius_ * widest(scale));
}

double SphereCollider::cast(const LocalRay& ray, dvec3 scale) const {
  return castAtSphere(ray, radius_ * widest(scale));
}

void CapsuleCollider::setSize(float radius, float height) {
  radius_ = radius;
  height_ = height;
  reshape();
}

std::unique_ptr<btCollisionShape> CapsuleCollider::makeShape(vec3 scale) {
  const float radius = radius_ * std::max(std::abs(scale.x), std::abs(scale.z));
  return std::make_unique<btCapsuleShape>(radius, std::max(0.0f, height_ * std::abs(scale.y) - 2 * radius));
}

double CapsuleCollider::cast(const LocalRay& ray, dvec3 scale) const {
  return castAtCapsule(ray, radius_ * std::max(std::abs(scale.x), std::abs(scale.z)), height_ * std::abs(scale.y));
}

void MeshCollider::setMesh(std::shared_ptr<Mesh> mesh) {
  mesh_ = std::move(mesh);
  reshape();
}

std::unique_ptr<btCollisionShape> MeshCollider::makeShape(vec3 scale) {
  surface_ = mesh_ ? CollisionMesh::of(*mesh_) : nullptr;
  if (!surface_) return nullptr;
  return std::make_unique<btScaledBvhTriangleMeshShape>(&surface_->shape(), toBullet(scale));
}

double MeshCollider::cast(const LocalRay& ray, dvec3 scale) const { return surface_->cast(ray, scale); }

std::unique_ptr<btCollisionShape> PlaneCollider::makeShape(vec3) {
  return std::make_unique<btStaticPlaneShape>(btVector3(0, 1, 0), btScalar(0));
}

double PlaneCollider::cast(const LocalRay& ray, dvec3) const { return castAtGround(ray); }

// --- Queries.

static RayHit hitOf(const PlacedCollider& placed, const Ray& ray, double distance) {
  return {placed.collider, dvec3(ray.origin) + glm::normalize(dvec3(ray.direction)) * distance,
      static_cast<float>(distance)};
}

std::optional<RayHit> castRay(const Ray& ray, float length, int32_t layers) {
  const PlacedCollider* nearest = nullptr;
  double distance = kMissed;
  service<CollisionSpace>().cast(ray, length, layers, [&](const PlacedCollider& placed, double hit) {
    if (hit > distance || (hit == distance && placed.number > nearest->number)) return;
    nearest = &placed;
    distance = hit;
  });
  if (!nearest) return std::nullopt;
  return hitOf(*nearest, ray, distance);
}

std::vector<RayHit> castRayThrough(const Ray& ray, float length, int32_t layers) {
  std::vector<std::tuple<double, uint64_t, const PlacedCollider*>> hits;
  service<CollisionSpace>().cast(ray, length, layers,
      [&](const PlacedCollider& placed, double distance) { hits.emplace_back(distance, placed.number, &placed); });
  std::sort(hits.begin(), hits.end());
  std::vector<RayHit> all;
  for (const auto& [distance, number, placed] : hits) all.push_back(hitOf(*placed, ray, distance));
  return all;
}

std::vector<Ref<Collider>> overlapSphere(vec3 center, float radius, int32_t layers) {
  return service<CollisionSpace>().touching(center, radius, layers);
}

// --- Moving bodies.

static void markCollidersMoved(const MovingColliderMarker& body) {
  for (const Ref<Collider>& collider : body.object().componentsBelow<Collider>(Search::All)) collider->onMoved();
}

void MovingColliderMarker::onEnabled() { markCollidersMoved(*this); }
void MovingColliderMarker::onDisabled() { markCollidersMoved(*this); }

struct ColliderMembers {
  inline static const MemberTable<Collider> kCollider = {
      {"center", &Collider::center_}, {"isTrigger", &Collider::isTrigger_}};
  inline static const MemberTable<BoxCollider, Collider> kBox = {{"size", &BoxCollider::size_}};
  inline static const MemberTable<SphereCollider, Collider> kSphere = {{"radius", &SphereCollider::radius_}};
  inline static const MemberTable<CapsuleCollider, Collider> kCapsule = {
      {"radius", &CapsuleCollider::radius_}, {"height", &CapsuleCollider::height_}};
  inline static const MemberTable<MeshCollider, Collider> kMesh = {{"mesh", &MeshCollider::mesh_}};
  inline static const MemberTable<PlaneCollider, Collider> kPlane = {};
  inline static const MemberTable<MovingColliderMarker> kMovingBody = {};
};

}  // namespace Ostra
