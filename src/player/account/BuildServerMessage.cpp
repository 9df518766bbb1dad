#include "account/BuildServerMessage.h"

#include "core/EventHelper.h"
#include "net/Messages.h"
#include "net/messages/City.h"
#include "state/Gains.h"
#include "state/JsonNeeds.h"

namespace Ostra {

void BuildServerMessage::SendC2S_Building_Complete(WallTime time, const std::string& group, int64_t guid) {
  send(C2S_Building_Complete{guid}, group, 0, time);
  EventHelper::Do(OnResponse_C2S_Building_Complete, group, guid);
}

void BuildServerMessage::SendC2S_Building_Complete_Gem(
    WallTime time, const std::string& group, int64_t guid, int32_t gems) {
  send(C2S_Building_Complete_Gem{.instanceId = guid, .gems = gems}, group, 0, time);
  EventHelper::Do(OnResponse_C2S_Building_Complete_Gem, group, guid);
}

void BuildServerMessage::SendC2S_Collect_Resource(
    WallTime time, const std::string& group, int64_t guid, int32_t amount) {
  const auto collected = [this, time, amount](const ServerJsonPackage& reply) {
    if (needInt(reply.Json(), "exInfo") == 1) EventHelper::Do(OnResponseCollectResource, time, amount);
  };
  ask<ServerJsonPackage>(
      C2S_Collect_Resource{guid, amount}, group, guid, Callback<const ServerJsonPackage&>(collected), time);
}

void BuildingDecosMessage::SendC2S_Building_Decos_SellRequest(const std::string& group, int64_t buildId) {
  using Gains = std::vector<ServerDataSynchronize::ReqVO>;
  const auto sold = [this](const Gains& gains) {
    const Reqs reqs = QDNWDef::DefInstance::createDefReqs(gains);
    showGains(reqs);
    EventHelper::Do(OnC2S_Building_Decos_SellResponse, reqs);
  };
  ask<Gains>(C2S_Building_Decos_Sell(), group, buildId, Callback<const Gains&>(sold));
}

const MemberTable<BuildServerMessage> kBuildServerMessage = Members<&BuildServerMessage::Instance,
    &BuildServerMessage::OnResponse_C2S_Building_Complete, &BuildServerMessage::OnResponse_C2S_Building_Complete_Gem,
    &BuildServerMessage::OnResponseCollectResource, &BuildServerMessage::SendC2S_Building_Complete,
    &BuildServerMessage::SendC2S_Building_Complete_Gem, &BuildServerMessage::SendC2S_Collect_Resource>{};

const MemberTable<BuildingDecosMessage> kBuildingDecosMessage =
    Members<&BuildingDecosMessage::Instance, &BuildingDecosMessage::OnC2S_Building_Decos_SellResponse,
        &BuildingDecosMessage::SendC2S_Building_Decos_SellRequest>{};

}  // namespace Ostra
