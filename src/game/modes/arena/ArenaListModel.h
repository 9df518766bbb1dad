#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "heroes/ArenaHeroData.h"
#include "heroes/HeroRecords.h"
#include "values/Json.h"

namespace Ostra {

class HeroData;

// A player in the arena's rank list, or the player's opponent in the drill.
struct ArenaListModel {
  int32_t CityLevel = 0;
  std::string CityName;
  std::vector<ArenaHeroData> ArenaheroData;         // at most eight
  std::vector<std::shared_ptr<HeroData>> heroData;  // only for scripts, which also fill it
  int32_t Index = 0;                                // rank
  int64_t UserID = 0;
  std::string Title, ActivityTitle, Head;
  int32_t Might = 0;  // sum of the combat power of all heroes

  ArenaListModel() = default;
  explicit ArenaListModel(const ArenaSimVO& opponent);
  void FillFromArena(const Json& json);

  // Returns up to five opponents for the player with the rank `own`. They are the players in `ladder` that the player
  // may challenge, chosen at equal distances, so that some are stronger than the player and some weaker.
  static std::vector<ArenaListModel> opponents(const std::vector<ArenaListModel>& ladder, int32_t own);
};

}  // namespace Ostra
