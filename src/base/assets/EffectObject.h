#pragma once

#include <vector>

#include "drawing/ParticleSystem.h"

namespace Ostra {

// Returns a pooled effect to its pool after its particles have finished.
class EffectObject : public Component {
public:
  std::vector<Ref<ParticleSystem>> particleSystem;  // empty: all particle systems below the object
  float time = 0;                                   // seconds until the effect returns to its pool; 0 or less: never

  void ResourceEffectEnd();

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override { ++activation_; }

  // Returns the duration of all particles below an object in seconds; -1 if some loop.
  static float playingTime(const Object& object);

private:
  uint32_t activation_ = 0;
};

}  // namespace Ostra
