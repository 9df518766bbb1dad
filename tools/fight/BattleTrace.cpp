#include "fight/BattleTrace.h"

#include "abilities/Ability.h"
#include "abilities/Behavior.h"
#include "match/BattleState.h"

namespace Ostra {

using GameBattle::Fighter, GameBattle::BattleUnits, GameBattle::battleUnits;
using GameLib::KvUnit::Ability, GameLib::KvUnit::Unit;

BattleTrace::BattleTrace() { battleUnits().onStep += {this, &BattleTrace::recordStep}; }

void BattleTrace::recordStep() {
  Step step;
  for (const BattleUnits::List* const side : {&battleUnits().Players, &battleUnits().AllEnemys, &battleUnits().Spells})
    for (const Ref<Fighter>& fighter : *side) {
      if (!fighter) continue;
      const int64_t id = fighter->GetRecordId();
      if (fighter->ObjType == GameBattle::BaseObject::Kind::Hero) heroes_.insert(fighter->listID);
      if (!casts_.contains(id)) fighter->AddUnitEvent("SkillEnter", {this, &BattleTrace::onCast});
      std::string buffs;
      for (const auto& buff : fighter->Behaviors()) buffs += buff->Name + " ";
      const vec3 place = fighter->transform().position();
      step[id] = {.name = shared(fighter->listID),
          .buffs = shared(std::move(buffs)),
          .health = fighter->HP(),
          .place = {place.x, place.z},
          .casts = casts_[id]};
    }
  steps_[battleState().Frame] = std::move(step);
}

void BattleTrace::onCast(Unit& unit, const ValueList& args) {
  ++casts_[unit.GetRecordId()];
  skills_ += args[0].as<std::shared_ptr<Ability>>() == unit.ActiveATKAbility;
}

std::string BattleTrace::difference(const FighterState& then, const FighterState& now) {
  if (then.casts != now.casts) return fmt::format("cast {} times, in the other battle {}", then.casts, now.casts);
  if (then.health <= 0 && now.health <= 0) return "";
  if (then.buffs != now.buffs)
    return fmt::format("has the buffs '{}', in the other battle '{}'", then.buffs, now.buffs);
  if (then.health != now.health) return fmt::format("has {} health, in the other battle {}", then.health, now.health);
  if (then.place != now.place)
    return fmt::format(
        "is at {} {}, in the other battle at {} {}", then.place.x, then.place.y, now.place.x, now.place.y);
  return "";
}

std::string BattleTrace::differenceTo(const BattleTrace& replay) const {
  for (const auto& [step, then] : steps_) {
    const auto same = replay.steps_.find(step);
    if (same == replay.steps_.end()) continue;  // the battles began or ended at different steps
    const Step& now = same->second;
    for (const auto& [id, sight] : then) {
      const auto found = now.find(id);
      const std::string how = found == now.end() ? "is missing in the other battle" : difference(sight, found->second);
      if (!how.empty()) return fmt::format("step {}: {} {} {}", step, sight.name, id, how);
    }
    for (const auto& [id, sight] : now)
      if (!then.contains(id)) return fmt::format("step {}: {} {} is only in the other battle", step, sight.name, id);
  }
  return "";
}

}  // namespace Ostra
