#pragma once

#include "abilities/Ability.h"

namespace Ostra::GameLib::KvUnit {

class Effect;

// An ability that runs an effect. If a cast begins while the previous cast is still running, each cast uses its own
// copy of the effect. Finished copies are reused.
class AbilEffectInstant final : public Ability {
public:
  void SetEffect(std::shared_ptr<KvUnit::Effect> effect) { Effect = std::move(effect); }

  void Exec() override;
  void RunOver() override;
  void Update(float seconds) override;
  bool IsCanAutoRun() override;
  void Stop() override;

  // The ability's effect; each cast runs a copy of it, unless the effect completes at once.
  std::shared_ptr<KvUnit::Effect> Effect;

private:
  const std::shared_ptr<KvUnit::Effect>& take();

  std::vector<std::shared_ptr<KvUnit::Effect>> effectPool_;
  std::shared_ptr<KvUnit::Effect> curEffect_;
};

}  // namespace Ostra::GameLib::KvUnit
