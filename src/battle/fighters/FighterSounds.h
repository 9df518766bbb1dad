#pragma once

#include "fighters/FighterPart.h"

namespace Ostra {
struct SoundTableItem;
}

namespace Ostra::GameBattle {

// Plays the sounds of a fighter that is hit, summons soldiers or dies. The table Sound lists them. UnitSound plays the
// sounds of skills.
class FighterSounds : public FighterPart {
public:
  void Init();  // call it when the fighter's type and id are set
  void OnSummon() const;
  void OnStruck(Ref<GameLib::KvUnit::Unit> attacker, float damage) override;
  void OnDieEnter() override;

private:
  const SoundTableItem* sound_ = nullptr;  // null: no sounds
};

}  // namespace Ostra::GameBattle
