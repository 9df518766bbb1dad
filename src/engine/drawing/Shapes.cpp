#include "drawing/Shapes.h"

#include <glm/gtc/constants.hpp>

#include "resources/Resources.h"
#include "values/Error.h"
#include "values/Json.h"
#include "values/Type.h"

namespace Ostra {

namespace {

constexpr int kMostSides = 256;
constexpr int kMostCopies = 1000;
constexpr size_t kMostVertices = 1'000'000;

// Adds one shape's faces, in its own space: the bottom's middle at 0, each size 1.
class Builder {
public:
  Builder(Mesh& mesh, const Shape& shape, vec3 position)
      : mesh_(mesh), shape_(shape), position_(position), turn_(rotationFromAngles(shape.angles)) {}

  void build() {
    switch (shape_.form) {
      case Shape::Form::Block: return block();
      case Shape::Form::Cylinder: return cylinder();
      case Shape::Form::Ball: return ball();
    }
  }

private:
  // Corners clockwise as seen from the front. Flat faces leave the normals out.
  void face(std::initializer_list<vec3> corners, std::initializer_list<vec3> normals = {}) {
    const vec3* corner = corners.begin();
    const vec3 a = corner[0] * shape_.size, b = corner[1] * shape_.size, c = corner[2] * shape_.size;
    // A roof's ridge makes a corner of its end faces fall together with another one.
    vec3 across = glm::cross(b - a, c - a);
    if (glm::dot(across, across) < 1e-12f && corners.size() == 4)
      across = glm::cross(c - a, corner[3] * shape_.size - a);
    if (glm::dot(across, across) < 1e-12f) return;
    static constexpr vec2 kUv[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};

    const auto first = static_cast<uint32_t>(mesh_.vertices.size());
    for (size_t i = 0; i < corners.size(); ++i) {
      const vec3 normal = normals.size() ? normals.begin()[i] / shape_.size : across;
      mesh_.vertices.push_back(
          {position_ + turn_ * (corner[i] * shape_.size), turn_ * glm::normalize(normal), kUv[i], shape_.color});
    }
    for (uint32_t i = 2; i < corners.size(); ++i)
      mesh_.indices.insert(mesh_.indices.end(), {first, first + i - 1, first + i});
  }

  void block() {
    const vec2 t = shape_.top / 2.0f;
    const vec3 b[] = {{-0.5f, 0, -0.5f}, {0.5f, 0, -0.5f}, {0.5f, 0, 0.5f}, {-0.5f, 0, 0.5f}};
    const vec3 u[] = {{-t.x, 1, -t.y}, {t.x, 1, -t.y}, {t.x, 1, t.y}, {-t.x, 1, t.y}};
    for (int i = 0; i < 4; ++i) {
      const int next = (i + 1) % 4;
      face({b[i], u[i], u[next], b[next]});
    }
    face({u[0], u[3], u[2], u[1]});
    face({b[0], b[1], b[2], b[3]});
  }

  void cylinder() {
    const vec2 t = shape_.top;
    const float slope = 0.5f - (t.x + t.y) / 4;  // how much the sides look up
    for (int i = 0; i < shape_.sides; ++i) {
      const vec2 from = around(i) / 2.0f, to = around(i + 1) / 2.0f;
      const vec3 a(from.x, 0, from.y), b(to.x, 0, to.y), c(to.x * t.x, 1, to.y * t.y), d(from.x * t.x, 1, from.y * t.y);
      const vec3 fromNormal(from.x * 2, slope, from.y * 2), toNormal(to.x * 2, slope, to.y * 2);
      face({a, d, c, b}, {fromNormal, fromNormal, toNormal, toNormal});
      face({vec3(0, 1, 0), c, d});
      face({vec3(0), a, b});
    }
  }

  void ball() {
    const int rings = std::max(2, shape_.sides / 2);
    const auto point = [&](int side, int ring) {
      const float down = glm::pi<float>() * static_cast<float>(ring) / static_cast<float>(rings);
      const vec2 out = around(side) * std::sin(down);
      return vec3(out.x, std::cos(down), out.y) / 2.0f;
    };
    const vec3 up(0, 0.5f, 0);
    for (int ring = 0; ring < rings; ++ring)
      for (int side = 0; side < shape_.sides; ++side) {
        const vec3 a = point(side, ring + 1), b = point(side, ring), c = point(side + 1, ring),
                   d = point(side + 1, ring + 1);
        face({a + up, b + up, c + up, d + up}, {a, b, c, d});
      }
  }

  vec2 around(int side) const {
    const float angle = 2 * glm::pi<float>() * static_cast<float>(side) / static_cast<float>(shape_.sides);
    return {std::cos(angle), std::sin(angle)};
  }

  Mesh& mesh_;
  const Shape& shape_;
  vec3 position_;
  quat turn_;
};

std::shared_ptr<Asset> readShapes(const std::string& path, const std::string& bytes) {
  std::vector<Shape> shapes;
  Reading reading(path);
  Ops<std::vector<Shape>>::read(parseJson(bytes, path), shapes, reading);
  return makeMesh(shapes);
}

}  // namespace

std::shared_ptr<Mesh> makeMesh(std::span<const Shape> shapes) {
  auto mesh = std::make_shared<Mesh>();
  for (const Shape& shape : shapes) {
    if (shape.sides < 3 || shape.sides > kMostSides) throw Error("A shape can't have {} sides", shape.sides);
    if (shape.count < 0 || shape.count > kMostCopies) throw Error("A shape can't stand {} times", shape.count);
    for (int i = 0; i < shape.count; ++i) {
      Builder(*mesh, shape, shape.position + shape.step * static_cast<float>(i)).build();
      if (mesh->vertices.size() > kMostVertices) throw Error("These shapes have too many corners");
    }
  }
  return mesh;
}

std::shared_ptr<Mesh> makeMesh(const Shape& shape) { return makeMesh({&shape, 1}); }

const AssetKind kShapeMeshes = AssetKind::of<Mesh>({".shapes.json"}, readShapes, [] { return makeMesh(Shape()); });

const DescribedEnum<Shape::Form> kForm = {
    {"Block", Shape::Form::Block},
    {"Cylinder", Shape::Form::Cylinder},
    {"Ball", Shape::Form::Ball},
};

const Described<Shape> kShape = {
    {"form", &Shape::form},
    {"position", &Shape::position},
    {"angles", &Shape::angles},
    {"size", &Shape::size},
    {"top", &Shape::top},
    {"sides", &Shape::sides},
    {"color", &Shape::color},
    {"count", &Shape::count},
    {"step", &Shape::step},
};

}  // namespace Ostra
