#include "net/BuildServerMessage.h"

#include "core/EventHelper.h"
#include "net/Messages.h"
#include "net/messages/City.h"

namespace Ostra {

void BuildServerMessage::SendC2S_Building_Create(
    WallTime time, const std::string& group, const std::string& clientCodeName, int64_t guid, int32_t x, int32_t y) {
  send(C2S_Building_Create{clientCodeName, guid, x, y}, group, 0, time);
}

void BuildServerMessage::SendC2S_Building_Upgrade(
    WallTime time, const std::string& group, int64_t guid, int32_t level) {
  send(C2S_Building_Upgrade{.level = level}, group, guid, time);
}

void BuildServerMessage::SendC2S_Building_Complete(WallTime time, const std::string& group, int64_t guid) {
  send(C2S_Building_Complete{guid}, group, 0, time);
  EventHelper::Do(OnResponse_C2S_Building_Complete, group, guid);
}

void BuildServerMessage::SendC2S_Building_Complete_Gem(
    WallTime time, const std::string& group, int64_t guid, int32_t gems) {
  send(C2S_Building_Complete_Gem{.instanceId = guid, .gems = gems}, group, 0, time);
  EventHelper::Do(OnResponse_C2S_Building_Complete_Gem, group, guid);
}

void BuildServerMessage::SendC2S_Building_Create_Upgrade_Cancel(WallTime time, const std::string& group, int64_t guid) {
  send(C2S_Building_Create_Upgrade_Cancel{guid}, group, 0, time);
}

void BuildServerMessage::SendC2S_Building_Move(const std::string& group, int64_t guid, int32_t x, int32_t y) {
  send(C2S_Building_Move{x, y}, group, guid);
}

void BuildServerMessage::SendC2S_Building_Reform(const std::string& group, int64_t guid) {
  send(C2S_Building_Reform{}, group, guid);
}

void BuildServerMessage::SendC2S_Obstacle_CompleteRequest(const std::string& group, int64_t guid) {
  send(C2S_Obstacle_Complete{}, group, guid);
}

void BuildServerMessage::SendC2S_Collect_Resource(
    WallTime time, const std::string& group, int64_t guid, int32_t amount) {
  ask<ServerJsonPackage>(
      C2S_Collect_Resource{guid, amount}, group, guid,
      [this, time, amount](const ServerJsonPackage&) { EventHelper::Do(OnResponseCollectResource, time, amount); },
      time);
}

void BuildingDecosMessage::SendC2S_Building_DecosRequest(
    const std::string& group, int64_t buildId, const std::string& codename, int64_t instanceId, int32_t x, int32_t y) {
  send(C2S_Building_Decos{codename, instanceId, x, y}, group, buildId);
}

void BuildingDecosMessage::SendC2S_Building_Decos_MoveRequest(
    const std::string& group, int64_t buildId, int32_t x, int32_t y) {
  send(C2S_Building_Decos_Move{x, y}, group, buildId);
}

void BuildingDecosMessage::SendC2S_Building_Decos_SellRequest(const std::string& group, int64_t buildId) {
  using Gains = std::vector<ServerDataSynchronize::ReqVO>;
  ask<Gains>(C2S_Building_Decos_Sell{}, group, buildId,
      [this](const Gains& gains) { EventHelper::Do(OnC2S_Building_Decos_SellResponse, gains); });
}

void GateRecoverMessage::SendC2S_Recover_GateRequest(
    WallTime time, const std::string& group, int64_t buildId, int32_t type, int32_t payNum) {
  send(C2S_Recover_Gate{type, payNum}, group, buildId, time);
}

void BuildingAddBuffMessage::SendC2S_Building_Add_BuffRequest(
    WallTime time, const std::string& group, int64_t buildId, const std::string& listID) {
  send(C2S_Building_Add_Buff{listID}, group, buildId, time);
}

}  // namespace Ostra
