#include "net/messages/Battles.h"

#include "values/Type.h"

namespace Ostra {

const Described<C2S_Battle_Begin> kC2S_Battle_Begin = {
    {"scene", &C2S_Battle_Begin::scene},
    {"against", &C2S_Battle_Begin::against},
};
const Described<C2S_Search_opponents> kC2S_Search_opponents = {
    {"ignored", &C2S_Search_opponents::ignored},
    {"direction", &C2S_Search_opponents::direction},
};
const Described<C2S_Revenge> kC2S_Revenge = {
    {"raidVOId", &C2S_Revenge::raidVOId},
    {"forceFlag", &C2S_Revenge::forceFlag},
    {"costGem", &C2S_Revenge::costGem},
};
const Described<C2S_Sneak_Raid> kC2S_Sneak_Raid = {{"listID", &C2S_Sneak_Raid::listID}};
const Described<C2S_Battle_Log> kC2S_Battle_Log = {{"state", &C2S_Battle_Log::state}, {"log", &C2S_Battle_Log::log}};
const Described<C2S_Battle_Use_Drug> kC2S_Battle_Use_Drug = {{"item", &C2S_Battle_Use_Drug::item}};
const Described<C2S_BattleCityPvp_Result> kC2S_BattleCityPvp_Result = {{"star", &C2S_BattleCityPvp_Result::star}};
const Described<C2S_UserBattle_Attack_Result> kC2S_UserBattle_Attack_Result = {
    {"star", &C2S_UserBattle_Attack_Result::star},
};
const Described<C2S_Expedition_Attack_Result> kC2S_Expedition_Attack_Result = {
    {"star", &C2S_Expedition_Attack_Result::star},
};
const Described<C2S_PVE_Level_InitUnit> kC2S_PVE_Level_InitUnit = {{"listID", &C2S_PVE_Level_InitUnit::listID}};
const Described<C2S_PVE_Level_Result> kC2S_PVE_Level_Result = {
    {"star", &C2S_PVE_Level_Result::star},
    {"battleLoss", &C2S_PVE_Level_Result::battleLoss},
    {"gold", &C2S_PVE_Level_Result::gold},
    {"food", &C2S_PVE_Level_Result::food},
    {"spells", &C2S_PVE_Level_Result::spells},
};
const Described<C2S_PVE_Init> kC2S_PVE_Init = {{"listID", &C2S_PVE_Init::listID}};
const Described<C2S_PVE_Result> kC2S_PVE_Result = {{"star", &C2S_PVE_Result::star}};
const Described<C2S_Majia_PVE_Result> kC2S_Majia_PVE_Result = {{"listID", &C2S_Majia_PVE_Result::listID}};
const Described<C2S_PVE_Event_Init> kC2S_PVE_Event_Init = {{"listID", &C2S_PVE_Event_Init::listID}};
const Described<C2S_PVE_Event_Result> kC2S_PVE_Event_Result = {{"star", &C2S_PVE_Event_Result::star}};
const Described<C2S_ClimbingTower_Init> kC2S_ClimbingTower_Init = {{"stageId", &C2S_ClimbingTower_Init::stageId}};
const Described<C2S_ClimbingTower_Result> kC2S_ClimbingTower_Result = {{"star", &C2S_ClimbingTower_Result::star}};
const Described<C2S_Affair_Init> kC2S_Affair_Init = {
    {"index", &C2S_Affair_Init::index},
    {"stageId", &C2S_Affair_Init::stageId},
};
const Described<C2S_Affair_Result> kC2S_Affair_Result = {{"star", &C2S_Affair_Result::star}};
const Described<C2S_Affair_Reward> kC2S_Affair_Reward = {
    {"event", &C2S_Affair_Reward::event},
    {"stage", &C2S_Affair_Reward::stage},
};
const Described<C2S_Explore_Event_Start> kC2S_Explore_Event_Start = {
    {"uuid", &C2S_Explore_Event_Start::uuid},
    {"event", &C2S_Explore_Event_Start::event},
};
const Described<C2S_Explore_Event_End> kC2S_Explore_Event_End = {
    {"id", &C2S_Explore_Event_End::id},
    {"uuid", &C2S_Explore_Event_End::uuid},
    {"star", &C2S_Explore_Event_End::star},
    {"result", &C2S_Explore_Event_End::result},
};
const Described<C2S_Explore_Stage_Log> kC2S_Explore_Stage_Log = {
    {"type", &C2S_Explore_Stage_Log::type},
    {"star", &C2S_Explore_Stage_Log::star},
    {"gold", &C2S_Explore_Stage_Log::gold},
    {"food", &C2S_Explore_Stage_Log::food},
    {"spells", &C2S_Explore_Stage_Log::spells},
    {"killedBuildings", &C2S_Explore_Stage_Log::killedBuildings},
    {"killedUnits", &C2S_Explore_Stage_Log::killedUnits},
    {"killedTownHalls", &C2S_Explore_Stage_Log::killedTownHalls},
    {"destroyRate", &C2S_Explore_Stage_Log::destroyRate},
};
const Described<C2S_Arena_Battle_Result> kC2S_Arena_Battle_Result = {
    {"opponent", &C2S_Arena_Battle_Result::opponent},
    {"star", &C2S_Arena_Battle_Result::star},
};
const Described<C2S_ArenaRank_Get_Info> kC2S_ArenaRank_Get_Info = {};
const Described<C2S_ArenaRank_Set_Lineup::Place> kC2S_ArenaRank_Set_Lineup_Place = {
    {"heroId", &C2S_ArenaRank_Set_Lineup::Place::heroId},
    {"index", &C2S_ArenaRank_Set_Lineup::Place::index},
};
const Described<C2S_ArenaRank_Set_Lineup> kC2S_ArenaRank_Set_Lineup = {{"heroes", &C2S_ArenaRank_Set_Lineup::heroes}};
const Described<C2S_ArenaRank_Battle_Result> kC2S_ArenaRank_Battle_Result = {
    {"star", &C2S_ArenaRank_Battle_Result::star},
};

}  // namespace Ostra
