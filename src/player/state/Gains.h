#pragma once

#include <vector>

#include "state/DefInstance.h"

namespace Ostra {

// Shows gains on a screen. Has no effect if there are none. Equal gains are added up.
void showGains(const std::vector<QDNWDef::DefReq>& gains);
void showRewards(const std::vector<ServerDataSynchronize::ReqVO>& rewards);  // gains from a reply

std::vector<QDNWDef::DefReq> together(const std::vector<QDNWDef::DefReq>& gains);

}  // namespace Ostra
