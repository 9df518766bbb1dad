#pragma once

#include "abilities/Unit.h"

namespace Ostra {

struct SoundTableItem;

// Plays the sounds of a unit's skills.
class UnitSound : public Component {
public:
  void Init(Ref<GameLib::KvUnit::Unit> unit, const SoundTableItem* sound);  // `sound` null: the unit has no sounds
  void Clear();
  void onDestroyed() override { Clear(); }

private:
  void OnSkillEnter(GameLib::KvUnit::Unit& unit, const ValueList& args);

  Ref<GameLib::KvUnit::Unit> unit_;
  const SoundTableItem* sound_ = nullptr;
};

}  // namespace Ostra
