#include "fight/Witness.h"

#include "abilities/Ability.h"
#include "abilities/Behavior.h"
#include "match/BattleState.h"

namespace Ostra {

using GameBattle::Fighter, GameBattle::Rosters, GameBattle::rosters;
using GameLib::KvUnit::Ability, GameLib::KvUnit::Unit;

Witness::Witness() { rosters().onStep += {this, &Witness::look}; }

void Witness::look() {
  Step step;
  for (const Rosters::List* const side : {&rosters().Players, &rosters().AllEnemys, &rosters().Spells})
    for (const Ref<Fighter>& he : *side) {
      if (!he) continue;
      const int64_t id = he->GetRecordId();
      if (he->ObjType == GameBattle::BaseObject::Kind::Hero) heroes_.insert(he->listID);
      if (!casts_.contains(id)) he->AddUnitEvent("SkillEnter", {this, &Witness::onCast});
      std::string buffs;
      for (const auto& buff : he->Behaviors()) buffs += buff->Name + " ";
      const vec3 place = he->transform().position();
      step[id] = {.name = kept(he->listID),
          .buffs = kept(std::move(buffs)),
          .health = he->HP(),
          .place = {place.x, place.z},
          .casts = casts_[id]};
    }
  steps_[battleState().Frame] = std::move(step);
}

void Witness::onCast(Unit& unit, const ValueList& args) {
  ++casts_[unit.GetRecordId()];
  skills_ += args[0].as<std::shared_ptr<Ability>>() == unit.ActiveATKAbility;
}

std::string Witness::difference(const Sight& then, const Sight& now) {
  if (then.casts != now.casts) return fmt::format("cast {} times, and {}", then.casts, now.casts);
  if (then.health <= 0 && now.health <= 0) return "";
  if (then.buffs != now.buffs) return fmt::format("has the buffs '{}', and '{}'", then.buffs, now.buffs);
  if (then.health != now.health) return fmt::format("has {} points of health, and {}", then.health, now.health);
  if (then.place != now.place)
    return fmt::format("is at {} {}, and at {} {}", then.place.x, then.place.y, now.place.x, now.place.y);
  return "";
}

std::string Witness::differenceTo(const Witness& replay) const {
  for (const auto& [step, then] : steps_) {
    const auto same = replay.steps_.find(step);
    if (same == replay.steps_.end()) continue;  // it began, or ended, a moment later
    const Step& now = same->second;
    for (const auto& [id, sight] : then) {
      const auto found = now.find(id);
      const std::string how = found == now.end() ? "isn't there" : difference(sight, found->second);
      if (!how.empty()) return fmt::format("step {}: {} {} {}", step, sight.name, id, how);
    }
    for (const auto& [id, sight] : now)
      if (!then.contains(id)) return fmt::format("step {}: {} {} is there", step, sight.name, id);
  }
  return "";
}

}  // namespace Ostra
