#include "state/RecordData.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "net/XqProtocol.h"
#include "state/PlayerRecord.h"

namespace Ostra::GameData {

const PlayerRecord kBattles({.clear = [] { RecordData::Instance().Data.reset(); }});
const PlayerRecord kAttack = PlayerRecord::of<MyCityStatusData>();

void RecordData::LoadData(const Json& record) {
  XqProtocol::StrictReading reading("the player's record of battles");
  Ops<std::optional<RecordResponse>>::read(record, Data, reading);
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

const Described<StarVO> kStarVO = {{"star", &StarVO::star}, {"count", &StarVO::count}};
const Described<RecordResponse> kRecordResponse = {
    {"fightCount", &RecordResponse::fightCount},
    {"maxWinCount", &RecordResponse::maxWinCount},
    {"maxRank", &RecordResponse::maxRank},
    {"killHero", &RecordResponse::killHero},
    {"killEnemy", &RecordResponse::killEnemy},
    {"destroyBuildCount", &RecordResponse::destroyBuildCount},
    {"goldGainsTotal", &RecordResponse::goldGainsTotal},
    {"oilGainsTotal", &RecordResponse::oilGainsTotal},
    {"cubeGainsTotal", &RecordResponse::cubeGainsTotal},
    {"maxGoldGains", &RecordResponse::maxGoldGains},
    {"maxOilGains", &RecordResponse::maxOilGains},
    {"maxCubeGains", &RecordResponse::maxCubeGains},
    {"attackCount", &RecordResponse::attackCount},
    {"attacks", &RecordResponse::attacks},
    {"gateAttacks", &RecordResponse::gateAttacks},
    {"defenseCount", &RecordResponse::defenseCount},
    {"defenses", &RecordResponse::defenses},
    {"gateDefenses", &RecordResponse::gateDefenses},
    {"tmpWinCount", &RecordResponse::tmpWinCount},
};

}  // namespace Ostra::GameData
