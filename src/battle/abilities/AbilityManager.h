#pragma once

#include "abilities/AbilEffectInstant.h"

namespace Ostra::GameLib::KvUnit {

// Abilities that scripts define. Those of the game come from their rows: see AbilityManagerHelper.
struct AbilityManager {
  static Global<Definitions> AbilityTable;
  static Global<bool> IsAllAuto;  // the player lets all his heroes cast by themselves

  static std::shared_ptr<Ability> Create(std::string_view name, Unit& unit);
  static std::shared_ptr<Ability> Create(const NodeRef& form, std::string_view name, Unit& unit);
};

}  // namespace Ostra::GameLib::KvUnit
