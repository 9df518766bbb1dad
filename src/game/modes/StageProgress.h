#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/Singletons.h"
#include "values/Json.h"
#include "values/OrderedMap.h"

namespace Ostra {

// How far the player has come in the campaign, the tower and the levels, as each login says.
class StageProgress : public Singleton<StageProgress> {
public:
  void read(const Json& city);
  void beginDay() { timesToday_.clear(); }

  int32_t starsOf(std::string_view stage) const;
  int32_t timesToday(std::string_view stage) const;  // that it was fought
  bool hasPassed(const std::string& stage) const;    // of any table of stages

private:
  OrderedMap<std::string, int32_t> stars_, timesToday_;
  int32_t floor_ = 0;  // of the tower
};

}  // namespace Ostra
