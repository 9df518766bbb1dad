#pragma once

#include <memory>

#include "drawing/Mesh.h"
#include "objects/Component.h"

class btCollisionShape;

namespace Ostra {

class CollisionMesh;
struct LocalRay;
struct PlacedCollider;

// A shape for ray casts, overlap tests and trigger volumes. There are no physical forces.
class Collider : public Component {
public:
  Collider();
  ~Collider() override;

  vec3 center() const { return center_; }  // relative to the object
  void setCenter(vec3 center);
  // A trigger is a volume that other colliders can enter: see TriggerVolumeListener.
  bool isTrigger() const { return isTrigger_; }
  void setTrigger(bool isTrigger);

  void onEnabled() override;
  void onDisabled() override;
  void onMoved() override;
  void onFieldSet() override { reshape(); }

protected:
  void reshape();  // call it after changing a value that makeShape() uses

  vec3 center_{0};
  bool isTrigger_ = false;

private:
  friend class CollisionSpace;
  friend struct ColliderMembers;

  virtual std::unique_ptr<btCollisionShape> makeShape(vec3 scale) = 0;  // null: nothing can hit it
  // Returns the distance at which the ray enters the shape, or kMissed. The ray is relative to center() and has the
  // object's axes, but not its scale, so the shape must be enlarged by `scale`.
  virtual double cast(const LocalRay& ray, glm::dvec3 scale) const = 0;

  std::unique_ptr<PlacedCollider> placed_;  // null while it isn't running
};

class BoxCollider final : public Collider {
public:
  vec3 size() const { return size_; }
  void setSize(vec3 size);

private:
  friend struct ColliderMembers;
  std::unique_ptr<btCollisionShape> makeShape(vec3 scale) override;
  double cast(const LocalRay& ray, glm::dvec3 scale) const override;
  vec3 size_{1};
};

class SphereCollider final : public Collider {
public:
  float radius() const { return radius_; }
  void setRadius(float radius);

private:
  friend struct ColliderMembers;
  std::unique_ptr<btCollisionShape> makeShape(vec3 scale) override;
  double cast(const LocalRay& ray, glm::dvec3 scale) const override;
  float radius_ = 0.5f;
};

// A capsule that stands upright in its object's space.
class CapsuleCollider final : public Collider {
public:
  float radius() const { return radius_; }
  float height() const { return height_; }  // including both caps
  void setSize(float radius, float height);

private:
  friend struct ColliderMembers;
  std::unique_ptr<btCollisionShape> makeShape(vec3 scale) override;
  double cast(const LocalRay& ray, glm::dvec3 scale) const override;
  float radius_ = 0.5f, height_ = 2;
};

// A collider with the surface of a mesh. After editing the mesh, call setMesh() again.
class MeshCollider final : public Collider {
public:
  const std::shared_ptr<Mesh>& mesh() const { return mesh_; }
  void setMesh(std::shared_ptr<Mesh> mesh);

private:
  friend struct ColliderMembers;
  std::unique_ptr<btCollisionShape> makeShape(vec3 scale) override;
  double cast(const LocalRay& ray, glm::dvec3 scale) const override;
  std::shared_ptr<Mesh> mesh_;
  std::shared_ptr<CollisionMesh> surface_;
};

// An infinite plane. Everything below it is solid; its object's y axis is the normal.
class PlaneCollider final : public Collider {
  std::unique_ptr<btCollisionShape> makeShape(vec3 scale) override;
  double cast(const LocalRay& ray, glm::dvec3 scale) const override;
};

}  // namespace Ostra
