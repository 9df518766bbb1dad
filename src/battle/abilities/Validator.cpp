#include "abilities/Validator.h"

#include "abilities/ScriptOptions.h"
#include "record/Recorder.h"

namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

namespace {

// Compares the health of a unit with a number: (Validator-HPRate < 0.5)
class ValidatorHP final : public Validator {
public:
  std::string Compare;
  float Value = 0;
  bool isShare = false;  // true: Value is a share of the unit's maximum health; false: points of health

  bool Validate() const override {
    if (!Unit) return false;
    const float bound = isShare ? Unit->MaxHP() * Value : Value, now = Unit->HP();
    return Compare == ">"    ? now > bound
           : Compare == "<"  ? now < bound
           : Compare == "==" ? now == bound
           : Compare == ">=" ? now >= bound
           : Compare == "<=" ? now <= bound
                             : false;
  }
};

// Uses one recorded random number at each check, even if another condition has already failed, because a replay must
// use as many numbers as the battle.
class ValidatorRandom final : public Validator {
public:
  float randomNumber = 0;

  bool Validate() const override {
    if (!SrcUnit) return false;
    const auto drawn =
        static_cast<float>(Recorder::Instance().GetRandomValue(SrcUnit->GetRecordId(), "ValidatorRandom"));
    return static_cast<float>(toInt(drawn * 1000)) < randomNumber * 1000;
  }
};

template <bool IsShare>
NodeRef health(const BuiltinCallContext& call) {
  auto validator = std::make_shared<ValidatorHP>();
  validator->SrcUnit = call.unit;
  validator->isShare = IsShare;
  validator->Compare = need<SymbolNode>(call.args.empty() ? NodeRef() : call.args[0], "the comparison").Val;
  if (std::string_view(" > < == >= <= ").find(' ' + validator->Compare + ' ') == std::string_view::npos)
    scriptFault(call.args[0], fmt::format("Unknown comparison {}. Use >, <, ==, >= or <=", validator->Compare));
  validator->Value = call.number(1);
  return thingNode<Validator>(validator);
}

NodeRef validatorRandom(const BuiltinCallContext& call) {
  auto validator = std::make_shared<ValidatorRandom>();
  validator->SrcUnit = call.unit;
  validator->randomNumber = call.number(0);
  return thingNode<Validator>(validator);
}

}  // namespace

Global<ScriptDefinitions> ValidatorManager::ValidatorTable{"Validators"};

std::shared_ptr<Validator> ValidatorManager::Create(std::string_view name, Unit* unit, Ability* ability) {
  const NodeRef* const form = ValidatorTable->find(name);
  const auto validator = form ? thingOf<Validator>(RT::Evaluate(*form, RT::Main(), unit, ability)) : nullptr;
  if (!validator) throw LispError(fmt::format("The file Validator has no condition {}", name));
  validator->Name = name;
  validator->SrcUnit = unit;
  return validator;
}

bool ScriptOptionType<std::shared_ptr<Validator>>::read(
    const NodeRef& node, std::shared_ptr<Validator>& to, const BuiltinCallContext& call) {
  const auto* name = as<StringNode>(node);
  to = name ? ValidatorManager::Create(name->Val.text(), call.unit, call.ability) : thingOf<Validator>(node);
  return bool(to);
}

const ScriptBuiltin kValidators[] = {
    {"Validator-HPRate", health<true>},
    {"Validator-HP", health<false>},
    {"Validator-Random", validatorRandom},
};

}  // namespace Ostra::GameLib::KvUnit
