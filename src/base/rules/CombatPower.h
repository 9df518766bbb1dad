#pragma once

#include "rules/Constants.h"
#include "values/Geometry.h"

namespace Ostra::rules {

// Returns the battle power of a unit: its attack, siege attack and defence in one number.
template <class Stats>
int32_t combatPowerOf(const Stats& m, const Table<globalsTableItem>& globals) {
  const auto over = [](float dividend, float divisor) { return divisor == 0 ? 0 : dividend / divisor; };
  const auto time = static_cast<float>(constant(globals, "BattleTime_BATTLE_VALUE").NumberValue);
  const auto pace = static_cast<float>(constant(globals, "AttackSpeed_BATTLE_VALUE").DoubleValue);
  const float attack = m.SecondAttack * (1 + m.DamagePlus + m.AttackPlus) + over(m.FixedDamage, m.AttackSpeed);
  const float siege = m.SecondCityAttack * (1 + m.DestroyPlus + m.AttackPlus) + over(m.FixedDamage, m.AttackSpeed);
  const float defence = m.MaxHP * (1 + m.DamageDerate + m.AttackDerate) + m.FixedResistance * over(time, pace);
  return toInt(10 * ((attack + siege) + over(defence, time)));
}

// Returns the factor by which a leader's stat Dominate strengthens the soldiers that the leader summons.
inline float leadershipFactor(float dominate, const Table<globalsTableItem>& globals) {
  return static_cast<float>(constant(globals, "DOMINATE_RATE").DoubleValue) * dominate + 1;
}

}  // namespace Ostra::rules
