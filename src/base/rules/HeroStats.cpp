#include "rules/HeroStats.h"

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

std::string battleKey(std::string_view stat) {
  if (stat == PropertyType::MaxHP) return "maxHp";
  if (stat == PropertyType::HPRecovery) return "hpRecovery";
  if (stat == PropertyType::HPSteal) return "hpSteal";
  std::string key(stat);
  key[0] = static_cast<char>(key[0] - 'A' + 'a');
  return key;
}

}  // namespace Ostra
