#include "ground/Gates.h"

#include <algorithm>

#include "core/Session.h"
#include "ground/BuildingLookup.h"
#include "state/BattleHooks.h"

namespace Ostra {

bool Gates::IsCanPutAllLayer1() { return ground().is_can_put_all_layer_1 || !ground().is_has_gate || IsGateBrake(); }

bool Gates::IsGateBrake() {
  const auto gate = BuildingLookup::GetBuildingByTid(BuildTID::GATE);
  return gate && gate->RecoverEndTime >= session().serverNow();
}

Ref<Object> Gates::GetGateWall(int32_t x, int32_t y) {
  const vec3 center = ground().MapCenter->transform.position();
  const auto segments = GateWallGroup() ? GateWallGroup()->gateWall : std::vector<Ref<Object>>();
  for (size_t i = 0; i < segments.size(); ++i) {
    const vec3 offset = segments[i]->transform.position() - center - vec3(x, 0, y);
    if (std::abs(offset.x) > 3 || std::abs(offset.z) > 3) continue;
    battleHooks().fightGateWall(segments[i]);
    if (i < std::size(ground().tempGate)) ground().tempGate[i] = 1;
    return segments[i]->parent();
  }
  Log::error("Not find the GateWall{},{}", x, y);
  return {};
}

void Gates::SetGateWallUnlockState(int32_t state) {
  ground().gateWallUnlockState = std::min(ground().gateWallUnlockState, state);
}

void Gates::CleanStaticData() {
  Ground& ground = Ostra::ground();
  ground.gateRuin_group = nullptr;
  ground.chengmen_group = nullptr;
  if (ground.gateWall_group) destroy(ground.gateWall_group);
  ground.gateWall_group = nullptr;
  ground.gateWallUnlockState = GATE_WALL_UNLOCK_STATE_LEVEL_All;
  ground.is_has_gate = false;
  ground.is_can_put_all_layer_1 = false;
}

const MemberTable<ICityGate> kICityGate =
    Members<&ICityGate::GetGatePos, &ICityGate::IsGateBreak, &ICityGate::Is_skip, &ICityGate::SetShowSkipUI>{};
const MemberTable<IGateWall> kIGateWall = Members<&IGateWall::gateWall>{};

}  // namespace Ostra
