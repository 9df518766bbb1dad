#pragma once

#include "../FieldTest.h"
#include "abilities/Behavior.h"
#include "abilities/UnitManager.h"
#include "abilities/Validator.h"
#include "fighters/Movement.h"
#include "script/Helper.h"
#include "tables/ExcelData.h"
#include "tables/SpellTableItem.h"

namespace Ostra::GameLib::KvUnit {

using GameBattle::Fighter;

// A field on which fighters don't act by themselves. They do only what the scripts of a test make them do.
class EffectTest : public GameBattle::FieldTest {
protected:
  Ref<Fighter> stand(Camp camp, float x, std::string name = "Somebody") {
    const Ref<Fighter> fighter = put(camp, x);
    fighter->object().name = std::move(name);
    fighter->component<GameBattle::FighterAI>()->StartAI(false);
    fighter->movement->isCanMove = false;
    for (const std::string_view property : PropertyType::allPropertyTypes())
      if (!fighter->HasValueType(property)) fighter->SetProperty_unknowValueType(property, 0);
    return fighter;
  }

  const Ref<Fighter> hero = stand(Camp::Self, 0, "Hero"), enemy = stand(Camp::Enemy, 1.5f, "Enemy");

  // Runs the script as a skill of `hero`, with `enemy` as the target.
  void run(const std::string& script) {
    hero->Target = enemy;
    skill(hero, script)->Run(0, nullptr);
  }
  // Defines buffs, units and effects as a skill file does.
  static void define(const std::string& behaviors, const std::string& units = "", const std::string& effects = "") {
    UnitHelper::addUnitFile(KvLisp::RT::LoadASTTreeFromTxt(
        "Test", fmt::format("(Effects {})(Behaviors {})(Units {})", effects, behaviors, units)));
  }
  static std::shared_ptr<Behavior> buff(const std::string& script, Unit& unit, const std::string& name = "Buff") {
    define(fmt::format("\"{}\" (BehaviorBuff {})", name, script));
    return BehaviorManager::Create(name, unit);
  }
};

}  // namespace Ostra::GameLib::KvUnit
