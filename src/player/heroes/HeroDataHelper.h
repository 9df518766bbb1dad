#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "heroes/HeroRecords.h"
#include "values/Json.h"

namespace Ostra {

// Creates heroes of the player and of other players, and preset enemies.
class HeroDataHelper {
public:
  using Hero = std::shared_ptr<HeroData>;

  // These functions create a hero of the player, either a new hero or a hero from the server's data. If the table has
  // no row for the hero, they log an error, and the hero has no stats.
  static Hero NewHeroData(int64_t guid, const std::string& heroListID, int32_t level);
  static Hero NewHeroData(const XqProtocol::S2C_HeroData& record,
      const std::vector<std::shared_ptr<SoldierModel>>& soldiers,
      const std::vector<std::shared_ptr<EquipmentModel>>& equipments);

  // Creates a hero that is only displayed, such as another player's hero or a reward. Its stats are 0.
  static Hero NewHeroData(const std::string& heroListID, int32_t level, int32_t star, int32_t tupoCount);
  static Hero FillFrom(const std::string& heroListID, int32_t level, int32_t star, int32_t tupoCount) {
    return NewHeroData(heroListID, level, star, tupoCount);
  }
  static Hero FillFromBattleJson(const Json& json);  // a hero of a match, with its stats; throws if a key is missing
  static Hero FillFromBattleVO(const HeroSimVO& record);  // another player's hero without stats

  static Hero FillFromTableDataMonster(const std::string& enemyHeroListID);  // a preset enemy

  // Copies columns of the hero's row into the hero, and computes the levels of its skills.
  static void initTableData(HeroData& hero, const heroTableItem& row, const hero_advanceTableItem* advance);

  static bool IsNewGet(const HeroData& hero);  // whether the hero has the "new" badge
  static void IsNewGet(const HeroData& hero, bool value);
  static bool CheckCanBeUsedHero(const HeroData& hero);  // whether the hero can be dismissed
};

}  // namespace Ostra
