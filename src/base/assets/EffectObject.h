#pragma once

#include <vector>

#include "drawing/ParticleSystem.h"

namespace Ostra {

// On every pooled effect: brings it back to its pool when its particles have played.
class EffectObject : public Component {
public:
  std::vector<Ref<ParticleSystem>> particleSystem;  // empty: all below, from the beginning
  float time = 0;                                   // seconds until it goes back; up to 0: it stays

  void ResourceEffectEnd();

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override { ++activation_; }

  // How long all particles of an object fly; -1 when some never end.
  static float playingTime(const Object& object);

private:
  uint32_t activation_ = 0;
};

}  // namespace Ostra
