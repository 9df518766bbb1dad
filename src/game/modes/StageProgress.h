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

  int32_t starsOf(std::string_view stage) const;
  bool hasPassed(const std::string& stage) const;  // of any table of stages

private:
  OrderedMap<std::string, int32_t> stars_;
  int32_t floor_ = 0;  // of the tower
};

}  // namespace Ostra
