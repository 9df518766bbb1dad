#pragma once

#include "abilities/ScriptBuiltin.h"

namespace Ostra::GameLib::KvUnit {

// A condition on a unit.
class Validator {
public:
  static constexpr const char* kExpected = "a condition";

  virtual ~Validator() = default;
  std::string Name;  // name in the script file Validator.txt; empty: the condition was written directly in a trigger
  Ref<KvUnit::Unit> Unit;     // the unit that is checked; set by the caller
  Ref<KvUnit::Unit> SrcUnit;  // the unit that the script runs for
  virtual bool Validate() const = 0;
};

// Creates conditions by their names. The script file Validator.txt defines these conditions.
struct ValidatorManager {
  static Global<ScriptDefinitions> ValidatorTable;
  static std::shared_ptr<Validator> Create(std::string_view name, Unit* unit, Ability* ability);
};

}  // namespace Ostra::GameLib::KvUnit
