#pragma once

#include <vector>

#include "drawing/ParticleSystem.h"

namespace Ostra {

// Returns a pooled effect to its pool when its playing time is over.
class EffectObject : public Component {
public:
  // If this field is empty, onCreated() fills it with the active particle systems below the object and computes `time`.
  std::vector<Ref<ParticleSystem>> particleSystem;
  float time = 0;  // seconds until the effect returns to its pool; 0 or less: never

  void ResourceEffectEnd();

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override { ++activation_; }

  // Returns how long the particle systems below an object play, in seconds; -1 if one of them loops. Particles that are
  // emitted last may still be visible then.
  static float playingTime(const Object& object);

private:
  uint32_t activation_ = 0;
};

}  // namespace Ostra
