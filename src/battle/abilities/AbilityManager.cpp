#include "abilities/AbilityManager.h"

#include "abilities/Effect.h"

namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

Global<ScriptDefinitions> AbilityManager::AbilityTable{"Abilities"};
Global<bool> AbilityManager::IsAllAuto{false};

std::shared_ptr<Ability> AbilityManager::Create(std::string_view name, Unit& unit) {
  const NodeRef* const form = AbilityTable->find(name);
  if (!form) throw LispError(fmt::format("There is no ability {}", name));
  return Create(*form, name, unit);
}

std::shared_ptr<Ability> AbilityManager::Create(const NodeRef& form, std::string_view name, Unit& unit) {
  const auto ability = thingOf<Ability>(RT::Evaluate(form, *unit.UnitContext(), &unit));
  if (!ability) throw LispError(fmt::format("{} doesn't return an ability", name), form.get());
  ability->Name = name;
  return ability;
}

namespace {

// The options of an ability that a script defines: (AbilEffectInstant {:CoolDownTime 5.0 :Effect (EffectDamage {})})
struct AbilityDefinition {
  int32_t Widget = 0, AbilityType = 0;
  float CoolDownTime = 0, InitialCoolDownTime = 0;
  std::string Icon, SkillDescription;
  bool IsAutoCast = false;
  std::shared_ptr<Effect> effect;
};
const ScriptOptions<AbilityDefinition> kAbilityOptions = {
    {":Widget", &AbilityDefinition::Widget},
    {":AbilityType", &AbilityDefinition::AbilityType},
    {":CoolDownTime", &AbilityDefinition::CoolDownTime},
    {":InitialCoolDownTime", &AbilityDefinition::InitialCoolDownTime},
    {":Icon", &AbilityDefinition::Icon},
    {":SkillDescription", &AbilityDefinition::SkillDescription},
    {":IsAutoCast", &AbilityDefinition::IsAutoCast},
    {":Effect", &AbilityDefinition::effect, kRequired},
};

NodeRef abilEffectInstant(const BuiltinCallContext& call) {
  if (!call.unit) throw LispError("AbilEffectInstant needs a unit");
  const auto ability = std::make_shared<AbilEffectInstant>();
  ability->Init(&call.context, *call.unit);
  AbilityDefinition options;
  kAbilityOptions.read(options, "AbilEffectInstant", {call.args, *ability->AbilityContext(), call.unit, ability.get()});
  ability->Widget = options.Widget;
  ability->AbilityType = options.AbilityType;
  ability->CoolDownTime(options.CoolDownTime);
  ability->InitialCoolDownTime = options.InitialCoolDownTime;
  ability->Icon = options.Icon;
  ability->SkillDescription = options.SkillDescription;
  ability->IsAutoCast = options.IsAutoCast;
  ability->SetEffect(options.effect);
  return thingNode<Ability>(ability);
}

}  // namespace

const ScriptBuiltin kAbilEffectInstant{"AbilEffectInstant", abilEffectInstant};

}  // namespace Ostra::GameLib::KvUnit
