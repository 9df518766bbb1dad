#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "values/OrderedMap.h"
#include "world/Event.h"
#include "world/Global.h"

namespace Ostra {

// Data that is computed from whole tables. It is computed at the first access after a login.
class ExcelDataHelper {
public:
  static void Clear();  // called when the tables are unloaded
  static Global<Event<>> OnClear;

  // The conditions for clearing an obstacle.
  static const OrderedMap<std::string, std::vector<std::string>>& ObstaclesClearConditionDictionary();
  static std::vector<std::string> GetObstaclesClearCondition(std::string_view listId);

  static std::string CITYBATTLE_SUPPORT_TO_ATTACK_TIMES();

  // The mastery levels at which a resonance starts, in ascending order. The list begins with 0 and ends with the
  // maximum int. masteryGongmingLevelDic() maps each level to the id of its row.
  static const std::vector<int32_t>& masteryGongmingLevelList();
  static const OrderedMap<int32_t, std::string>& masteryGongmingLevelDic();
  // Returns the level `offset` steps further in the list; 0 beyond both ends and for an unknown level.
  static int32_t GetMasteryGongmingLevelByMasteryGongmingLevelAndOffset(int32_t level, int32_t offset);
  static std::string GetMasteryGongmingListIDByMasteryGongmingLevelAndOffset(int32_t level, int32_t offset);
  static std::string GetMasteryGongmingListIDByMasteryGongmingLevel(int32_t level);
  // Returns the resonance level for masteries that all have at least this level.
  static int32_t GetMasteryGongmingLevelByMasteryLevel(int32_t masteryLevel);
  static std::string GetMasteryGongmingListIDByMasteryLevel(int32_t masteryLevel);
};

class SkillBasicHelper {
public:
  static constexpr std::string_view NoData = "-1";
  // Returns the id of the row for a hero's extra skill; empty if the hero has none.
  static std::string GetSkillBasicTableListID(std::string_view extraSkills, int32_t extraSkillsLevel);
};

}  // namespace Ostra
