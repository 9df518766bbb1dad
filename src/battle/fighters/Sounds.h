#pragma once

#include "fighters/FighterPart.h"

namespace Ostra {
struct SoundTableItem;
}

namespace Ostra::GameBattle {

// What is heard when he is struck, calls soldiers, or dies, as his row of the table Sound says. UnitSound has his
// skills.
class Sounds : public FighterPart {
public:
  void Init();  // when it is settled who he is
  void OnSummon() const;
  void OnStruck(Ref<GameLib::KvUnit::Unit> attacker, float damage) override;
  void OnDieEnter() override;

private:
  const SoundTableItem* sound_ = nullptr;  // none: he is silent
};

}  // namespace Ostra::GameBattle
