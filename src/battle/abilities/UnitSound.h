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

  // Plays the sound of an attack or a hit. For 0.5 to 0.9 seconds after that, further calls with the same sound are
  // ignored.
  static void PlayHit(const std::string& sound);

private:
  void OnSkillEnter(GameLib::KvUnit::Unit& unit, const ValueList& args);

  Ref<GameLib::KvUnit::Unit> unit_;
  const SoundTableItem* sound_ = nullptr;
};

}  // namespace Ostra
