#pragma once

#include "app/Window.h"
#include "objects/Camera.h"
#include "objects/Component.h"
#include "world/World.h"

namespace Ostra::bench {

// A city with houses, flags and smoke, and a camera that moves over it. Each benchmark adds its own units.
class BenchCity {
public:
  static constexpr int kBuildings = 150, kEffects = 30;
  static constexpr float kFrame = 0.016f;

  BenchCity();

  World world;

  static Ref<Object> addPart(
      Ref<Object> parent, const char* mesh, const char* material, vec3 position = vec3(0), float scale = 1);
  void follow(Ref<Object> bar, Ref<Object> head);  // keeps an element of the interface above a moving object
  Ref<Object> canvas() const { return canvas_; }
  void shineAt(float hour);  // sets the sunlight for an hour of the day, 0 to 24
  double medianFrame();      // median time to step and draw a frame, in milliseconds

private:
  double frame();

  Window window_;
  Ref<Camera> eye_, interface_;
  Ref<Object> canvas_;
  int frames_ = 0;
};

}  // namespace Ostra::bench
