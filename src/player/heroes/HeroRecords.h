#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "heroes/HeroData.h"

// Data of heroes, opponents and rankings, as the server sends it.

namespace Ostra {

namespace XqProtocol {

// A hero of the player.
struct S2C_HeroData {
  int32_t advanceCount = 0;  // stars
  int32_t attackStatus = 0;
  std::vector<int32_t> callUnitIds;
  std::string codeName;
  int32_t defense1Status = 0, defense2Status = 0, arenaStatus = 0;
  std::vector<int64_t> equipmentIds;  // ids of the equipment in each slot
  int32_t exp = 0;
  int64_t instanceId = 0;
  int32_t isLock = 0;
  int32_t level = 0;
  int32_t status = 0;
  std::vector<int64_t> supportUnitIds;  // ids of the soldiers in each slot
  int32_t refreshPotentialCount = 0;
  OrderedMap<std::string, int32_t> potentialMap, drawnPotential;
  OrderedMap<std::string, bool> fosterSlot;
  int32_t fosterStair = 0;
  int32_t awakenCount = 0;
  OrderedMap<std::string, MasteryVO> masteryMap;
  int32_t masteryExp = 0;
  int32_t tupoCount = 0;
  int32_t addPartyTimes = 0;
  int32_t legionStatus = 0, legionGrade = 0;
};

}  // namespace XqProtocol

// A short record of a hero of the opponent in the arena's drill.
struct HeroSimVO {
  std::string codename;
  int32_t level = 0;
  int32_t advance = 0;  // stars
  int64_t id = 0;
  int32_t attackIndex = 0;  // position in the lineup, from 1
  int32_t tupoCount = 0;
  int32_t awakenCount = 0;
  int32_t might = 0;  // combat power
};

struct ArenaSimVO {
  int64_t userId = 0;
  std::string cityName;
  int32_t cityLevel = 0;
  int32_t index = 0;  // rank in the drill
  std::vector<HeroSimVO> heros;
  std::string title, head;
};

// An entry of a ranking.
struct BattleRankTopVO {
  int64_t userId = 0;
  std::string userName;
  int32_t level = 0;
  int32_t might = 0;
  std::string title, activityTitle, head;
  int32_t value = 0;
};

}  // namespace Ostra
