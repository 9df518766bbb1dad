#include "drawing/Shapes.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstring>
#include <glm/gtc/constants.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "drawing/Faces.h"
#include "resources/Resources.h"
#include "values/Error.h"
#include "values/Json.h"
#include "values/Type.h"

namespace Ostra {

namespace {

constexpr int kMostSides = 256;
constexpr int kMostCopies = 1000;
constexpr size_t kMostVertices = 1'000'000;
constexpr int kEveryLevel = 0;
constexpr float kPixels[] = {0.12f, 0.045f, 0.027f, 0};  // from which on a simpler mesh serves, the simplest first

// Width, height and depth, the largest first.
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

// Without the points that stray less than a pixel from a straight line.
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

// With no more sides and bends than one can tell apart.
Shape simplified(Shape shape, float pixel) {
  constexpr int kFarRoof = 4;
  const float radius = extentOf(shape).x / 2;
  const float bend = std::acos(std::clamp(1 - pixel / std::max(radius, 1e-6f), 0.0f, 1.0f));
  const int sides = shape.form == Shape::Form::Roof ? kFarRoof : toInt(glm::pi<float>() / bend) + 1;
  if (shape.jitter == 0) shape.sides = std::min(shape.sides, std::max(3, sides));
  if (shape.form == Shape::Form::Lathe) straighten(shape.outline, pixel);
  return shape;
}

// Adds shapes to a mesh, at one level and for one size of a pixel.
class Assembly {
public:
  Assembly(Mesh& mesh, int level, float pixel) : mesh_(mesh), level_(level), pixel_(pixel) {}

  void add(std::span<const Shape> shapes, const mat4& space, const Color& tint) {
    const auto level = static_cast<float>(level_);
    for (const Shape& shape : shapes)
      if (level_ == kEveryLevel || (level >= shape.levels.x && level <= shape.levels.y)) addCopies(shape, space, tint);
  }

private:
  // All copies of a shape, on each side where it stands.
  void addCopies(const Shape& shape, const mat4& space, const Color& tint) {
    if (shape.sides < 3 || shape.sides > kMostSides) throw Error("A shape can't have {} sides", shape.sides);
    if (shape.count < 0 || shape.count > kMostCopies) throw Error("A shape can't stand {} times", shape.count);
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
      if (!shape.isDetail && extent.x >= 2 * pixel && extent.y >= pixel)
        build(simplified(shape, pixel), space, place, tint);
    }
  }

  void build(const Shape& shape, const mat4& space, const mat4& place, const Color& tint) {
    Faces faces(mesh_, shape, space, place, tint);
    addForm(faces, shape);
    if (mesh_.vertices.size() > kMostVertices) throw Error("These shapes have too many corners");
  }

  Mesh& mesh_;
  int level_;
  float pixel_;
};

// Walls stand firmer when they are darker near the ground. What glows doesn't change.
void darkenFeet(Mesh& mesh) {
  for (Vertex& vertex : mesh.vertices) {
    if (vertex.color.a < 1) continue;
    const float low = 1 - glm::smoothstep(0.0f, 0.8f, vertex.position.y);
    const float left = 1 - 0.32f * low * (1 - std::abs(vertex.normal.y));
    vertex.color = {vertex.color.r * left, vertex.color.g * left, vertex.color.b * left, vertex.color.a};
  }
}

// From afar, one sees no face from below, and none that is narrower than a pixel.
void dropUnseen(Mesh& mesh, float pixel) {
  std::vector<uint32_t> seen;
  for (size_t i = 0; i < mesh.indices.size(); i += 3) {
    const auto at = [&](size_t corner) { return mesh.vertices[mesh.indices[i + corner % 3]].position; };
    const vec3 across = glm::cross(at(1) - at(0), at(2) - at(0));
    float longest = 0;
    for (size_t side = 0; side < 3; ++side) longest = std::max(longest, glm::distance(at(side), at(side + 1)));
    const float area = glm::length(across);
    if (area > longest * pixel && across.y > -0.9f * area)
      seen.insert(seen.end(), &mesh.indices[i], &mesh.indices[i] + 3);
  }
  mesh.indices = std::move(seen);
}

// What is drawn later costs nothing where it is hidden, and most cameras look down: roofs come first.
void putTopFirst(Mesh& mesh) {
  if (mesh.indices.empty()) return;  // too small to be seen from afar
  std::vector<std::array<uint32_t, 3>> triangles(mesh.indices.size() / 3);
  std::memcpy(triangles.data(), mesh.indices.data(), triangles.size() * sizeof triangles[0]);
  std::ranges::stable_sort(triangles, std::greater(), [&](const auto& corners) {
    float height = 0;
    for (const uint32_t corner : corners) height += mesh.vertices[corner].position.y;
    return height;
  });
  std::memcpy(mesh.indices.data(), triangles.data(), triangles.size() * sizeof triangles[0]);
}

// Puts the values of named colors in their places.
void nameColors(Json& shapes, Reading& reading) {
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

std::shared_ptr<Asset> readShapes(const std::string& path, const std::string& bytes) {
  auto file = std::make_shared<ShapeFile>();
  Reading reading(path);
  Json data = parseJson(bytes, path);
  if (data.is_array()) nameColors(data, reading);
  Ops<std::vector<Shape>>::read(data, file->shapes, reading);
  makeMesh(file->shapes, kEveryLevel);  // a fault shows at once
  return file;
}

}  // namespace

std::shared_ptr<Asset> ShapeFile::part(const std::type_info& kind, const std::string& name) {
  if (kind != typeid(Mesh)) return nullptr;
  int level = 1;
  const char* end = name.data() + name.size();
  if (!name.empty() && (std::from_chars(name.data(), end, level).ptr != end || level < 1)) return nullptr;
  std::shared_ptr<Mesh>& mesh = levels_[level];
  const auto made = [&](float pixel) {
    auto made = makeMesh(shapes, level, pixel);
    made->name = name.empty() ? this->name : this->name + "#" + name;
    darkenFeet(*made);
    if (pixel > 0) dropUnseen(*made, pixel);
    putTopFirst(*made);
    return made;
  };
  if (!mesh)
    for (float fartherFrom = 0; const float pixel : kPixels) {
      const std::shared_ptr<Mesh> farther = std::exchange(mesh, made(pixel));
      mesh->farther = farther;
      mesh->fartherFrom = std::exchange(fartherFrom, pixel);
    }
  return {shared_from_this(), mesh.get()};  // who holds one level holds the file: all get the same mesh
}

std::shared_ptr<Mesh> makeMesh(std::span<const Shape> shapes, int level, float pixel) {
  auto mesh = std::make_shared<Mesh>();
  Assembly(*mesh, level, pixel).add(shapes, mat4(1), Color());
  return mesh;
}

std::shared_ptr<Mesh> makeMesh(const Shape& shape) { return makeMesh({&shape, 1}); }

const AssetKind kShapeFiles = AssetKind::of<ShapeFile>({".shapes.json"}, readShapes);
const AssetKind kMeshes = AssetKind::of<Mesh>({}, nullptr, [] { return makeMesh(Shape()); });  // all are parts of files

const DescribedEnum<Shape::Form> kForm = Members<Shape::Form::Block, Shape::Form::Cylinder, Shape::Form::Ball,
    Shape::Form::Roof, Shape::Form::Lathe, Shape::Form::Plate, Shape::Form::Path>{};

const DescribedEnum<Shape::Pattern> kPattern = Members<Shape::Pattern::None, Shape::Pattern::Tiles,
    Shape::Pattern::Bricks, Shape::Pattern::Slabs, Shape::Pattern::Planks>{};

const DescribedEnum<Shape::Mirror> kMirror =
    Members<Shape::Mirror::None, Shape::Mirror::X, Shape::Mirror::Z, Shape::Mirror::XZ>{};

const Described<Shape> kShape = Members<&Shape::form, &Shape::position, &Shape::angles, &Shape::size, &Shape::top,
    &Shape::sides, &Shape::color, &Shape::pattern, &Shape::glow, &Shape::jitter, &Shape::sway, &Shape::sag,
    &Shape::lift, &Shape::gable, &Shape::edge, &Shape::trim, &Shape::outline, &Shape::count, &Shape::step,
    &Shape::mirror, &Shape::part, &Shape::levels, &Shape::isDetail>{};

}  // namespace Ostra
