#pragma once

#include <filesystem>
#include <iterator>
#include <limits>
#include <map>
#include <sstream>
#include <string>

#include "values/Error.h"
#include "world/Files.h"

namespace Ostra {

// The level that heroes need to win half of their battles, for maps of the campaign and for raids. It is read from
// content/strengths.txt; `fight strengths` prints the lines of this file. For example, the line "raid_2 3 1 89" is
// about the raids of a player whose town hall has level 2: with 3 heroes, level 1 is enough, and a raid takes 89 % of
// the possible loot on average.
class WinningLevels {
public:
  struct LevelAndLootPercent {
    int level = 0;    // level at which the heroes win half of the battles
    int percent = 0;  // raids: average percentage of the possible loot that the heroes get; maps: 0
  };

  explicit WinningLevels(const std::filesystem::path& file) {
    const std::optional<std::string> text = readFile(file);
    if (!text) throw Error("The file {} doesn't exist", file.string());
    std::istringstream lines(*text);
    std::string where;
    int heroes = 0;
    for (LevelAndLootPercent requirement; lines >> where >> heroes >> requirement.level >> requirement.percent;)
      requirements_[where][heroes] = requirement;
  }

  bool knows(const std::string& where) const { return requirements_.contains(where); }

  // Returns the level that this number of heroes needs to win half of the battles. `where` stands for a map or for
  // raids, such as "raid_2". If the file has no line for this number of heroes, uses the next lower number that it has.
  // If there is none, the level is the maximum of int: so few heroes can't win.
  LevelAndLootPercent against(const std::string& where, int heroes) const {
    constexpr LevelAndLootPercent kNever{std::numeric_limits<int>::max(), 0};
    const auto known = requirements_.find(where);
    if (known == requirements_.end())
      throw Error("content/strengths.txt has no line for {}. Add the output of `fight strengths {}`.", where, where);
    const auto more = known->second.upper_bound(heroes);
    return more == known->second.begin() ? kNever : std::prev(more)->second;
  }

private:
  std::map<std::string, std::map<int, LevelAndLootPercent>> requirements_;  // by map or raids, and by number of heroes
};

}  // namespace Ostra
