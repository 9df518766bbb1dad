#pragma once

#include <vector>

#include "drawing/Renderer.h"
#include "world/Random.h"

namespace Ostra {

// Smoke, sparks, dust: many small pictures that move along the object's z axis and face the camera. Uses scaled time.
class ParticleSystem : public Renderer {
public:
  float duration = 5;  // of one emission cycle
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
  float variety = 0;  // random variation of each value, as a fraction in both directions
  float spread = 25;  // maximum angle from the axis, in degrees
  float radius = 0;   // of the sphere in which particles start

  // The change over its lifetime.
  float gravityModifier = 0;
  float endSize = 1;  // size at the end, as a fraction of the initial size
  Color endColor{1, 1, 1, 0};

  float stretch = 0;  // length in seconds of movement, for sparks and rain
  bool flat = false;  // lies on the ground, for rings and cracks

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
  void emitFor(float from, float to);  // seconds since the start

  std::vector<Particle> particles_;
  Random random_;
  bool playing_ = false;
  float time_ = 0;
  double owed_ = 0;  // fraction of the next particle
};

}  // namespace Ostra
