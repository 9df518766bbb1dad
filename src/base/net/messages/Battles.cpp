#include "net/messages/Battles.h"

#include "reflection/Type.h"

namespace Ostra {

const MemberTable<C2S_Battle_Begin> kC2S_Battle_Begin = Members<&C2S_Battle_Begin::scene, &C2S_Battle_Begin::against>{};
const MemberTable<C2S_Search_opponents> kC2S_Search_opponents =
    Members<&C2S_Search_opponents::ignored, &C2S_Search_opponents::direction>{};
const MemberTable<C2S_Revenge> kC2S_Revenge =
    Members<&C2S_Revenge::raidVOId, &C2S_Revenge::forceFlag, &C2S_Revenge::costGem>{};
const MemberTable<C2S_Sneak_Raid> kC2S_Sneak_Raid = Members<&C2S_Sneak_Raid::listID>{};
const MemberTable<C2S_Battle_Log> kC2S_Battle_Log = Members<&C2S_Battle_Log::state, &C2S_Battle_Log::log>{};
const MemberTable<C2S_Battle_Use_Drug> kC2S_Battle_Use_Drug = Members<&C2S_Battle_Use_Drug::item>{};
const MemberTable<C2S_BattleCityPvp_Result> kC2S_BattleCityPvp_Result = Members<&C2S_BattleCityPvp_Result::star>{};
const MemberTable<C2S_UserBattle_Attack_Result> kC2S_UserBattle_Attack_Result =
    Members<&C2S_UserBattle_Attack_Result::star>{};
const MemberTable<C2S_Expedition_Attack_Result> kC2S_Expedition_Attack_Result =
    Members<&C2S_Expedition_Attack_Result::star>{};
const MemberTable<C2S_PVE_Level_InitUnit> kC2S_PVE_Level_InitUnit = Members<&C2S_PVE_Level_InitUnit::listID>{};
const MemberTable<C2S_PVE_Level_Result> kC2S_PVE_Level_Result =
    Members<&C2S_PVE_Level_Result::star, &C2S_PVE_Level_Result::battleLoss, &C2S_PVE_Level_Result::gold,
        &C2S_PVE_Level_Result::food, &C2S_PVE_Level_Result::spells>{};
const MemberTable<C2S_PVE_Init> kC2S_PVE_Init = Members<&C2S_PVE_Init::listID>{};
const MemberTable<C2S_PVE_Result> kC2S_PVE_Result = Members<&C2S_PVE_Result::star>{};
const MemberTable<C2S_Majia_PVE_Result> kC2S_Majia_PVE_Result = Members<&C2S_Majia_PVE_Result::listID>{};
const MemberTable<C2S_PVE_Event_Init> kC2S_PVE_Event_Init = Members<&C2S_PVE_Event_Init::listID>{};
const MemberTable<C2S_PVE_Event_Result> kC2S_PVE_Event_Result = Members<&C2S_PVE_Event_Result::star>{};
const MemberTable<C2S_ClimbingTower_Init> kC2S_ClimbingTower_Init = Members<&C2S_ClimbingTower_Init::stageId>{};
const MemberTable<C2S_ClimbingTower_Result> kC2S_ClimbingTower_Result = Members<&C2S_ClimbingTower_Result::star>{};
const MemberTable<C2S_Affair_Init> kC2S_Affair_Init = Members<&C2S_Affair_Init::index, &C2S_Affair_Init::stageId>{};
const MemberTable<C2S_Affair_Result> kC2S_Affair_Result = Members<&C2S_Affair_Result::star>{};
const MemberTable<C2S_Affair_Reward> kC2S_Affair_Reward =
    Members<&C2S_Affair_Reward::event, &C2S_Affair_Reward::stage>{};
const MemberTable<C2S_Explore_Event_Start> kC2S_Explore_Event_Start =
    Members<&C2S_Explore_Event_Start::uuid, &C2S_Explore_Event_Start::event>{};
const MemberTable<C2S_Explore_Event_End> kC2S_Explore_Event_End = Members<&C2S_Explore_Event_End::id,
    &C2S_Explore_Event_End::uuid, &C2S_Explore_Event_End::star, &C2S_Explore_Event_End::result>{};
const MemberTable<C2S_Explore_Stage_Log> kC2S_Explore_Stage_Log = Members<&C2S_Explore_Stage_Log::type,
    &C2S_Explore_Stage_Log::star, &C2S_Explore_Stage_Log::gold, &C2S_Explore_Stage_Log::food,
    &C2S_Explore_Stage_Log::spells, &C2S_Explore_Stage_Log::killedBuildings, &C2S_Explore_Stage_Log::killedUnits,
    &C2S_Explore_Stage_Log::killedTownHalls, &C2S_Explore_Stage_Log::destroyRate>{};
const MemberTable<C2S_Arena_Battle_Result> kC2S_Arena_Battle_Result =
    Members<&C2S_Arena_Battle_Result::opponent, &C2S_Arena_Battle_Result::star>{};
const MemberTable<C2S_ArenaRank_Get_Info> kC2S_ArenaRank_Get_Info = {};
const MemberTable<C2S_ArenaRank_Set_Lineup::Place> kC2S_ArenaRank_Set_Lineup_Place =
    Members<&C2S_ArenaRank_Set_Lineup::Place::heroId, &C2S_ArenaRank_Set_Lineup::Place::index>{};
const MemberTable<C2S_ArenaRank_Set_Lineup> kC2S_ArenaRank_Set_Lineup = Members<&C2S_ArenaRank_Set_Lineup::heroes>{};
const MemberTable<C2S_ArenaRank_Battle_Result> kC2S_ArenaRank_Battle_Result =
    Members<&C2S_ArenaRank_Battle_Result::star>{};
const MemberTable<C2S_ArenaRank_Buy> kC2S_ArenaRank_Buy = {};

}  // namespace Ostra

namespace Ostra::KvLib {

using enum GameSceneType;
const EnumTable<GameSceneType> kGameSceneType =
    Members<None, GameStartScene, LoginScene, PlayerScene, InternalScene, MapGridEditScene, PveEditor, ClanScene,
        EditScene, Arena, PerformingScene, PlunderScene, PlunderRecordScene, CityBattleScene, ExpeditionScene,
        DuelBattleScene, PlunderMonsterScene, PveScene, WorldMapStagePveScene, MissionEventStagePveScene,
        ZivozideThreeArmyPveScene, EventStagePevScene, MajiaPveScene, LegionBattleScene, GuideBattleScene>{};

}  // namespace Ostra::KvLib
