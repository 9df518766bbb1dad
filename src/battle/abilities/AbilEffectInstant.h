#pragma once

#include "abilities/Ability.h"

namespace Ostra::GameLib::KvUnit {

class Effect;

// An ability whose cast runs an effect. Casts can overlap: each has a copy, and those that are over are used again.
class AbilEffectInstant final : public Ability {
public:
  void SetEffect(std::shared_ptr<KvUnit::Effect> effect) { Effect = std::move(effect); }

  void Exec() override;
  void RunOver() override;
  void Update(float seconds) override;
  bool IsCanAutoRun() override;
  void Stop() override;

  std::shared_ptr<KvUnit::Effect> Effect;  // copied for each cast, unless it acts at once

private:
  const std::shared_ptr<KvUnit::Effect>& take();

  std::vector<std::shared_ptr<KvUnit::Effect>> effectPool_;
  std::shared_ptr<KvUnit::Effect> curEffect_;
};

}  // namespace Ostra::GameLib::KvUnit
