#pragma once

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <string_view>

#include "rules/Heroes.h"

namespace Ostra {
struct Unit_draftTableItem;
}

// Actions with a daily limit. The client checks the limit before it offers an action, the service before it accepts the
// request.
namespace Ostra::rules {

bool mayRecruit(const TableProvider& tables, const RecruitOffer& way, int32_t vipLevel, int32_t today);
bool mayDraft(const Unit_draftTableItem& kind, int32_t today);
int32_t lawsLeft(const TableProvider& tables, int32_t featLevel, int32_t today);

// A battle counts as one of the day's attempts from its start. If the player leaves it within this time, the attempt
// and its price are refunded. Raids are an exception: a raid counts from the first fight, not while the player views
// the city, and is never refunded.
constexpr std::chrono::seconds kRefundPeriod{60};
constexpr int32_t triesLeft(int32_t aDay, int32_t today) { return std::max(0, aDay - today); }
// Returns true if the player can buy another attempt at the drill, an arena with new rules each week. That is only
// possible when no attempt is left.
constexpr bool mayBuyTry(int32_t left, int32_t bought, int32_t mostADay) { return left <= 0 && bought < mostADay; }

// Returns true if this property of the city counts the actions of a day. Such properties are reset to 0 each day.
constexpr bool isDailyCounter(std::string_view name) {
  return name.starts_with("Daily") || name.starts_with("UnitDraft") || name == "SupportTimes";
}

}  // namespace Ostra::rules
