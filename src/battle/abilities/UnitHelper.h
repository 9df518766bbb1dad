#pragma once

#include <span>
#include <string>

#include "core/Hook.h"
#include "script/ASTTree.h"

namespace Ostra {

namespace GameLib::KvUnit {
class IUnitScene;
class Unit;
}  // namespace GameLib::KvUnit

// The scripts of a battle, from its loading to its end.
struct UnitHelper {
  using Names = std::span<const std::string>;

  // The files of the attacker's tactics, and of all who fight. What is defined first counts: what all share, then
  // tactics, then units. Empty names are skipped; a file that can't be read fails the load.
  static void Load(Names battleSkillFileNames, Names battleUnitFileNames);
  static void AddUnitFileNames(Names battleUnitFileNames);  // of those who join later
  static void Clear();

  // Its parts, for those who have texts of their own.
  static void begin();  // functions and empty tables
  static void addValidators(const KvLisp::ASTTree& file);
  static void addCommonBehaviors(const KvLisp::ASTTree& file);
  static void addSkillFile(const KvLisp::ASTTree& file);  // Spells, Behaviors, Units
  static void addUnitFile(const KvLisp::ASTTree& file);   // Effects, Behaviors, Units

  // Reads the scripts of these skills, and notes in neededAssets() what they will show and play.
  static void NoteSkills(Names skillBasicRows);
  static void NoteSpells(Names spellRows);

  // Gives a hero the skill of summoning such soldiers, unless he has it.
  using SummonSkill = void(Ref<GameLib::KvUnit::Unit> hero, const std::string& soldierId);
  static Hook<SummonSkill>& initHeroSummonSkill();
};

}  // namespace Ostra
