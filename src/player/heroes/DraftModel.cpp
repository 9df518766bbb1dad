#include "heroes/DraftModel.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "core/Session.h"
#include "state/CityHooks.h"
#include "state/PlayerDataReset.h"
#include "state/ReqsData.h"
#include "tables/ExcelData.h"
#include "tables/Unit_draftTableItem.h"
#include "world/FrameClock.h"

namespace Ostra {

namespace {

struct CurrentDraft {
  std::string type;
  WallTime end;
  int32_t count = 0;
};
CurrentDraft& draft() { return service<CurrentDraft>(); }

constexpr int32_t kNone = -1;

const PlayerDataReset kDraft({.clear = [] { reset(draft(), *DraftModel::DraftLevel); }});

}  // namespace

Global<int32_t> DraftModel::DraftLevel;
Global<Callback<>> DraftModel::UpdateDraftCount;

std::string DraftModel::DraftType() {
  GetLastDraftSeconds();
  return draft().type;
}

void DraftModel::SetDraftType(const std::string& type, WallTime endTimeStamp) {
  draft().type = type == "0" ? "" : type;
  draft().end = endTimeStamp;
}

int32_t DraftModel::GetLastDraftSeconds() { return GetLastDraftSeconds(session().serverNow()); }

int32_t DraftModel::GetLastDraftSeconds(WallTime nowTime) {
  if (*DraftLevel == 0 || draft().type.empty() || !ExcelData::HasUnit_draftListID(draft().type)) return kNone;
  const auto left = std::chrono::duration_cast<std::chrono::seconds>(draft().end - nowTime).count();
  if (left < 1) draft().type.clear();
  return toInt(static_cast<double>(left));
}

int32_t DraftModel::DraftCount() { return draft().count; }
void DraftModel::DraftCount(int32_t count) {
  draft().count = count;
  EventHelper::Do(*UpdateDraftCount);
}

bool DraftModel::IsHaveDraftState() {
  const int32_t level = cityHooks().buildingLevel("TID_BUILDING_ZHENGBINGSUO");
  return DraftType().empty() && std::ranges::any_of(ExcelData::GetUnit_draftDic(), [level](const auto& row) {
    return level >= row.DraftLevel && Holdings::IsHaveCostReq(row.CostReq, 1);
  });
}

const MemberTable<DraftModel> kDraftModel = {
    Members<&DraftModel::DraftLevel, &DraftModel::UpdateDraftCount, &DraftModel::DraftType, &DraftModel::SetDraftType,
        taking<>(&DraftModel::GetLastDraftSeconds), taking<WallTime>(&DraftModel::GetLastDraftSeconds),
        taking<>(&DraftModel::DraftCount), taking<int32_t>(&DraftModel::DraftCount), &DraftModel::IsHaveDraftState>{},
    {"GetDraftLevel", +[] { return *DraftModel::DraftLevel; }},
    {"GetDraftCount", +[] { return DraftModel::DraftCount(); }},
    {"SetDraftCount", +[](int32_t count) { DraftModel::DraftCount(count); }},
    {"SetUpdateDraftCount", +[](Callback<> listener) { *DraftModel::UpdateDraftCount = std::move(listener); }},
};

}  // namespace Ostra
