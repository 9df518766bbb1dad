#pragma once

#include <string_view>

// Names that players choose.
namespace Ostra::rules {

bool isAccountName(std::string_view text);  // 1 to 32 characters; isInvisible() must be false for each
// Returns true for a valid name of a player or clan. Such names appear inside other texts, so they must not contain
// rich text tags, such as "<size=400>". At least one character isn't blank.
bool isPlayerName(std::string_view text);

}  // namespace Ostra::rules
