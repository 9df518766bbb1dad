#pragma once

#include <vector>

#include "state/DefInstance.h"

namespace Ostra {

// Shows what the player has gained on a screen of its own. Adds up equal entries. Does nothing if the list is empty.
void showGains(const std::vector<QDNWDef::DefReq>& gains);
void showRewards(const std::vector<ServerDataSynchronize::ReqVO>& rewards);  // gains from a reply

std::vector<QDNWDef::DefReq> mergeEqualGains(const std::vector<QDNWDef::DefReq>& gains);

}  // namespace Ostra
