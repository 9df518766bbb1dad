#pragma once

#include <map>

#include "abilities/Effect.h"

namespace Ostra::GameLib::KvUnit {

// Creates effects that scripts define, and runs the effects that take several steps.
class EffectManager {
public:
  static EffectManager& Inst() { return service<EffectManager>(); }

  ScriptDefinitions EffectsTable{"Effects"};

  // Returns null and logs an error if no effect has this name.
  std::shared_ptr<Effect> CreateEffect(std::string_view name, ContextRef context, Ability* ability, Unit* unit) const;
  static std::shared_ptr<Effect> CreateEffect(
      const NodeRef& form, ContextRef context, std::string_view name, Ability* ability, Unit* unit);

  // Runs an effect. An effect that takes several steps starts in the next battle step.
  void RunEffect(std::shared_ptr<Effect> effect, ContextRef context);
  // Updates the running effects. Call it at the beginning of each battle step, because the hits of these effects still
  // belong to the previous step.
  void Update();
  void Clear();
  size_t running() const { return running_.size() + coming_.size(); }

  // Units that an EffectMoveUnit has already touched, so that each unit is hit only once. The key is the record id of
  // the caster, because names aren't unique.
  std::map<int64_t, std::vector<Ref<Unit>>> dic_TriggerName;

private:
  struct EffectWithScriptScope {
    std::shared_ptr<Effect> effect;
    ContextRef context;
  };
  // `coming_`: effects that start in the next step. `starting_`: effects that start in the current step.
  std::vector<EffectWithScriptScope> running_, coming_, starting_;
};

// Creates the effects of tactics, which script files define as "Spells".
struct SpellManager {
  static Global<ScriptDefinitions> SpellsTable;
  static std::shared_ptr<Effect> CreateSpell(std::string_view name, ContextRef context, Ability* ability, Unit* unit);
};

}  // namespace Ostra::GameLib::KvUnit
