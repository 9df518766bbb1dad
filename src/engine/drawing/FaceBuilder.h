#pragma once

#include <initializer_list>
#include <span>

#include "drawing/Shapes.h"

namespace Ostra {

// Adds the faces of a shape to a mesh. Corners are given in the shape's own space, with the centre of its bottom at 0,
// and are converted to the space of the mesh. Their order is clockwise, as seen from the front.
class FaceBuilder {
public:
  FaceBuilder(Mesh& mesh, const Shape& shape, const mat4& file, const mat4& place, const Color& tint);

  // Adds a face with three or four corners. Without normals, the face is flat.
  void add(std::span<const vec3> corners, std::span<const vec3> normals, const Color& color);
  void flat(std::initializer_list<vec3> corners, const Color& color);
  // Adds a face whose corners are given in coordinates in which the shape has the size 1.
  void unit(std::initializer_list<vec3> corners, std::initializer_list<vec3> normals = {});

  // For faces that share corners. Add each corner once, then each triangle with the indices that corner() has returned.
  uint32_t corner(vec3 at, vec3 normal, vec2 uv, const Color& color);
  void triangle(uint32_t a, uint32_t b, uint32_t c);

  // Returns the texture coordinates for a corner of a face with a pattern. They also tell the shader which pattern to
  // draw. `way` is the position of the corner on the face.
  static vec2 patternUv(Shape::Pattern pattern, vec2 way);

private:
  vec3 displacementOf(vec3 corner) const;
  vec2 swayUv(vec3 corner) const;

  Mesh& mesh_;
  const Shape& shape_;
  mat4 place_;
  glm::mat3 turn_;  // transforms normals
  vec4 height_;     // dot(height_, vec4(corner, 1)) is the height of a corner above the origin of its shapes file
  float gust_;      // phase of the swaying in the wind; depends on where the shapes file is inserted
  bool mirrored_;
  Color tint_;
};

// Adds the faces of a shape, such as a block, a roof or a path.
void addForm(FaceBuilder& faces, const Shape& shape);
void addRoof(FaceBuilder& faces, const Shape& shape);

}  // namespace Ostra
