#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "heroes/LineupData.h"
#include "reflection/Type.h"
#include "rules/PropertyType.h"

namespace Ostra {

class HeroData;

enum class BattleUnitType : int32_t {
  Hero,
  Soldier,
  Building_Function,
  Building_Resource,
  Building_Defense,
  Building_Obstacles
};
// The element of a hero, from the column `HeroType` in the table hero: wind, forest, fire or mountain.
enum class BattleUnitPhysicsType : int32_t { Feng = 1, Lin, Huo, Shan, None };

// The stats of one unit in a battle. They come from the row of a soldier or building, from the hero formula or from the
// server. The unit copies them when it enters the battle.
struct BattleUnitModel {
  // A battle outside the city stores the remaining hit points of the attacker's heroes here. These heroes still
  // start each battle with full health.
  float HP = 0;
  float MaxHP = 0, SecondAttack = 0, SecondCityAttack = 0, Defence = 0, Technique = 0, AttackSpeed = 0, MoveSpeed = 0,
        DamagePlus = 0, DestroyPlus = 0, AttackPlus = 0, FixedDamage = 0, DamageDerate = 0, DestroyDerate = 0,
        AttackDerate = 0, FixedResistance = 0, Crit = 0, CritRatePlus = 0, CritDamagePlus = 0, Tenacity = 0,
        CritRateDerate = 0, CritDamageDerate = 0, HPRecovery = 0, CurePlus = 0, TreatmentAbility = 0, HPSteal = 0,
        SingleAbility = 0, RestraintEnemy = 0, Plunder = 0, DestroyCity = 0, Garrison = 0, Protect = 0,
        MeleeResistance = 0, RemoteResistance = 0, Dominate = 0, Arming = 0, Fields = 0, MeetAgainst = 0, Siege = 0,
        DefendCity = 0, SneakAttack = 0, Insight = 0, RushRescue = 0, Supply = 0, AttackDistance = 0, DamageRange = 0,
        SkillDistance = 0, FirstCDTimeBonus = 0, FirstCDTimeImprove = 0, CDTimeBonus = 0, CDTimeImprove = 0,
        SoldiersSummoned = 0, SoldierTroops = 0, DurableAddition = 0, ChargeBonus = 0, MoraleAddition = 0,
        StrategyBonus = 0, LifeBonus = 0, ImmuneStun = 0, ImmunePoisoning = 0, ImmuneBleeding = 0,
        ImmuneInvalidSkill = 0, ImmuneDeceleration = 0, ImmuneWeak = 0, ImmuneFightBack = 0, ImmuneRidicule = 0;
  float MinAttackRange = 0;
  BattleUnitType battleUnitType = {};
  BattleUnitPhysicsType battleUnitPhysicsType = {};

  // These functions read the stats from a row of the tables. If the row is missing, they log an error and change
  // nothing. Only InitHeroModel_PVE sets HP.
  void InitSoldierModel(std::string_view soldierListID);
  void InitSoldierModelByCodenameAndLevel(
      std::string_view soldierCodename, int32_t soldierLevel, float heroDominate);  // a soldier that a hero summons
  void InitBuildModelByCodenameAndLevel(std::string_view buildCodename, int32_t buildLevel);
  void InitBuildModelByListId_PVE(std::string_view monsterBuildListID);
  void InitHeroModel_PVE(std::string_view enemyHeroListID);

  // Adds `num` to one of the five stats that grow with the level, such as "MaxHP". Ignores other stats.
  void AddValues(std::string_view type, float num);

  // Copies the stats to a unit of a battle. The unit gets full hit points, whatever the value of HP.
  template <class Unit>
  void SetToUnit(Unit& unit) const {
    using P = PropertyType;
    unit.SetProperty(P::MaxHP, MaxHP);
    unit.SetProperty(P::HP, MaxHP);
    for (const Member* field : typeOf<BattleUnitModel>().fields())
      if (&field->type() == &typeOf<float>() && field->name != P::MaxHP && field->name != P::HP)
        unit.SetProperty(field->name, *static_cast<const float*>(typeOf<BattleUnitModel>().find(this, *field)));
    unit.SetProperty(P::BattleUnitType, static_cast<int32_t>(battleUnitType));
    unit.SetProperty(P::BattleUnitPhysicsType, static_cast<int32_t>(battleUnitPhysicsType));
    unit.SetProperty(P::CurAttackSpeed, AttackSpeed);
    for (const std::string_view none : {P::ImmuneBuff, P::ImmuneDebuff, P::ImmuneNullbuff})
      unit.SetProperty(none, 0.0f);
    unit.InitPropertyEnd();
  }
};

// The stats of a hero in one kind of lineup. After a call of SetNeedUpdate, they are computed again when they are next
// read.
class BattleUnitModelItem {
public:
  explicit BattleUnitModelItem(BattleLineupType lineType) : lineType_(lineType) {}  // without a hero; all stats are 0
  BattleUnitModelItem(const HeroData& heroData, BattleLineupType lineType)
      : heroData_(&heroData), lineType_(lineType) {}

  // Always returns the same object. Code that keeps the object sees a later change only after the next call.
  const std::shared_ptr<Ostra::BattleUnitModel>& BattleUnitModel();
  void SetNeedUpdate() { needUpdate_ = true; }
  void Calculation();

private:
  const HeroData* heroData_ = nullptr;  // the hero that has these stats; null: all stats are 0
  BattleLineupType lineType_;
  bool needUpdate_ = true;
  std::shared_ptr<Ostra::BattleUnitModel> battleUnitModel_;
};

}  // namespace Ostra
