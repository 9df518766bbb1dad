#pragma once

#include <vector>

#include "drawing/Renderer.h"
#include "world/Random.h"

namespace Ostra {

// Smoke, sparks, dust: many small pictures that fly along the object's z axis, turned to the camera. Scaled time drives
// them.
class ParticleSystem : public Renderer {
public:
  float duration = 5;  // of one round of emission
  bool looping = true;
  float startDelay = 0;
  bool emission = true;
  float rate = 10;  // a second
  int burst = 0;    // at once, at the beginning of each round

  // What a particle begins with.
  float startLifetime = 2;
  float startSpeed = 2;
  float startSize = 0.3f;
  Color startColor;
  float variety = 0;  // by which part of each these differ, to both sides
  float spread = 25;  // how far they fly off the axis, in degrees
  float radius = 0;   // of the ball in which they begin

  // And what becomes of it.
  float gravityModifier = 0;
  float endSize = 1;  // at its end, as a part of the first
  Color endColor{1, 1, 1, 0};

  float stretch = 0;  // drawn along the way of so many seconds: sparks, rain
  bool flat = false;  // lies on the ground: rings, cracks

  bool playsWhenEnabled = true;
  bool inWorld = true;  // else they move with the object

  void play();  // from the beginning, when it isn't playing
  void stop();  // what flies already flies on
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
  void emitFor(float from, float to);  // seconds since it was started

  std::vector<Particle> particles_;
  Random random_;
  bool playing_ = false;
  float time_ = 0;
  double owed_ = 0;  // particles, a part of one
};

}  // namespace Ostra
