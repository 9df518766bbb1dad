#pragma once

#include "app/Window.h"
#include "objects/Camera.h"
#include "objects/Component.h"
#include "world/World.h"

namespace Ostra::bench {

// A city with its houses, flags and smoke, and a camera that moves over it. A subject adds who is there.
class BenchCity {
public:
  static constexpr int kBuildings = 150, kEffects = 30;
  static constexpr float kFrame = 0.016f;

  BenchCity();

  World world;

  static Ref<Object> addPart(
      Ref<Object> parent, const char* mesh, const char* material, vec3 position = vec3(0), float scale = 1);
  void follow(Ref<Object> bar, Ref<Object> head);  // a part of the interface, over something that moves
  Ref<Object> canvas() const { return canvas_; }
  void shineAt(float hour);
  double medianFrame();  // milliseconds, drawn

private:
  double frame();

  Window window_;
  Ref<Camera> eye_, interface_;
  Ref<Object> canvas_;
  int frames_ = 0;
};

}  // namespace Ostra::bench
