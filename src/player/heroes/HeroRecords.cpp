#include "heroes/HeroRecords.h"

namespace Ostra {

const MemberTable<XqProtocol::S2C_HeroData> kS2C_HeroData =
    Members<&XqProtocol::S2C_HeroData::advanceCount, &XqProtocol::S2C_HeroData::attackStatus,
        &XqProtocol::S2C_HeroData::callUnitIds, &XqProtocol::S2C_HeroData::codeName,
        &XqProtocol::S2C_HeroData::defense1Status, &XqProtocol::S2C_HeroData::defense2Status,
        &XqProtocol::S2C_HeroData::arenaStatus, &XqProtocol::S2C_HeroData::equipmentIds, &XqProtocol::S2C_HeroData::exp,
        &XqProtocol::S2C_HeroData::instanceId, &XqProtocol::S2C_HeroData::isLock, &XqProtocol::S2C_HeroData::level,
        &XqProtocol::S2C_HeroData::status, &XqProtocol::S2C_HeroData::supportUnitIds,
        &XqProtocol::S2C_HeroData::refreshPotentialCount, &XqProtocol::S2C_HeroData::potentialMap,
        &XqProtocol::S2C_HeroData::drawnPotential, &XqProtocol::S2C_HeroData::fosterSlot,
        &XqProtocol::S2C_HeroData::fosterStair, &XqProtocol::S2C_HeroData::awakenCount,
        &XqProtocol::S2C_HeroData::masteryMap, &XqProtocol::S2C_HeroData::masteryExp,
        &XqProtocol::S2C_HeroData::tupoCount, &XqProtocol::S2C_HeroData::addPartyTimes,
        &XqProtocol::S2C_HeroData::legionStatus, &XqProtocol::S2C_HeroData::legionGrade>{};

const MemberTable<HeroSimVO> kHeroSimVO = Members<&HeroSimVO::codename, &HeroSimVO::level, &HeroSimVO::advance,
    &HeroSimVO::id, &HeroSimVO::attackIndex, &HeroSimVO::tupoCount, &HeroSimVO::awakenCount, &HeroSimVO::might>{};

const MemberTable<ArenaSimVO> kArenaSimVO = Members<&ArenaSimVO::userId, &ArenaSimVO::cityName, &ArenaSimVO::cityLevel,
    &ArenaSimVO::index, &ArenaSimVO::heros, &ArenaSimVO::title, &ArenaSimVO::head>{};

const MemberTable<BattleRankTopVO> kBattleRankTopVO =
    Members<&BattleRankTopVO::userId, &BattleRankTopVO::userName, &BattleRankTopVO::level, &BattleRankTopVO::might,
        &BattleRankTopVO::title, &BattleRankTopVO::activityTitle, &BattleRankTopVO::head, &BattleRankTopVO::value>{};

}  // namespace Ostra
