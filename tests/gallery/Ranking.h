#pragma once

#include <string>
#include <vector>

namespace Ostra {

struct Rank {
  std::string head, name;
  int32_t value;
};

// Returns sixty invented players, sorted by power, honour or wealth.
std::vector<Rank> ranking(int32_t kind);

}  // namespace Ostra
