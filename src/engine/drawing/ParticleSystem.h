#pragma once

#include <vector>

#include "drawing/Renderer.h"
#include "world/Random.h"

namespace Ostra {

// Many small pictures that face the camera, for effects such as smoke, sparks and dust. They start along the object's z
// axis and move in scaled time.
class ParticleSystem : public Renderer {
public:
  float duration = 5;  // seconds of one emission cycle
  bool looping = true;
  float startDelay = 0;
  bool emission = true;
  float rate = 10;  // particles per second
  int burst = 0;    // particles at the start of each cycle

  // The initial state of a particle.
  float startLifetime = 2;
  float startSpeed = 2;
  float startSize = 0.3f;
  Color startColor;
  float variety = 0;  // random variation of lifetime, speed and size as a fraction; 0.2 means from 80% to 120%
  float spread = 25;  // maximum angle from the axis, in degrees
  float radius = 0;   // radius of the sphere in which particles start

  // How a particle changes during its lifetime.
  float gravityModifier = 0;  // 1: normal gravity
  float endSize = 1;  // size at the end, as a fraction of the initial size
  Color endColor{1, 1, 1, 0};  // the initial colour is multiplied by it

  // Stretches each particle along its flight: its length is the distance that it travels in this many seconds. 0: no
  // stretching. For sparks and rain.
  float stretch = 0;
  bool flat = false;  // true: particles are horizontal, for rings and cracks on the ground

  bool playsWhenEnabled = true;
  bool inWorld = true;  // false: particles move with the object

  void play();  // from the start; does nothing if it is playing
  void stop();  // existing particles stay until their end
  void clear();
  bool isPlaying() const { return playing_; }
  size_t count() const { return particles_.size(); }

  void setRate(float perSecond) { rate = perSecond; }
  void setLooping(bool loops) { looping = loops; }

  void onEnabled() override;
  void onDisabled() override;
  void onAnimation() override;
  void collect(std::vector<DrawItem>& items) override;

private:
  struct Particle {
    vec3 position, velocity;
    float age, lifetime, size;
  };
  void emit(float age);
  // Emits the particles that are due between two times, in seconds since the end of `startDelay`.
  void emitFor(float from, float to);

  std::vector<Particle> particles_;
  Random random_;
  bool playing_ = false;
  float time_ = 0;
  double dueParticles_ = 0;  // number of particles that are due, but not emitted yet; below 1
};

}  // namespace Ostra
