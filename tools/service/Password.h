#pragma once

#include <string>
#include <string_view>

namespace Ostra {

// What is kept of a password: a salt, and a key derived from both. With what is kept already the same password gives
// the same again.
std::string keptPassword(std::string_view password, std::string_view kept = {});
bool isKeptPassword(std::string_view text);

}  // namespace Ostra
