#pragma once

#include <initializer_list>
#include <span>

#include "drawing/Shapes.h"

namespace Ostra {

// Takes the faces of a shape in a space of its own, the middle of its bottom at 0, and adds them to a mesh where the
// shape stands in its file, and that in the mesh. Corners come clockwise as seen from the front.
class FaceBuilder {
public:
  FaceBuilder(Mesh& mesh, const Shape& shape, const mat4& file, const mat4& place, const Color& tint);

  // Three or four corners. Without normals, the face is flat.
  void add(std::span<const vec3> corners, std::span<const vec3> normals, const Color& color);
  void flat(std::initializer_list<vec3> corners, const Color& color);
  // The same for a shape whose size is 1 in each direction.
  void unit(std::initializer_list<vec3> corners, std::initializer_list<vec3> normals = {});

  // For faces that share their corners: triangles name them by number.
  uint32_t corner(vec3 at, vec3 normal, vec2 uv, const Color& color);
  void triangle(uint32_t a, uint32_t b, uint32_t c);

  // Tells the shader which pattern to draw, and where in it. `way` is how far along and up on the face a corner lies.
  static vec2 patternUv(Shape::Pattern pattern, vec2 way);

private:
  vec3 stray(vec3 corner) const;
  vec2 swayUv(vec3 corner) const;

  Mesh& mesh_;
  const Shape& shape_;
  mat4 place_;
  glm::mat3 turn_;  // of normals
  vec4 height_;     // takes a corner to its height in the file
  float gust_;      // all of the file sways together, others a little later
  bool mirrored_;
  Color tint_;
};

// Adds the faces of a shape by its form.
void addForm(FaceBuilder& faces, const Shape& shape);
void addRoof(FaceBuilder& faces, const Shape& shape);

}  // namespace Ostra
