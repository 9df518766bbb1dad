#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "reflection/NotNull.h"
#include "values/OrderedMap.h"

namespace Ostra {

class BuildingData;
struct SpellTableItem;

// A number of soldiers or spells of one type.
struct UserTroops {
  int64_t clan_user_id = 0;
  int32_t level = 1, num = 0, type = 0;
  std::string tid, Name;  // tid: id of the type of soldier or spell
  std::vector<vec2> UserTroopPosList;
  std::vector<const SpellTableItem*> staticSpells;
};

using UserTroopsByKind = OrderedMap<std::string, std::shared_ptr<UserTroops>>;

// A player's data in UserData. Only older screens of the script module use it.
struct UserInfo {
  UserTroopsByKind user_characters, user_spells, clan_characters, HeroDatas;
  int64_t UserGuid = 0, clans_id = 0, nLastRewardTime = -1;
  std::string user_name = "USER_NAME", clans_name, clans_symbol, self_clans_name, self_clans_symbol;
  int32_t clans_Identity = -1, clan_UserType = 0, clans_type = 0, complete_tutorial = 0, uid = 0, landNum = 0;
  int32_t exp_level = 1, exp_count = 0, town_hall_level = 1, laboratory_level = 0, matchRank = 0, PVEXunzhang = 0;
  int32_t CurGold = 0, CurOil = 0, CurIron = 0, CurDiamond = 0, maxGoldCount = 0, maxOilCount = 0, maxIronCount = 0;
  int32_t worker_count = 5, freeworker_count = 1, max_spells_count = 0, max_troops_count = 0;
  int32_t soldiers_accept_num = 0, soldiers_donate_num = 0, attackWon_num = 0, defendWon_num = 0, npc_stars = 0;
  int32_t shield_expire = 0, shield_1d_available_time = 0, shield_2d_available_time = 0, shield_7d_available_time = 0;
  int32_t reward_count = 0, currentReceiveReward = 255, currentReceiveRewardDay = 0;
  bool isdonate = false, isUnderAttack = false, bSyncMoney = true, bHaveBuyPYGood = true;
};

// Battle data of the first version of the game. The client no longer fills it in, but older screens of the script
// module may still use it.
struct LegacyBattleData {
  int64_t attac_uid = 0, attack_id = 0, npc_start_time = 0;
  float attack_pos_time = 0;
  int32_t attack_start_time = 0, attack_end_time = 0, attack_type = 0;
  int32_t npc_gold = 0, npc_oil = 0, npc_iron = 0, npc_max_Gold = 0, npc_max_oil = 0, npc_max_iron = 0;
  int32_t npc_is_destroy_town_hall = 0, npc_overall_damage = 0, npc_overall_level = 0, npc_shield_expire = 0;
  int32_t npc_reward_count = 0, npc_max_add_reward = 0, npc_max_dec_reward = 0, npc_sub_tid = 0;
};

// Data about the player and a battle, as the first version of the game stored it. The client now stores this data
// elsewhere, and updates only `AITarget` here. Older screens of the script module may still use this class.
class UserData : public Singleton<UserData>, public LegacyBattleData {
public:
  std::shared_ptr<UserInfo> userInfo = std::make_shared<UserInfo>();
  std::shared_ptr<UserInfo> attackUserInfo = std::make_shared<UserInfo>();
  std::shared_ptr<UserInfo> OtherUserInfo = std::make_shared<UserInfo>();

  // Buildings that were added after the map was loaded, by their GUIDs. Walls, tombs, obstacles and decorations are
  // missing.
  OrderedMap<int64_t, std::shared_ptr<BuildingData>> AITarget;
  UserTroopsByKind NpcTrooperList, NpcClanTrooperList;
  std::vector<std::shared_ptr<UserTroops>> attackCheckList, attackTroopsList, playbackarmyList;
  std::string npc_uid;

  int64_t lastLoadTime = 0, curRevengeMsgGUID = 0, curRevengeUserGUID = 0;
  int32_t tutorial_step = 0, lastNoviceTime = -1, nCurMissionId = 0, nMissionId = 0, NovicepackId = 0;
  int32_t alliance_castle_Level = 0, maxSkillPackageNumber = 0;
  bool init_attack_start = false, tutorial = false, MissionDone = false;
  float time_sacle = 1;
  int64_t time_difference = 0;  // milliseconds that current_millisecond is ahead of the device's clock

  int64_t current_millisecond() const;  // milliseconds since 1970, UTC
  int32_t current_time() const;         // seconds since 1970, UTC
  double current_time_d() const;        // like current_time, with milliseconds as a fraction
  int64_t getNewBuildingId() const { return current_millisecond(); }

  // The functions below look up the player's own soldiers and spells. `tid` is the id of their type; empty in
  // getCharactersCount: all types.
  int32_t getCharactersCount(const std::string& tid) const;
  int32_t getSpellsCount() const;
  int32_t getCharactersLevel(const std::string& tid) const;  // returns 1 if the player has no soldiers of this type
  int32_t getSpellsLevel(const std::string& tid) const;
  int32_t getTidLevel(const std::string& tid) const;  // level of a soldier or a spell

  void init_attack_data();  // clears the data of the last battle, and the list of the buildings on the ground

private:
  const UserInfo& info() const { return *NotNull(userInfo); }  // throws if a script has removed the data
};

}  // namespace Ostra
