#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/OrderedMap.h"

namespace Ostra {

// Numbers by hero, which scripts can store here. The client doesn't use them.
class HeroToFragmentData : public Singleton<HeroToFragmentData> {
public:
  OrderedMap<std::string, std::vector<int32_t>> heroToFragmentList;
};

}  // namespace Ostra
