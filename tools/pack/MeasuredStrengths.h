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

// Which heroes win: `fight strengths` has played it, for each map of the campaign and for raids. content/strengths.txt
// has a line for each: where, how many heroes, their level, and what they bring home.
class MeasuredStrengths {
public:
  struct Need {
    int level = 0;    // of the heroes, to win every second time
    int percent = 0;  // of the gold that a raid brings then
  };

  explicit MeasuredStrengths(const std::filesystem::path& file) {
    const std::optional<std::string> text = readFile(file);
    if (!text) throw Error("There is no {}", file.string());
    std::istringstream lines(*text);
    std::string where;
    int heroes = 0;
    for (Need need; lines >> where >> heroes >> need.level >> need.percent;) needs_[where][heroes] = need;
  }

  bool knows(const std::string& where) const { return needs_.contains(where); }

  Need against(const std::string& where, int heroes) const {  // throws when nobody has played it
    constexpr Need kNever{std::numeric_limits<int>::max(), 0};
    const auto known = needs_.find(where);
    if (known == needs_.end())
      throw Error("Nobody knows how strong {} is: `fight strengths {}` plays it", where, where);
    const auto more = known->second.upper_bound(heroes);
    return more == known->second.begin() ? kNever : std::prev(more)->second;
  }

private:
  std::map<std::string, std::map<int, Need>> needs_;  // by the number of heroes
};

}  // namespace Ostra
