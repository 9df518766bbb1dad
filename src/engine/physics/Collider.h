#pragma once

#include <memory>

#include "drawing/Mesh.h"
#include "objects/Component.h"

class btCollisionShape;

namespace Ostra {

class MeshSurface;
struct LocalRay;
struct PlacedCollider;

// A shape that rays, overlapping spheres and trigger volumes find. It pushes nothing and is never pushed.
class Collider : public Component {
public:
  Collider();
  ~Collider() override;

  vec3 center() const { return center_; }  // relative to the object
  void setCenter(vec3 center);
  // A volume that others enter: see TriggerListener.
  bool isTrigger() const { return isTrigger_; }
  void setTrigger(bool isTrigger);

  void onEnabled() override;
  void onDisabled() override;
  void onMoved() override;
  void onFieldSet() override { reshape(); }

protected:
  void reshape();  // after a change of what makeShape() reads

  vec3 center_{0};
  bool isTrigger_ = false;

private:
  friend class CollisionSpace;
  friend struct ColliderMembers;

  virtual std::unique_ptr<btCollisionShape> makeShape(vec3 scale) = 0;  // none: it can't be met
  // In its own space: moved and turned with it, but not scaled. The distance, or kMissed.
  virtual double cast(const LocalRay& ray, glm::dvec3 scale) const = 0;

  std::unique_ptr<PlacedCollider> placed_;  // while it runs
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

// Stands upright in its object's space.
class CapsuleCollider final : public Collider {
public:
  float radius() const { return radius_; }
  float height() const { return height_; }  // with both caps
  void setSize(float radius, float height);

private:
  friend struct ColliderMembers;
  std::unique_ptr<btCollisionShape> makeShape(vec3 scale) override;
  double cast(const LocalRay& ray, glm::dvec3 scale) const override;
  float radius_ = 0.5f, height_ = 2;
};

// The surface of a mesh. Set it again after editing the mesh.
class MeshCollider final : public Collider {
public:
  const std::shared_ptr<Mesh>& mesh() const { return mesh_; }
  void setMesh(std::shared_ptr<Mesh> mesh);

private:
  friend struct ColliderMembers;
  std::unique_ptr<btCollisionShape> makeShape(vec3 scale) override;
  double cast(const LocalRay& ray, glm::dvec3 scale) const override;
  std::shared_ptr<Mesh> mesh_;
  std::shared_ptr<MeshSurface> surface_;
};

// Endless ground, solid below: its object's y axis points out of it.
class PlaneCollider final : public Collider {
  std::unique_ptr<btCollisionShape> makeShape(vec3 scale) override;
  double cast(const LocalRay& ray, glm::dvec3 scale) const override;
};

}  // namespace Ostra
