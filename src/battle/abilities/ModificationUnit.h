#pragma once

#include "abilities/ScriptForm.h"

namespace Ostra::GameLib::KvUnit {

// Changes to properties of a unit, such as {:MoveSpeed 20.0 :Defence '(* Unit.Src.Defence 0.5)}. Quoted forms are
// evaluated at each use, in the scope of the unit.
class ModificationUnit {
public:
  explicit ModificationUnit(const KvLisp::MapNode& map);

  Ref<KvUnit::Unit> Unit;

  std::vector<std::string> names() const;
  NodeRef GetProperty(const PropertyName& name) const;  // current value; null: this property isn't changed
  // The current value as a number, which buffs add to the property.
  std::optional<float> number(const PropertyName& name) const;

private:
  struct Change {
    std::string name;
    size_t place;  // see PropertyName
    float number;
    NodeRef form;  // null: uses the number
    mutable bool isComputing = false;
  };
  const Change* find(const PropertyName& name) const;

  std::vector<Change> changes_;
};

}  // namespace Ostra::GameLib::KvUnit
