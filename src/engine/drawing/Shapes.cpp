#include "drawing/Shapes.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstring>
#include <glm/gtc/constants.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "drawing/FaceBuilder.h"
#include "reflection/Type.h"
#include "resources/Resources.h"
#include "values/Error.h"
#include "values/Json.h"

namespace Ostra {

namespace {

constexpr int kMostSides = 256;
constexpr int kMostCopies = 1000;
constexpr size_t kMostVertices = 1'000'000;
// Shapes with `isDetail` are hidden if a screen pixel covers at least this length of the model.
constexpr float kAfar = 0.027f;
// The farther away a model is, the greater the length that a screen pixel covers. At each of these lengths, the model
// gets a simpler mesh.
constexpr float kPixels[] = {0.014f, 0.022f, kAfar, 0.045f, 0.12f};

// Returns width, height and depth in descending order.
vec3 extentOf(const Shape& shape) {
  vec3 extent = shape.size;
  if (!shape.outline.empty()) {
    vec2 least = shape.outline[0], most = least;
    for (const vec2 point : shape.outline) {
      least = glm::min(least, point);
      most = glm::max(most, point);
    }
    if (shape.form == Shape::Form::Lathe) least.x = -most.x;
    extent *= vec3(most - least, shape.form == Shape::Form::Lathe ? most.x - least.x : 1);
  }
  std::sort(&extent.x, &extent.x + 3, std::greater());
  return extent;
}

// Removes points that are less than `pixel` away from a straight line.
void straighten(std::vector<vec2>& outline, float pixel) {
  for (size_t i = 1; i + 1 < outline.size();) {
    const vec2 way = outline[i + 1] - outline[i - 1], here = outline[i] - outline[i - 1];
    const float strays = std::abs(way.x * here.y - way.y * here.x) / std::max(glm::length(way), 1e-6f);
    if (strays < pixel)
      outline.erase(outline.begin() + static_cast<std::ptrdiff_t>(i));
    else
      ++i;
  }
}

// Returns the radius of a round shape.
float radiusOf(const Shape& shape) {
  if (shape.form == Shape::Form::Ball) return extentOf(shape).x / 2;
  float radius = 0.5f;
  if (shape.form == Shape::Form::Lathe)
    radius = shape.outline.empty() ? 0 : std::ranges::max(shape.outline, {}, &vec2::x).x;
  return radius * std::max(shape.size.x, shape.size.z);
}

// Returns the shape with as few sides and bends as possible without a visible difference. `pixel` is the size of a
// screen pixel in units of the shape.
Shape simplified(Shape shape, float pixel) {
  constexpr int kFarRoof = 4, kFewestOfABall = 6;
  constexpr float kRoundRadius = 5.2f;  // a ball with a larger radius, in screen pixels, must look round
  const float stray = pixel < kAfar ? pixel : 1.25f * pixel;
  if (shape.form == Shape::Form::Lathe) straighten(shape.outline, stray);
  if (shape.jitter != 0) return shape;
  if (shape.form == Shape::Form::Roof) {
    if (pixel >= kAfar) shape.sides = kFarRoof;
    return shape;
  }
  const float radius = std::max(radiusOf(shape), 1e-6f);
  const float bend = std::acos(std::clamp(1 - stray / radius, 0.0f, 1.0f));
  const int fewest = shape.form == Shape::Form::Ball && radius > kRoundRadius * pixel ? kFewestOfABall : 3;
  shape.sides = std::min(shape.sides, std::max(fewest, toInt(std::ceil(glm::pi<float>() / bend))));
  return shape;
}

void check(const Shape& shape) {
  if (shape.sides < 3 || shape.sides > kMostSides) throw Error("A shape can't have {} sides", shape.sides);
  if (shape.count < 0 || shape.count > kMostCopies) throw Error("A shape can't have {} copies", shape.count);
  if (shape.pattern < Shape::Pattern::None || shape.pattern > Shape::Pattern::Planks)
    throw Error("Unknown surface pattern {} of a shape", static_cast<int>(shape.pattern));
}

void checkCorners(size_t count) {
  if (count > kMostVertices)
    throw Error("The shapes of a model can't have more than {} corners in total", kMostVertices);
}

// Adds shapes to a mesh. `level` is the level of the building, `pixel` the size of a screen pixel in units of the mesh.
class ShapeMeshBuilder {
public:
  ShapeMeshBuilder(Mesh& mesh, int level, float pixel) : mesh_(mesh), level_(level), pixel_(pixel) {}

  void add(std::span<const Shape> shapes, const mat4& space, const Color& tint) {
    const auto level = static_cast<float>(level_);
    for (const Shape& shape : shapes)
      if (level >= shape.levels.x && level <= shape.levels.y) addCopies(shape, space, tint);
  }

private:
  // Adds all copies of a shape, including mirrored ones.
  void addCopies(const Shape& shape, const mat4& space, const Color& tint) {
    check(shape);
    const bool acrossX = shape.mirror == Shape::Mirror::X || shape.mirror == Shape::Mirror::XZ;
    const bool acrossZ = shape.mirror == Shape::Mirror::Z || shape.mirror == Shape::Mirror::XZ;
    const mat4 turn = glm::mat4_cast(rotationFromAngles(shape.angles));
    for (const float z : {1.0f, -1.0f})
      for (const float x : {1.0f, -1.0f}) {
        if ((x < 0 && !acrossX) || (z < 0 && !acrossZ)) continue;
        const mat4 half = glm::scale(space, {x, 1, z});
        for (int i = 0; i < shape.count; ++i)
          addOne(shape, space, glm::translate(half, shape.position + shape.step * static_cast<float>(i)) * turn, tint);
      }
  }

  void addOne(const Shape& shape, const mat4& space, const mat4& place, const Color& tint) {
    if (shape.part) {
      const Color& own = shape.color;
      add(shape.part->shapes, glm::scale(place, shape.size),
          {tint.r * own.r, tint.g * own.g, tint.b * own.b, tint.a * own.a});
    } else if (pixel_ == 0) {
      build(shape, space, place, tint);
    } else {
      const float pixel = pixel_ / std::max(glm::length(vec3(place[1])), 1e-6f);
      const vec3 extent = extentOf(shape);
      if (!(shape.isDetail && pixel_ >= kAfar) && extent.x >= 2 * pixel && extent.y >= pixel)
        build(simplified(shape, pixel), space, place, tint);
    }
  }

  void build(const Shape& shape, const mat4& space, const mat4& place, const Color& tint) {
    FaceBuilder faces(mesh_, shape, space, place, tint);
    addForm(faces, shape);
    checkCorners(mesh_.vertices.size());
  }

  Mesh& mesh_;
  int level_;
  float pixel_;
};

// Darkens walls near the ground, except for glowing faces.
void darkenNearGround(Mesh& mesh) {
  for (Vertex& vertex : mesh.vertices) {
    if (vertex.color.a < 1) continue;
    const float low = 1 - glm::smoothstep(0.0f, 0.8f, vertex.position.y);
    const float left = 1 - 0.32f * low * (1 - std::abs(vertex.normal.y));
    vertex.color = {vertex.color.r * left, vertex.color.g * left, vertex.color.b * left, vertex.color.a};
  }
}

// For distant meshes: removes faces that face downwards or are narrower than a pixel.
void removeUnseenFaces(Mesh& mesh, float pixel) {
  std::vector<uint32_t> seen;
  for (size_t i = 0; i < mesh.indices.size(); i += 3) {
    const auto at = [&](size_t corner) { return mesh.vertices[mesh.indices[i + corner % 3]].position; };
    const vec3 across = glm::cross(at(1) - at(0), at(2) - at(0));
    float longest = 0;
    for (size_t side = 0; side < 3; ++side) longest = std::max(longest, glm::distance(at(side), at(side + 1)));
    const float area = glm::length(across);
    if (area > longest * pixel && across.y > -0.85f * area)
      seen.insert(seen.end(), &mesh.indices[i], &mesh.indices[i] + 3);
  }
  mesh.indices = std::move(seen);
}

// Sorts triangles from top to bottom. Cameras mostly look down, so upper faces hide lower ones, and hidden pixels are
// cheap. Vertices are sorted in the same order, and unused ones are removed.
void sortFromTopToBottom(Mesh& mesh) {
  struct Triangle {
    float height;
    uint32_t corners[3];
  };
  std::vector<Triangle> triangles;
  triangles.reserve(mesh.indices.size() / 3);
  for (size_t i = 0; i < mesh.indices.size(); i += 3) {
    const uint32_t* const corners = &mesh.indices[i];
    const auto height = [&](int corner) { return mesh.vertices[corners[corner]].position.y; };
    triangles.push_back({height(0) + height(1) + height(2), {corners[0], corners[1], corners[2]}});
  }
  std::ranges::stable_sort(triangles, std::greater(), &Triangle::height);

  constexpr uint32_t kUnused = UINT32_MAX;
  std::vector<uint32_t> places(mesh.vertices.size(), kUnused);
  std::vector<Vertex> vertices;
  vertices.reserve(mesh.vertices.size());
  std::vector<uint32_t> indices;
  indices.reserve(mesh.indices.size());
  for (const Triangle& triangle : triangles)
    for (const uint32_t corner : triangle.corners) {
      if (places[corner] == kUnused) {
        places[corner] = static_cast<uint32_t>(vertices.size());
        vertices.push_back(mesh.vertices[corner]);
      }
      indices.push_back(places[corner]);
    }
  vertices.shrink_to_fit();
  mesh.vertices = std::move(vertices);
  mesh.indices = std::move(indices);
}

// Replaces names of colours by their values.
void nameColors(Json& shapes, ReadContext& reading) {
  std::optional<Json> named;
  for (Json& shape : shapes.as_array())
    for (const char* field : {"color", "trim"}) {
      Json* color = shape.is_object() ? shape.as_object().if_contains(field) : nullptr;
      if (!color || !color->is_string()) continue;
      if (!named) {
        const auto file = loadResource<TextAsset>("Colors");
        named = file ? parseJson(file->bytes, "Colors.json") : Json();
      }
      const Json* found = member(*named, color->get_string());
      if (!found) reading.fault(fmt::format("there is no color '{}'", std::string_view(color->get_string())));
      *color = found ? *found : Json();
    }
}

// Returns the number of corners of all shapes, including their copies. Builds each shape only once.
size_t countCorners(std::span<const Shape> shapes) {
  size_t corners = 0;
  for (const Shape& shape : shapes) {
    check(shape);
    size_t each = shape.part ? shape.part->corners : 0;
    if (!shape.part) {
      Mesh one;
      FaceBuilder faces(one, shape, mat4(1), mat4(1), Color());
      addForm(faces, shape);
      each = one.vertices.size();
    }
    const size_t sides = shape.mirror == Shape::Mirror::None ? 1 : shape.mirror == Shape::Mirror::XZ ? 4 : 2;
    corners += each * static_cast<size_t>(shape.count) * sides;
    checkCorners(corners);
  }
  return corners;
}

std::shared_ptr<Asset> readShapes(const std::string& path, const std::string& bytes) {
  const SharedShapeCache& memory = service<SharedShapeCache>();
  if (memory)
    if (const auto known = memory->files.find({path, bytes}); known != memory->files.end()) return known->second;
  auto file = std::make_shared<ShapeFile>();
  ReadContext reading(path);
  Json data = parseJson(bytes, path);
  if (data.is_array()) nameColors(data, reading);
  TypeConverter<std::vector<Shape>>::read(data, file->shapes, reading);
  file->corners = countCorners(file->shapes);  // also reports invalid shapes at once
  if (memory) memory->files[{path, bytes}] = file;
  return file;
}

}  // namespace

std::shared_ptr<Asset> ShapeFile::part(const std::type_info& kind, const std::string& name) {
  if (kind != typeid(Mesh)) return nullptr;
  int level = 1;
  const char* end = name.data() + name.size();
  if (!name.empty() && (std::from_chars(name.data(), end, level).ptr != end || level < 1)) return nullptr;
  std::shared_ptr<Mesh>& mesh = levels_[level].mesh;
  if (!mesh) {
    mesh = make(level, 0);
    mesh->name = name.empty() ? this->name : this->name + "#" + name;
    mesh->farther = [this, level](float pixel) -> const Mesh& { return shownAt(level, pixel); };
  }
  // The pointer to the mesh also keeps this file alive, because mesh->farther uses the file.
  return {shared_from_this(), mesh.get()};
}

const Mesh& ShapeFile::shownAt(int level, float pixel) {
  // A simpler mesh is only used if it has less than this fraction of the triangles.
  constexpr float kWorthwhile = 0.85f;
  MeshesOfUpgradeLevel& known = levels_[level];
  const float* const next = std::ranges::upper_bound(kPixels, pixel);
  if (next == std::begin(kPixels)) return *known.mesh;
  std::shared_ptr<Mesh>& simpler = known.simpler[*std::prev(next)];
  if (!simpler) {
    simpler = make(level, *std::prev(next));
    if (static_cast<float>(simpler->indices.size()) >= kWorthwhile * static_cast<float>(known.mesh->indices.size()))
      simpler = known.mesh;
  }
  return *simpler;
}

std::shared_ptr<Mesh> ShapeFile::make(int level, float pixel) const {
  const std::shared_ptr<Mesh> made = makeMesh(shapes, level, pixel);
  darkenNearGround(*made);
  if (pixel > 0) removeUnseenFaces(*made, pixel);
  sortFromTopToBottom(*made);
  return made;
}

std::shared_ptr<Mesh> makeMesh(std::span<const Shape> shapes, int level, float pixel) {
  auto mesh = std::make_shared<Mesh>();
  ShapeMeshBuilder(*mesh, level, pixel).add(shapes, mat4(1), Color());
  return mesh;
}

std::shared_ptr<Mesh> makeMesh(const Shape& shape) { return makeMesh({&shape, 1}); }

const AssetKindInfo kShapeFiles = AssetKindInfo::of<ShapeFile>({".shapes.json"}, readShapes);
// Has no file extensions, because a mesh is always a part of another file.
const AssetKindInfo kMeshes = AssetKindInfo::of<Mesh>({}, nullptr, [] { return makeMesh(Shape()); });

const EnumTable<Shape::Form> kForm = Members<Shape::Form::Block, Shape::Form::Cylinder, Shape::Form::Ball,
    Shape::Form::Roof, Shape::Form::Lathe, Shape::Form::Plate, Shape::Form::Path>{};

const EnumTable<Shape::Pattern> kPattern = Members<Shape::Pattern::None, Shape::Pattern::Tiles, Shape::Pattern::Bricks,
    Shape::Pattern::Slabs, Shape::Pattern::Planks>{};

const EnumTable<Shape::Mirror> kMirror =
    Members<Shape::Mirror::None, Shape::Mirror::X, Shape::Mirror::Z, Shape::Mirror::XZ>{};

const MemberTable<Shape> kShape = Members<&Shape::form, &Shape::position, &Shape::angles, &Shape::size, &Shape::top,
    &Shape::sides, &Shape::color, &Shape::pattern, &Shape::glow, &Shape::jitter, &Shape::sway, &Shape::sag,
    &Shape::lift, &Shape::gable, &Shape::edge, &Shape::trim, &Shape::outline, &Shape::isSmooth, &Shape::count,
    &Shape::step, &Shape::mirror, &Shape::part, &Shape::levels, &Shape::isDetail>{};

}  // namespace Ostra
