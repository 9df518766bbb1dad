#include "field/NeededSkillFiles.h"

#include <algorithm>

#include "buildings/MapRawData.h"
#include "heroes/BattleSkillData.h"
#include "heroes/HeroData.h"
#include "heroes/SoldierModel.h"
#include "tables/SpellTableItem.h"
#include "tables/SummonUnitTableItem.h"
#include "tables/TableHelper.h"
#include "tables/UserShenqiTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra {

namespace {

void add(std::vector<std::string>& files, std::string_view name) {
  if (!name.empty() && std::ranges::find(files, name) == files.end()) files.emplace_back(name);
}

}  // namespace

NeededSkillFiles::NeededSkillFiles(const GameBattle::BattleData& battle) {
  for (const auto& [id, tactic] : battle.Attacker->BattleSkillDatas)
    if (tactic->StaticSpellTable()) add(tactics, tactic->StaticSpellTable()->SkillFileName);
  for (const auto& hero : battle.Attacker->BattleHeroDatas) addHero(*hero.HeroData);
  for (const auto& lent : battle.Attacker->BattleSolderDatas)
    if (lent->SoldierModel->tableSoldier) add(units, lent->SoldierModel->tableSoldier->SkillFileName);
  for (const GameBattle::HelpUnit& help : battle.Defender->helpUnitList)
    add(units, ExcelData::GetunitTableItem(help.HelpUnitId)->SkillFileName);
  if (const auto city = battle.Defender->PlayerMapRawData)
    for (const MapRawData::GridRawData& grid : city->GridRawDatas)
      for (const MapRawData::ItemRawData& item : grid.Items) {
        if (item.ItemHeroData) addHero(*item.ItemHeroData);
        if (item.ItemBuildData) addBuilding(*item.ItemBuildData);
      }
}

void NeededSkillFiles::addHero(HeroData& hero) {
  if (hero.heroTableItem) add(units, hero.heroTableItem->SkillFileName);
  for (const auto& soldier : hero.AddditionSoldier)
    if (soldier && soldier->tableSoldier) {
      addSummoned(soldier->tableSoldier->SupportSummon);
      addSummoned(soldier->tableSoldier->Summon);
    }
  for (const unitTableItem* const called : hero.HeroCallUnitData().Tab_unit_list) add(units, called->SkillFileName);
}

void NeededSkillFiles::addSummoned(std::string_view summonId) {
  if (summonId.empty() || summonId == "0") return;
  if (const SummonUnitTableItem* const row = ExcelData::GetSummonUnitTableItem(summonId))
    if (const unitTableItem* const unit =
            TableHelper::GetSoldierByClientNameAndLevel(row->UnitCodename, row->UnitLevel))
      add(units, unit->SkillFileName);
}

void NeededSkillFiles::addBuilding(const BuildingData& building) {
  if (building.AssocHeroData) return addHero(*building.AssocHeroData);
  if (building.BuildingType != BuildingDataType::Normal) return;
  if (building.staticBuild) add(units, building.staticBuild->SkillFileName);
  addSummoned(building.Summon);
  if (building.Group != "Shenqi") return;
  if (const UserShenqiTableItem* const relic = ExcelData::GetUserShenqiDic().find(building.shenqiId))
    add(units, relic->SkillFileName);
}

}  // namespace Ostra
