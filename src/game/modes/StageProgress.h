#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/Singletons.h"
#include "values/Json.h"
#include "values/OrderedMap.h"

namespace Ostra {

// A level outside the city that costs exploring points. The server chooses several for the player each day. Each can be
// fought once.
struct DailyBonusStage {
  std::string uuid, event;  // uuid: unique id of this object; event: id of the level in the table PVE_LEVEL
  int32_t times = 0;        // number of battles that the player has fought in this level
};

// The player's progress in battles against the computer, such as the campaign and the tower. It is read with each city
// that is loaded, so during a visit it belongs to the visited player.
class StageProgress : public Singleton<StageProgress> {
public:
  void read(const Json& city);
  void readFoundLevels(const Json& finds);
  void beginDay();

  int32_t starsOf(std::string_view stage) const;
  int32_t timesToday(std::string_view stage) const;  // number of battles that the player has fought in this stage today
  bool hasPassed(const std::string& stage) const;    // accepts stages of all tables; false for camps
  // Returns true if the player has ever won this floor of the tower. hasPassed() only concerns the current week.
  bool wasFloorWon(std::string_view floor) const;
  int32_t expedition() const { return expedition_; }
  const std::vector<DailyBonusStage>& finds() const { return finds_; }
  const DailyBonusStage* find(std::string_view uuid) const;

private:
  OrderedMap<std::string, int32_t> stars_, timesToday_;
  int32_t floor_ = 0;         // the highest floor won in the tower this week
  int32_t highestFloor_ = 0;  // the highest floor ever won in the tower
  int64_t week_ = 0;
  int32_t expedition_ = 0;  // cities passed today
  std::vector<DailyBonusStage> finds_;
};

}  // namespace Ostra
