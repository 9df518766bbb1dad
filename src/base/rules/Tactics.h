#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace Ostra::rules {

// Puts a tactic into a slot of an attack. Slots count from 0. If the tactic is already in another slot, the two slots
// are swapped. If the slot is free, the tactic goes behind the last one. An empty `tactic` clears the slot, and later
// tactics move up.
void useTactic(std::vector<std::string>& used, size_t place, const std::string& tactic);

}  // namespace Ostra::rules
