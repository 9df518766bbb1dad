#pragma once

#include <string>
#include <vector>

#include "match/BattleData.h"

namespace Ostra {

class BuildingData;

// The names of the script files that the units and tactics of a battle need. Each file is listed once.
struct NeededSkillFiles {
  std::vector<std::string> tactics, units;

  explicit NeededSkillFiles(const GameBattle::BattleData& battle);

private:
  void addHero(HeroData& hero);
  void addSummoned(std::string_view summonId);
  void addBuilding(const BuildingData& building);
};

}  // namespace Ostra
