#include "net/messages/MessageTable.h"

#include <algorithm>
#include <charconv>

#include "net/XqProtocol.h"
#include "net/messages/Battles.h"
#include "net/messages/City.h"
#include "net/messages/Clans.h"
#include "net/messages/Heroes.h"
#include "net/messages/ServerRecords.h"

namespace Ostra {

namespace {

using GameModel::ProtocolStructure::Goods, GameModel::ProtocolStructure::MyCityStatus,
    GameModel::ProtocolStructure::SoldierSpeciality;
using ServerDataSynchronize::ReqPushVO, ServerDataSynchronize::ReqVO;
using Gains = std::vector<ReqVO>;
using GainsByName = OrderedMap<std::string, Gains>;

template <class Reply>
const Type* replyType() {
  if constexpr (std::is_void_v<Reply>)
    return nullptr;
  else
    return &typeOf<Reply>();
}

// Describes a request that doesn't block the screen. `type` is the name of the record by default.
template <class Request, class Reply = void>
NetworkMessageInfo sent(std::string type = typeOf<Request>().name()) {
  return {std::move(type), &typeOf<Request>(), replyType<Reply>()};
}
// Describes a request that blocks the screen while the client waits for the reply. Use it for purchases and upgrades,
// so that the same gold can't be spent twice.
template <class Request, class Reply = void>
NetworkMessageInfo waited(std::string type = typeOf<Request>().name()) {
  return {std::move(type), &typeOf<Request>(), replyType<Reply>(), true};
}
// Describes a message that the server sends without a request.
template <class Content>
NetworkMessageInfo pushed(std::string type) {
  return {.type = std::move(type), .reply = &typeOf<Content>(), .pushed = true};
}

std::vector<NetworkMessageInfo> makeTable() {
  NetworkMessageInfo pointCount = sent<C2S_Get_Point_Count, PointStock>();
  NetworkMessageInfo activities = sent<C2S_Activity_Update, Json>();
  pointCount.pushed = activities.pushed = true;  // the server also sends them without a request
  return {
      // Login, heartbeat and other general requests
      waited<XqProtocol::C2S_LOGIN, Json>("1"),
      sent<C2S_PING, int64_t>(),
      waited<C2S_Return_Home, Json>(),
      pointCount,

      // Sent by the server without a request
      pushed<int64_t>("C2S_Get_Server_Time_Push"),
      pushed<ReqPushVO>("C2S_Add_Push"),
      pushed<ReqPushVO>("C2S_Cost_Push"),
      pushed<CityValueMessage>("C2S_Remember_Time_Push"),
      pushed<MyCityStatus>("S2C_City_Attacked"),
      pushed<std::string>("S2C_Raid_Broken_Off"),
      pushed<Json>("C2S_Affair_Push"),
      pushed<Json>("C2S_Explore_Push"),
      pushed<std::string>("C2S_Roll_Msg_Send"),
      activities,
      pushed<Json>("C2S_Random_Push"),

      // Buildings
      waited<C2S_Building_Create>(),
      waited<C2S_Building_Upgrade>(),
      sent<C2S_Building_Complete>(),
      waited<C2S_Building_Complete_Gem>(),
      sent<C2S_Building_Create_Upgrade_Cancel>(),
      sent<C2S_Building_Move>(),
      waited<C2S_Building_Reform>(),
      waited<C2S_Obstacle_Complete>(),
      waited<C2S_Collect_Resource>(),
      waited<C2S_Recover_Gate>(),
      waited<C2S_Building_Add_Buff>(),
      waited<C2S_Building_Decos>(),
      sent<C2S_Building_Decos_Move>(),
      waited<C2S_Building_Decos_Sell, Gains>(),
      waited<C2S_Work_Start>(),
      sent<C2S_WORK_GET_REWARD>(),
      sent<C2S_Save_Building_LineUp>(),
      sent<C2S_Change_Building_LineUp, ChangeLayoutResult>(),

      // Items, shops, chests, tasks, clans and events
      waited<C2S_Gem_Buy_Res>(),
      waited<C2S_Item_Use, Gains>(),
      waited<C2S_ShopSpecial_Mall, Gains>(),
      waited<C2S_MysteryShop_Refresh_Free, std::vector<Goods>>(),
      waited<C2S_MysteryShop_Refresh_Fee, std::vector<Goods>>(),
      waited<C2S_MysteryShop_Buy, Gains>(),
      sent<C2S_Spoil_Open>(),
      waited<C2S_Spoil_Reward, Gains>(),
      waited<C2S_Item_Fragment, Gains>(),
      waited<C2S_Random_Task_RefResh, Json>(),
      waited<C2S_Random_Task_Finish, Json>(),
      waited<C2S_Random_Task_Add>(),
      sent<C2S_Access_Random_Taske>(),
      sent<C2S_Give_Up_Random_Task>(),
      sent<C2S_Random_Task_Reward_Receive>(),
      sent<C2S_Guide_Receive>(),
      waited<C2S_Clan_Found>(),
      waited<C2S_Charge, Gains>(),
      waited<C2S_Activity_Reward, Gains>(),

      // Lineups, and the heroes' soldiers and equipment
      sent<C2S_Hanger_Add_Lineup>(),
      sent<C2S_Hanger_Update_Lineup>(),
      sent<C2S_Hanger_Replace_Lineup>(),
      sent<C2S_Hanger_Remove_Lineup>(),
      waited<C2S_Hanger_OneClick_Lineup, Json>(),
      sent<C2S_Hanger_Use_Spell>(),
      waited<C2S_Hanger_Add_Unit, Json>(),
      sent<C2S_Hanger_Update_Unit>(),
      sent<C2S_Hanger_Remove_Unit>(),
      sent<C2S_Hanger_Add_Equipment>(),
      sent<C2S_Hanger_Update_Equipment>(),
      sent<C2S_Hanger_Remove_Equipment>(),
      waited<C2S_Forge_Equipment_Upgrade>(),
      waited<C2S_Forge_Equipment_Advanced, UpgradeResult>(),
      waited<C2S_Forge_Equipment_Speciality_Refresh, Json>(),
      sent<C2S_Forge_Equipment_Speciality_Lock>(),

      // Heroes and soldiers
      waited<C2S_Trainhero_Train_Hero, Gains>(),
      waited<C2S_Trainhero_Train_Hero_10, Gains>(),
      waited<C2S_Trainhero_Train_Hero_Upgrade>(),
      waited<C2S_Trainhero_Train_Hero_Advanced>(),
      waited<C2S_Trainhero_Train_Hero_Tupo>(),
      sent<C2S_Trainhero_Train_Hero_Lock>(),
      waited<C2S_Trainhero_Train_Hero_Rebirth, Gains>(),
      waited<C2S_Trainhero_Train_Hero_Awaken>(),
      waited<C2S_Trainhero_Train_Hero_Resolve, Gains>(),
      waited<C2S_Trainhero_Train_Hero_Upgrade_Majia, int32_t>(),
      waited<C2S_Hero_Mastery_Upgrade, UpgradeResult>(),
      waited<C2S_Hero_FosterSlot_Lignten>(),
      waited<C2S_Hero_FosterStair_Upgrade>(),
      waited<C2S_Hero_Potential_Refresh, OrderedMap<std::string, int32_t>>(),
      sent<C2S_Hero_Potential_UseOrNot>(),
      waited<C2S_Unit_Draft>(),
      waited<C2S_Unit_Draft_Reward, Gains>(),
      waited<C2S_Unit_Upgrade>(),
      waited<C2S_Unit_Evolution, Gains>(),
      waited<C2S_Unit_Speciality_Refresh, std::vector<SoldierSpeciality>>(),
      waited<C2S_Upgrade_Spell_Start>(),
      sent<C2S_Upgrade_Spell_Complete>(),
      waited<C2S_Upgrade_Spell_Complete_Gem>(),
      sent<C2S_Upgrade_Spell_Give_Up>(),

      // Official ranks, the player's armour and the artefact
      waited<C2S_USEREXINFO_UPGRADE, Gains>(),
      waited<C2S_USEREXINFO_REWARD_GET, QuestionRewards>(),
      waited<C2S_USEREXINFO_REWARD, Gains>(),
      waited<C2S_USEREXINFO_TALENT_LIGNTEN>(),
      sent<C2S_USEREXINFO_LAW_USE>(),
      waited<C2S_UserEquipment_Part_Level_Up>(),
      waited<C2S_UserEquipment_Part_Advance_Up>(),
      sent<C2S_UserEquipment_Armor_Add>(),
      sent<C2S_UserEquipment_Armor_Update>(),
      sent<C2S_UserEquipment_Armor_Remove>(),
      waited<C2S_UserEquipment_Armor_Fragment, CraftedArmorId>(),
      waited<C2S_UserEquipment_Armor_Decompose, Json>(),
      waited<C2S_Shenqi_Upgrade, UpgradeResult>(),

      // Battles
      waited<C2S_Battle_Begin, Json>(),
      waited<C2S_Search_opponents, Json>(),
      waited<C2S_Revenge, Json>(),
      waited<C2S_Sneak_Raid, Json>(),
      sent<C2S_Battle_Log, Json>(),
      sent<C2S_Battle_Use_Drug>(),
      sent<C2S_BattleCityPvp_Result>(),
      sent<C2S_UserBattle_Attack_Result>(),
      sent<C2S_Expedition_Attack_Result>(),
      sent<C2S_PVE_Level_InitUnit>(),
      sent<C2S_PVE_Level_Result>(),
      sent<C2S_PVE_Init>(),
      waited<C2S_PVE_Result, GainsByName>(),
      sent<C2S_Majia_PVE_Result>(),
      sent<C2S_PVE_Event_Init>(),
      waited<C2S_PVE_Event_Result, Gains>(),
      sent<C2S_ClimbingTower_Init>(),
      waited<C2S_ClimbingTower_Result, Gains>(),
      sent<C2S_Affair_Init>(),
      sent<C2S_Affair_Result>(),
      waited<C2S_Affair_Reward, Gains>(),
      sent<C2S_Explore_Event_Start>(),
      sent<C2S_Explore_Event_End>(),
      sent<C2S_Explore_Stage_Log, Json>(),
      sent<C2S_Arena_Battle_Result, int32_t>(),
      waited<C2S_ArenaRank_Get_Info, Json>(),
      sent<C2S_ArenaRank_Set_Lineup>(),
      sent<C2S_ArenaRank_Battle_Result, Json>(),
      waited<C2S_ArenaRank_Buy>(),
  };
}

void write(const Type& type, const void* from, std::vector<std::string>& texts) {
  if (const Type::ListFunctions* list = type.entries(); list && !list->isPointer) {
    const size_t count = list->count(from);
    texts.push_back(std::to_string(count));
    for (size_t i = 0; i < count; ++i) write(list->type(), list->at(const_cast<void*>(from), i), texts);
  } else if (type.hasMemberTable()) {
    for (const Member* field : type.fields()) write(field->type(), type.find(from, *field), texts);
  } else {
    texts.push_back(jsonText(type.write(from)));
  }
}

class RequestParameterReader {
public:
  RequestParameterReader(const Type& request, std::span<const std::string> texts) : request_(request), left_(texts) {}

  void read(const Type& type, void* to) {
    if (const Type::ListFunctions* list = type.entries(); list && !list->isPointer) {
      size_t count = 0;
      read(typeOf<size_t>(), &count);
      if (count > left_.size())
        throw Error("A list in {} has {} entries, but the message has only {} more parameters", request_.name(), count,
            left_.size());
      list->resize(to, count);
      for (size_t i = 0; i < count; ++i) read(list->type(), list->at(to, i));
    } else if (type.hasMemberTable()) {
      for (const Member* field : type.fields()) read(field->type(), type.find(to, *field));
    } else {
      if (left_.empty()) throw Error("{} has too few parameters", request_.name());
      XqProtocol::StrictReading reading(request_.name());
      type.read(type.info() == typeid(std::string) ? Json(left_.front()) : number(left_.front()), to, reading);
      left_ = left_.subspan(1);
    }
  }
  void checkEnd() const {
    if (!left_.empty()) throw Error("{} has {} surplus parameters", request_.name(), left_.size());
  }

private:
  Json number(std::string_view text) const {
    int64_t whole = 0;
    const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), whole);
    if (fault != std::errc() || end != text.data() + text.size())
      throw Error("{} has '{}' instead of a number", request_.name(), text);
    return whole;
  }

  const Type& request_;
  std::span<const std::string> left_;
};

}  // namespace

const std::vector<NetworkMessageInfo>& messageTable() {
  static const std::vector<NetworkMessageInfo> table = makeTable();
  return table;
}

const NetworkMessageInfo* findMessage(std::string_view type) {
  static const auto byType = [] {
    std::unordered_map<std::string_view, const NetworkMessageInfo*> rows;
    for (const NetworkMessageInfo& row : messageTable())
      if (!rows.emplace(row.type, &row).second) throw Error("Two messages have the name {}", row.type);
    return rows;
  }();
  const auto found = byType.find(type);
  return found == byType.end() ? nullptr : found->second;
}

const NetworkMessageInfo& messageOf(const Type& request) {
  const auto row = std::ranges::find(messageTable(), &request, &NetworkMessageInfo::request);
  if (row == messageTable().end())
    throw Error("The request {} isn't listed in messages/MessageTable.cpp", request.name());
  return *row;
}

void checkReply(std::string_view type, const Type& as) {
  const NetworkMessageInfo* const row = findMessage(type);
  if (!row) throw Error("Unknown message {}", type);
  if (row->reply != &as && &as != &typeOf<Json>())
    throw Error("The reply to {} is {}, not {}", type, row->reply ? row->reply->name() : "not read", as.name());
}

std::vector<std::string> writeParameters(const Type& request, const void* from) {
  std::vector<std::string> texts;
  write(request, from, texts);
  return texts;
}

void readParameters(const Type& request, void* to, std::span<const std::string> texts) {
  RequestParameterReader parameters(request, texts);
  parameters.read(request, to);
  parameters.checkEnd();
}

}  // namespace Ostra
