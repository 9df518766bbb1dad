#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "net/messages/ServerRecords.h"
#include "world/Clock.h"

namespace Ostra {

// What the player changes in the city, told to the server. The city changes at once; what a change costs and gives
// comes as pushes. Each goes to a building: the group of its table row, and its id.
class BuildServerMessage : public Singleton<BuildServerMessage>, public Bindable {
public:
  void SendC2S_Building_Create(
      WallTime time, const std::string& group, const std::string& clientCodeName, int64_t guid, int32_t x, int32_t y);
  void SendC2S_Building_Upgrade(WallTime time, const std::string& group, int64_t guid, int32_t level);
  void SendC2S_Building_Complete(WallTime time, const std::string& group, int64_t guid);
  void SendC2S_Building_Complete_Gem(WallTime time, const std::string& group, int64_t guid, int32_t gems);
  void SendC2S_Building_Create_Upgrade_Cancel(WallTime time, const std::string& group, int64_t guid);
  void SendC2S_Building_Move(const std::string& group, int64_t guid, int32_t x, int32_t y);
  void SendC2S_Building_Reform(const std::string& group, int64_t guid);
  void SendC2S_Obstacle_CompleteRequest(const std::string& group, int64_t guid);
  void SendC2S_Collect_Resource(WallTime time, const std::string& group, int64_t guid, int32_t amount);

  // At once, without waiting for a reply: group and id of the building.
  Event<const std::string&, int64_t> OnResponse_C2S_Building_Complete, OnResponse_C2S_Building_Complete_Gem;
  // The server agrees to a collection: its time and amount.
  Event<WallTime, int32_t> OnResponseCollectResource;
};

class BuildingDecosMessage : public Singleton<BuildingDecosMessage>, public Bindable {
public:
  void SendC2S_Building_DecosRequest(
      const std::string& group, int64_t buildId, const std::string& codename, int64_t instanceId, int32_t x, int32_t y);
  void SendC2S_Building_Decos_MoveRequest(const std::string& group, int64_t buildId, int32_t x, int32_t y);
  void SendC2S_Building_Decos_SellRequest(const std::string& group, int64_t buildId);

  Event<const std::vector<ServerDataSynchronize::ReqVO>&> OnC2S_Building_Decos_SellResponse;  // what a sale brought
};

class GateRecoverMessage : public Singleton<GateRecoverMessage> {
public:
  void SendC2S_Recover_GateRequest(
      WallTime time, const std::string& group, int64_t buildId, int32_t type, int32_t payNum);
};

class BuildingAddBuffMessage : public Singleton<BuildingAddBuffMessage> {
public:
  void SendC2S_Building_Add_BuffRequest(
      WallTime time, const std::string& group, int64_t buildId, const std::string& listID);
};

}  // namespace Ostra
