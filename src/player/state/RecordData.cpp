#include "state/RecordData.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "net/XqProtocol.h"
#include "state/PlayerDataReset.h"

namespace Ostra::GameData {

const PlayerDataReset kBattles({.clear = [] { RecordData::Instance().Data.reset(); }});
const PlayerDataReset kAttack = PlayerDataReset::of<MyCityStatusData>();

void RecordData::LoadData(const Json& record) {
  XqProtocol::StrictReading reading("the player's record of battles");
  TypeConverter<std::optional<RecordResponse>>::read(record, Data, reading);
}

int32_t RecordData::count(int32_t star, const RecordResponse* data, std::vector<StarVO> RecordResponse::*list) const {
  if (!data && Data) data = &*Data;
  if (!data) return 0;
  const auto found = std::ranges::find(data->*list, star, &StarVO::star);
  return found == (data->*list).end() ? 0 : found->count;
}
int32_t RecordData::GetAttackNumByStar(int32_t star, const RecordResponse* data) const {
  return count(star, data, &RecordResponse::attacks);
}
int32_t RecordData::GetAttackGateNumByStar(int32_t star, const RecordResponse* data) const {
  return count(star, data, &RecordResponse::gateAttacks);
}
int32_t RecordData::GetDefenseNumByStar(int32_t star, const RecordResponse* data) const {
  return count(star, data, &RecordResponse::defenses);
}
int32_t RecordData::GetDefenseGateNumByStar(int32_t star, const RecordResponse* data) const {
  return count(star, data, &RecordResponse::gateDefenses);
}

void MyCityStatusData::SetDefend(MyCityStatus status) {
  cityStatus_ = std::move(status);
  EventHelper::Do(OnStatusChange);
}

const MemberTable<StarVO> kStarVO = Members<&StarVO::star, &StarVO::count>{};
const MemberTable<RecordResponse> kRecordResponse = Members<&RecordResponse::fightCount, &RecordResponse::maxWinCount,
    &RecordResponse::maxRank, &RecordResponse::killHero, &RecordResponse::killEnemy, &RecordResponse::destroyBuildCount,
    &RecordResponse::goldGainsTotal, &RecordResponse::oilGainsTotal, &RecordResponse::cubeGainsTotal,
    &RecordResponse::maxGoldGains, &RecordResponse::maxOilGains, &RecordResponse::maxCubeGains,
    &RecordResponse::attackCount, &RecordResponse::attacks, &RecordResponse::gateAttacks, &RecordResponse::defenseCount,
    &RecordResponse::defenses, &RecordResponse::gateDefenses, &RecordResponse::tmpWinCount>{};

const MemberTable<RecordData> kRecordData =
    Members<&RecordData::Instance, &RecordData::Data, &RecordData::LoadData, &RecordData::GetAttackNumByStar,
        &RecordData::GetAttackGateNumByStar, &RecordData::GetDefenseNumByStar, &RecordData::GetDefenseGateNumByStar>{};

const MemberTable<MyCityStatusData> kMyCityStatusData =
    Members<&MyCityStatusData::Instance, &MyCityStatusData::OnStatusChange, &MyCityStatusData::CityStatus,
        &MyCityStatusData::IsDefend, &MyCityStatusData::SetDefend, &MyCityStatusData::Clear>{};

}  // namespace Ostra::GameData
