#pragma once

#include <optional>
#include <vector>

#include "objects/ComponentWithInstanceList.h"

namespace Ostra {

// The size of the game's picture in pixels. It is also valid without a window. Pixel (0, 0) is at the bottom left.
struct ScreenSize {
  int width = 1136;
  int height = 640;
};

// Aspect ratio of the narrowest window that the game is made for. A narrower window shows the same width, and more
// above and below.
inline constexpr vec2 kNarrowestView{4, 3};

// A camera that looks along its object's +z axis.
class Camera : public ComponentWithInstanceList<Camera> {
public:
  bool orthographic = false;
  float fieldOfView = 60;      // vertical, in degrees; larger in windows that are narrower than kNarrowestView
  float orthographicSize = 5;  // half the height of the view
  float nearPlane = 0.3f;
  float farPlane = 1000;
  int32_t layers = -1;      // bit mask of the layers that it draws
  float depth = 0;          // cameras draw in ascending order of depth
  bool clearsColor = true;  // false: clears only the depth buffer
  Color background{0.19f, 0.3f, 0.47f, 1};

  // A position on the screen has three coordinates: x and y in pixels, and the distance in front of the camera as z.
  vec3 worldToScreen(vec3 point) const;
  vec3 screenToWorld(vec3 pixel) const;
  Ray screenRay(vec2 pixel) const;
  Ray viewRay(vec2 fraction) const;       // fraction: 0 to 1, from the bottom left
  float pixelSize(float distance) const;  // size of a pixel in world units

  mat4 viewMatrix() const;        // from world space to camera space: x right, y up, z forward
  mat4 projectionMatrix() const;  // to clip space with depth from -1 to 1

  static std::vector<Ref<Camera>> all();                                      // running cameras, in tree order
  static Ref<Camera> find(std::string_view name, std::string_view tag = {});  // an empty name or tag matches all
  static Ref<Camera> main();                                                  // the camera with the tag "MainCamera"

private:
  float aspect() const;
  vec2 halfView(float distance) const;
};

}  // namespace Ostra
