#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "values/Json.h"

// Requests about heroes, soldiers, their equipment and the player's official rank.

namespace Ostra {

// The reply to a request that can fail by chance.
struct UpgradeResult {
  static constexpr int32_t kWorked = 1, kFailed = -1;
  int32_t state = 0;
};

// --- Lineups. `lineup` is 1 for the attack, 2 for the defence and 4 for the arena.

struct C2S_Hanger_Add_Lineup {
  int32_t lineup = 0;
  int64_t heroId = 0;
  int32_t x = 0, y = 0;
  int32_t attackIndex = 0;
};
struct C2S_Hanger_Update_Lineup {  // replaces a hero by one from outside the lineup
  int32_t lineup = 0;
  int64_t upHeroId = 0, downHeroId = 0;  // the hero that enters the lineup, and the one that leaves it
  int32_t x = 0, y = 0;
  int32_t attackIndex = 0;
};
struct C2S_Hanger_Replace_Lineup {  // swaps two heroes of the lineup
  int32_t lineup = 0;
  int64_t heroId = 0;
  int32_t otherLineup = 0;   // always equals `lineup`
  int64_t otherHeroId = -1;  // -1: the hero moves to a free place
  int32_t x = 0, y = 0;
  int32_t attackIndex = 0;
};
struct C2S_Hanger_Remove_Lineup {  // removes a hero from a lineup
  int32_t lineup = 0;
  int64_t heroId = 0;
};
struct C2S_Hanger_OneClick_Lineup {};  // lines up the strongest heroes for the attack; the reply contains all lineups
struct C2S_Hanger_Use_Spell {          // sets a tactic for the attack
  int32_t place = 0;                   // slot of the tactic, from 0
  std::string codeName;                // name of the tactic; empty: removes the tactic at `place`
};

// --- A hero's soldiers and equipment.

struct C2S_Hanger_Add_Unit {
  struct Soldier {
    int32_t slot = 0;
    int64_t soldierId = 0;
  };
  int64_t heroId = 0;
  std::vector<Soldier> soldiers;
};
struct C2S_Hanger_Update_Unit {
  int64_t heroId = 0;
  int32_t slot = 0;
  int64_t soldierId = 0;
};
struct C2S_Hanger_Remove_Unit {
  int64_t heroId = 0;
  int64_t soldierId = 0;
};
struct C2S_Hanger_Add_Equipment {
  int64_t heroId = 0;
  int32_t slot = 0;
  int64_t equipmentId = 0;
};
struct C2S_Hanger_Update_Equipment {
  int64_t heroId = 0;
  int32_t slot = 0;
  int64_t equipmentId = 0;
};
struct C2S_Hanger_Remove_Equipment {
  int64_t heroId = 0;
  int64_t equipmentId = 0;
};
struct C2S_Forge_Equipment_Upgrade {
  int64_t equipmentId = 0;
  int32_t levels = 1;
};
struct C2S_Forge_Equipment_Advanced {  // adds a star if it succeeds
  int64_t equipmentId = 0;
};
struct C2S_Forge_Equipment_Speciality_Refresh {  // the reply contains all special stats of the piece
  int64_t equipmentId = 0;
};
struct C2S_Forge_Equipment_Speciality_Lock {  // a locked stat is kept when the others are rerolled
  int64_t equipmentId = 0;
  int32_t specialityId = 0;
  int32_t isLocked = 0;
};

// --- The tavern, and upgrades of heroes.

enum class HeroRecruitKind : int32_t { Normal, Large, Preferential, Soul };

struct C2S_Trainhero_Train_Hero {  // recruits a hero; the reply contains the new hero
  HeroRecruitKind kind = {};
  int32_t isFree = 0;  // 1: uses the free recruit
};
struct C2S_Trainhero_Train_Hero_10 {
  HeroRecruitKind kind = {};
};
struct C2S_Trainhero_Train_Hero_Upgrade {
  int64_t heroId = 0;
  int32_t levels = 1;
};
struct C2S_Trainhero_Train_Hero_Advanced {  // adds a star
  int64_t heroId = 0;
};
struct C2S_Trainhero_Train_Hero_Tupo {  // adds a breakthrough
  int64_t heroId = 0;
};
struct C2S_Trainhero_Train_Hero_Lock {
  int64_t heroId = 0;
  int32_t isLocked = 0;
};
struct C2S_Trainhero_Train_Hero_Rebirth {  // resets a part of a hero's progress; the reply contains the refund
  int64_t heroId = 0;
  int32_t kind = 0;  // the progress that the hero loses, a HeroRebirthType
};
struct C2S_Trainhero_Train_Hero_Awaken {  // awakens a hero, which makes it stronger
  int64_t heroId = 0;
  int32_t levels = 0;  // number of awakening levels to add
};
struct C2S_Trainhero_Train_Hero_Resolve {  // dismisses a hero; the reply contains the refund
  int64_t heroId = 0;
};
struct C2S_Trainhero_Train_Hero_Upgrade_Majia {  // raises a hero's level in the edition for reviewers; the reply is 1
  int64_t heroId = 0;
  int32_t levels = 1;
};
struct C2S_Hero_Mastery_Upgrade {
  int64_t heroId = 0;
  std::string masteryKey;  // id of the mastery
  std::string type;        // the price, a number of rules::MasteryPrice: "1", "2" or "3"
  int32_t num = 0;         // number of levels to add
};
struct C2S_Hero_FosterSlot_Lignten {  // buys one of the five bonuses of the hero's foster level
  int64_t heroId = 0;
  std::string slot;  // "1" to "5"
};
struct C2S_Hero_FosterStair_Upgrade {
  int64_t heroId = 0;
};
struct C2S_Hero_Potential_Refresh {  // the reply contains random points per stat, e.g. "MaxHP": 2
  int64_t heroId = 0;
};
struct C2S_Hero_Potential_UseOrNot {  // accepts or discards the points of the last C2S_Hero_Potential_Refresh
  int64_t heroId = 0;
  int32_t isUsed = 0;
};

// --- Soldiers.

struct C2S_Unit_Draft {
  std::string listID;  // id of the kind of draft
};
struct C2S_Unit_Draft_Reward {};  // the reply contains the new soldiers
struct C2S_Unit_Upgrade {
  int64_t soldierId = 0;
  int32_t levels = 1;
};
struct C2S_Unit_Evolution {  // merges soldiers into a better one; the reply contains it
  std::vector<int64_t> soldierIds;
};
struct C2S_Unit_Speciality_Refresh {  // rerolls a soldier's speciality; the reply contains the new one
  int64_t soldierId = 0;
};

// --- Official ranks.

struct C2S_USEREXINFO_UPGRADE {};   // promotes the player to the next rank; the reply contains its reward
struct C2S_USEREXINFO_REWARD_GET {  // answers the question that the people ask the player
  std::string select_index;
};
struct QuestionRewards {
  Json answer1Req, answer2Req;  // rewards for the two possible answers to the next question
  Json req;                     // the reward for the answer that the player has just given
};
struct C2S_USEREXINFO_REWARD {  // chooses one of the four rewards of an official rank
  std::string index;            // number of the official rank
  std::string select_index;     // number of the chosen reward, from 1
};
struct C2S_USEREXINFO_TALENT_LIGNTEN {  // upgrades a talent
  std::string name;
  std::string level;  // level of the talent after the upgrade
};
struct C2S_USEREXINFO_LAW_USE {  // activates a law, which is a temporary bonus
  std::string law_name;
};

// --- The player's armour.

struct C2S_UserEquipment_Part_Level_Up {
  std::string key;    // slot: "1" head, "2" body, "3" hands, "4" feet
  int32_t level = 0;  // level of the slot after the upgrade
};
struct C2S_UserEquipment_Part_Advance_Up {
  std::string key;
  int32_t advanceCount = 0;  // number of the slot's stars after the upgrade
};
struct C2S_UserEquipment_Armor_Add {
  std::string key;
  int64_t guid = 0;
};
struct C2S_UserEquipment_Armor_Update {
  std::string key;
  int64_t guid = 0, newGuid = 0;
};
struct C2S_UserEquipment_Armor_Remove {
  std::string key;
  int64_t guid = 0;
};
struct C2S_UserEquipment_Armor_Fragment {  // makes a piece of armour from its fragments
  std::string armorListID;
};
struct CraftedArmorId {
  int64_t instanceId = 0;
};
struct C2S_UserEquipment_Armor_Decompose {
  std::vector<int64_t> guids;
};

// --- The artefact on its altar.

struct C2S_Shenqi_Upgrade {};  // raises its level by one if it succeeds; the reply is an UpgradeResult

// --- Research of tactics.

struct C2S_Upgrade_Spell_Start {
  std::string codeName;
};
struct C2S_Upgrade_Spell_Complete {
  std::string codeName;
};
struct C2S_Upgrade_Spell_Complete_Gem {
  int32_t gems = 0;
};
struct C2S_Upgrade_Spell_Give_Up {
  std::string codeName;
};

}  // namespace Ostra
