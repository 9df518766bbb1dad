#pragma once

#include <array>
#include <cstddef>
#include <string_view>

#include "reflection/Type.h"
#include "rules/PropertyType.h"

namespace Ostra {

// The stats of a hero, in the order in which HeroFormula computes them: the five growing stats first, and derived stats
// after those that they are derived from. Tables such as hero, unit and buildings have a column for each stat,
// others only for some.
inline constexpr size_t kHeroStats = 65;
inline constexpr size_t kGrowingStats = 5;

inline constexpr std::array<std::string_view, kHeroStats> kHeroStatNames = [] {
  using P = PropertyType;
  return std::array<std::string_view, kHeroStats>{P::MaxHP, P::SecondAttack, P::SecondCityAttack, P::Defence,
      P::Technique, P::AttackSpeed, P::MoveSpeed, P::Crit, P::Tenacity, P::DamagePlus, P::DamageDerate, P::DestroyPlus,
      P::DestroyDerate, P::AttackPlus, P::AttackDerate, P::FixedDamage, P::FixedResistance, P::CritRatePlus,
      P::CritRateDerate, P::CritDamagePlus, P::CritDamageDerate, P::HPRecovery, P::CurePlus, P::TreatmentAbility,
      P::HPSteal, P::SingleAbility, P::RestraintEnemy, P::Plunder, P::DestroyCity, P::Garrison, P::Protect,
      P::MeleeResistance, P::RemoteResistance, P::Dominate, P::Arming, P::Fields, P::MeetAgainst, P::Siege,
      P::DefendCity, P::SneakAttack, P::Insight, P::RushRescue, P::Supply, P::AttackDistance, P::DamageRange,
      P::SkillDistance, P::FirstCDTimeBonus, P::FirstCDTimeImprove, P::CDTimeBonus, P::CDTimeImprove,
      P::SoldiersSummoned, P::SoldierTroops, P::DurableAddition, P::ChargeBonus, P::MoraleAddition, P::StrategyBonus,
      P::LifeBonus, P::ImmuneStun, P::ImmunePoisoning, P::ImmuneBleeding, P::ImmuneInvalidSkill, P::ImmuneDeceleration,
      P::ImmuneWeak, P::ImmuneFightBack, P::ImmuneRidicule};
}();

// All properties of PropertyType, in the same order: those that only units have, the stats, and the faction.
inline constexpr auto kPropertyNames = [] {
  using P = PropertyType;
  std::array<std::string_view, kHeroStats + 9> names = {P::HP, P::MinAttackRange, P::BattleUnitType,
      P::BattleUnitPhysicsType, P::CurAttackSpeed, P::ImmuneBuff, P::ImmuneDebuff, P::ImmuneNullbuff};
  for (size_t i = 0; i < kHeroStats; ++i) names[8 + i] = kHeroStatNames[i];
  names.back() = P::Forces;
  return names;
}();

inline constexpr size_t kNoHeroStat = kHeroStats;
size_t heroStat(std::string_view name);  // kNoHeroStat for an unknown name

// Returns the key of a stat in the JSON of a match, such as maxHp for MaxHP.
std::string battleKey(std::string_view stat);

// Reads and writes the columns of some stats in a row class. The columns are found by name once; later access is as
// fast as to a field. `before` and `behind` are added to the name of the stat, as in BattleMaxHP and MaxHPUp.
template <class Row, size_t Count = kHeroStats, size_t First = 0>
class StatColumns {
public:
  explicit StatColumns(std::string_view before = "", std::string_view behind = "") {
    for (size_t i = 0; i < Count; ++i) {
      const std::string name = fmt::format("{}{}{}", before, kHeroStatNames[First + i], behind);
      const Member* const column = typeOf<Row>().field(name);
      if (!column || &column->type() != &typeOf<float>())
        throw Error("{} has no float member '{}'", typeOf<Row>().name(), name);
      offsets_[i] = column->offset;
    }
  }
  float operator()(const Row& row, size_t stat) const { return at(const_cast<Row&>(row), stat); }
  float& at(Row& row, size_t stat) const {
    return *reinterpret_cast<float*>(reinterpret_cast<std::byte*>(&row) + offsets_[stat - First]);
  }

private:
  std::array<std::ptrdiff_t, Count> offsets_;
};

}  // namespace Ostra
