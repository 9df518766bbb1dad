#pragma once

#include "fighters/FighterPart.h"

namespace Ostra {
struct SoundTableItem;
}

namespace Ostra::GameBattle {

// What is heard of him, as his row of the table Sound says.
class UnitSound : public FighterPart {
public:
  UnitSound() = default;
  UnitSound(const UnitSound&) = delete;

  void Init();  // when it is settled who he is
  void OnSummon() const;
  void OnStruck(Ref<GameLib::KvUnit::Unit> attacker, float damage) override;
  void OnDieEnter() override;

private:
  void OnSkillEnter(GameLib::KvUnit::Unit& unit, const ValueList& args);
  const SoundTableItem* sound_ = nullptr;  // none: he is silent
};

}  // namespace Ostra::GameBattle
