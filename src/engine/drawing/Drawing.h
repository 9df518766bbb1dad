#pragma once

#include <compare>
#include <map>
#include <memory>
#include <vector>

#include "drawing/Drawable.h"
#include "drawing/GraphicsCard.h"
#include "objects/Camera.h"
#include "objects/Component.h"

namespace Ostra {

class MeshBatcher;

// Settings that trade quality for speed. They can be changed at any time.
struct DrawingQuality {
  // Samples per pixel on the screen. 0 or 1: no antialiasing. Without a graphics card, there is no antialiasing either.
  // Drawing::picture() always uses at least 4 samples.
  int samples = 4;
  bool shadows = true;
  // True while a window of the game hides most of the world. Without antialiasing, the world is then shown as a still
  // picture while no camera moves.
  bool worldRests = false;
};

// Draws what the world's cameras see.
//
// A perspective camera first draws opaque items with a depth test, then transparent ones, sorted by sorting layer,
// sorting order, render queue and from far to near. An orthographic camera is for the interface: it draws everything
// sorted by sorting layer, sorting order, distance of the canvas, render queue and position in the tree.
//
// There is one shadow map. It covers the view of the first perspective camera. The other perspective cameras use it,
// too.
class Drawing {
public:
  void draw();
  std::shared_ptr<Texture> picture();  // the current view, with antialiasing
  const GraphicsCard& card() const { return card_; }

private:
  struct Item : DrawItem {
    int sortingLayer = 0, sortingOrder = 0;
    float distance = 0;  // from the camera; for the interface: the distance of the canvas's plane
    int queue = 0;
    bool isOpaque = false;
    bool seen = true;  // false: only its shadow is visible
    // The copies, if the item stands for many copies of a mesh. Each has its own matrix and tint. Null for a single
    // mesh.
    const std::vector<MeshInstance>* copies = nullptr;
  };
  // Copies of one mesh that are drawn with the same DrawState.
  struct InstanceGroup {
    std::shared_ptr<const Mesh> mesh;
    DrawState state;
    std::vector<MeshInstance> instances;
    // The instances to draw now, grouped by the mesh that is drawn for them: those that the camera sees or, while the
    // shadow map is drawn, those that may cast a visible shadow. Distant instances use simpler meshes.
    std::vector<std::pair<const Mesh*, std::vector<MeshInstance>>> seen;

    // Adds an instance to `seen`. Its mesh may leave out details that are smaller than `pixel`, in world units.
    void addVisible(const MeshInstance& instance, float pixel);
    void clearVisible();
  };
  // Transparent items with the same DrawState, drawn by one call.
  struct Batch {
    DrawState state;
    GraphicsCard::Depth depth = GraphicsCard::Depth::Off;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Rect> places;  // the rectangles that the items cover in the camera's view
  };
  struct GroupKey {
    const Material* material;
    const Texture* texture;
    const Mesh* mesh;
    bool mirrored, castsShadow, receivesShadow, seen;
    BakedLight light;
    friend auto operator<=>(const GroupKey&, const GroupKey&) = default;
  };

  // The state of an interface item when it was last drawn.
  struct ItemSnapshot {
    uint64_t mesh, texture;
    uint32_t meshVersion, textureVersion;
    mat4 matrix;
    Color tint;
    std::optional<Rect> clip;
    friend bool operator==(const ItemSnapshot&, const ItemSnapshot&) = default;
  };

  void draw(int samples);
  void draw(const Camera& camera);
  bool prepareWorldPicture(const std::vector<Ref<Camera>>& cameras);
  size_t drawUnchanged();
  void collect(const Camera& camera, const mat4& viewMatrix, int32_t casters);
  void collect(const MeshBatcher& batcher, int32_t layers, const mat4& viewMatrix, int32_t casters);
  void addItem(Item&& item, bool seen);
  void drawWorld(const Camera& camera, const mat4& viewProjection);
  void drawInterface();
  void group();
  void drawShadows(const mat4& viewProjection);
  std::optional<mat4> findCasters(const mat4& viewProjection, const quat& sun);
  uint64_t shadowMark(const mat4& sunMatrix) const;
  void addTransparent(const Item& item, GraphicsCard::Depth depth);
  void drawTransparent();
  Batch& batchFor(const DrawState& state, GraphicsCard::Depth depth, const Rect& place);

  GraphicsCard card_;
  std::vector<std::pair<Drawable*, const Object*>> drawables_;  // in tree order
  std::vector<DrawItem> collected_;
  std::vector<Item> items_;
  std::map<GroupKey, InstanceGroup> groups_;
  // The layers of the objects that cast shadows. 0 after the shadows of this frame were drawn.
  int32_t casterLayers_ = 0;
  Lighting lighting_;
  // Hash of everything that determines the shadow map. The map is only redrawn when the hash changes.
  uint64_t shadowMark_ = 0;

  mat4 restingView_{0};     // sum of all camera matrices in the last frame, to detect whether a camera has moved
  bool rests_ = false;      // true: a saved picture of the world is shown instead of drawing the world
  bool isLayered_ = false;  // true: interface items that don't change are shown from a saved picture
  std::vector<ItemSnapshot> itemSnapshots_;  // interface items before the first one with a material, in drawing order
  size_t unchanged_ = 0;   // number of interface items before the first one that changed in the last frame
  size_t savedItems_ = 0;  // number of interface items in the saved picture SavedPicture::Interface

  std::vector<Vertex> moved_;   // vertices of one item, transformed to world space
  std::vector<Batch> batches_;  // in drawing order; reused to keep their memory
  size_t batchCount_ = 0;
};

}  // namespace Ostra
