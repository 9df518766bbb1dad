#include "tables/ExcelDataHelper.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "core/EventHelper.h"
#include "tables/ExcelData.h"
#include "tables/MasteryGongmingTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/obstaclesTableItem.h"

namespace Ostra {

namespace {

constexpr int32_t kBeyond = std::numeric_limits<int32_t>::max();

struct MasteryResonanceLevels {
  std::vector<int32_t> levels = {0};
  OrderedMap<int32_t, TableText> listIds;
};

struct TableCaches {
  std::optional<OrderedMap<std::string, std::vector<std::string>>> clearConditions;
  std::string supportToAttackTimes;
  std::optional<MasteryResonanceLevels> resonance;
};

std::vector<std::string> split(std::string_view list) {
  std::vector<std::string> parts;
  while (!list.empty()) {
    const size_t end = std::min(list.find(';'), list.size());
    if (end > 0) parts.emplace_back(list.substr(0, end));
    list.remove_prefix(std::min(end + 1, list.size()));
  }
  return parts;
}

const MasteryResonanceLevels& resonance() {
  std::optional<MasteryResonanceLevels>& made = service<TableCaches>().resonance;
  if (made) return *made;
  made.emplace();
  for (const auto& row : ExcelData::GetMasteryGongmingDic()) {
    const auto level = row.ListID.number();
    if (!level)
      EventHelper::DoException("专精共鸣 该ListID转int失败!!:+{}", row.ListID);
    else if (made->listIds.insert(*level, row.ListID))
      made->levels.push_back(*level);
    else
      EventHelper::DoException("MasteryGongming: '{}' is the same level as '{}'", row.ListID, made->listIds.at(*level));
  }
  made->levels.push_back(kBeyond);
  std::ranges::sort(made->levels);
  return *made;
}

}  // namespace

Global<Event<>> ExcelDataHelper::OnClear;

void ExcelDataHelper::Clear() {
  service<TableCaches>() = {};
  EventHelper::Do(*OnClear);
}

const OrderedMap<std::string, std::vector<std::string>>& ExcelDataHelper::ObstaclesClearConditionDictionary() {
  auto& made = service<TableCaches>().clearConditions;
  if (!made) {
    made.emplace();
    for (const auto& row : ExcelData::GetobstaclesDic()) (*made)[row.ListID] = split(row.ClearCondition);
  }
  return *made;
}

std::vector<std::string> ExcelDataHelper::GetObstaclesClearCondition(std::string_view listId) {
  const auto* conditions = ObstaclesClearConditionDictionary().find(listId);
  return conditions ? *conditions : std::vector<std::string>();
}

std::string ExcelDataHelper::CITYBATTLE_SUPPORT_TO_ATTACK_TIMES() {
  std::string& times = service<TableCaches>().supportToAttackTimes;
  if (times.empty())
    if (const auto row = ExcelData::GetglobalsTableItem("CITYBATTLE_SUPPORT_TO_ATTACK_TIMES"))
      times = std::to_string(row->NumberValue);
  return times;
}

const std::vector<int32_t>& ExcelDataHelper::masteryGongmingLevelList() { return resonance().levels; }
const OrderedMap<int32_t, TableText>& ExcelDataHelper::masteryGongmingLevelDic() { return resonance().listIds; }

int32_t ExcelDataHelper::GetMasteryGongmingLevelByMasteryGongmingLevelAndOffset(int32_t level, int32_t offset) {
  const std::vector<int32_t>& levels = resonance().levels;
  const auto found = std::ranges::find(levels, level);
  if (found == levels.end()) return 0;
  const int64_t place = (found - levels.begin()) + int64_t{offset};
  if (place < 0 || std::cmp_greater_equal(place, levels.size())) return 0;
  const int32_t reached = levels[static_cast<size_t>(place)];
  return reached == kBeyond ? 0 : reached;
}

TableText ExcelDataHelper::GetMasteryGongmingListIDByMasteryGongmingLevelAndOffset(int32_t level, int32_t offset) {
  return GetMasteryGongmingListIDByMasteryGongmingLevel(
      GetMasteryGongmingLevelByMasteryGongmingLevelAndOffset(level, offset));
}

TableText ExcelDataHelper::GetMasteryGongmingListIDByMasteryGongmingLevel(int32_t level) {
  const TableText* listId = resonance().listIds.find(level);
  return listId ? *listId : TableText();
}

int32_t ExcelDataHelper::GetMasteryGongmingLevelByMasteryLevel(int32_t masteryLevel) {
  const std::vector<int32_t>& levels = resonance().levels;
  if (levels.empty()) return 0;
  const auto above = std::ranges::upper_bound(levels, masteryLevel);
  return above == levels.begin() || above == levels.end() ? levels.front() : *(above - 1);
}

TableText ExcelDataHelper::GetMasteryGongmingListIDByMasteryLevel(int32_t masteryLevel) {
  return GetMasteryGongmingListIDByMasteryGongmingLevel(GetMasteryGongmingLevelByMasteryLevel(masteryLevel));
}

std::string SkillBasicHelper::GetSkillBasicTableListID(std::string_view extraSkills, int32_t extraSkillsLevel) {
  if (extraSkills.empty() || extraSkills == NoData || extraSkillsLevel <= 0) return {};
  return fmt::format("{}{}", extraSkills, extraSkillsLevel);
}

const MemberTable<ExcelDataHelper> kExcelDataHelper = Members<&ExcelDataHelper::OnClear,
    &ExcelDataHelper::ObstaclesClearConditionDictionary, &ExcelDataHelper::GetObstaclesClearCondition,
    &ExcelDataHelper::CITYBATTLE_SUPPORT_TO_ATTACK_TIMES, &ExcelDataHelper::masteryGongmingLevelList,
    &ExcelDataHelper::masteryGongmingLevelDic, &ExcelDataHelper::GetMasteryGongmingLevelByMasteryGongmingLevelAndOffset,
    &ExcelDataHelper::GetMasteryGongmingListIDByMasteryGongmingLevelAndOffset,
    &ExcelDataHelper::GetMasteryGongmingListIDByMasteryGongmingLevel,
    &ExcelDataHelper::GetMasteryGongmingLevelByMasteryLevel,
    &ExcelDataHelper::GetMasteryGongmingListIDByMasteryLevel>{};

}  // namespace Ostra
