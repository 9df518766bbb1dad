#include "state/Gains.h"

#include <algorithm>

#include "net/messages/ServerRecords.h"
#include "ui/Screens.h"
#include "ui/UIID.h"

namespace Ostra {

std::vector<QDNWDef::DefReq> mergeEqualGains(const std::vector<QDNWDef::DefReq>& gains) {
  std::vector<QDNWDef::DefReq> sums;
  for (const QDNWDef::DefReq& gain : gains) {
    const auto same = std::ranges::find(sums, gain.codename, &QDNWDef::DefReq::codename);
    if (same == sums.end())
      sums.push_back(gain);
    else
      same->num += gain.num;
  }
  return sums;
}

void showGains(const std::vector<QDNWDef::DefReq>& gains) {
  constexpr int32_t kReqs = 8;  // means that the list contains entries of the type DefReq; Panel_GetItem ignores it
  if (!gains.empty())
    screens().Show(UIID::Panel_GetItem, static_cast<int32_t>(gains.size()), kReqs,
        TypeConverter<std::vector<QDNWDef::DefReq>>::toValue(gains));
}

void showRewards(const std::vector<ServerDataSynchronize::ReqVO>& rewards) {
  showGains(QDNWDef::DefInstance::createDefReqs(rewards));
}

}  // namespace Ostra
