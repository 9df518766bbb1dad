#pragma once

namespace Ostra {

// The constants of the damage formula, each named as its row of the table globals. They are read once.
struct BattleParameterModel {
  float CRIT_RATE = 0, FINAL_CRIT_MIN = 0, FINAL_CRIT_MAX = 0, FINAL_CRIT_DM_MIN = 0, FINAL_CRIT_DM_MAX = 0;
  float CITY_ATTACK_COEFFICIENT_MIN = 0, CITY_ATTACK_COEFFICIENT_MAX = 0;
  float ATTACK_COEFFICIENT_MIN = 0, ATTACK_COEFFICIENT_MAX = 0;
  float FIDLES_ATTACKPLUS_RATE = 0, FIDLES_ATTACKDERATE_RATE = 0, MEETAGAINST_ATTACKPLUS_RATE = 0,
        MEETAGAINST_ATTACKDERATE_RATE = 0, SIEGE_ATTACKPLUS_RATE = 0, SIEGE_ATTACKDERATE_RATE = 0,
        DEFENDCITY_ATTACKPLUS_RATE = 0, DEFENDCITY_ATTACKDERATE_RATE = 0;
  float HEAL_ADJUST_RATE = 0, ATTACK_ADJUST_RATE = 0, CITY_ATTACK_ADJUST_RATE = 0;

  static const BattleParameterModel& GetInstance();
};

}  // namespace Ostra
