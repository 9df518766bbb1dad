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

// The lineups that win half of their battles on a map or in raids: the content of content/strengths.txt.
// Each line has the map, the number of heroes, their level, and the percentage of gold from a raid. The command
// `fight strengths` prints these lines.
class RequiredLevels {
public:
  struct Requirement {
    int level = 0;    // level at which the heroes win half of the battles
    int percent = 0;  // percentage of the gold that a raid brings at this level
  };

  explicit RequiredLevels(const std::filesystem::path& file) {
    const std::optional<std::string> text = readFile(file);
    if (!text) throw Error("The file {} doesn't exist", file.string());
    std::istringstream lines(*text);
    std::string where;
    int heroes = 0;
    for (Requirement requirement; lines >> where >> heroes >> requirement.level >> requirement.percent;)
      requirements_[where][heroes] = requirement;
  }

  bool knows(const std::string& where) const { return requirements_.contains(where); }

  Requirement against(const std::string& where, int heroes) const {  // throws if the file has no such map
    constexpr Requirement kNever{std::numeric_limits<int>::max(), 0};
    const auto known = requirements_.find(where);
    if (known == requirements_.end())
      throw Error("content/strengths.txt has no line for {}. Add the output of `fight strengths {}`.", where, where);
    const auto more = known->second.upper_bound(heroes);
    return more == known->second.begin() ? kNever : std::prev(more)->second;
  }

private:
  std::map<std::string, std::map<int, Requirement>> requirements_;  // by map and number of heroes
};

}  // namespace Ostra
