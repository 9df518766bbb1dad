#pragma once

#include "../FieldTest.h"
#include "abilities/AbilityManagerHelper.h"
#include "abilities/Behavior.h"
#include "abilities/UnitManager.h"
#include "tables/ExcelData.h"
#include "tables/SkillBasicTableItem.h"
#include "tables/SpellTableItem.h"

namespace Ostra::GameLib::KvUnit {

using GameBattle::FieldTest;
using GameBattle::Fighter;

// The field with the skills of the game.
class SkillTest : public FieldTest {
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
      else if (name != "Validator" && name != "CommonBehaviors" && name != "Minds")
        units.insert(name);
    }
    for (const std::string& name : tactics) UnitHelper::addSkillFile(file(name));
    for (const std::string& name : units) UnitHelper::addUnitFile(file(name));
  }

  // By the id of its row.
  std::shared_ptr<Ability> learn(Ref<Fighter> he, std::string_view row) {
    const std::shared_ptr<Ability> ability = AbilityManagerHelper::CreateBySkillBase(row, *he);
    he->AddAbility(ability);
    return ability;
  }

private:
  static constexpr const char* kScripts = "content/GameAssets/TxtData";
  static KvLisp::ASTTree file(const std::string& name) {
    return KvLisp::RT::LoadASTTreeFromTxt(name, readFile(fmt::format("{}/{}.txt", kScripts, name)).value());
  }
};

}  // namespace Ostra::GameLib::KvUnit
