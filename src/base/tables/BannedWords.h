#pragma once

#include <algorithm>
#include <string_view>

#include "tables/SetNameBanTableItem.h"
#include "tables/Table.h"

namespace Ostra {

// Returns true if a text contains one of the words that names of players and clans must not contain.
inline bool hasBannedWord(std::string_view text, const Table<SetNameBanTableItem>& banned) {
  return std::ranges::any_of(banned, [text](const SetNameBanTableItem& row) {
    return !row.Name.empty() && text.find(row.Name.view()) != std::string_view::npos;
  });
}

}  // namespace Ostra
