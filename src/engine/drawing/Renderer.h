#pragma once

#include <deque>
#include <memory>
#include <span>
#include <vector>

#include "drawing/Drawable.h"
#include "objects/ComponentWithInstanceList.h"

namespace Ostra {

// Base of components that show something in the world. See the classes below and ParticleSystem.
class Renderer : public Component, public Drawable {
public:
  // The materials of this renderer. Empty: meshes use the shader "Default", everything else the shader "Plain".
  std::vector<std::shared_ptr<Material>> sharedMaterials;

  // Returns this renderer's own copy of a material. The copy is created at the first call, so that changes don't affect
  // other renderers. Null if there is no material with this index.
  std::shared_ptr<Material> material(size_t index = 0);
  void setMaterial(std::shared_ptr<Material> material);  // replaces all materials

  int sortingLayer() const override { return sortingLayer_; }
  int sortingOrder() const override { return sortingOrder_; }
  void setSortingLayer(int layer) { sortingLayer_ = layer; }
  void setSortingOrder(int order) { sortingOrder_ = order; }

protected:
  Renderer() = default;
  std::shared_ptr<const Material> shownMaterial(size_t index = 0) const;

  // A mesh that is rebuilt each frame. The same Mesh object is reused, because the graphics card keeps a copy of each
  // mesh.
  class FrameMesh {
  public:
    FrameMesh() = default;
    FrameMesh(const FrameMesh&) {}         // a copy of the renderer gets its own mesh
    const std::shared_ptr<Mesh>& begin();  // returns the mesh, cleared

  private:
    std::shared_ptr<Mesh> mesh_;
  } frameMesh_;

private:
  friend struct RendererMembers;
  int sortingLayer_ = 0;
  int sortingOrder_ = 0;
  // Id of the renderer that owns the materials. A copied renderer has another id, so it doesn't own them.
  uint64_t materialsOwner_ = 0;
};

class MeshRenderer : public Renderer {
public:
  std::shared_ptr<Mesh> mesh;
  Color color;
  bool castsShadow = true;
  bool receivesShadow = true;
  int32_t lightmapIndex = -1;  // index in the scene's lightmaps; -1: none
  // Converts x and z of a vertex to a position in the lightmap: multiplies them by the first two numbers, then adds the
  // last two.
  vec4 lightmapScaleOffset{1, 1, 0, 0};

  void collect(std::vector<DrawItem>& items) override;

private:
  BakedLight bakedLight() const;
};

// A mesh that is deformed by bones.
class SkinnedMeshRenderer : public MeshRenderer {
public:
  std::vector<Ref<Object>> bones;  // in the order of the mesh's bindings

  SkinnedMeshRenderer() { castsShadow = false; }  // otherwise the shadow map would have to be redrawn every frame
  void collect(std::vector<DrawItem>& items) override;
};

// A picture in the world. Its front faces the negative z axis.
class SpriteRenderer : public Renderer {
public:
  std::shared_ptr<Sprite> sprite;
  Color color;

  void collect(std::vector<DrawItem>& items) override;

private:
  std::shared_ptr<Mesh> quad_;
  std::shared_ptr<Sprite> shown_;
};

// Base of lines and trails, which always turn their flat side to the camera.
class BandRenderer : public Renderer {
public:
  float width = 0.1f, endWidth = 0.1f;
  Color color, endColor;

protected:
  struct Point {
    vec3 place;
    float way;  // 0: the line has `width` and `color` here; 1: `endWidth` and `endColor`; in between: a mix
  };
  void addBand(std::span<const Point> points, std::vector<DrawItem>& items);
};

// Draws a line through a list of points.
class LineRenderer : public BandRenderer {
public:
  std::vector<vec3> points;
  bool inWorld = true;  // true: `points` are in world space; false: relative to the object

  void setPoint(size_t index, vec3 point);
  void collect(std::vector<DrawItem>& items) override;
};

// Draws a trail behind its object, which shows the object's path during the last seconds.
class TrailRenderer : public BandRenderer {
public:
  float time = 5;            // seconds until a part of the trail disappears
  float minDistance = 0.1f;  // the trail gets a new point each time the object has moved this far

  void clear() { places_.clear(); }

  void onDisabled() override { clear(); }
  void onLate() override;
  void collect(std::vector<DrawItem>& items) override;

private:
  struct TrailPoint {
    vec3 at;
    double when;
  };
  std::deque<TrailPoint> places_;  // newest first
};

// Draws each of its materials for a few frames, too small to be visible. Compiling a shader takes longer than a frame,
// so this happens in advance and not during a battle.
class ShaderWarmUp : public Renderer {
public:
  void collect(std::vector<DrawItem>& items) override;

private:
  size_t drawn_ = 0;
};

// The light of the world. The sun shines along its object's z axis. Without a Sun, default daylight is used.
class Sun : public ComponentWithInstanceList<Sun> {
public:
  Color color{1, 0.95f, 0.85f, 1};
  Color sky{0.55f, 0.62f, 0.75f, 1};    // light on surfaces that face upwards
  Color ground{0.35f, 0.32f, 0.3f, 1};  // light on surfaces that face downwards
  float shadows = 0.75f;                // fraction of the sunlight that shadows block
  float lamps = 0;                      // brightness of windows and lanterns: 0 by day, 1 at night
  Color horizon{0.8f, 0.87f, 0.9f, 1};  // colour of the sky at the horizon, and of distant objects
  Color zenith{0.36f, 0.6f, 0.85f, 1};

  static Ref<Sun> shining();  // the Sun that was enabled first; null if there is none
};

}  // namespace Ostra
