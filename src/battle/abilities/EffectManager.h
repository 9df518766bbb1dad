#pragma once

#include <map>

#include "abilities/Effect.h"

namespace Ostra::GameLib::KvUnit {

// Makes effects from what scripts define, and runs those that take time.
class EffectManager {
public:
  static EffectManager& Inst() { return service<EffectManager>(); }

  Definitions EffectsTable{"Effects"};

  // None, and logged, when there is no such one.
  std::shared_ptr<Effect> CreateEffect(std::string_view name, ContextRef context, Ability* ability, Unit* unit) const;
  static std::shared_ptr<Effect> CreateEffect(
      const NodeRef& form, ContextRef context, std::string_view name, Ability* ability, Unit* unit);

  // One that takes time begins with the next step.
  void RunEffect(std::shared_ptr<Effect> effect, ContextRef context);
  void Update();  // first in each step of a battle: its blows still count for the last one
  void Clear();
  size_t running() const { return running_.size() + coming_.size(); }

  // Whom the moves of a unit have touched, by its record's id: others may have its name.
  std::map<int64_t, std::vector<Ref<Unit>>> dic_TriggerName;

private:
  struct Running {
    std::shared_ptr<Effect> effect;
    ContextRef context;
  };
  std::vector<Running> running_, coming_, starting_;
};

// The same for tactics, whose files define them as "Spells".
struct SpellManager {
  static Global<Definitions> SpellsTable;
  static std::shared_ptr<Effect> CreateSpell(std::string_view name, ContextRef context, Ability* ability, Unit* unit);
};

}  // namespace Ostra::GameLib::KvUnit
