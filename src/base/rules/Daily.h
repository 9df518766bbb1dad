#pragma once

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

}  // namespace Ostra::rules
