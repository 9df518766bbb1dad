#include "heroes/BattleUnitModel.h"

#include "heroes/HeroData.h"
#include "heroes/HeroPropertyHelper.h"
#include "rules/CombatPower.h"
#include "tables/EnemyHeroTableItem.h"
#include "tables/ExcelData.h"
#include "tables/MonsterBuildTableItem.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"
#include "world/Log.h"

namespace Ostra {

namespace {

const StatColumns<BattleUnitModel>& modelStats() {
  static const StatColumns<BattleUnitModel> fields;
  return fields;
}

template <class Row>
void copyStats(BattleUnitModel& to, const Row& from, const StatColumns<Row>& columns) {
  for (size_t stat = 0; stat < kHeroStats; ++stat) modelStats().at(to, stat) = columns(from, stat);
}

void copySoldier(BattleUnitModel& to, const unitTableItem& row) {
  static const StatColumns<unitTableItem> columns("Battle");
  copyStats(to, row, columns);
  to.MinAttackRange = row.BattleMinAttackRange;
  to.battleUnitType = BattleUnitType::Soldier;
  to.battleUnitPhysicsType = BattleUnitPhysicsType::None;
}

template <class Row>
void copyBuilding(BattleUnitModel& to, const Row& row) {
  static const StatColumns<Row> columns;
  copyStats(to, row, columns);
  to.MinAttackRange = row.MinAttackRange;
  to.battleUnitType = row.BattleType == "Resource"  ? BattleUnitType::Building_Resource
                      : row.BattleType == "Defense" ? BattleUnitType::Building_Defense
                                                    : BattleUnitType::Building_Function;
  to.battleUnitPhysicsType = BattleUnitPhysicsType::None;
}

}  // namespace

void BattleUnitModel::InitSoldierModel(std::string_view soldierListID) {
  if (const unitTableItem* row = ExcelData::GetunitDic().find(soldierListID))
    copySoldier(*this, *row);
  else
    Log::error("{} solider is not occur========================", soldierListID);
}

void BattleUnitModel::InitSoldierModelByCodenameAndLevel(
    std::string_view soldierCodename, int32_t soldierLevel, float heroDominate) {
  const unitTableItem* const row = TableHelper::GetSoldierByClientNameAndLevel(soldierCodename, soldierLevel);
  if (!row)
    return Log::error("Can't summon '{}': the table unit has no row for level {}", soldierCodename, soldierLevel);
  copySoldier(*this, *row);
  const float factor = rules::leadershipFactor(heroDominate, loadedTables().get<globalsTableItem>());
  MaxHP *= factor;
  SecondAttack *= factor;
  SecondCityAttack *= factor;
}

void BattleUnitModel::InitBuildModelByCodenameAndLevel(std::string_view buildCodename, int32_t buildLevel) {
  if (const buildingsTableItem* row = TableHelper::GetBuildByCodeNameAndLevel(buildCodename, buildLevel))
    copyBuilding(*this, *row);
  else
    Log::error("The table buildings has no row for '{}' at level {}", buildCodename, buildLevel);
}

void BattleUnitModel::InitBuildModelByListId_PVE(std::string_view monsterBuildListID) {
  if (const MonsterBuildTableItem* row = ExcelData::GetMonsterBuildTableItem(monsterBuildListID))
    copyBuilding(*this, *row);
}

void BattleUnitModel::InitHeroModel_PVE(std::string_view enemyHeroListID) {
  const EnemyHeroTableItem* const enemy = ExcelData::GetEnemyHeroDic().find(enemyHeroListID);
  // The stats come from the row of the hero that the enemy is based on. The enemy's level and its own changes of the
  // stats don't count here.
  const heroTableItem* const row = enemy ? ExcelData::GetheroTableItem(enemy->Hero_ID) : nullptr;
  if (!row) return Log::error("{} hero or child is not occur========================", enemyHeroListID);
  static const StatColumns<heroTableItem> columns;
  copyStats(*this, *row, columns);
  HP = MaxHP;
  battleUnitType = BattleUnitType::Hero;
  battleUnitPhysicsType = static_cast<BattleUnitPhysicsType>(row->HeroType);
}

void BattleUnitModel::AddValues(std::string_view type, float num) {
  if (const size_t stat = heroStat(type); stat < kGrowingStats) modelStats().at(*this, stat) += num;
}

namespace {

// Adjusts the five stats of a preset enemy that grow with the level. If its row has a fixed value for a stat, that is
// used. Otherwise the stat is multiplied by the factor of the row. 0: the row has no such value or factor.
void overrideStats(BattleUnitModel& model, const EnemyHeroTableItem& enemy) {
  static const StatColumns<EnemyHeroTableItem, kGrowingStats> factors("", "_Factor");
  for (size_t stat = 0; stat < kGrowingStats; ++stat) {
    float& value = modelStats().at(model, stat);
    if (const auto manual = enemy.GetValue(fmt::format("Manual_{}", kHeroStatNames[stat])).as<int32_t>())
      value = static_cast<float>(manual);
    else if (const float factor = factors(enemy, stat); factor != 0)
      value *= factor;
  }
}

}  // namespace

const std::shared_ptr<BattleUnitModel>& BattleUnitModelItem::BattleUnitModel() {
  if (needUpdate_) Calculation();
  return battleUnitModel_;
}

void BattleUnitModelItem::Calculation() {
  if (!battleUnitModel_) battleUnitModel_ = std::make_shared<Ostra::BattleUnitModel>();
  needUpdate_ = false;
  if (!heroData_ || heroData_->From == HeroFromType::Other) return;  // the client doesn't compute their stats

  const HeroData& hero = *heroData_;
  const HeroPropertyDic stats = HeroPropertyHelper::CalculationPropertyValue(hero, lineType_);
  for (size_t stat = 0; stat < kHeroStats; ++stat) modelStats().at(*battleUnitModel_, stat) = stats[stat].PropertyValue;
  if (hero.EnemyHeroTableItem) overrideStats(*battleUnitModel_, *hero.EnemyHeroTableItem);
  battleUnitModel_->HP = battleUnitModel_->MaxHP;
}

const EnumTable<BattleUnitType> kBattleUnitType =
    Members<BattleUnitType::Hero, BattleUnitType::Soldier, BattleUnitType::Building_Function,
        BattleUnitType::Building_Resource, BattleUnitType::Building_Defense, BattleUnitType::Building_Obstacles>{};
const EnumTable<BattleUnitPhysicsType> kBattleUnitPhysicsType = Members<BattleUnitPhysicsType::Feng,
    BattleUnitPhysicsType::Lin, BattleUnitPhysicsType::Huo, BattleUnitPhysicsType::Shan, BattleUnitPhysicsType::None>{};

const MemberTable<BattleUnitModelItem> kBattleUnitModelItem = Members<&BattleUnitModelItem::BattleUnitModel,
    &BattleUnitModelItem::SetNeedUpdate, &BattleUnitModelItem::Calculation>{};

const MemberTable<BattleUnitModel> kBattleUnitModel = Members<&BattleUnitModel::InitHeroModel_PVE,
    &BattleUnitModel::InitSoldierModelByCodenameAndLevel, &BattleUnitModel::AddValues, &BattleUnitModel::HP,
    &BattleUnitModel::MaxHP, &BattleUnitModel::SecondAttack, &BattleUnitModel::SecondCityAttack,
    &BattleUnitModel::Defence, &BattleUnitModel::Technique, &BattleUnitModel::AttackSpeed, &BattleUnitModel::MoveSpeed,
    &BattleUnitModel::DamagePlus, &BattleUnitModel::DestroyPlus, &BattleUnitModel::AttackPlus,
    &BattleUnitModel::FixedDamage, &BattleUnitModel::DamageDerate, &BattleUnitModel::DestroyDerate,
    &BattleUnitModel::AttackDerate, &BattleUnitModel::FixedResistance, &BattleUnitModel::Crit,
    &BattleUnitModel::CritRatePlus, &BattleUnitModel::CritDamagePlus, &BattleUnitModel::Tenacity,
    &BattleUnitModel::CritRateDerate, &BattleUnitModel::CritDamageDerate, &BattleUnitModel::HPRecovery,
    &BattleUnitModel::CurePlus, &BattleUnitModel::TreatmentAbility, &BattleUnitModel::HPSteal,
    &BattleUnitModel::SingleAbility, &BattleUnitModel::RestraintEnemy, &BattleUnitModel::Plunder,
    &BattleUnitModel::DestroyCity, &BattleUnitModel::Garrison, &BattleUnitModel::Protect,
    &BattleUnitModel::MeleeResistance, &BattleUnitModel::RemoteResistance, &BattleUnitModel::Dominate,
    &BattleUnitModel::Arming, &BattleUnitModel::Fields, &BattleUnitModel::MeetAgainst, &BattleUnitModel::Siege,
    &BattleUnitModel::DefendCity, &BattleUnitModel::SneakAttack, &BattleUnitModel::Insight,
    &BattleUnitModel::RushRescue, &BattleUnitModel::Supply, &BattleUnitModel::AttackDistance,
    &BattleUnitModel::DamageRange, &BattleUnitModel::SkillDistance, &BattleUnitModel::FirstCDTimeBonus,
    &BattleUnitModel::FirstCDTimeImprove, &BattleUnitModel::CDTimeBonus, &BattleUnitModel::CDTimeImprove,
    &BattleUnitModel::SoldiersSummoned, &BattleUnitModel::SoldierTroops, &BattleUnitModel::DurableAddition,
    &BattleUnitModel::ChargeBonus, &BattleUnitModel::MoraleAddition, &BattleUnitModel::StrategyBonus,
    &BattleUnitModel::LifeBonus, &BattleUnitModel::ImmuneStun, &BattleUnitModel::ImmunePoisoning,
    &BattleUnitModel::ImmuneBleeding, &BattleUnitModel::ImmuneInvalidSkill, &BattleUnitModel::ImmuneDeceleration,
    &BattleUnitModel::ImmuneWeak, &BattleUnitModel::ImmuneFightBack, &BattleUnitModel::ImmuneRidicule,
    &BattleUnitModel::MinAttackRange, &BattleUnitModel::battleUnitType, &BattleUnitModel::battleUnitPhysicsType>{};

}  // namespace Ostra
