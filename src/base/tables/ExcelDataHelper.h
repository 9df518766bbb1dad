#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "tables/TableText.h"
#include "values/OrderedMap.h"
#include "world/Event.h"
#include "world/Global.h"

namespace Ostra {

// Data that is computed from whole tables. It is computed at the first access and kept until the tables are unloaded.
class ExcelDataHelper {
public:
  static void Clear();  // called when the tables are unloaded
  static Global<Event<>> OnClear;

  // The conditions for clearing obstacles, by the id of the obstacle.
  static const OrderedMap<std::string, std::vector<std::string>>& ObstaclesClearConditionDictionary();
  static std::vector<std::string> GetObstaclesClearCondition(std::string_view listId);

  static std::string CITYBATTLE_SUPPORT_TO_ATTACK_TIMES();

  // A resonance is a bonus that a hero gets when all its masteries have reached a certain level. The list contains
  // these levels in ascending order. Its first entry is 0, and its last entry is the maximum int.
  // masteryGongmingLevelDic() maps each level to the id of its row.
  static const std::vector<int32_t>& masteryGongmingLevelList();
  static const OrderedMap<int32_t, TableText>& masteryGongmingLevelDic();
  // Returns the level that is `offset` places after `level` in masteryGongmingLevelList(); 0 if there is none.
  static int32_t GetMasteryGongmingLevelByMasteryGongmingLevelAndOffset(int32_t level, int32_t offset);
  static TableText GetMasteryGongmingListIDByMasteryGongmingLevelAndOffset(int32_t level, int32_t offset);
  static TableText GetMasteryGongmingListIDByMasteryGongmingLevel(int32_t level);
  // Returns the resonance level that a hero has reached. `masteryLevel` is the level of the hero's lowest mastery.
  static int32_t GetMasteryGongmingLevelByMasteryLevel(int32_t masteryLevel);
  static TableText GetMasteryGongmingListIDByMasteryLevel(int32_t masteryLevel);
};

class SkillBasicHelper {
public:
  static constexpr std::string_view NoData = "-1";
  // Returns the id of the row in SkillBasic for a hero's extra skill; empty if the hero has none.
  static std::string GetSkillBasicTableListID(std::string_view extraSkills, int32_t extraSkillsLevel);
};

}  // namespace Ostra
