#pragma once

#include "fighters/BattleUnits.h"
#include "fighters/FighterAttacks.h"
#include "fighters/FighterStatusEffects.h"
#include "fighters/Movement.h"
#include "fighters/Targeting.h"
#include "ground/Footprint.h"
#include "ground/GridQueries.h"
#include "match/BattleState.h"
#include "units/UnitVisual.h"

namespace Ostra::GameBattle {

// Watches a battle, and collects implausible behaviour of fighters.
class BattleWatcher {
public:
  std::vector<std::string> faults;
  int squeezes = 0;  // how many times a model has walked straight through another model

  void look(const std::vector<Ref<GameLib::KvUnit::Unit>>& units) {
    ++step_;
    std::vector<Ref<Fighter>> walkers;
    for (const auto& unit : units)
      if (const Ref<Fighter> fighter = Fighter::of(unit); fighter && fighter->movement->isCanMove && !fighter->IsDie())
        walkers.push_back(fighter);
    for (const Ref<Fighter>& fighter : walkers) look(*fighter);
    lookAtMeetings(walkers);
    if (step_ % 15 == 0) lookAtCrowd(walkers);
  }

private:
  struct Seen {
    vec2 place{0}, way{0};
    // In degrees. `angle`: the fighter's direction. `turns`: how much the fighter has turned while it wasn't walking;
    // old turns count less and less.
    float angle = 0, turns = 0;
    // The last steps in which the fighter walked; attacked or waited for its next attack; didn't control its own
    // movement; turned back.
    int lastWalk = 0, lastStrike = 0, lastFree = 0, back = 0;
    int timesBack = 0;
    bool slides = false;
  };

  void fault(const Fighter& fighter, const char* what) {
    const Ref<Fighter> target = fighter.targets->target();
    faults.push_back(fmt::format("Step {}: {} {} at {:.2f}, {:.2f}; target: {}", step_, fighter.object().name, what,
        fighter.movement->place().x, fighter.movement->place().y, target ? target->object().path() : "none"));
  }

  static bool isInWall(vec2 place) {
    const GridInfo* const cell = GridQueries::GameCoordinateToGridInfo(place);
    if (!cell || cell->gridType == PassGridType::NOTPASS || cell->gridType == PassGridType::HIGHWALL) return true;
    if (!cell->buildInfo || !cell->buildInfo->data) return false;
    constexpr float kEdge = 0.1f;
    const Footprint::UnwalkableArea body = Footprint::unwalkableAreaOf(*cell->buildInfo);
    const vec2 inside = 2.0f * place - vec2(body.corner), size = body.size;
    return inside.x > kEdge && inside.y > kEdge && inside.x < size.x - kEdge && inside.y < size.y - kEdge;
  }

  void look(Fighter& fighter) {
    Seen& seen =
        seen_.try_emplace(fighter.id(), Seen{.place = fighter.movement->place(), .lastFree = step_}).first->second;
    const vec2 place = fighter.movement->place(), way = place - seen.place;
    const float length = glm::length(way), angle = fighter.transform().localAngles().y;
    // When a fighter stops, its position is rounded so that a record can store it. That doesn't count as walking.
    constexpr float kRounded = 0.002f;
    const bool isWalking = length > kRounded;
    if (fighter.movement->IsInAir() || fighter.states->IsFreeze() || fighter.combat->IsCasting()) {
      seen.lastFree = step_;
      seen.timesBack = 0;
    } else {
      const float usual = fighter.GetSrcProperty_float("MoveSpeed") / 100 / BattleState::kStepsASecond;
      if (isInWall(place)) fault(fighter, "stands in a wall");
      if (length > 1.6f * usual && step_ - seen.lastFree > 40) fault(fighter, "jumps to another place");
      const bool slides = isWalking && !fighter.movement->isMove && fighter.combat->IsAttacking();
      // Sliding is a fault only in two successive steps, because the fighter may have just arrived.
      if (slides && seen.slides) fault(fighter, "slides");
      seen.slides = slides;
      if (isWalking) lookAtWay(fighter, seen, way);
      seen.turns = 0.97f * seen.turns + (isWalking ? 0 : std::abs(std::remainder(angle - seen.angle, 360.0f)));
      if (seen.turns > 400) fault(fighter, "keeps turning on the spot");
    }
    if (isWalking) seen.lastWalk = step_;
    if (fighter.combat->IsSkilling() || fighter.combat->attackTime > 0) seen.lastStrike = step_;
    lookAtRest(fighter, step_ - std::max({seen.lastWalk, seen.lastStrike, seen.lastFree}));
    seen.place = place;
    seen.angle = angle;
  }

  void lookAtWay(Fighter& fighter, Seen& seen, vec2 way) {
    constexpr int kSoon = 20, kForgiven = 40;
    if (step_ - seen.back > kForgiven) seen.timesBack = 0;
    const Ref<Fighter> aim = fighter.targets->aim();
    const bool isFollowing = aim && aim->movement->isMove;  // the fighter may turn around when its target walks past
    if (glm::dot(way, seen.way) < 0 && !isFollowing) {
      if (step_ - std::exchange(seen.back, step_) < kSoon && ++seen.timesBack > 5)
        fault(fighter, "walks back and forth");
    }
    seen.way = way;
  }

  void lookAtRest(Fighter& fighter, int steps) {
    constexpr int kNoticed = 60, kLong = 90;
    if (steps % 30 != 0 || fighter.targets->isHealer) return;
    if (steps > kNoticed && hasEnemyInReach(fighter)) fault(fighter, "ignores an enemy in range");
    if (steps > kLong && fighter.groupType == BaseObject::Camp::Self) fault(fighter, "is idle");
  }

  static bool hasEnemyInReach(const Fighter& fighter) {
    return std::ranges::any_of(battleUnits().GetEnemys(fighter.groupType, true), [&](const Ref<Fighter>& enemy) {
      return enemy && !enemy->IsDie() && !enemy->states->isStealth && fighter.targets->IsInAttackRange(*enemy);
    });
  }

  // Returns the position of the model.
  static vec2 modelOf(const Fighter& fighter) {
    return fighter.movement->place() + fighter.component<UnitVisual>()->aside;
  }

  // Counts models that walk through each other. Fighters that walk in the same direction may be close together.
  void lookAtMeetings(const std::vector<Ref<Fighter>>& walkers) {
    constexpr float kInside = 0.4f;  // models closer than this share of the sum of their radii walk through each other
    const auto isFree = [&](const Fighter& fighter) { return step_ - seen_[fighter.id()].lastFree > 40; };
    for (size_t i = 0; i < walkers.size(); ++i)
      for (size_t j = i + 1; j < walkers.size(); ++j) {
        const Fighter &a = *walkers[i], &b = *walkers[j];
        const vec2 way = seen_[a.id()].way - seen_[b.id()].way, gap = modelOf(b) - modelOf(a);
        const bool isInside = glm::length(gap) < kInside * (a.BlockSize + b.BlockSize);
        int& meeting = meetings_[{a.id(), b.id()}];
        const bool areMoving = (a.movement->isMove || b.movement->isMove) && glm::length(way) > 0.03f;
        meeting = isInside && areMoving && isFree(a) && isFree(b) ? meeting + 1 : 0;
        squeezes += meeting == 4;
      }
  }

  void lookAtCrowd(const std::vector<Ref<Fighter>>& walkers) {
    constexpr int kStands = 45;
    const auto stands = [&](const Fighter& fighter) {
      const Seen& seen = seen_[fighter.id()];
      return step_ - std::max(seen.lastWalk, seen.lastFree) > kStands;
    };
    for (size_t i = 0; i < walkers.size(); ++i)
      for (size_t j = i + 1; j < walkers.size(); ++j) {
        const Fighter &a = *walkers[i], &b = *walkers[j];
        const float distance = glm::distance(a.movement->place(), b.movement->place());
        if (distance < 0.6f * (a.BlockSize + b.BlockSize) && stands(a) && stands(b)) fault(a, "overlaps a fighter");
      }
  }

  int step_ = 0;
  std::map<uint64_t, Seen> seen_;
  std::map<std::pair<uint64_t, uint64_t>, int> meetings_;  // number of successive steps with an overlap
};

}  // namespace Ostra::GameBattle
