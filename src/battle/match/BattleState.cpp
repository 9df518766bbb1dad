#include "match/BattleState.h"

#include "core/KvEventManager.h"

namespace Ostra {

void BattleState::AddStrategyPoint(int32_t point, Ref<Object> from) {
  StrategyPoint = std::max(StrategyPoint + point, 0);
  KvEventManager::Inst().CallEvent("BattleSkill.RefreshStrategyPoint", {point, Handle(from)});
}

}  // namespace Ostra
