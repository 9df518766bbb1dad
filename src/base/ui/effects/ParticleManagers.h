#pragma once

#include "core/Singletons.h"

namespace Ostra {

// Functions that measure, scale and colour the active particle systems of an effect.
class ParticleManagers : public Singleton<ParticleManagers> {
public:
  float GetParticleTimeLength(Ref<Object> transform) const;  // in seconds; -1: plays without end
  void ShurikenParticleScaleChange(Ref<Object> effectGameObject, float value) const;
  void ShurikenParticleColorChange(Ref<Object> effectGameObject, Color ShurikenColor) const;
};

}  // namespace Ostra
