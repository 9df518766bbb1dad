#pragma once

#include <memory>
#include <span>
#include <vector>

#include "drawing/Mesh.h"

namespace Ostra {

// Simple bodies, from which meshes are built. A file "Tower.shapes.json" holds a row of them:
//
//   [ { "form": "Block", "size": [4, 6, 4], "color": [0.7, 0.65, 0.6] },
//     { "form": "Block", "position": [0, 6, 0], "size": [5, 2, 5], "top": [0.2, 0], "color": [0.6, 0.2, 0.2] } ]
struct Shape {
  enum class Form { Block, Cylinder, Ball };

  Form form = Form::Block;
  vec3 position{0};  // of the middle of its bottom; of a ball's too
  vec3 angles{0};
  vec3 size{1};
  vec2 top{
      1, 1};  // the top's width and depth as parts of the bottom's: (0, 1) is a gable roof, (0, 0) a pyramid or cone
  int sides = 16;  // of cylinders and balls
  Color color;
  int count = 1;  // so many, each a step further
  vec3 step{0};
};

std::shared_ptr<Mesh> makeMesh(std::span<const Shape> shapes);
std::shared_ptr<Mesh> makeMesh(const Shape& shape);

}  // namespace Ostra
