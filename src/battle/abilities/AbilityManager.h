#pragma once

#include "abilities/AbilEffectInstant.h"

namespace Ostra::GameLib::KvUnit {

// Creates abilities that scripts define. The abilities of the game come from table rows, see AbilityManagerHelper.
struct AbilityManager {
  static Global<ScriptDefinitions> AbilityTable;
  // True: all heroes of the player cast their skills automatically. The battle screen sets it, and it is false again
  // when the fight in a city begins. Nothing reads it at present.
  static Global<bool> IsAllAuto;

  static std::shared_ptr<Ability> Create(std::string_view name, Unit& unit);
  static std::shared_ptr<Ability> Create(const NodeRef& form, std::string_view name, Unit& unit);
};

}  // namespace Ostra::GameLib::KvUnit
