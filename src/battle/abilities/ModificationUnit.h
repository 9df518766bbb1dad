#pragma once

#include "abilities/ScriptBuiltin.h"

namespace Ostra::GameLib::KvUnit {

// Changes to properties of a unit, such as {:MoveSpeed 20.0 :Defence '(* Unit.Src.Defence 0.5)}. Quoted forms are
// evaluated at each use, in the scope of the unit.
class ModificationUnit {
public:
  explicit ModificationUnit(const KvLisp::MapNode& map);

  Ref<KvUnit::Unit> Unit;

  std::vector<std::string> names() const;
  NodeRef GetProperty(const StatName& name) const;  // current value; null: no such change, or the unit is gone
  // The current value as a number, which a buff adds to the property. None: the buff adds nothing.
  std::optional<float> number(const StatName& name) const;

private:
  struct PropertyChange {
    std::string name;
    size_t index;  // StatName::index of `name`
    float number;
    NodeRef form;  // a quoted form that returns the value, or a position; null: the value is `number`
    mutable bool isComputing = false;
  };
  const PropertyChange* find(const StatName& name) const;

  std::vector<PropertyChange> changes_;
};

}  // namespace Ostra::GameLib::KvUnit
