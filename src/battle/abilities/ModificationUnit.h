#pragma once

#include "abilities/ScriptForm.h"

namespace Ostra::GameLib::KvUnit {

// Properties by name with what is done to them: {:MoveSpeed 20.0 :Defence '(* Unit.Src.Defence 0.5)}. Quoted forms are
// reckoned each time, in the scope of the unit.
class ModificationUnit {
public:
  explicit ModificationUnit(const KvLisp::MapNode& map);

  Ref<KvUnit::Unit> Unit;

  std::vector<std::string> names() const;
  NodeRef GetProperty(const PropertyName& name) const;          // as it is now; none: it says nothing of this one
  std::optional<float> number(const PropertyName& name) const;  // the same for buffs, which add it

private:
  struct Change {
    std::string name;
    size_t place;  // see PropertyName
    float number;
    NodeRef form;  // none: the number
    mutable bool isReckoning = false;
  };
  const Change* find(const PropertyName& name) const;

  std::vector<Change> changes_;
};

}  // namespace Ostra::GameLib::KvUnit
