#pragma once

namespace Ostra {

// Assets that are loaded before the game begins.

inline constexpr const char* JsonDataNames[] = {"map_grid_01", "prologueData", "prologue_out", "pve_10002", "pve_10004",
    "pve_Map2", "pve_Map3", "pve_Map4", "pve_Map5", "pve_Map6", "pve_Map7", "pve_Map8", "pve_Map9", "pve_Map10",
    "pve_Map11", "pve_Map12", "pve_Map13", "pve_Map14", "pve_Map15", "pve_Map16"};

inline constexpr const char* ScenePrefabNames[] = {"AddHeroesIn_Pve", "AddHeroesIn_Pvp", "AIManager", "CheckBox",
    "DefendRange", "DuelTitleItem", "GameMapRoot", "Loading_small", "OutCityPutArea", "PaoPao", "RedHintView",
    "SceneHoldAreaPutHero", "SceneSelector", "SkillOperator", "SwitchSceneAnim_Clouds", "SwitchSceneAnim_UseHeros",
    "ZhenXing", "Zhenxing2", "ZhenxingArena", "ZhenxingBoss", "ZhenxingBoss_Enemy", "ZhenxingField_Enemy",
    "ZhenxingPerforming", "ZhenXing_Enemy", "Zhenxing_Enemy2", "Zhenxing_Internal", "BuildEditor/BuildArrow",
    "BuildEditor/BuildEditStateFloor", "BuildEditor/BuildingAccessoryCtrl", "BuildEditor/BuildingAnimation",
    "BuildEditor/BuildingBuildCtrl", "BuildRuin/feixu_1", "BuildRuin/feixu_1_donghua", "BuildRuin/feixu_2",
    "BuildRuin/feixu_2_chengwa_01", "BuildRuin/feixu_2_donghua", "BuildRuin/feixu_2_hunhe_01",
    "BuildRuin/feixu_2_jinshu_01", "BuildRuin/feixu_2_lanwa_01", "BuildRuin/feixu_2_lvwa_01",
    "BuildRuin/feixu_2_mutou_01", "BuildRuin/feixu_3", "BuildRuin/feixu_3_donghua", "BuildRuin/feixu_4",
    "BuildRuin/feixu_4_jinbing", "BuildRuin/feixu_4_lanwu", "BuildRuin/feixu_4_lvwa", "BuildRuin/feixu_4_zishuijing",
    "BuildRuin/feixu_5", "BuildRuin/feixu_5_chengwa"};

}  // namespace Ostra
