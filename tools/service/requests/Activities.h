#pragma once

#include <array>

#include "../City.h"

namespace Ostra {

struct payTableItem;

// Activities give several rewards, usually over some days: the week's event, gifts for new players, monthly cards. The
// rewards are in the table req. For example, the row act_NAME_7 has the reward for 7 points, for the 7th day or
// for level 7, and act_NAME_day has the daily reward.

// Each week one of these events runs. Players get points for their actions, and a ranking lists the best players.
struct WeekEvent {
  static constexpr std::string_view kAdd = "AddRank", kCost = "CostRank", kStars = "BattleStarRank",
                                    kTrain = "TrainUnitRank";
  // In this order, the events count gems gained, gems spent, stars won in battles, and soldiers gained.
  static constexpr std::array kAll = {kAdd, kCost, kStars, kTrain};
  static std::string_view ofWeek(int64_t week) { return kAll[static_cast<size_t>(week) % kAll.size()]; }
  // The most points for which there is a reward.
  static int32_t lastGoal(const GameTables& tables, std::string_view name);
};
void countForEvent(City& city, std::string_view event, int32_t amount);  // adds points if this event is running

void beginActivitiesOfDay(City& city);
// Call it after a new level: some activities start at a level or reward levels. `before` is the previous level.
void markLevels(City& city, int32_t before);

// Returns the gems and items that the caller must give to the player for a purchase. Also starts the activity that
// belongs to the purchase, such as the daily rewards of a monthly card.
City::Prices deliver(City& city, const payTableItem& bought);
Json activitiesOf(City& city);  // in the format of the client

}  // namespace Ostra
