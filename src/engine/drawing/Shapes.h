#pragma once

#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "drawing/Mesh.h"

namespace Ostra {

class ShapeFile;

// Simple bodies, from which meshes are built. A file "Tower.shapes.json" holds a row of them:
//
//   [ { "form": "Block", "size": [4, 6, 4], "color": [0.7, 0.65, 0.6] },
//     { "form": "Roof", "position": [0, 6, 0], "size": [5, 2, 5], "top": [0, 0], "color": "Slate" } ]
struct Shape {
  enum class Form { Block, Cylinder, Ball, Roof, Lathe, Plate, Path };
  enum class Pattern { None, Tiles, Bricks, Slabs, Planks };  // drawn by the material "Materials/Town"
  enum class Mirror { None, X, Z, XZ };

  Form form = Form::Block;
  vec3 position{0};  // of the middle of its bottom; of a ball's too
  vec3 angles{0};
  vec3 size{1};
  vec2 top{
      1, 1};  // the top's width and depth as parts of the bottom's: (0, 1) is a gable roof, (0, 0) a pyramid or cone
  int sides = 16;  // of what is round; a roof's sides bend in half as many parts
  Color color;     // a file may name it, as "Jade": Colors.json says what that is
  Pattern pattern = Pattern::None;
  float glow = 0;    // how much of its light is its own at night
  float jitter = 0;  // so far its corners stray, and its faces are flat: rocks, leaves
  vec2 sway{0};  // in the wind: how far for each unit of height, from which height of the file on; it has no pattern

  // Of roofs, whose size is that of the eaves.
  float sag = 0.5f;                  // of the slopes
  float lift = 0.15f;                // of the corners
  float gable = 1;                   // from this part of the height on, its ends stand upright
  float edge = 0.06f;                // how thick eaves and ridges are
  Color trim{0.3f, 0.3f, 0.33f, 1};  // of these, and of upright ends

  // Of a lathe: radius and height, from the bottom up; of a plate: x and y, clockwise; of a path: x and z of its
  // middle.
  std::vector<vec2> outline;
  bool isSmooth = false;  // a lathe whose bends show no edges

  int count = 1;  // so many, each a step further
  vec3 step{0};
  Mirror mirror = Mirror::None;  // the same again on the other side of the middle

  std::shared_ptr<ShapeFile> part;  // what another file holds, in place of a form
  vec2 levels{1, 1000};             // the first and the last that have it
  bool isDetail = false;            // from afar it is left out, however large
};

// What would be smaller than a pixel is left out: with 0 nothing is.
std::shared_ptr<Mesh> makeMesh(std::span<const Shape> shapes, int level = 1, float pixel = 0);
std::shared_ptr<Mesh> makeMesh(const Shape& shape);

// A file of shapes: the mesh "Town/Hall" has all of the first level, "Town/Hall#3" all of the third.
class ShapeFile : public AssetGroup, public std::enable_shared_from_this<ShapeFile> {
public:
  std::vector<Shape> shapes;
  size_t corners = 0;  // of all levels together

  std::shared_ptr<Asset> part(const std::type_info& kind, const std::string& name) override;

private:
  struct Level {
    std::shared_ptr<Mesh> mesh;
    std::map<float, std::shared_ptr<Mesh>> simpler;  // by the size of a pixel from which on each serves
  };
  std::shared_ptr<Mesh> make(int level, float pixel) const;
  const Mesh& shownAt(int level, float pixel);

  std::map<int, Level> levels_;
};

// The files that were read, with the meshes made from them, by path and bytes. A world remembers none; who begins many
// with the same content may hand each the same memory: then every model is made once.
struct ShapeMemory {
  std::map<std::pair<std::string, std::string>, std::shared_ptr<ShapeFile>> files;
};
using SharedShapeMemory = std::shared_ptr<ShapeMemory>;  // a service of the world

}  // namespace Ostra
