#include "rules/Tactics.h"

#include <algorithm>

namespace Ostra::rules {

void useTactic(std::vector<std::string>& used, size_t place, const std::string& tactic) {
  const bool isFree = place >= used.size();
  const auto there = used.begin() + static_cast<ptrdiff_t>(std::min(place, used.size()));
  const auto before = std::ranges::find(used, tactic);
  if (tactic.empty()) {
    if (!isFree) used.erase(there);
  } else if (before == used.end()) {
    if (isFree)
      used.push_back(tactic);
    else
      *there = tactic;
  } else if (isFree) {
    std::rotate(before, before + 1, used.end());
  } else {
    std::iter_swap(before, there);
  }
}

}  // namespace Ostra::rules
