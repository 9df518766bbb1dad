#include "rules/RefillingPoints.h"

#include <algorithm>

#include "tables/att_recover_autoTableItem.h"

namespace Ostra::rules {

int32_t pointCapacity(const att_recover_autoTableItem& row, int32_t level, int32_t featLevel) {
  const int32_t steps = row.CityLevels != 0 ? level / row.CityLevels : 0;
  return row.DefaultPoint + steps * row.CityLevelAddDefaultPoint + row.FeatLevelAddDefaultPoint * featLevel;
}

RefillingPoints refilled(
    RefillingPoints held, int32_t capacity, int32_t each, std::chrono::seconds interval, WallTime now) {
  if (held.num >= capacity || each <= 0 || interval.count() <= 0 || now < held.recovered) return held;
  const int64_t due = (now - held.recovered) / interval;
  const int64_t needed = (int64_t{capacity} - held.num + each - 1) / each;
  const int64_t refills = std::min(due, needed);
  return {static_cast<int32_t>(std::min<int64_t>(capacity, held.num + refills * each)),
      held.recovered + refills * interval};
}

}  // namespace Ostra::rules
