#pragma once

#include <string>
#include <vector>

#include "core/Singletons.h"
#include "net/messages/Heroes.h"
#include "net/messages/ServerRecords.h"
#include "values/Json.h"
#include "values/OrderedMap.h"
#include "world/Event.h"

namespace Ostra {

class SoldierModel;

// Requests of battles, game modes and hero screens. Their answers change the client's data or raise an event. Other
// requests are sent directly:
//
//   BuildingAddress::townHall().send(C2S_PVE_Init{stage});

// Gives soldiers to a hero, or lets the server put the strongest heroes into the attack lineup.
class C2S_AddUnitServerMessage : public Singleton<C2S_AddUnitServerMessage>, public CallbackReceiver {
public:
  C2S_AddUnitServerMessage();

  using Soldiers = OrderedMap<int32_t, std::shared_ptr<SoldierModel>>;  // by the hero's slot
  Event<Json, Soldiers> OnResponseAddUnit;                              // receives the reply and the request's soldiers
  // `arguments` are the parameters of C2S_Hanger_Add_Unit: the hero's id, the number of soldiers, and the slot and the
  // id of each soldier.
  void SendAddUnitServerMessage(const Soldiers& soldiers, const ValueList& arguments);
  void SendOneKeyArray();

private:
  void handleOneClickLineup(const Json& lineups);
};

class C2S_Hero_Mastery_UpgradeServerMessage : public Singleton<C2S_Hero_Mastery_UpgradeServerMessage> {
public:
  static constexpr int32_t Success = 1, Fail = -1;
  struct Response {
    UpgradeResult data;  // its `state` is Success or Fail
  };
  Event<Response> OnResponse;
  void Send(int64_t heroId, const std::string& masteryKey, const std::string& type, int32_t num, int32_t needNum);
};

namespace ServerMessages {

// Requests the state of the arena's drill.
class PerformingServerMessage : public Singleton<PerformingServerMessage> {
public:
  PerformingServerMessage();

  Event<> OnResponseC2S_ArenaRank_Get_Info;
  void SendC2S_ArenaRank_Get_Info() { SendC2S_ArenaRank_Get_Info({}); }
  void SendC2S_ArenaRank_Get_Info(const Callback<>& answered);
};

// Reports the results of the climbing tower.
class ZivozideThreeArmyServerMessage : public Singleton<ZivozideThreeArmyServerMessage> {
public:
  using Gains = std::vector<ServerDataSynchronize::ReqVO>;
  Event<Gains> OnResponseC2S_ClimbingTower_Result;
  void SendC2S_ClimbingTower_Result(int32_t star) { SendC2S_ClimbingTower_Result(star, {}); }
  void SendC2S_ClimbingTower_Result(int32_t star, const Callback<const Gains&>& answered);
};

}  // namespace ServerMessages

// Makes and decomposes the player's own armour, which the script module manages.
class UserArmorServerMessage : public Singleton<UserArmorServerMessage> {
public:
  UserArmorServerMessage();
  Event<int64_t> OnC2S_UserEquipment_Armor_Fragment;  // receives the id of the new piece of armour
  Event<Json> OnC2S_UserEquipment_Armor_Decompose;    // receives the server's whole answer, with its "data"
  void SendC2S_UserEquipment_Armor_Fragment(const std::string& armorListID);
  void SendC2S_UserEquipment_Armor_Decompose(const std::vector<int64_t>& guids);
};

}  // namespace Ostra
