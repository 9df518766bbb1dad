#include "ui/effects/ParticleManagers.h"

#include "assets/EffectObject.h"

namespace Ostra {

float ParticleManagers::GetParticleTimeLength(Ref<Object> transform) const {
  return transform ? EffectObject::playingTime(*transform) : 0;
}

void ParticleManagers::ShurikenParticleScaleChange(Ref<Object> effectGameObject, float value) const {
  for (const Ref<ParticleSystem>& particles : effectGameObject->componentsBelow<ParticleSystem>(Search::Active)) {
    particles->startSpeed *= value;
    particles->startSize *= value;
    particles->gravityModifier *= value;
  }
}

void ParticleManagers::ShurikenParticleColorChange(Ref<Object> effectGameObject, Color ShurikenColor) const {
  for (const Ref<ParticleSystem>& particles : effectGameObject->componentsBelow<ParticleSystem>(Search::Active))
    particles->startColor = ShurikenColor;
}

const MemberTable<ParticleManagers> kParticleManagers =
    Members<&ParticleManagers::Instance, &ParticleManagers::GetParticleTimeLength,
        &ParticleManagers::ShurikenParticleScaleChange, &ParticleManagers::ShurikenParticleColorChange>{};

}  // namespace Ostra
