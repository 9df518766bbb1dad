#pragma once

#include <map>
#include <set>
#include <string>

#include "fighters/BattleUnits.h"

namespace Ostra {

// Records the state of all fighters in each step of a battle, to compare it with another battle or with its replay.
class BattleTrace : public CallbackReceiver {
public:
  BattleTrace();  // starts recording the current battle
  BattleTrace(const BattleTrace&) = delete;

  // Returns the first difference between this battle and another battle or its replay; empty: there is none. Compares
  // only the steps that both have.
  std::string differenceTo(const BattleTrace& replay) const;
  int32_t skills() const { return skills_; }                       // number of skills that heroes and tactics cast
  const std::set<std::string>& heroes() const { return heroes_; }  // ids of the heroes on both sides

private:
  struct FighterState {
    std::string_view name, buffs;
    float health = 0;
    vec2 place{0};
    int32_t casts = 0;  // number of casts, including normal attacks
  };
  using Step = std::map<int64_t, FighterState>;  // states of the fighters, by the fighters' ids in replays

  static std::string difference(const FighterState& then, const FighterState& now);
  void recordStep();
  void onCast(GameLib::KvUnit::Unit& unit, const ValueList& args);
  std::string_view shared(std::string text) { return *words_.insert(std::move(text)).first; }

  std::map<int32_t, Step> steps_;
  std::map<int64_t, int32_t> casts_;
  std::set<std::string> words_, heroes_;
  int32_t skills_ = 0;
};

}  // namespace Ostra
