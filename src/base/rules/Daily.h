#pragma once

#include <algorithm>
#include <chrono>
#include <cstdint>

#include "rules/Heroes.h"

namespace Ostra {
struct Unit_draftTableItem;
}

// What may be done only so many times a day. Who offers it and who takes it ask the same.
namespace Ostra::rules {

bool mayRecruit(const TableSource& tables, const Recruiting& way, int32_t vipLevel, int32_t today);
bool mayDraft(const Unit_draftTableItem& kind, int32_t today);
int32_t lawsLeft(const TableSource& tables, int32_t featLevel, int32_t today);

// A battle counts from its beginning on. Who comes home from it within this time only looked: it doesn't count, and he
// gets his price back. Not so in raids, which begin with the first fight.
constexpr std::chrono::seconds kToLook{60};
constexpr int32_t triesLeft(int32_t aDay, int32_t today) { return std::max(0, aDay - today); }

}  // namespace Ostra::rules
