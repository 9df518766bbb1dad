#pragma once

#include <string>
#include <vector>

namespace Ostra {

struct Rank {
  std::string head, name;
  int32_t value;
};

// Sixty made-up players, in the order of their power, honour or wealth.
std::vector<Rank> ranking(int32_t kind);

}  // namespace Ostra
