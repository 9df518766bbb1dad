#include "match/BattleParameterModel.h"

#include "reflection/Type.h"
#include "tables/Globals.h"

namespace Ostra {

const BattleParameterModel& BattleParameterModel::GetInstance() {
  struct Read : BattleParameterModel {
    Read() {
      const Type& type = typeOf<BattleParameterModel>();
      for (const Member* field : type.fields())
        *static_cast<float*>(type.find(static_cast<BattleParameterModel*>(this), *field)) =
            Globals::fraction(field->name);
    }
  };
  return service<Read>();
}

const MemberTable<BattleParameterModel> kBattleParameterModel = Members<&BattleParameterModel::CRIT_RATE,
    &BattleParameterModel::FINAL_CRIT_MIN, &BattleParameterModel::FINAL_CRIT_MAX,
    &BattleParameterModel::FINAL_CRIT_DM_MIN, &BattleParameterModel::FINAL_CRIT_DM_MAX,
    &BattleParameterModel::CITY_ATTACK_COEFFICIENT_MIN, &BattleParameterModel::CITY_ATTACK_COEFFICIENT_MAX,
    &BattleParameterModel::ATTACK_COEFFICIENT_MIN, &BattleParameterModel::ATTACK_COEFFICIENT_MAX,
    &BattleParameterModel::FIDLES_ATTACKPLUS_RATE, &BattleParameterModel::FIDLES_ATTACKDERATE_RATE,
    &BattleParameterModel::MEETAGAINST_ATTACKPLUS_RATE, &BattleParameterModel::MEETAGAINST_ATTACKDERATE_RATE,
    &BattleParameterModel::SIEGE_ATTACKPLUS_RATE, &BattleParameterModel::SIEGE_ATTACKDERATE_RATE,
    &BattleParameterModel::DEFENDCITY_ATTACKPLUS_RATE, &BattleParameterModel::DEFENDCITY_ATTACKDERATE_RATE,
    &BattleParameterModel::ATTACK_SPEED_MIN, &BattleParameterModel::ATTACK_SPEED_MAX,
    &BattleParameterModel::MOVE_SPEED_MIN, &BattleParameterModel::MOVE_SPEED_MAX,
    &BattleParameterModel::RUSH_RESCUE_RATE, &BattleParameterModel::DOMINATE_RATE, &BattleParameterModel::ARMING_RATE,
    &BattleParameterModel::TECHNIQUE_CRIT_RATE, &BattleParameterModel::DEFENCE_TENACITY_RATE,
    &BattleParameterModel::DEFENCE_ATTACKDERATE_RATE, &BattleParameterModel::TECHNIQUE_ATTACKPLUS_RATE,
    &BattleParameterModel::HEAL_ADJUST_RATE, &BattleParameterModel::ATTACK_ADJUST_RATE,
    &BattleParameterModel::CITY_ATTACK_ADJUST_RATE, &BattleParameterModel::GetInstance>{};

}  // namespace Ostra
