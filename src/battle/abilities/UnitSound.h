#pragma once

#include "abilities/Unit.h"

namespace Ostra {

struct SoundTableItem;

// Plays the sounds of a unit's skills.
class UnitSound : public Component {
public:
  void Init(Ref<GameLib::KvUnit::Unit> unit, const SoundTableItem* sound);  // null: no sounds
  void Clear();
  void onDestroyed() override { Clear(); }

  // Plays an attack sound, unless any unit has played it in the last 0.5 to 0.9 seconds.
  static void PlayHit(const std::string& sound);

private:
  void OnSkillEnter(GameLib::KvUnit::Unit& unit, const ValueList& args);

  Ref<GameLib::KvUnit::Unit> unit_;
  const SoundTableItem* sound_ = nullptr;
};

}  // namespace Ostra
