#pragma once

#include <array>

#include "../City.h"

namespace Ostra {

struct payTableItem;

// What runs for some days and gives something again and again: the week's event, gifts for new lords, what was bought
// for a month. Rows act_NAME_7 of the table req say what each gives when 7 is reached, act_NAME_day what it gives
// daily.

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
