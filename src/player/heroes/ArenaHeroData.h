#pragma once

#include <string>

namespace Ostra {

struct heroTableItem;

// A hero of an arena player, as the screens of the arena need it. Numbers are stored as texts.
struct ArenaHeroData {
  std::string ID, HeroCodeName, HeroLevel, HeroStar, HeroTupoLevel;
  const heroTableItem* heroInfoTable = nullptr;  // null for a hero that the server has sent
};

}  // namespace Ostra
