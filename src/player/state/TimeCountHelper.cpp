#include "state/TimeCountHelper.h"

#include "core/Session.h"
#include "reflection/Type.h"
#include "rules/Days.h"
#include "state/CityPropertyValueData.h"
#include "tables/ExcelData.h"
#include "tables/TimeCountTableItem.h"
#include "tables/TimeHelper.h"

namespace Ostra {

std::string TimeCountHelper::GetTimeMarkKey(const TimeCountTableItem& row) {
  return row.Action + std::to_string(row.Num);
}

WallTime TimeCountHelper::GetMarkTime(const TimeCountTableItem& row) {
  const int64_t began = GameData::CityPropertyValueData::Instance().GetLongValue(GetTimeMarkKey(row));
  return began != 0 ? TimeHelper::JavaLongTimeToDateTime(began) : WallTime::min();
}

WallTime TimeCountHelper::GetOverTime(const TimeCountTableItem& row) {
  if (row.OverDays < 0) return WallTime::max();
  const WallTime began = GetMarkTime(row);
  if (began == WallTime::min()) return began;
  return rules::endAfterDays(began, row.OverDays);
}

TimeCountHelper::Status TimeCountHelper::GetStatus(Status status, const TimeCountTableItem& row, WallTime overTime) {
  if (status != Status::NoStart && status != Status::Playing) return status;
  if (status == Status::NoStart && session().level() < row.Num) return Status::NoStart;
  const bool isOutgrown = row.OverLevel != -1 && session().level() >= row.OverLevel;
  const bool isOver = row.OverDays != -1 && session().serverNow() >= overTime;
  return isOutgrown || isOver ? Status::End : Status::Playing;
}

bool TimeCountHelper::IsUnlock(std::string_view listID) {
  if (!ExcelData::HasTimeCountListID(listID)) return true;
  const TimeCountTableItem& row = *ExcelData::GetTimeCountTableItem(listID);
  return GetStatus(Status::NoStart, row, GetOverTime(row)) == Status::Playing;
}

bool TimeCountHelper::IsUnlock(Status& status, const TimeCountTableItem& row, WallTime overTime) {
  status = GetStatus(status, row, overTime);
  return status == Status::Playing;
}

const MemberTable<TimeCountHelper> kTimeCountHelper =
    Members<&TimeCountHelper::GetTimeMarkKey, &TimeCountHelper::GetMarkTime, &TimeCountHelper::GetOverTime,
        &TimeCountHelper::GetStatus, taking<std::string_view>(&TimeCountHelper::IsUnlock),
        taking<TimeCountHelper::Status&, const TimeCountTableItem&, WallTime>(&TimeCountHelper::IsUnlock)>{};

const EnumTable<TimeCountHelper::Status> kStatus = Members<TimeCountHelper::Status::NoStart,
    TimeCountHelper::Status::Playing, TimeCountHelper::Status::End, TimeCountHelper::Status::Error>{};

}  // namespace Ostra
