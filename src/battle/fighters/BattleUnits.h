#pragma once

#include <vector>

#include "core/Hook.h"
#include "fighters/Fighter.h"
#include "world/Global.h"

namespace Ostra::GameBattle {

// The fighters of a battle, by side and role, and the events of the battle.
struct BattleUnits {
  using List = std::vector<Ref<Fighter>>;
  List Players;                  // the player's heroes and soldiers
  List AllEnemys;                // all fighters and buildings in the city
  List Enemys;                   // buildings that count for the result; no walls
  List DefArmy;                  // heroes that defend the city
  List DefHeroAndSoldier;        // heroes and soldiers that defend the city
  List OutBattleEnemeys;         // defenders on the field before the city
  List HideObjects;              // fighters that appear later
  List Spells;                   // the player's tactics; can't be targets
  List Children;                 // archers on towers; can't be targets
  bool isEmptyReported = false;  // the battle log has reported that nothing is left to plunder

  struct Find {
    Ref<Fighter> target, by;
  };
  Find MyTarget, EnemyTarget;  // last target found on each side; fighters beside the finder take it, too
  Find& lastFind(BaseObject::Camp of) { return of == BaseObject::Camp::Self ? MyTarget : EnemyTarget; }

  const List& GetEnemys(BaseObject::Camp of, bool isAll) const;  // possible targets of a side
  const List& GetDefArmy(bool isOnlyHero) const;
  Ref<Fighter> FindBaseObject(int64_t recordId) const;

  void AddHideObject(Fighter& unit);
  void RemoveHideObject(Fighter& unit);
  void RemoveAllHideObject();

  Event<Fighter&, float> onStruck;  // a hit, with its damage
  // The damaged unit, the attacker and the damage; below 0: healing.
  Event<Fighter&, Ref<GameLib::KvUnit::Unit>, float> onHurt;
  Event<Fighter&, Ref<GameLib::KvUnit::Unit>> onReplayedHit;  // a replayed effect hits; the record has the damage
  Event<Fighter&, Ref<GameLib::KvUnit::Unit>> onDying;
  Event<Fighter&> onDied;
  Event<> onStep;  // a step begins; all hits of the last step are done

  // Creates summoned soldiers.
  using AddSoldier = Ref<Fighter>(const std::string& unitListID, vec3 place, BaseObject::Camp camp, bool isOutCity);
  Hook<AddSoldier> addSoldier{"summoned soldiers"};
  // Summons the next soldier. At most one soldier is summoned per step. That happens after the update of all units, as
  // in a replay.
  Callback<> nextSummon;
};
inline BattleUnits& battleUnits() { return service<BattleUnits>(); }

}  // namespace Ostra::GameBattle
