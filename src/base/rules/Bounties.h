#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string_view>

// Rules of the bounty tasks: which actions count, the time limit, and the price of a new board.
namespace Ostra {

// The actions that bounty tasks ask for. The numbers are those of the column Action in the table Random_task.
enum class BountyAction : int32_t {
  UpgradeBuilding = 1,
  WinStage = 2,
  WinRaid = 3,
  FightInArena = 4,
  UpgradeHero = 5,
  ClearObstacle = 6,
  DeliverGold = 7,
  DeliverFood = 8,
  CollectGold = 9,
  CollectFood = 10,
  Recruit = 11,
  Sacrifice = 12,
  Draft = 13,
  UpgradeSoldier = 14,
  RefreshEquipment = 15,
  OpenSpoil = 30,
  BuyRarity = 33,
};

// The state of a bounty task, as the service sends it.
enum BountyState : int32_t { BountyOffered = 1, BountyAccepted, BountyDone, BountyFailed };

namespace rules {

// Returns true if a new board replaces a task in this state. Other tasks stay.
constexpr bool isReplaced(int32_t state) { return state == BountyOffered || state == BountyFailed; }

// Returns true if the service sends the progress of tasks with this action. The client counts all other actions itself.
constexpr bool isCountedByService(int32_t action) {
  return (action >= 1 && action <= 6) || (action >= 20 && action <= 25 && action != 23);
}

// Returns the action that is counted when a building's output is collected. Only gold and food count.
constexpr std::optional<BountyAction> actionOfCollecting(std::string_view resource) {
  if (resource == "Gold") return BountyAction::CollectGold;
  if (resource == "Elixir") return BountyAction::CollectFood;
  return std::nullopt;
}

// Returns true if the time limit of a task has passed. The limit starts when the player accepts the task. All values
// are in milliseconds; limit 0: no limit.
constexpr bool isOverdue(int64_t taken, int64_t now, int64_t limit) { return limit > 0 && now - taken > limit; }

// Returns the price level of the next board. 0: the board is free. 1 to 5: the price is in the row
// RANDOMTASK_REFRESH_COST_NUM_1 to _5 of the table globals. `renewals` is the number of boards that were already
// replaced today.
constexpr int32_t boardPrice(int32_t renewals) { return std::clamp(renewals, 0, 5); }

constexpr int64_t kWeek = 7 * 24 * 60 * 60 * 1000;  // milliseconds
// Activity points count for one week. If the week that started at `begin` is over, moves `begin` to the start of the
// current week and returns true.
constexpr bool beginWeek(int64_t& begin, int64_t now) {
  const int64_t weeks = (now - begin) / kWeek;
  if (weeks < 1) return false;
  begin += weeks * kWeek;
  return true;
}

}  // namespace rules
}  // namespace Ostra
