#include "field/StageEpilogue.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "match/BattleData.h"
#include "match/BattleState.h"
#include "reflection/Type.h"

namespace Ostra::GameBattle {

void StageEpilogue::complete(size_t part, bool isComplete) {
  parts_.at(part) = isComplete;
  if (std::ranges::count(parts_, false) > 0) return;
  EventHelper::Do(OnTiggerGuide_BattleEnd, BattleData::Instance().Defender->TargetPVEListID, battleState().BattleStar);
}

const Described<StageEpilogue> kStageEpilogue = Members<&StageEpilogue::Instance,
    &StageEpilogue::IsCompleteRecoverMissionReward, &StageEpilogue::IsCompleteRecoverMissionStairReward,
    &StageEpilogue::IsCompleteConversation, &StageEpilogue::OnTiggerGuide_BattleEnd>{};

}  // namespace Ostra::GameBattle
