#pragma once

#include <memory>
#include <vector>

#include "drawing/Drawable.h"
#include "objects/Running.h"

namespace Ostra {

// What shows something in the world: see its kinds below, and ParticleSystem.
class Renderer : public Component, public Drawable {
public:
  std::vector<std::shared_ptr<Material>> sharedMaterials;  // none: that of the shader "Default"

  // This renderer's own copy, made when first asked for: changing it changes no other. None when there is no such one.
  std::shared_ptr<Material> material(size_t index = 0);
  void setMaterial(std::shared_ptr<Material> material);  // in place of all

  int sortingLayer() const override { return sortingLayer_; }
  int sortingOrder() const override { return sortingOrder_; }
  void setSortingLayer(int layer) { sortingLayer_ = layer; }
  void setSortingOrder(int order) { sortingOrder_ = order; }

protected:
  Renderer() = default;
  std::shared_ptr<const Material> shownMaterial(size_t index = 0) const;

  // The mesh of what has another form each time it is drawn. It stays the same one, since the card keeps a copy of
  // each.
  class FrameMesh {
  public:
    FrameMesh() = default;
    FrameMesh(const FrameMesh&) {}         // a copy of the renderer has its own
    const std::shared_ptr<Mesh>& begin();  // empty

  private:
    std::shared_ptr<Mesh> mesh_;
  } frameMesh_;

private:
  friend struct RendererTable;
  int sortingLayer_ = 0;
  int sortingOrder_ = 0;
  uint64_t materialsOwner_ = 0;  // the id of the renderer whose own the materials are: not that of a copy
};

class MeshRenderer : public Renderer {
public:
  std::shared_ptr<Mesh> mesh;
  Color color;
  bool castsShadow = true;
  bool receivesShadow = true;

  void collect(std::vector<DrawItem>& items) override;
};

// A mesh that follows the bones it is tied to.
class SkinnedMeshRenderer : public MeshRenderer {
public:
  std::vector<Ref<Object>> bones;  // as the mesh counts them

  void collect(std::vector<DrawItem>& items) override;
};

// A picture that stands in the world, facing back along its z axis.
class SpriteRenderer : public Renderer {
public:
  std::shared_ptr<Sprite> sprite;
  Color color;

  void collect(std::vector<DrawItem>& items) override;

private:
  std::shared_ptr<Mesh> quad_;
  std::shared_ptr<Sprite> shown_;
};

// A band through its points, turned to the camera.
class LineRenderer : public Renderer {
public:
  std::vector<vec3> points;
  bool inWorld = true;  // else the points move with the object
  float width = 0.1f, endWidth = 0.1f;
  Color color, endColor;

  void setPoint(size_t index, vec3 point);
  void collect(std::vector<DrawItem>& items) override;
};

// What lights the world: the sun shines along its object's z axis. Without one there is a plain afternoon.
class Sun : public Running<Sun> {
public:
  Color color{1, 0.95f, 0.85f, 1};
  Color sky{0.55f, 0.62f, 0.75f, 1};    // light on what faces up
  Color ground{0.35f, 0.32f, 0.3f, 1};  // and down
  float shadows = 0.75f;                // how much of the sun they take away
  float lamps = 0;                      // how bright windows and lanterns are: 0 by day, 1 at night

  static Ref<Sun> shining();  // the first to be switched on
};

}  // namespace Ostra
