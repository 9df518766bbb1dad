#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "heroes/HeroRecords.h"
#include "values/Json.h"

namespace Ostra {

// Makes heroes: the player's own, those of other players, and preset enemies.
class HeroDataHelper {
public:
  using Hero = std::shared_ptr<HeroData>;

  // The player's: just recruited, or as the server has it. One without a row in the table is reported and stays empty.
  static Hero NewHeroData(int64_t guid, const std::string& heroListID, int32_t level);
  static Hero NewHeroData(const XqProtocol::S2C_HeroData& record,
      const std::vector<std::shared_ptr<SoldierModel>>& soldiers,
      const std::vector<std::shared_ptr<EquipmentModel>>& equipments);

  // Somebody's, to be shown.
  static Hero NewHeroData(const std::string& heroListID, int32_t level, int32_t star, int32_t tupoCount);
  static Hero FillFrom(const std::string& heroListID, int32_t level, int32_t star, int32_t tupoCount) {
    return NewHeroData(heroListID, level, star, tupoCount);
  }
  static Hero FillFromBattleJson(const Json& json);  // with its statistics. Throws when a key is missing
  static Hero FillFromBattleVO(const HeroSimVO& record);

  static Hero FillFromTableDataMonster(const std::string& enemyHeroListID);

  // Copies the rows' columns into the hero.
  static void initTableData(HeroData& hero, const heroTableItem& row, const hero_advanceTableItem* advance);

  static bool IsNewGet(const HeroData& hero);  // its badge
  static void IsNewGet(const HeroData& hero, bool value);
  static bool CheckCanBeUsedHero(const HeroData& hero);  // free to be used up
};

}  // namespace Ostra
