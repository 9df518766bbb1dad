#pragma once

#include <optional>
#include <vector>

#include "objects/InstanceList.h"

namespace Ostra {

// The size of what is drawn on, in pixels. Real without a window too. Pixel (0, 0) is at the bottom left.
struct Screen {
  int width = 1136;
  int height = 640;
};

// Looks along its +z axis.
class Camera : public InstanceList<Camera> {
public:
  bool orthographic = false;
  float fieldOfView = 60;      // vertical, in degrees
  float orthographicSize = 5;  // half the height of what is seen
  float nearPlane = 0.3f;
  float farPlane = 1000;
  int32_t layers = -1;      // a bit for each layer that it draws
  float depth = 0;          // cameras draw by rising depth
  bool clearsColor = true;  // else only depth
  Color background{0.19f, 0.3f, 0.47f, 1};

  // Pixels with the distance in front of the camera as z.
  vec3 worldToScreen(vec3 point) const;
  vec3 screenToWorld(vec3 pixel) const;
  Ray screenRay(vec2 pixel) const;
  Ray viewRay(vec2 fraction) const;       // 0 to 1 from the bottom left
  float pixelSize(float distance) const;  // of the world, for one pixel

  mat4 viewMatrix() const;        // from the world into the camera's space: x right, y up, z ahead
  mat4 projectionMatrix() const;  // to clip space with depth from -1 to 1

  static std::vector<Ref<Camera>> all();                                      // those that run, in tree order
  static Ref<Camera> find(std::string_view name, std::string_view tag = {});  // an empty name or tag fits all
  static Ref<Camera> main();                                                  // the one tagged "MainCamera"

private:
  float aspect() const;
  vec2 halfView(float distance) const;
};

}  // namespace Ostra
