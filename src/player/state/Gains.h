#pragma once

#include <vector>

#include "state/DefInstance.h"

namespace Ostra {

// Opens a screen that shows what the player has gained. Equal entries are added up. Does nothing if the list is empty.
void showGains(const std::vector<QDNWDef::DefReq>& gains);
// Like showGains, but for gains as the server sends them.
void showRewards(const std::vector<ServerDataSynchronize::ReqVO>& rewards);

std::vector<QDNWDef::DefReq> mergeEqualGains(const std::vector<QDNWDef::DefReq>& gains);

}  // namespace Ostra
