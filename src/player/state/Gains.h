#pragma once

#include <vector>

#include "state/DefInstance.h"

namespace Ostra {

// What the player got, on a screen of its own; nothing opens it for nothing. Equal things count as one.
void showGains(const std::vector<QDNWDef::DefReq>& gains);
void showRewards(const std::vector<ServerDataSynchronize::ReqVO>& rewards);  // as a reply tells them

std::vector<QDNWDef::DefReq> together(const std::vector<QDNWDef::DefReq>& gains);

}  // namespace Ostra
