#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/messages/GameSceneType.h"

// Messages about the start and result of battles. `star` is the number of stars that the player won.

namespace Ostra {

// Starts a battle in a mode that has no start message of its own, such as the arena. The reply contains the opponent.
// For a camp of computer opponents the reply is null, because the client's tables contain the camp.
struct C2S_Battle_Begin {
  KvLib::GameSceneType scene = {};
  // The opponent: a player's id, or the id of a camp in the table PlunderStage. In the drill and the expedition, the
  // server selects the opponent.
  std::string against;
};

// --- Other players.

struct C2S_Search_opponents {  // the reply is an opponent, a camp with its "stageCodename", or null
  std::string ignored = "0";   // ids of players that were already shown, separated by commas; "0": none
  // 0: searches players with any honour and prefers similar honour. 1 and -1: searches the next higher or lower section
  // of honour, a row of the table Match.
  int32_t direction = 0;
};
struct C2S_Revenge {
  std::string raidVOId;  // id of the report about the attack
  int32_t forceFlag = 0;
  int32_t costGem = 0;
};
struct C2S_Sneak_Raid {
  std::string listID;  // id of the item that the surprise attack uses up
};
struct C2S_Battle_Log {  // sent several times per battle; only the last log gets a reply, the battle's result
  int32_t state = 0;
  std::string log;  // the course of the battle as JSON: see BattleLog.h
};
struct C2S_Battle_Use_Drug {
  std::string item;  // key of the item in the table `globals`
};
struct C2S_BattleCityPvp_Result {
  int32_t star = 0;
};
struct C2S_UserBattle_Attack_Result {
  int32_t star = 0;
};
struct C2S_Expedition_Attack_Result {
  int32_t star = 0;
};

// --- Stages. `listID` and `stageId` are ids of rows. Each group of stages has its own table.

struct C2S_PVE_Level_InitUnit {
  std::string listID;
};
struct C2S_PVE_Level_Result {
  int32_t star = 0;
  int32_t battleLoss = 0;  // number of the player's heroes and soldiers that have died
  int32_t gold = 0;
  int32_t food = 0;
  int32_t spells = 0;
};
struct C2S_PVE_Init {
  std::string listID;
};
struct C2S_PVE_Result {  // the reply contains the rewards: "Stage", "MissionReward", "MissionStairReward"
  int32_t star = 0;
};
struct C2S_Majia_PVE_Result {  // reports a victory in the edition for reviewers of app stores
  std::string listID;
};
struct C2S_PVE_Event_Init {  // a stage of the table StageEvent
  std::string listID;
};
struct C2S_PVE_Event_Result {
  int32_t star = 0;
};
struct C2S_ClimbingTower_Init {
  std::string stageId;
};
struct C2S_ClimbingTower_Result {
  int32_t star = 0;
};
struct C2S_Affair_Init {  // a stage of the town hall's military affairs, which change each week
  int32_t index = 0;
  std::string stageId;
};
struct C2S_Affair_Result {
  int32_t star = 0;
};
struct C2S_Affair_Reward {  // collects the reward of a passed stage; possible once
  std::string event, stage;
};
struct C2S_Explore_Event_Start {  // starts one of the day's found levels
  std::string uuid, event;
};
struct C2S_Explore_Event_End {
  std::string id, uuid;
  int32_t star = 0;
  int32_t result = 0;
};
struct C2S_Explore_Stage_Log {  // sent several times per battle; only the last log gets a reply, with the loot
  int32_t type = 0;
  int32_t star = 0;
  int32_t gold = 0, food = 0;
  int32_t spells = 0;
  int32_t killedBuildings = 0, killedUnits = 0, killedTownHalls = 0;
  int32_t destroyRate = 0;
};

// --- The arena.

struct C2S_Arena_Battle_Result {  // the reply is the player's rank
  int64_t opponent = 0;
  int32_t star = 0;
};

// --- The weekly drill.

struct C2S_ArenaRank_Get_Info {};
struct C2S_ArenaRank_Set_Lineup {
  struct Place {
    int64_t heroId = 0;
    int32_t index = 0;
  };
  std::vector<Place> heroes;
};
struct C2S_ArenaRank_Battle_Result {
  int32_t star = 0;
};
struct C2S_ArenaRank_Buy {};  // buys another attempt for today

}  // namespace Ostra
