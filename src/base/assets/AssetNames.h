#pragma once

namespace Ostra {

// Assets that are loaded before the game begins. Packing checks that they exist.

inline constexpr const char* JsonDataNames[] = {"map_grid_01", "map_grid_show", "pve_Map2"};

inline constexpr const char* ScenePrefabNames[] = {"ArenaPutArea", "DefendRange", "Loading_small", "OutCityPutArea",
    "PaoPao", "RedHintView", "SceneSelector", "SwitchSceneAnim_Clouds", "SwitchSceneAnim_UseHeros", "ZhenxingArena",
    "ZhenxingPerforming", "Zhenxing_Internal", "BuildEditor/BuildEditStateFloor", "BuildEditor/BuildingAccessoryCtrl",
    "BuildEditor/BuildingAnimation", "BuildEditor/BuildingBuildCtrl", "BuildRuin/feixu_1_donghua",
    "BuildRuin/feixu_2_donghua", "BuildRuin/feixu_3_donghua"};

}  // namespace Ostra
