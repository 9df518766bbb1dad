#pragma once

#include <string>
#include <vector>

#include "match/BattleData.h"

namespace Ostra {

class BuildingData;

// The script files of all who may fight in a battle, each once.
struct SkillFiles {
  std::vector<std::string> tactics, units;

  explicit SkillFiles(const GameBattle::BattleData& battle);

private:
  void addHero(HeroData& hero);
  void addSummoned(std::string_view summonId);
  void addBuilding(const BuildingData& building);
};

}  // namespace Ostra
