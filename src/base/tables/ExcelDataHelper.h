#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "values/Event.h"
#include "values/OrderedMap.h"
#include "world/Global.h"

namespace Ostra {

// What is worked out from whole tables once a login, when it is first asked for.
class ExcelDataHelper {
public:
  static void Clear();  // when the tables are unloaded
  static Global<Event<>> OnClear;

  // What must be done before an obstacle can be cleared.
  static const OrderedMap<std::string, std::vector<std::string>>& ObstaclesClearConditionDictionary();
  static std::vector<std::string> GetObstaclesClearCondition(std::string_view listId);

  static std::string CITYBATTLE_SUPPORT_TO_ATTACK_TIMES();

  // The levels at which masteries resonate, ascending, with 0 before them and the largest number behind; and their
  // rows.
  static const std::vector<int32_t>& masteryGongmingLevelList();
  static const OrderedMap<int32_t, std::string>& masteryGongmingLevelDic();
  // So many steps further on; 0 beyond both ends and for what is no such level.
  static int32_t GetMasteryGongmingLevelByMasteryGongmingLevelAndOffset(int32_t level, int32_t offset);
  static std::string GetMasteryGongmingListIDByMasteryGongmingLevelAndOffset(int32_t level, int32_t offset);
  static std::string GetMasteryGongmingListIDByMasteryGongmingLevel(int32_t level);
  // The level that masteries of at least this level reach.
  static int32_t GetMasteryGongmingLevelByMasteryLevel(int32_t masteryLevel);
  static std::string GetMasteryGongmingListIDByMasteryLevel(int32_t masteryLevel);
};

class SkillBasicHelper {
public:
  static constexpr std::string_view NoData = "-1";
  // The row of a hero's extra skill; empty when it has none.
  static std::string GetSkillBasicTableListID(std::string_view extraSkills, int32_t extraSkillsLevel);
};

}  // namespace Ostra
