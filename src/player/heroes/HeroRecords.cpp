#include "heroes/HeroRecords.h"

namespace Ostra {

const Described<XqProtocol::S2C_HeroData> kS2C_HeroData = {
    {"advanceCount", &XqProtocol::S2C_HeroData::advanceCount},
    {"attackStatus", &XqProtocol::S2C_HeroData::attackStatus},
    {"callUnitIds", &XqProtocol::S2C_HeroData::callUnitIds},
    {"codeName", &XqProtocol::S2C_HeroData::codeName},
    {"defense1Status", &XqProtocol::S2C_HeroData::defense1Status},
    {"defense2Status", &XqProtocol::S2C_HeroData::defense2Status},
    {"arenaStatus", &XqProtocol::S2C_HeroData::arenaStatus},
    {"equipmentIds", &XqProtocol::S2C_HeroData::equipmentIds},
    {"exp", &XqProtocol::S2C_HeroData::exp},
    {"instanceId", &XqProtocol::S2C_HeroData::instanceId},
    {"isLock", &XqProtocol::S2C_HeroData::isLock},
    {"level", &XqProtocol::S2C_HeroData::level},
    {"status", &XqProtocol::S2C_HeroData::status},
    {"supportUnitIds", &XqProtocol::S2C_HeroData::supportUnitIds},
    {"refreshPotentialCount", &XqProtocol::S2C_HeroData::refreshPotentialCount},
    {"potentialMap", &XqProtocol::S2C_HeroData::potentialMap},
    {"fosterSlot", &XqProtocol::S2C_HeroData::fosterSlot},
    {"fosterStair", &XqProtocol::S2C_HeroData::fosterStair},
    {"awakenCount", &XqProtocol::S2C_HeroData::awakenCount},
    {"masteryMap", &XqProtocol::S2C_HeroData::masteryMap},
    {"masteryExp", &XqProtocol::S2C_HeroData::masteryExp},
    {"tupoCount", &XqProtocol::S2C_HeroData::tupoCount},
    {"addPartyTimes", &XqProtocol::S2C_HeroData::addPartyTimes},
    {"legionStatus", &XqProtocol::S2C_HeroData::legionStatus},
    {"legionGrade", &XqProtocol::S2C_HeroData::legionGrade},
};

const Described<HeroSimVO> kHeroSimVO = {
    {"codename", &HeroSimVO::codename},
    {"level", &HeroSimVO::level},
    {"advance", &HeroSimVO::advance},
    {"id", &HeroSimVO::id},
    {"attackIndex", &HeroSimVO::attackIndex},
    {"tupoCount", &HeroSimVO::tupoCount},
    {"awakenCount", &HeroSimVO::awakenCount},
    {"might", &HeroSimVO::might},
};

const Described<ArenaSimVO> kArenaSimVO = {
    {"userId", &ArenaSimVO::userId},
    {"cityName", &ArenaSimVO::cityName},
    {"cityLevel", &ArenaSimVO::cityLevel},
    {"index", &ArenaSimVO::index},
    {"heros", &ArenaSimVO::heros},
    {"title", &ArenaSimVO::title},
    {"head", &ArenaSimVO::head},
};

const Described<BattleRankTopVO> kBattleRankTopVO = {
    {"userId", &BattleRankTopVO::userId},
    {"userName", &BattleRankTopVO::userName},
    {"level", &BattleRankTopVO::level},
    {"might", &BattleRankTopVO::might},
    {"title", &BattleRankTopVO::title},
    {"activityTitle", &BattleRankTopVO::activityTitle},
    {"head", &BattleRankTopVO::head},
    {"value", &BattleRankTopVO::value},
};

}  // namespace Ostra
