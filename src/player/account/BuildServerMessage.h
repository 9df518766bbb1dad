#pragma once

#include <vector>

#include "core/Singletons.h"
#include "net/messages/ServerRecords.h"
#include "state/DefInstance.h"
#include "world/Event.h"
#include "world/FrameClock.h"

namespace Ostra {

// Sends requests about a building to the server, for example when its construction is complete. Each request raises an
// event, so that the client can update its own data. Requests without such an event are sent directly, see
// net/Messages.h.
class BuildServerMessage : public Singleton<BuildServerMessage> {
public:
  Event<std::string, int64_t> OnResponse_C2S_Building_Complete;  // receives the group and the id of the building
  Event<std::string, int64_t> OnResponse_C2S_Building_Complete_Gem;
  Event<WallTime, int32_t> OnResponseCollectResource;  // receives the time of the collection and the collected amount

  // SendC2S_Building_Complete and SendC2S_Building_Complete_Gem raise their event at once, without waiting for the
  // server's answer.
  void SendC2S_Building_Complete(WallTime time, const std::string& group, int64_t guid);
  void SendC2S_Building_Complete_Gem(WallTime time, const std::string& group, int64_t guid, int32_t gems);

  void SendC2S_Collect_Resource(WallTime time, const std::string& group, int64_t guid, int32_t amount);
};

// Sells decorations.
class BuildingDecosMessage : public Singleton<BuildingDecosMessage> {
public:
  using Reqs = std::vector<QDNWDef::DefReq>;
  Event<Reqs> OnC2S_Building_Decos_SellResponse;  // receives the gains from the sale; a dialog already shows them

  void SendC2S_Building_Decos_SellRequest(const std::string& group, int64_t buildId);
};

}  // namespace Ostra
