#include "field/StageCompletionWaiter.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "match/BattleData.h"
#include "match/BattleState.h"
#include "reflection/Type.h"

namespace Ostra::GameBattle {

void StageCompletionWaiter::complete(size_t part, bool isComplete) {
  parts_.at(part) = isComplete;
  if (std::ranges::count(parts_, false) > 0) return;
  EventHelper::Do(OnTiggerGuide_BattleEnd, BattleData::Instance().Defender->TargetPVEListID, battleState().BattleStar);
}

const MemberTable<StageCompletionWaiter> kStageCompletionWaiter = Members<&StageCompletionWaiter::Instance,
    &StageCompletionWaiter::IsCompleteRecoverMissionReward, &StageCompletionWaiter::IsCompleteRecoverMissionStairReward,
    &StageCompletionWaiter::IsCompleteConversation, &StageCompletionWaiter::OnTiggerGuide_BattleEnd>{};

}  // namespace Ostra::GameBattle
