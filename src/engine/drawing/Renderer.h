#pragma once

#include <deque>
#include <memory>
#include <span>
#include <vector>

#include "drawing/Drawable.h"
#include "objects/InstanceList.h"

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
  int32_t lightmapIndex = -1;            // of the scene's lightmaps, which say how light its ground is; -1: of none
  vec4 lightmapScaleOffset{1, 1, 0, 0};  // x and z of the mesh, scaled by xy and moved by zw: the place in the picture

  void collect(std::vector<DrawItem>& items) override;

private:
  BakedLight bakedLight() const;
};

// A mesh that follows the bones it is tied to.
class SkinnedMeshRenderer : public MeshRenderer {
public:
  std::vector<Ref<Object>> bones;  // as the mesh counts them

  SkinnedMeshRenderer() { castsShadow = false; }  // the shadows would have to be drawn anew each frame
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

// Something long and thin, turned to the camera.
class BandRenderer : public Renderer {
public:
  float width = 0.1f, endWidth = 0.1f;
  Color color, endColor;

protected:
  struct Point {
    vec3 place;
    float way;  // from 0 at the beginning to 1 at the end
  };
  void addBand(std::span<const Point> points, std::vector<DrawItem>& items);
};

// A band through its points.
class LineRenderer : public BandRenderer {
public:
  std::vector<vec3> points;
  bool inWorld = true;  // else the points move with the object

  void setPoint(size_t index, vec3 point);
  void collect(std::vector<DrawItem>& items) override;
};

// The way that its object came in the last seconds.
class TrailRenderer : public BandRenderer {
public:
  float time = 5;            // how long each place is seen
  float minDistance = 0.1f;  // between two places that it remembers

  void clear() { places_.clear(); }

  void onDisabled() override { clear(); }
  void onLate() override;
  void collect(std::vector<DrawItem>& items) override;

private:
  struct Place {
    vec3 at;
    double when;
  };
  std::deque<Place> places_;  // the newest first
};

// Draws each of its materials for a moment, too small to be seen. A card takes longer than a frame to get ready for one
// that it never drew: better while nothing moves than in the middle of a battle.
class ShaderWarmUp : public Renderer {
public:
  void collect(std::vector<DrawItem>& items) override;

private:
  size_t drawn_ = 0;
};

// What lights the world: the sun shines along its object's z axis. Without one there is a plain afternoon.
class Sun : public InstanceList<Sun> {
public:
  Color color{1, 0.95f, 0.85f, 1};
  Color sky{0.55f, 0.62f, 0.75f, 1};    // light on what faces up
  Color ground{0.35f, 0.32f, 0.3f, 1};  // and down
  float shadows = 0.75f;                // how much of the sun they take away
  float lamps = 0;                      // how bright windows and lanterns are: 0 by day, 1 at night
  Color horizon{0.8f, 0.87f, 0.9f, 1};  // of the sky, and of all that is far away
  Color zenith{0.36f, 0.6f, 0.85f, 1};

  static Ref<Sun> shining();  // the first to be switched on
};

}  // namespace Ostra
