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

class MeshBaker;

// How well things are drawn, at the cost of time. May be changed while the program runs.
struct DrawingQuality {
  int samples = 4;  // for each pixel: 0 or 1 leave the edges rough. Drawing without a graphics card always does
  bool shadows = true;
  bool worldRests = false;  // something hides most of it: where the processor draws, one picture of it stays there
};

// Draws what the cameras of the world see.
//
// A camera in perspective draws solid things first, each hidden by what is nearer, then the see-through ones by sorting
// layer, sorting order, render queue and from far to near. An orthographic one is for the interface: it draws all in
// one order (sorting layer, sorting order, place in the tree), whatever the distance.
//
// There is one picture of the shadows. The first camera in perspective says what it covers, and the others use it too.
class Drawing {
public:
  void draw();
  std::shared_ptr<Texture> picture();  // of what there is to see now, with smooth edges
  const GraphicsCard& card() const { return card_; }

private:
  struct Item : DrawItem {
    int sortingLayer = 0, sortingOrder = 0;
    float distance = 0;  // from the camera; for the interface, that of the canvas
    int queue = 0;
    bool solid = false;
    bool seen = true;                               // else only its shadow is
    const std::vector<Instance>* copies = nullptr;  // many, in place of one matrix and tint
  };
  // Copies of one mesh that look alike.
  struct Group {
    std::shared_ptr<const Mesh> mesh;
    Look look;
    std::vector<Instance> instances;
    std::vector<std::pair<const Mesh*, std::vector<Instance>>> seen;  // by how simple they may be

    void see(const Instance& instance, float pixel);  // so large is one there, in the world
    void seeNone();
  };
  // Flat things that look alike, drawn by one call.
  struct Batch {
    Look look;
    GraphicsCard::Depth depth = GraphicsCard::Depth::Off;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Rect> places;  // of the things, as the camera sees them
  };
  struct GroupKey {
    const Material* material;
    const Texture* texture;
    const Mesh* mesh;
    bool mirrored, castsShadow, receivesShadow, seen;
    BakedLight light;
    friend auto operator<=>(const GroupKey&, const GroupKey&) = default;
  };

  // How a thing of the interface looked when it was last drawn.
  struct Mark {
    uint64_t mesh, texture;
    uint32_t meshVersion, textureVersion;
    mat4 matrix;
    Color tint;
    std::optional<Rect> clip;
    friend bool operator==(const Mark&, const Mark&) = default;
  };

  void draw(int samples);
  void draw(const Camera& camera);
  bool keepWorld(const std::vector<Ref<Camera>>& cameras);
  size_t drawUnchanged();
  void collect(const Camera& camera, const mat4& viewMatrix, int32_t casters);
  void collect(const MeshBaker& baker, int32_t layers, const mat4& viewMatrix, int32_t casters);
  void take(Item&& item, bool seen);
  void drawWorld(const Camera& camera, const mat4& viewProjection);
  void drawInterface();
  void group();
  void drawShadows(const mat4& viewProjection);
  std::optional<mat4> findCasters(const mat4& viewProjection, const quat& sun);
  uint64_t shadowMark(const mat4& sunMatrix) const;
  void addFlat(const Item& item, GraphicsCard::Depth depth);
  void drawFlats();
  Batch& batchFor(const Look& look, GraphicsCard::Depth depth, const Rect& place);

  GraphicsCard card_;
  std::vector<std::pair<Drawable*, const Object*>> drawables_;  // in the order of the tree
  std::vector<DrawItem> collected_;
  std::vector<Item> items_;
  std::map<GroupKey, Group> groups_;
  int32_t casterLayers_ = 0;  // of all cameras that look at the world; none once the shadows of this frame are drawn
  Lighting lighting_;
  uint64_t shadowMark_ = 0;  // of the picture of the shadows: it is drawn anew only when something moved

  mat4 restingView_{0};     // how the cameras saw the world last
  bool rests_ = false;      // the card keeps how it looked when its rest began
  bool isLayered_ = false;  // so does it with what lies before that and stays the same: a window's frame, and all below
  std::vector<Mark> marks_;  // of the interface, in the order in which it is drawn
  size_t unchanged_ = 0;     // so many things of it looked as before in the last frame
  size_t kept_ = 0;          // so many are in the card's picture

  std::vector<Vertex> moved_;   // of one thing, to where it stands in the world
  std::vector<Batch> batches_;  // in the order in which they are drawn; kept for their memory
  size_t batchCount_ = 0;
};

}  // namespace Ostra
