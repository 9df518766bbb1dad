#pragma once

#include <map>
#include <set>
#include <string>

#include "fighters/BattleUnits.h"

namespace Ostra {

// Writes down how everybody was in each step of a battle, so that another one, or its replay, can be held against it.
class BattleTrace : public Bindable {
public:
  BattleTrace();  // of the present battle, from now on
  BattleTrace(const BattleTrace&) = delete;

  // The first thing in which two battles differ. Empty: nothing does.
  std::string differenceTo(const BattleTrace& replay) const;
  int32_t skills() const { return skills_; }                       // that heroes and tactics cast
  const std::set<std::string>& heroes() const { return heroes_; }  // who fought, on either side

private:
  struct Sight {
    std::string_view name, buffs;
    float health = 0;
    vec2 place{0};
    int32_t casts = 0;  // blows, too
  };
  using Step = std::map<int64_t, Sight>;  // by the numbers that records give them

  static std::string difference(const Sight& then, const Sight& now);
  void look();
  void onCast(GameLib::KvUnit::Unit& unit, const ValueList& args);
  std::string_view kept(std::string text) { return *words_.insert(std::move(text)).first; }

  std::map<int32_t, Step> steps_;
  std::map<int64_t, int32_t> casts_;
  std::set<std::string> words_, heroes_;
  int32_t skills_ = 0;
};

}  // namespace Ostra
