#pragma once

#include "core/Singletons.h"

namespace Ostra {

// Questions and changes to all particles of an effect: those that are active, on the object and below it.
class ParticleManagers : public Singleton<ParticleManagers> {
public:
  float GetParticleTimeLength(Ref<Object> transform) const;  // seconds; -1 when some go on for ever
  void ShurikenParticleScaleChange(Ref<Object> effectGameObject, float value) const;
  void ShurikenParticleColorChange(Ref<Object> effectGameObject, Color ShurikenColor) const;
};

}  // namespace Ostra
