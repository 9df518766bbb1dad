#pragma once

#include "abilities/AbilEffectInstant.h"

namespace Ostra {

struct SpellTableItem;

namespace GameLib::KvUnit {

// Creates abilities from table rows. Returns null if there is no such row.
struct AbilityManagerHelper {
  // `row`: id in the table SkillBasic.
  static std::shared_ptr<Ability> CreateBySkillBase(std::string_view row, Unit& unit);
  static std::shared_ptr<Ability> CreateBySkillBase(const SkillBasicTableItem* skillBase, Unit& unit);
  static std::shared_ptr<Ability> CreateBySpellBase(const SpellTableItem& spell, Unit& unit);
};

}  // namespace GameLib::KvUnit

}  // namespace Ostra
