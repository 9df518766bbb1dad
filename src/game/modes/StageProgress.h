#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/Singletons.h"
#include "values/Json.h"
#include "values/OrderedMap.h"

namespace Ostra {

// What was found outside the city today: a level that can be fought once, and costs nothing.
struct Find {
  std::string uuid, event;  // its number, and a row of PVE_LEVEL
  int32_t times = 0;        // it was fought for
};

// How far the player has come in the campaign, the tower, the levels and today's expedition, as each login says.
class StageProgress : public Singleton<StageProgress> {
public:
  void read(const Json& city);
  void readFinds(const Json& finds);
  void beginDay();

  int32_t starsOf(std::string_view stage) const;
  int32_t timesToday(std::string_view stage) const;  // that it was fought
  bool hasPassed(const std::string& stage) const;    // of any table of stages
  int32_t expedition() const { return expedition_; }
  const std::vector<Find>& finds() const { return finds_; }
  const Find* find(std::string_view uuid) const;

private:
  OrderedMap<std::string, int32_t> stars_, timesToday_;
  int32_t floor_ = 0;  // of the tower, in this week
  int64_t week_ = 0;
  int32_t expedition_ = 0;  // cities that were passed
  std::vector<Find> finds_;
};

}  // namespace Ostra
