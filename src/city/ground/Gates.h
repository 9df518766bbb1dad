#pragma once

#include "ground/Ground.h"

namespace Ostra {

// The city gate of the scene, its ruin, and the walls between the terraces. The state of the gate decides where
// attackers can deploy troops.
struct Gates {
  // Values of GetGateWallUnlockState. LEVEL_0: only the lowest terrace is unlocked. LEVEL_All: no terrace is locked.
  static constexpr int32_t GATE_WALL_UNLOCK_STATE_LEVEL_0 = 1, GATE_WALL_UNLOCK_STATE_LEVEL_1 = 2,
                           GATE_WALL_UNLOCK_STATE_LEVEL_2 = 3, GATE_WALL_UNLOCK_STATE_LEVEL_All = 4;

  static Ref<ICityGate> ChengmenGroup() { return ground().chengmen_group; }
  static void ChengmenGroup(Ref<ICityGate> group) { ground().chengmen_group = group; }
  static Ref<Component> GateRuinGroup() { return ground().gateRuin_group; }
  static void GateRuinGroup(Ref<Component> group) { ground().gateRuin_group = group; }
  static Ref<IGateWall> GateWallGroup() { return ground().gateWall_group; }
  static void GateWallGroup(Ref<IGateWall> group) { ground().gateWall_group = group; }
  // Makes the wall segment near cell (x, y) attackable and returns its building. If there is no segment, logs that and
  // returns null.
  static Ref<Object> GetGateWall(int32_t x, int32_t y);
  // Limits the number of unlocked terraces to `state`.
  static void SetGateWallUnlockState(int32_t state);
  static int32_t GetGateWallUnlockState() { return ground().gateWallUnlockState; }
  static void OpenGate() {}  // does nothing

  static bool IsHasGate() { return ground().is_has_gate; }
  static void IsHasGate(bool value) { ground().is_has_gate = value; }
  static bool IsCanPutAllLayer1();  // troops can be deployed on all free cells of the lowest terrace
  static void IsCanPutAllLayer1(bool value) { ground().is_can_put_all_layer_1 = value; }
  static bool IsGateBrake();  // the gate of the displayed city is being repaired

  static void CleanStaticData();  // clears all data of the gate, and destroys the GateWall component
};

}  // namespace Ostra
