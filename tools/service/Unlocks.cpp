#include "Unlocks.h"

#include <unordered_map>
#include <vector>

#include "net/messages/Battles.h"
#include "net/messages/City.h"
#include "net/messages/Clans.h"
#include "net/messages/Heroes.h"
#include "net/messages/MessageTable.h"

namespace Ostra {

namespace {

template <class... Requests>
std::vector<std::string_view> messages() {
  return {messageOf(typeOf<Requests>()).type...};
}

struct UnlockableFunction {
  std::string_view listId;
  std::vector<std::string_view> messages;
};

std::vector<UnlockableFunction> allFunctions() {
  return {
      {"Button_clan", messages<C2S_Clan_Found>()},
      {"Button_tianfu", messages<C2S_USEREXINFO_TALENT_LIGNTEN>()},
      {"Button_goverment", messages<C2S_USEREXINFO_REWARD_GET>()},
      {"Button_faling", messages<C2S_USEREXINFO_LAW_USE>()},
      {"Button_xuanshang", messages<C2S_Random_Task_RefResh, C2S_Access_Random_Taske, C2S_Give_Up_Random_Task,
                               C2S_Random_Task_Add, C2S_Random_Task_Finish, C2S_Random_Task_Reward_Receive>()},
      {"Build_xianji", messages<C2S_Trainhero_Train_Hero_Resolve>()},
      {"Build_unit_jinhua", messages<C2S_Unit_Evolution>()},
      {"Build_shenmishangdian", messages<C2S_MysteryShop_Refresh_Free, C2S_MysteryShop_Refresh_Fee>()},
      {"Button_lueduo", messages<C2S_Search_opponents, C2S_Explore_Event_Start>()},
      {"Map_Affairs", messages<C2S_Affair_Init, C2S_Affair_Reward>()},
      {"Map_Events", messages<C2S_PVE_Event_Init>()},
      {"Map_Tower", messages<C2S_ClimbingTower_Init>()},
      {"Map_Drill", messages<C2S_ArenaRank_Get_Info, C2S_ArenaRank_Set_Lineup, C2S_ArenaRank_Buy>()},
  };
}

}  // namespace

std::string_view functionOf(std::string_view message) {
  static const auto byMessage = [] {
    std::unordered_map<std::string_view, std::string_view> found;
    for (const UnlockableFunction& function : allFunctions())
      for (const std::string_view each : function.messages) found.emplace(each, function.listId);
    return found;
  }();
  const auto found = byMessage.find(message);
  return found == byMessage.end() ? std::string_view() : found->second;
}

}  // namespace Ostra
