#pragma once

#include <vector>

#include "core/Hook.h"
#include "fighters/Fighter.h"
#include "world/Global.h"

namespace Ostra::GameBattle {

// The fighters of a battle, by side and role, and the events of the battle.
struct BattleUnits {
  using List = std::vector<Ref<Fighter>>;
  List Players;                  // the attacker's heroes and soldiers on the field
  List AllEnemys;                // all defenders and buildings in the city
  List Enemys;                   // the buildings of the city, except for walls
  List DefArmy;                  // heroes that defend the city
  List DefHeroAndSoldier;        // heroes and soldiers that defend the city
  List OutBattleEnemeys;         // defenders on the field outside the city
  List HideObjects;              // fighters that appear later
  List Spells;                   // the attacker's tactics; can't be targets
  List Children;                 // archers on towers; can't be targets
  bool isEmptyReported = false;  // the battle log was told that nothing is left to plunder

  struct FoundTarget {
    Ref<Fighter> target, finder;
  };
  // The last target that a fighter of the attacker (MyTarget) or of the defender (EnemyTarget) has found. Other
  // fighters beside that fighter take the same target, if it is in range and of the type that they prefer.
  FoundTarget MyTarget, EnemyTarget;
  FoundTarget& lastFoundTarget(BaseObject::Camp of) { return of == BaseObject::Camp::Self ? MyTarget : EnemyTarget; }

  // Returns the possible targets for the fighters of this side. If `isAll` is false, the attackers of a city get only
  // the buildings except for walls. If no such building is left, they get only the heroes, and at last all others.
  const List& GetEnemys(BaseObject::Camp of, bool isAll) const;
  const List& GetDefArmy(bool isOnlyHero) const;
  Ref<Fighter> FindBaseObject(int64_t recordId) const;

  void AddHideObject(Fighter& unit);
  void RemoveHideObject(Fighter& unit);
  void RemoveAllHideObject();

  // Raised before a hit reduces the health of a fighter; arguments: the fighter, the damage.
  Event<Fighter&, float> onStruck;
  // Raised after a fighter was damaged or healed. Arguments: the fighter, the attacker, the damage. Damage below 0 is
  // healing.
  Event<Fighter&, Ref<GameLib::KvUnit::Unit>, float> onHurt;
  // Raised in a replay when a fighter would be damaged or healed. The actual damage is in the record.
  Event<Fighter&, Ref<GameLib::KvUnit::Unit>> onReplayedHit;
  Event<Fighter&, Ref<GameLib::KvUnit::Unit>> onDying;
  Event<Fighter&> onDied;
  Event<> onStep;  // raised in each battle step, before the units are updated

  // Creates summoned soldiers.
  using AddSoldier = Ref<Fighter>(const std::string& unitListID, vec3 place, BaseObject::Camp camp, bool isOutCity);
  Hook<AddSoldier> addSoldier{"summoned soldiers"};
  // Summons the next soldier at the end of the battle step. So at most one soldier is summoned per step.
  Callback<> nextSummon;
};
inline BattleUnits& battleUnits() { return service<BattleUnits>(); }

}  // namespace Ostra::GameBattle
