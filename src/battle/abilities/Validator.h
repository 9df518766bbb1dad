#pragma once

#include "abilities/ScriptForm.h"

namespace Ostra::GameLib::KvUnit {

// A condition on a unit.
class Validator {
public:
  static constexpr const char* kExpected = "a condition";

  virtual ~Validator() = default;
  std::string Name;           // in the file Validator, for those from there
  Ref<KvUnit::Unit> Unit;     // whom it is about; set by who asks
  Ref<KvUnit::Unit> SrcUnit;  // for whom it was written
  virtual bool Validate() const = 0;
};

struct ValidatorManager {
  static Global<Definitions> ValidatorTable;
  static std::shared_ptr<Validator> Create(std::string_view name, Unit* unit, Ability* ability);
};

}  // namespace Ostra::GameLib::KvUnit
