#include "modes/PveData.h"

#include <algorithm>

#include "account/CommonMessageHandle.h"
#include "match/BattleData.h"
#include "reflection/Type.h"
#include "state/JsonNeeds.h"
#include "state/PlayerDataReset.h"
#include "tables/ExcelData.h"
#include "tables/PVE_LEVELTableItem.h"

namespace Ostra {

const PlayerDataReset kLevels = PlayerDataReset::of<PveData>();

void PveData::InitPveMapData(const Json& city) {
  const Json* const levels = member(city, "pveLevelVO");
  if (!levels) return;
  for (auto& [id, level] : pveDataStore_.MapDataDic) level = {id};
  for (const auto& level : levels->as_object()) {
    const auto numberIn = [&](const char* name) {
      // A level that was fought but not won has no stars.
      return member(level.value(), name) ? needLong(level.value(), name) : 0;
    };
    const std::string id = level.key();
    pveDataStore_.MapDataDic[id] = {id, static_cast<int32_t>(numberIn("star")), numberIn("battleTime")};
  }
}

int32_t PveData::starsOf(std::string_view level) const {
  const MapDataVo* const known = pveDataStore_.MapDataDic.find(std::string(level));
  return known ? known->star : 0;
}

int32_t PveData::GetLevelEndStar(const std::string& level) {
  const PVE_LEVELTableItem* const row = ExcelData::GetPVE_LEVELTableItem(level);
  return row ? row->end : 0;
}

bool PveData::IsLevelOver(const std::string& level) const {
  return pveDataStore_.MapDataDic.contains(level) && starsOf(level) >= GetLevelEndStar(level);
}

void PveData::SetLevelStar(const std::string& level, int32_t stars) {
  constexpr int32_t kStarsArentSaved = 2;
  const PVE_LEVELTableItem* const row = ExcelData::GetPVE_LEVELTableItem(level);
  if (!row || !pveDataStore_.MapDataDic.contains(level)) return;
  stars = std::clamp(stars, 0, row->star_award_Count());
  ReqList.clear();
  int32_t& held = pveDataStore_.MapDataDic[level].star;
  for (int32_t star = held; star < stars; ++star)
    if (std::string reward(row->Getstar_award_ByIndex(star)); !reward.empty()) ReqList.push_back(std::move(reward));
  if (row->type != kStarsArentSaved) held = stars;
}

namespace {

// Returns or sets whether the city opens a screen when it opens.
template <bool CommonMessageHandle::* opens>
bool opensAtHome(const PveData&) {
  return CommonMessageHandle::Instance().*opens;
}
template <bool CommonMessageHandle::* opens>
void setOpensAtHome(const PveData&, bool value) {
  CommonMessageHandle::Instance().*opens = value;
}

const GameBattle::BattleDefenderItem* defender() { return GameBattle::BattleData::Instance().Defender.get(); }

}  // namespace

const MemberTable<MapDataVo> kMapDataVo = Members<&MapDataVo::pveLevelId, &MapDataVo::star, &MapDataVo::battleTime>{};
const MemberTable<PveDataStore> kPveDataStore = Members<&PveDataStore::MapDataDic>{};
const MemberTable<PveData> kPveData = {
    Members<&PveData::Instance, &PveData::PveDataStores, &PveData::IsLevelOver, &PveData::GetLevelEndStar,
        &PveData::SetLevelStar, &PveData::ReqList>{},
    {"IsOpenShop", &opensAtHome<&CommonMessageHandle::IsOpenShop>},
    {"IsOpenShop", &setOpensAtHome<&CommonMessageHandle::IsOpenShop>},
    {"IsOpenExplorer", &opensAtHome<&CommonMessageHandle::IsOpenExplorer>},
    {"IsOpenExplorer", &setOpensAtHome<&CommonMessageHandle::IsOpenExplorer>},
    // The price of the current battle.
    {"TokenType", +[] { return defender() ? defender()->TokenType : std::string(); }},
    {"CostValue", +[] { return defender() ? defender()->CostValue : 0; }},
};

}  // namespace Ostra
