#include "heroes/HeroStats.h"

#include <unordered_map>

namespace Ostra {

size_t heroStat(std::string_view name) {
  static const auto places = [] {
    std::unordered_map<std::string_view, size_t> made;
    for (size_t i = 0; i < kHeroStats; ++i) made.emplace(kHeroStatNames[i], i);
    return made;
  }();
  const auto found = places.find(name);
  return found == places.end() ? kNoHeroStat : found->second;
}

}  // namespace Ostra
