#pragma once

#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "drawing/Mesh.h"

namespace Ostra {

class ShapeFile;

// A simple shape from which meshes are built, such as a block or a roof. A file "Tower.shapes.json" lists shapes:
//
//   [ { "form": "Block", "size": [4, 6, 4], "color": [0.7, 0.65, 0.6] },
//     { "form": "Roof", "position": [0, 6, 0], "size": [5, 2, 5], "top": [0, 0], "color": "Slate" } ]
struct Shape {
  enum class Form { Block, Cylinder, Ball, Roof, Lathe, Plate, Path };
  enum class Pattern { None, Tiles, Bricks, Slabs, Planks };  // drawn by the material "Materials/Town"
  enum class Mirror { None, X, Z, XZ };

  Form form = Form::Block;
  // Centre of its bottom, also for a ball. For a shape with an outline: the origin of the outline.
  vec3 position{0};
  vec3 angles{0};
  vec3 size{1};
  // Width and depth of the top, as fractions of those of the bottom. (0, 1) turns a block into a gable roof, (0, 0)
  // into a pyramid. (0, 0) turns a cylinder into a cone.
  vec2 top{1, 1};
  int sides = 16;                   // number of sides of a round form; the slopes of a roof have half as many segments
  Color color;                      // a file may also use a name such as "Jade"; Colors.json defines it
  Pattern pattern = Pattern::None;  // ignored if the shape sways
  float glow = 0;                   // how brightly the shape shines at night, from 0 to 1
  // Maximum random displacement of its corners on each axis. Faces are then flat. For rocks and leaves.
  float jitter = 0;
  // How the shape sways in the wind. `x` is the strength, for example 0.05 for trees. `y` is the height at which the
  // shape is fixed.
  vec2 sway{0};

  // The next four values are only for roofs. The size of a roof is measured at the eaves.
  float sag = 0.5f;    // how far the slopes sag; 0: they are straight
  float lift = 0.15f;  // how far the corners of the roof are raised
  // Above this fraction of the height, the ends of the roof are vertical. 1: no vertical part. If the ridge is as long
  // as the eaves (`top.x` is 1), the whole ends are vertical.
  float gable = 1;
  float edge = 0.06f;  // thickness of eaves and ridges
  // Colour of a roof's eaves, ridges and vertical ends. The edges of a path fade into it.
  Color trim{0.3f, 0.3f, 0.33f, 1};

  // Lathe: radius and height, from the bottom up. Plate: x and y, clockwise. Path: x and z of its centre line.
  std::vector<vec2> outline;
  bool isSmooth = false;  // true: a lathe without visible edges

  int count = 1;  // number of copies; each is moved by `step` from the previous one
  vec3 step{0};
  Mirror mirror = Mirror::None;  // adds mirrored copies across the centre

  std::shared_ptr<ShapeFile> part;  // another shapes file that is inserted here; `form` is then ignored
  vec2 levels{1, 1000};             // first and last upgrade level of a building at which the shape is visible
  bool isDetail = false;            // hidden from afar, whatever its size
};

// Builds the mesh for an upgrade level of a building. `pixel` is the length of the mesh that a screen pixel covers.
// Details that would hardly be visible are left out. 0: the mesh has all details.
std::shared_ptr<Mesh> makeMesh(std::span<const Shape> shapes, int level = 1, float pixel = 0);
std::shared_ptr<Mesh> makeMesh(const Shape& shape);

// A file of shapes. It can contain all upgrade levels of a building: "Town/Hall#3" is the mesh for level 3, "Town/Hall"
// the mesh for level 1.
class ShapeFile : public MultiAssetFile, public std::enable_shared_from_this<ShapeFile> {
public:
  std::vector<Shape> shapes;
  size_t corners = 0;  // number of corners of all shapes in the file

  std::shared_ptr<Asset> part(const std::type_info& kind, const std::string& name) override;

private:
  struct MeshesOfUpgradeLevel {
    std::shared_ptr<Mesh> mesh;
    // Simpler meshes for greater distances. The key is the length of the model that a screen pixel covers.
    std::map<float, std::shared_ptr<Mesh>> simpler;
  };
  std::shared_ptr<Mesh> make(int level, float pixel) const;
  const Mesh& shownAt(int level, float pixel);

  std::map<int, MeshesOfUpgradeLevel> levels_;
};

// A cache of shape files and their meshes, by path and content. Programs that create many worlds with the same content
// can share it between them, so that each model is built once.
struct ModelShapeCache {
  std::map<std::pair<std::string, std::string>, std::shared_ptr<ShapeFile>> files;
};
using SharedShapeCache = std::shared_ptr<ModelShapeCache>;  // a service of the world

}  // namespace Ostra
