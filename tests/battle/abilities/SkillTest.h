#pragma once

#include "EffectTest.h"
#include "abilities/AbilityManagerHelper.h"
#include "tables/SkillBasicTableItem.h"

namespace Ostra::GameLib::KvUnit {

// A battlefield on which all skills of the game can be cast.
class SkillTest : public EffectTest {
protected:
  SkillTest() {
    for (const char* table : {"SkillBasic", "Spell"})
      loadTable(table, readFile(fmt::format("content/tables/{}.tsv", table)).value());
    UnitHelper::addValidators(file("Validator"));
    UnitHelper::addCommonBehaviors(file("CommonBehaviors"));
    std::set<std::string> units, tactics;
    for (const auto& each : std::filesystem::directory_iterator(kScripts)) {
      const std::string name = each.path().stem();
      if (name.starts_with("spell_"))
        tactics.insert(name);
      else if (name != "Validator" && name != "CommonBehaviors" && name != "BehaviorTrees")
        units.insert(name);
    }
    for (const std::string& name : tactics) UnitHelper::addSkillFile(file(name));
    for (const std::string& name : units) UnitHelper::addUnitFile(file(name));
  }

  // Gives the fighter the skill with this id in the tables.
  static std::shared_ptr<Ability> learn(Ref<Fighter> fighter, const std::string& row) {
    for (const SpellTableItem& spell : ExcelData::GetSpellDic())
      if (spell.SkillName == row) return add(fighter, AbilityManagerHelper::CreateBySpellBase(spell, *fighter));
    return add(fighter, AbilityManagerHelper::CreateBySkillBase(row, *fighter));
  }

private:
  static constexpr const char* kScripts = "content/GameAssets/TxtData";
  static KvLisp::ASTTree file(const std::string& name) {
    return KvLisp::RT::LoadASTTreeFromTxt(name, readFile(fmt::format("{}/{}.txt", kScripts, name)).value());
  }
  static std::shared_ptr<Ability> add(Ref<Fighter> fighter, std::shared_ptr<Ability> ability) {
    fighter->AddAbility(ability);
    return ability;
  }
};

}  // namespace Ostra::GameLib::KvUnit
