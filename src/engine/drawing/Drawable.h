#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "drawing/BakedLight.h"
#include "drawing/Material.h"
#include "drawing/Mesh.h"
#include "drawing/Texture.h"

namespace Ostra {

// A mesh with its material and position, ready to draw.
struct DrawItem {
  std::shared_ptr<const Mesh> mesh;
  mat4 matrix{1};
  std::shared_ptr<const Material> material;  // null: the shader "Plain", which ignores light
  std::shared_ptr<const Texture> texture;    // null: the material's texture, or white
  Color tint;
  std::optional<Rect> clip;  // in screen pixels
  bool castsShadow = false;
  bool receivesShadow = true;
  BakedLight light;
};

// The position and axes of the camera for which drawables are collected. Some drawables turn towards it.
struct CameraPose {
  vec3 position{0};
  vec3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
  bool orthographic = false;
};

// An interface for components that a camera can see, such as graphics of a canvas, meshes, sprites, particles and
// lines. The interface camera draws them in the order of sorting layer, sorting order, distance of the canvas, render
// queue and position in the tree.
class Drawable {
public:
  virtual ~Drawable() = default;
  virtual int sortingLayer() const { return 0; }
  virtual int sortingOrder() const { return 0; }
  // Adds the items to draw now. Called for each camera that may show the object or its shadow; service<CameraPose>()
  // describes the camera.
  virtual void collect(std::vector<DrawItem>& items) = 0;
};

}  // namespace Ostra
