#pragma once

#include <algorithm>
#include <cstdint>

// The bounty tasks: what counts for one, how long the player has, and what another board costs.
namespace Ostra {

// What they ask for: the Action of their rows.
enum class Deed : int32_t {
  RaiseBuilding = 1,
  WinStage = 2,
  WinRaid = 3,
  FightInArena = 4,
  RaiseHero = 5,
  ClearObstacle = 6,
  GiveGold = 7,
  GiveFood = 8,
  CollectGold = 9,
  CollectFood = 10,
  Recruit = 11,
  Sacrifice = 12,
  Draft = 13,
  DrillSoldiers = 14,
  RefreshEquipment = 15,
  OpenSpoil = 30,
  BuyRarity = 33,
};

namespace rules {

// These the client can't count: it hears from the service how far he is.
constexpr bool isToldByService(int32_t deed) {
  return (deed >= 1 && deed <= 6) || (deed >= 20 && deed <= 25 && deed != 23);
}

// A task has its time from the moment on when it was taken. All in milliseconds; a limit of 0 is none.
constexpr bool isOverdue(int64_t taken, int64_t now, int64_t limit) { return limit > 0 && now - taken > limit; }

// Which of the prices RANDOMTASK_REFRESH_COST_ the next board of the day has. 0: it is free.
constexpr int32_t boardPrice(int32_t renewals) { return std::clamp(renewals, 0, 5); }

// Points count for a week. Moves its beginning on to the present one; false: it is still the same.
constexpr int64_t kWeek = 7 * 24 * 60 * 60 * 1000;
constexpr bool beginWeek(int64_t& begin, int64_t now) {
  const int64_t weeks = (now - begin) / kWeek;
  if (weeks < 1) return false;
  begin += weeks * kWeek;
  return true;
}

}  // namespace rules
}  // namespace Ostra
