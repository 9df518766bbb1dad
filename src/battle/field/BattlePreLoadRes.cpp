#include "field/BattlePreLoadRes.h"

#include <algorithm>

#include "abilities/UnitHelper.h"
#include "assets/PoolManager.h"
#include "buildings/MapRawData.h"
#include "core/EventHelper.h"
#include "core/RunPlatformHelper.h"
#include "core/Stopwatch.h"
#include "heroes/BattleSkillData.h"
#include "heroes/HeroData.h"
#include "heroes/SoldierModel.h"
#include "match/BattleData.h"
#include "match/GameBattleHelper.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "tables/SummonUnitTableItem.h"
#include "tables/TableHelper.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra {

namespace {

constexpr int32_t kDebris = 3;  // of a building, at once

void count(NeededAssets::Counts& counts, std::string_view name, int32_t number) {
  if (!isNoAsset(std::string(name))) counts[std::string(name)] += number;
}

// Adornments cost memory that small devices haven't.
bool isMore1GRAM() { return RunPlatformHelper::DeviceInfo().RAMSize > 1024; }

}  // namespace

BattlePreLoadRes::BattlePreLoadRes() {
  neededAssets() = {};
  const GameBattle::BattleData& battle = GameBattle::BattleData::Instance();
  for (const auto& hero : battle.Attacker->BattleHeroDatas) {
    addHero(*hero.HeroData);
    if (isMore1GRAM()) count(effects_, "Spell/Effect_Hero_chuchang", 1);
  }
  for (const auto& lent : battle.Attacker->BattleSolderDatas)
    if (lent->SoldierModel->tableSoldier) addSoldier(*lent->SoldierModel->tableSoldier, lent->MaxNum);
  if (const auto city = battle.Defender->PlayerMapRawData)
    for (const MapRawData::GridRawData& grid : city->GridRawDatas)
      for (const MapRawData::ItemRawData& item : grid.Items) {
        if (item.ItemHeroData) addHero(*item.ItemHeroData);
        if (item.ItemBuildData) addBuilding(*item.ItemBuildData);
      }
  UnitHelper::NoteSkills(skills_);
  std::vector<std::string> tactics;
  for (const auto& [id, tactic] : battle.Attacker->BattleSkillDatas) tactics.push_back(id);
  UnitHelper::NoteSpells(tactics);
}

void BattlePreLoadRes::addSkill(std::string_view row) {
  if (!isNoAsset(std::string(row)) && std::ranges::find(skills_, row) == skills_.end()) skills_.emplace_back(row);
}
void BattlePreLoadRes::addSkill(const std::string& id, int32_t level) {
  if (!isNoAsset(id) && level != -1) addSkill(fmt::format("{}{}", id, level));
}

void BattlePreLoadRes::addHero(const HeroData& hero) {
  const bool isSenior = hero.heroTableItem && hero.heroTableItem->UniorHer == 1;
  count(isSenior ? heroes_ : units_, hero.Model, 1);
  if (isSenior) {
    addSkill(hero.NormalSkills, hero.NormalSkillsLevel);
    addSkill(hero.ActiveSkills, hero.ActiveSkillsLevel);
    addSkill(hero.ExtraSkills, hero.ExtraSkillsLevel);
    addSkill(hero.PassiveSkills, hero.PassiveSkillsLevel);
  } else {
    addSkill(hero.NormalSkills);
  }
  for (const auto& soldier : hero.AddditionSoldier)
    if (soldier && soldier->tableSoldier) {
      addSummoned(soldier->tableSoldier->SupportSummon);
      addSummoned(soldier->tableSoldier->Summon);
    }
}

void BattlePreLoadRes::addSummoned(std::string_view summonId) {
  if (summonId.empty() || summonId == "0") return;
  if (const SummonUnitTableItem* const row = ExcelData::GetSummonUnitTableItem(summonId))
    if (const unitTableItem* const unit =
            TableHelper::GetSoldierByClientNameAndLevel(row->UnitCodename, row->UnitLevel))
      addSoldier(*unit, row->MaxNum);
}

void BattlePreLoadRes::addSoldier(const unitTableItem& unit, int32_t number) {
  count(units_, unit.Model, number);
  addSkill(unit.AttackSkill);
  addSkill(unit.PassiveSkill);
  if (!isMore1GRAM()) return;
  for (const char* const effect : {"Hero/Effect_Her_common/Effect_Uni_SummonSoldiers",
           "Hero/Effect_Her_common/Effect_Her_biaoshi", "Soilder/Effect_Uni_ty_siwang"})
    count(effects_, effect, number);
}

void BattlePreLoadRes::addBuilding(const BuildingData& building) {
  if (building.tid == BuildTID::ShenJiang) {
    if (building.AssocHeroData) addHero(*building.AssocHeroData);
    return;
  }
  count(buildings_, building.model, 1);
  addSkill(building.AttackSkill);
  addSummoned(building.Summon);
  count(ruins_, GameBattleHelper::GetBuildBombEffect(building.gridW, building.gridH), 1);
  count(ruins_, building.BuildingRuin, 1);
  if (!building.BrokenEffect.empty())
    effects_["Hero/Effect_Her_common/" + building.BrokenEffect] = kDebris;  // few are struck at once
  AddParticleForUI("yanwu_feixu", 1);
  if (building.stored_glod > 0) AddParticleForUI("Effect_Bui_jinbishouji_Body_002", 1);
  if (building.stored_food > 0) AddParticleForUI("Effect_Bui_maisuishouji_Body_002", 1);
}

void BattlePreLoadRes::AddParticleForUI(const std::string& name, int32_t num) { count(effectsForUI_, name, num); }

std::vector<NeedLoadAssetsItem> BattlePreLoadRes::GetNeedLoadAssetsItems() const {
  const NeededAssets& needed = neededAssets();
  std::vector<NeedLoadAssetsItem> all;
  const auto add = [&](AssetType kind, std::initializer_list<const Counts*> lists) {
    NeedLoadAssetsItem& item = all.emplace_back(NeedLoadAssetsItem{.AssetType = kind});
    for (const Counts* const list : lists)
      for (const auto& [name, number] : *list)
        if (std::ranges::find(item.FileNames, name) == item.FileNames.end()) item.FileNames.push_back(name);
  };
  add(AssetType::ParticleForBattle, {&effects_, &needed.effects});
  add(AssetType::ParticleForUI, {&effectsForUI_});
  add(AssetType::Sound, {&needed.sounds});
  add(AssetType::Voice, {&needed.voices});
  add(AssetType::HeroModel, {&heroes_});
  add(AssetType::BuildModel, {&buildings_});
  add(AssetType::UnitModel, {&units_});
  add(AssetType::ScenePrefab, {&ruins_});
  return all;
}

Routine BattlePreLoadRes::Load(Callback<float> onProgress, Callback<> comFun) const {
  struct Copies {
    std::string name;
    bool isUI;
    int32_t number;
  };
  std::vector<Copies> pools;
  for (const Counts* const list : {&effects_, &std::as_const(neededAssets()).effects})
    for (const auto& [name, number] : *list) pools.push_back({name, false, number});
  for (const auto& [name, number] : effectsForUI_) pools.push_back({name, true, number});
  int32_t bars = 0;
  for (const auto& [name, number] : units_) bars += number;

  StopwatchItem budget(StopwatchUseType::OneFrame, true);
  const float steps = static_cast<float>(pools.size()) + static_cast<float>(bars);
  float done = 0;
  for (const Copies& copies : pools) {
    for (int32_t i = 0; i < copies.number; ++i) {
      PoolInstantiater::Cache(copies.name, copies.isUI, 1);
      if (!budget.CheckTimeOver()) continue;
      co_await nextFrame();
      budget.ResetAndStart();
    }
    EventHelper::Do(onProgress, ++done / steps);
  }
  for (int32_t i = 0; i < bars; ++i) {
    if (const auto panel = Panel_BloodControllerScript::Instance()) panel->InitObjList();
    EventHelper::Do(onProgress, ++done / steps);
    if (!budget.CheckTimeOver()) continue;
    co_await nextFrame();
    budget.ResetAndStart();
  }
  EventHelper::Do(comFun);
}

}  // namespace Ostra
