#include "heroes/HeroPosHelper.h"

#include "heroes/LineupData.h"
#include "state/PlayerData.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"

namespace Ostra {

int32_t HeroPosHelper::GetUnlockPosCount() {
  const Feat_levelTableItem* const row = GameData::PlayerData::Instance().FeatModel().PlayerFeatLevelTableItem;
  return row ? row->AttackHeroNum : 0;
}

int32_t HeroPosHelper::GetLockFeatLevel(int32_t count) {
  for (const Feat_levelTableItem& row : ExcelData::GetFeat_levelDic())
    if (row.AttackHeroNum == count) return row.ListID.number().value_or(0);
  return 0;
}

bool HeroPosHelper::GetCoudUsePos(int32_t pos) {
  return GameData::LineupData::Instance().IsInLineupByAttackIndex(BattleLineupType::Attack, pos) ||
         GameData::PlayerData::Instance().FeatLevel() >= GetLockFeatLevel(pos);
}

const MemberTable<HeroPosHelper> kHeroPosHelper = Members<&HeroPosHelper::HeroCount, &HeroPosHelper::GetUnlockPosCount,
    &HeroPosHelper::GetLockFeatLevel, &HeroPosHelper::GetCoudUsePos>{};

}  // namespace Ostra
