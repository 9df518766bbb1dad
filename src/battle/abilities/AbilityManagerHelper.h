#pragma once

#include "abilities/AbilEffectInstant.h"

namespace Ostra {

struct SpellTableItem;

namespace GameLib::KvUnit {

// Abilities from their rows. None for a row that isn't there.
struct AbilityManagerHelper {
  static std::shared_ptr<Ability> CreateBySkillBase(std::string_view row, Unit& unit);  // by its id
  static std::shared_ptr<Ability> CreateBySkillBase(const SkillBasicTableItem* skillBase, Unit& unit);
  static std::shared_ptr<Ability> CreateBySpellBase(const SpellTableItem& spell, Unit& unit);
};

}  // namespace GameLib::KvUnit

}  // namespace Ostra
