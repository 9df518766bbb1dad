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

// Loads and clears the scripts of a battle.
struct UnitHelper {
  using Names = std::span<const std::string>;

  // Loads the files of the attacker's tactics and of all units. If several files define a name, the first definition
  // counts. The order is: shared files, tactics, units. Ignores empty names. Fails if a file can't be read.
  static void Load(Names battleSkillFileNames, Names battleUnitFileNames);
  static void AddUnitFileNames(Names battleUnitFileNames);  // loads only the files of units
  static void Clear();

  // The steps of Load, for the packer and for tests that define their own scripts.
  static void begin();  // defines the script functions
  static void addValidators(const KvLisp::ASTTree& file);
  static void addCommonBehaviors(const KvLisp::ASTTree& file);
  static void addSkillFile(const KvLisp::ASTTree& file);  // defines Spells, Behaviors and Units
  static void addUnitFile(const KvLisp::ASTTree& file);   // defines Effects, Behaviors and Units

  // Reads the scripts of these skills in advance, and adds the effects and sounds that they need to neededAssets().
  static void NoteSkills(Names skillBasicRows);
  static void NoteSpells(Names spellRows);

  // Gives a hero a skill that summons soldiers. Further calls for the same hero have no effect. `soldierId`: id in the
  // table SummonUnit.
  using SummonSkill = void(Ref<GameLib::KvUnit::Unit> hero, const std::string& soldierId);
  static Hook<SummonSkill>& initHeroSummonSkill();
};

}  // namespace Ostra
