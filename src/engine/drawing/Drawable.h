#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "drawing/BakedLight.h"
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
  bool castsShadow = false;
  bool receivesShadow = true;
  BakedLight light;
};

// Where the camera stands that drawables are being collected for: some turn towards it.
struct View {
  vec3 position{0};
  vec3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
  bool orthographic = false;
};

// Beside Component: what a camera can see. Graphics of a canvas, meshes, sprites, particles and lines are all drawn
// through it. Where one order holds for all (the interface camera), it is: sorting layer, sorting order, place in the
// tree.
class Drawable {
public:
  virtual ~Drawable() = default;
  virtual int sortingLayer() const { return 0; }
  virtual int sortingOrder() const { return 0; }
  // Adds what is to be drawn now. Called once a frame for each camera that sees the object's layer: service<View>().
  virtual void collect(std::vector<DrawItem>& items) = 0;
};

}  // namespace Ostra
