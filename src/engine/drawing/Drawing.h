#pragma once

#include <map>
#include <memory>
#include <tuple>
#include <vector>

#include "drawing/Drawable.h"
#include "drawing/GraphicsCard.h"
#include "objects/Camera.h"
#include "objects/Component.h"

namespace Ostra {

// How well things are drawn, at the cost of time. May be changed while the program runs.
struct DrawingQuality {
  int samples = 4;  // for each pixel: 0 or 1 leave the edges rough
  bool shadows = true;
};

// Draws what the cameras of the world see.
//
// A camera in perspective draws solid things first, each hidden by what is nearer, then the see-through ones by sorting
// layer, sorting order, render queue and from far to near. An orthographic one is for the interface: it draws all in
// one order (sorting layer, sorting order, place in the tree), whatever the distance.
class Drawing {
public:
  void draw();
  std::shared_ptr<Texture> picture() const { return card_.picture(); }
  const GraphicsCard& card() const { return card_; }

private:
  struct Item : DrawItem {
    int sortingLayer = 0, sortingOrder = 0, queue = 0;
    float distance = 0;
    bool solid = false;
  };
  // Copies of one mesh that look alike.
  struct Group {
    std::shared_ptr<const Mesh> mesh;
    Look look;
    std::vector<Instance> instances;
    std::vector<Instance> seen;
  };
  using GroupKey = std::tuple<const Material*, const Texture*, const Mesh*, bool, bool>;

  void draw(const Camera& camera);
  void collect(const Camera& camera, const mat4& viewMatrix);
  void drawWorld(const Camera& camera, const mat4& viewProjection);
  void drawInterface();
  void group();
  Lighting light(const mat4& viewProjection);
  void addFlat(const Item& item, GraphicsCard::Depth depth);
  void drawFlats();

  GraphicsCard card_;
  std::vector<std::pair<Drawable*, int>> drawables_;  // with the layers of their objects, in the order of the tree
  std::vector<DrawItem> collected_;
  std::vector<Item> items_;
  std::map<GroupKey, Group> groups_;

  // Neighbours in the order that look alike, gathered into one call.
  std::vector<Vertex> vertices_;
  std::vector<uint32_t> indices_;
  Look look_;
  GraphicsCard::Depth depth_ = GraphicsCard::Depth::Off;
};

}  // namespace Ostra
