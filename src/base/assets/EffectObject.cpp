#include "assets/EffectObject.h"

#include <algorithm>

#include "assets/PoolManager.h"
#include "core/CoolTimeManager.h"

namespace Ostra {

float EffectObject::playingTime(const Object& object) {
  float longest = 0;
  for (const Ref<ParticleSystem>& particles : object.componentsBelow<ParticleSystem>(Search::Active)) {
    if (!particles->emission) continue;
    if (particles->looping) return -1;
    const float flying =
        particles->rate > 0 ? std::max(particles->duration, particles->startLifetime) : particles->startLifetime;
    longest = std::max(longest, particles->startDelay + flying);
  }
  return longest;
}

void EffectObject::onCreated() {
  if (!particleSystem.empty()) return;
  particleSystem = object().componentsBelow<ParticleSystem>(Search::Active);
  for (const Ref<ParticleSystem>& particles : particleSystem) {
    particles->stop();
    particles->play();
  }
  time = playingTime(object());
}

// Starts a timer that returns the effect to its pool. The timer does nothing if the object was deactivated meanwhile.
void EffectObject::onEnabled() {
  if (time <= 0) return;
  const Ref<EffectObject> self = this;
  CoolTimeManager::Instance().AddCoolTimeEvent(time, [self, activation = activation_] {
    if (self && self->activation_ == activation) self->ResourceEffectEnd();
  });
}

void EffectObject::ResourceEffectEnd() { PoolInstantiater::UnSpawn(true, object()); }

const MemberTable<EffectObject> kEffectObject =
    Members<&EffectObject::particleSystem, &EffectObject::time, &EffectObject::ResourceEffectEnd>{};

}  // namespace Ostra
