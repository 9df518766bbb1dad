#pragma once

#include <array>

#include "../City.h"

namespace Ostra {

struct payTableItem;

// Activities run for some days and give several rewards: the week's event, gifts for new players, monthly cards. In the
// table req, the row act_NAME_7 has the reward for reaching 7, and act_NAME_day the daily one.

// One is on each week. What players do for it is counted, and ranked.
struct WeekEvent {
  static constexpr std::string_view kAdd = "AddRank", kCost = "CostRank", kStars = "BattleStarRank",
                                    kTrain = "TrainUnitRank";
  static constexpr std::array kAll = {kAdd, kCost, kStars, kTrain};  // gems that came and went, stars, soldiers
  static std::string_view ofWeek(int64_t week) { return kAll[static_cast<size_t>(week) % kAll.size()]; }
  static int32_t lastGoal(const GameTables& tables, std::string_view name);
};
void countForEvent(City& city, std::string_view event, int32_t amount);

void beginActivitiesOfDay(City& city);
void markLevels(City& city);  // when a level was reached: some things run for days from then on

// What was paid for: begins what runs on, and tells what comes at once.
City::Prices deliver(City& city, const payTableItem& bought);
Json activitiesOf(City& city);  // as the client hears of them

}  // namespace Ostra
