#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace Ostra::rules {

// The tactics of an attack, in their places. One takes a place, from 0 on: which stood there goes to where this one
// came from, if it came from another. Without a name the place becomes free, and those behind it move up.
void useTactic(std::vector<std::string>& used, size_t place, const std::string& tactic);

}  // namespace Ostra::rules
