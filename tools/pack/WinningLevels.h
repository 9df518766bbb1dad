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

// The levels that heroes need to win at stages and in raids. They are read from content/strengths.txt; `fight
// strengths` prints the lines of this file. For example, the line "raid_5 3 6 11 45" is about raids by a player with a
// town hall of level 5: 3 heroes win half of these raids from level 6 on, and 8 of 10 from level 11 on. At level 6, a
// raid takes 45 % of the possible loot on average.
class WinningLevels {
public:
  static constexpr int kNever = std::numeric_limits<int>::max();

  struct LevelAndLootPercent {
    int level = 0;      // level at which the heroes win half of the battles
    int safeLevel = 0;  // level at which the heroes win 8 of 10 battles
    int percent = 0;    // raids: average percentage of the possible loot that the heroes get at `level`; stages: 0
  };

  explicit WinningLevels(const std::filesystem::path& file) {
    const std::optional<std::string> text = readFile(file);
    if (!text) throw Error("The file {} doesn't exist", file.string());
    std::istringstream lines(*text);
    std::string where;
    int heroes = 0;
    for (LevelAndLootPercent requirement;
        lines >> where >> heroes >> requirement.level >> requirement.safeLevel >> requirement.percent;)
      requirements_[where][heroes] = requirement;
  }

  bool knows(const std::string& where) const { return requirements_.contains(where); }

  // Returns the levels that this number of heroes needs. `where` is the id of a stage, or stands for raids, such as
  // "raid_2". If the file has no line for this number of heroes, uses the next lower number that it has. If there is
  // none, the levels are kNever: so few heroes can't win.
  LevelAndLootPercent against(const std::string& where, int heroes) const {
    constexpr LevelAndLootPercent kTooFew{kNever, kNever, 0};
    const auto known = requirements_.find(where);
    if (known == requirements_.end())
      throw Error("content/strengths.txt has no line for {}. Add the output of `fight strengths {}`.", where, where);
    const auto more = known->second.upper_bound(heroes);
    return more == known->second.begin() ? kTooFew : std::prev(more)->second;
  }

private:
  // By stage or raids, and by number of heroes.
  std::map<std::string, std::map<int, LevelAndLootPercent>> requirements_;
};

}  // namespace Ostra
