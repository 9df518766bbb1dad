#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/OrderedMap.h"

namespace Ostra {

// For the script module, which fills and reads it: numbers by hero.
class HeroToFragmentData : public Singleton<HeroToFragmentData> {
public:
  OrderedMap<std::string, std::vector<int32_t>> heroToFragmentList;
};

}  // namespace Ostra
