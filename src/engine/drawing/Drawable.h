#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "drawing/Material.h"
#include "drawing/Mesh.h"
#include "drawing/Texture.h"

namespace Ostra {

// One piece to draw: a mesh with its look, placed in the world.
struct DrawItem {
  std::shared_ptr<const Mesh> mesh;
  mat4 matrix{1};
  std::shared_ptr<const Material> material;  // none: the plain one, textured and tinted
  std::shared_ptr<const Texture> texture;    // none: that of the material, else white
  Color tint;
  std::optional<Rect> clip;  // in pixels of the screen
};

// Beside Component: what a camera can see. Graphics of a canvas, meshes, sprites, particles and lines are all drawn
// through it. Where one order holds for all (the interface camera), it is: sorting layer, sorting order, place in the
// tree.
class Drawable {
public:
  virtual ~Drawable() = default;
  virtual int sortingLayer() const { return 0; }
  virtual int sortingOrder() const { return 0; }
  // Adds what is to be drawn now. Called once a frame for each camera that sees the object's layer.
  virtual void collect(std::vector<DrawItem>& items) = 0;
};

}  // namespace Ostra
