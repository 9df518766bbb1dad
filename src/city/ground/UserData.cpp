#include "ground/UserData.h"

#include "buildings/BuildingData.h"
#include "ground/Ground.h"
#include "tables/SpellTableItem.h"

namespace Ostra {

namespace {

const UserTroops* troopsOf(const UserTroopsByKind& all, const std::string& tid) {
  const auto* const found = all.find(tid);
  return found ? found->get() : nullptr;
}

int32_t levelOf(const UserTroops* troops) { return troops ? troops->level : 1; }

}  // namespace

int64_t UserData::current_millisecond() const {
  const WallTime now = World::current().clock.now();
  return std::chrono::floor<std::chrono::milliseconds>(now.time_since_epoch()).count() + time_difference;
}
int32_t UserData::current_time() const { return static_cast<int32_t>(current_millisecond() / 1000); }
double UserData::current_time_d() const { return static_cast<double>(current_millisecond()) / 1000; }

int32_t UserData::getCharactersCount(const std::string& tid) const {
  int32_t count = 0;
  for (const auto& [key, troops] : info().user_characters)
    if (tid.empty() || troops->tid == tid) count += troops->num;
  return count;
}
int32_t UserData::getSpellsCount() const {
  int32_t count = 0;
  for (const auto& [key, troops] : info().user_spells) count += troops->num;
  return count;
}

int32_t UserData::getCharactersLevel(const std::string& tid) const {
  return levelOf(troopsOf(info().user_characters, tid));
}
int32_t UserData::getSpellsLevel(const std::string& tid) const { return levelOf(troopsOf(info().user_spells, tid)); }
int32_t UserData::getTidLevel(const std::string& tid) const {
  const UserTroops* const soldiers = troopsOf(info().user_characters, tid);
  const int32_t level = levelOf(soldiers ? soldiers : troopsOf(info().user_spells, tid));
  return level == 0 ? 1 : level;
}

void UserData::init_attack_data() {
  ground().BuildingList.clear();
  AITarget.clear();
  NpcTrooperList.clear();
  NpcClanTrooperList.clear();
  attackCheckList.clear();
  attackTroopsList.clear();
  static_cast<LegacyBattleData&>(*this) = {};
}

const MemberTable<UserTroops> kUserTroops = Members<&UserTroops::clan_user_id, &UserTroops::level, &UserTroops::num,
    &UserTroops::type, &UserTroops::tid, &UserTroops::Name, &UserTroops::UserTroopPosList, &UserTroops::staticSpells>{};
const MemberTable<UserInfo> kUserInfo =
    Members<&UserInfo::user_characters, &UserInfo::user_spells, &UserInfo::clan_characters, &UserInfo::HeroDatas,
        &UserInfo::UserGuid, &UserInfo::clans_id, &UserInfo::nLastRewardTime, &UserInfo::user_name,
        &UserInfo::clans_name, &UserInfo::clans_symbol, &UserInfo::self_clans_name, &UserInfo::self_clans_symbol,
        &UserInfo::clans_Identity, &UserInfo::clan_UserType, &UserInfo::clans_type, &UserInfo::complete_tutorial,
        &UserInfo::uid, &UserInfo::landNum, &UserInfo::exp_level, &UserInfo::exp_count, &UserInfo::town_hall_level,
        &UserInfo::laboratory_level, &UserInfo::matchRank, &UserInfo::PVEXunzhang, &UserInfo::CurGold,
        &UserInfo::CurOil, &UserInfo::CurIron, &UserInfo::CurDiamond, &UserInfo::maxGoldCount, &UserInfo::maxOilCount,
        &UserInfo::maxIronCount, &UserInfo::worker_count, &UserInfo::freeworker_count, &UserInfo::max_spells_count,
        &UserInfo::max_troops_count, &UserInfo::soldiers_accept_num, &UserInfo::soldiers_donate_num,
        &UserInfo::attackWon_num, &UserInfo::defendWon_num, &UserInfo::npc_stars, &UserInfo::shield_expire,
        &UserInfo::shield_1d_available_time, &UserInfo::shield_2d_available_time, &UserInfo::shield_7d_available_time,
        &UserInfo::reward_count, &UserInfo::currentReceiveReward, &UserInfo::currentReceiveRewardDay,
        &UserInfo::isdonate, &UserInfo::isUnderAttack, &UserInfo::bSyncMoney, &UserInfo::bHaveBuyPYGood>{};
const MemberTable<LegacyBattleData> kUserBattleData = Members<&LegacyBattleData::attac_uid,
    &LegacyBattleData::attack_id, &LegacyBattleData::npc_start_time, &LegacyBattleData::attack_pos_time,
    &LegacyBattleData::attack_start_time, &LegacyBattleData::attack_end_time, &LegacyBattleData::attack_type,
    &LegacyBattleData::npc_gold, &LegacyBattleData::npc_oil, &LegacyBattleData::npc_iron,
    &LegacyBattleData::npc_max_Gold, &LegacyBattleData::npc_max_oil, &LegacyBattleData::npc_max_iron,
    &LegacyBattleData::npc_is_destroy_town_hall, &LegacyBattleData::npc_overall_damage,
    &LegacyBattleData::npc_overall_level, &LegacyBattleData::npc_shield_expire, &LegacyBattleData::npc_reward_count,
    &LegacyBattleData::npc_max_add_reward, &LegacyBattleData::npc_max_dec_reward, &LegacyBattleData::npc_sub_tid>{};
const MemberTable<UserData, LegacyBattleData> kUserData = Members<&UserData::Instance, &UserData::userInfo,
    &UserData::attackUserInfo, &UserData::OtherUserInfo, &UserData::AITarget, &UserData::NpcTrooperList,
    &UserData::NpcClanTrooperList, &UserData::attackCheckList, &UserData::attackTroopsList, &UserData::playbackarmyList,
    &UserData::npc_uid, &UserData::lastLoadTime, &UserData::curRevengeMsgGUID, &UserData::curRevengeUserGUID,
    &UserData::tutorial_step, &UserData::lastNoviceTime, &UserData::nCurMissionId, &UserData::nMissionId,
    &UserData::NovicepackId, &UserData::alliance_castle_Level, &UserData::maxSkillPackageNumber,
    &UserData::init_attack_start, &UserData::tutorial, &UserData::MissionDone, &UserData::time_sacle,
    &UserData::time_difference, &UserData::current_millisecond, &UserData::current_time, &UserData::current_time_d,
    &UserData::getNewBuildingId, &UserData::getCharactersCount, &UserData::getSpellsCount,
    &UserData::getCharactersLevel, &UserData::getSpellsLevel, &UserData::getTidLevel, &UserData::init_attack_data>{};

}  // namespace Ostra
