#include "field/BattlePreLoadRes.h"

#include <algorithm>

#include "abilities/UnitHelper.h"
#include "assets/AssetItemManager_Models.h"
#include "assets/AssetItemManagers.h"
#include "assets/PoolManager.h"
#include "buildings/BuildHelper.h"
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
#include "tables/ExcelData.h"
#include "tables/SoundTableItem.h"
#include "tables/SummonUnitTableItem.h"
#include "tables/TableHelper.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"
#include "units/UnitCombineManager.h"

namespace Ostra {

namespace {

void count(NeededAssets::Counts& counts, std::string_view name, int32_t number) {
  if (!isNoAsset(std::string(name))) counts[std::string(name)] += number;
}

constexpr const char* kCure = "Hero/Effect_Her_common/Effect_Her_zhiliao";  // shown when an item heals the units

// Assets that every battle needs.
const NeedLoadAssetsItem kAlways[] = {
    {AssetType::GameUI,
        {"Panel_BattleMainView", "Panel_BattleTip", "Panel_FloatText", "Panel_BattleResultUI", "ItemBox"}},
    {AssetType::IconObjectDictionary, {"TokenIcon", "Quality", "HeroIcon", "Career", "SpellIcon", "TipsIcon"}},
    {AssetType::Music, {"MUSIC_BATTLE"}},
    {AssetType::Sound, {"SOUND_EFFECT_SETTLEMENT_WIN", "SOUND_EFFECT_SETTLEMENT_LOSE", "SOUND_PROMPT_BATTLE_ASSULT",
                           "SOUND_PROMPT_BATTLE_INTSIDE", "SOUND_PROMPT_BATTLE_OUTSIDE", "SOUND_PROMPT_DESTORY_PALACE",
                           "SOUND_PROMPT_DESTORY_HALF", "SOUND_PROMPT_DEFEAT", "SOUND_EFFECT_BATTLE_PROMPT_POSITIVE",
                           "SOUND_EFFECT_BATTLE_PROMPT_NEGATIVE", "SOUND_EFFECT_BATTLE_END"}},
};

// Sounds of the catapults, and of the gate that they destroy.
const NeedLoadAssetsItem kAtGates = {AssetType::Sound,
    {"SOUND_ACTION_TACTICS_MANGONEL", "SOUND_ACTION_BUILDING_ATTACK_JUPAO_02", "SOUND_EFFECT_BATTLE_COLLAPSE"}};

bool hasAdornments() { return !RunPlatformHelper::DeviceInfo().hasLittleMemory(); }

}  // namespace

BattlePreLoadRes::BattlePreLoadRes() {
  constexpr int32_t kStars = 3;
  neededAssets() = {};
  for (const char* const ofStars : {"Effect_UI_xingxing01", "Effect_UI_xingxing02"}) AddParticleForUI(ofStars, kStars);
  count(effects_, "Hero/Effect_Her_common/Effect_zhandou_daojishi", 1);
  const GameBattle::BattleData& battle = GameBattle::BattleData::Instance();
  for (const auto& hero : battle.Attacker->BattleHeroDatas) {
    addHero(*hero.HeroData);
    if (!hasAdornments()) continue;
    for (const char* const effect : {"Spell/Effect_Hero_chuchang", kCure}) count(effects_, effect, 1);
  }
  for (const auto& lent : battle.Attacker->BattleSolderDatas)
    if (lent->SoldierModel->tableSoldier) addSoldier(*lent->SoldierModel->tableSoldier, lent->MaxNum);
  if (const auto city = battle.Defender->PlayerMapRawData)
    for (const MapRawData::GridRawData& grid : city->GridRawDatas)
      for (const MapRawData::ItemRawData& item : grid.Items) {
        if (item.ItemHeroData) addHero(*item.ItemHeroData);
        if (item.ItemBuildData) addBuilding(*item.ItemBuildData);
      }
  if (const auto city = battle.Defender->PlayerMapRawData; city && city->GetChengmen()) {
    constexpr int32_t kStones = 10, kArrows = 12;  // stones of the catapults, arrows of a surprise attack
    count(effects_, "Skill/Arrow", kArrows);
    count(effects_, "Spell/TX_toushiji_zidan", kStones);
    count(effects_, "Spell/TX_toushiji_baozha", kStones);
    for (const std::string& sound : kAtGates.FileNames) count(sounds_, sound, 1);
  }
  for (const GameBattle::HelpUnit& help : battle.Defender->helpUnitList)
    addSoldier(*ExcelData::GetunitTableItem(help.HelpUnitId), help.HelpUnitNum);
  UnitHelper::NoteSkills(skills_);
  std::vector<std::string> tactics;
  for (const auto& [id, tactic] : battle.Attacker->BattleSkillDatas) {
    tactics.push_back(id);
    addSounds(tactic->Skill_Name());
  }
  UnitHelper::NoteSpells(tactics);
}

void BattlePreLoadRes::addSkill(std::string_view row) {
  row = row.substr(0, row.find_last_not_of(' ') + 1);  // the table may have blanks around the id
  row = row.substr(std::min(row.find_first_not_of(' '), row.size()));
  if (!isNoAsset(std::string(row)) && std::ranges::find(skills_, row) == skills_.end()) skills_.emplace_back(row);
}
void BattlePreLoadRes::addSkill(const std::string& id, int32_t level) {
  if (!isNoAsset(id) && level != -1) addSkill(fmt::format("{}{}", id, level));
}

void BattlePreLoadRes::addSounds(std::string_view codeName) {
  const SoundTableItem* const row = TableHelper::GetSoundByCodeName(codeName);
  if (!row) return;
  for (const TableText& sound : {row->DeploySound, row->CommonSkillSound, row->ActiveSkillSound, row->PassiveSkillSound,
           row->SummonSound, row->GetHitSound, row->DeathSound})
    count(sounds_, sound, 1);
  for (const TableText& voice : {row->DeployVoice, row->CommonSkillVoice, row->ActiveSkillVoice, row->PassiveSkillVoice,
           row->SummonVoice, row->DeathVoice})
    count(voices_, voice, 1);
}

void BattlePreLoadRes::addHero(HeroData& hero) {
  addSounds(hero.ListID);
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
  for (const unitTableItem* const called : hero.HeroCallUnitData().Tab_unit_list) addSoldier(*called, 1);
}

void BattlePreLoadRes::addSummoned(std::string_view summonId) {
  if (summonId.empty() || summonId == "0") return;
  const SummonUnitTableItem* const row = ExcelData::GetSummonUnitTableItem(summonId);
  const unitTableItem* const unit =
      row ? TableHelper::GetSoldierByClientNameAndLevel(row->UnitCodename, row->UnitLevel) : nullptr;
  if (!unit) return;
  addSoldier(*unit, row->MaxNum);
  if (hasAdornments()) count(effects_, row->SummonEffect, row->MaxNum);
}

void BattlePreLoadRes::addSoldier(const unitTableItem& unit, int32_t number) {
  count(units_, unit.Model, number);
  addSkill(unit.AttackSkill);
  addSkill(unit.PassiveSkill);
  addSounds(unit.ClientName);
  if (!hasAdornments()) return;
  for (const char* const effect : {"Hero/Effect_Her_common/Effect_Uni_SummonSoldiers",
           "Hero/Effect_Her_common/Effect_Her_biaoshi", "Soilder/Effect_Uni_ty_siwang", kCure})
    count(effects_, effect, number);
  if (unit.ClientName == "Uni_chongche") count(effects_, "Soilder/Effect_Uni_chongche_Attack_01_die", number);
}

void BattlePreLoadRes::addBuilding(const BuildingData& building) {
  if (building.tid == BuildTID::ShenJiang) {
    if (building.AssocHeroData) addHero(*building.AssocHeroData);
    return;
  }
  count(buildings_, building.model, 1);
  addSkill(building.AttackSkill);
  addSkill(BuildHelper::GetShenqiTargetSkillBasicListID(building));
  addSounds(building.BuildingCodenameClient);
  addSummoned(building.Summon);
  count(ruins_, GameBattleHelper::GetBuildBombEffect(building.gridW, building.gridH), 1);
  count(ruins_, building.BuildingRuin, 1);
  if (!building.BrokenEffect.empty()) count(effects_, "Hero/Effect_Her_common/" + building.BrokenEffect, 1);
  count(effects_, "Building/Effect_Bui_ranshao", 1);
  AddParticleForUI("yanwu_feixu", 1);
  if (building.stored_glod > 0) AddParticleForUI("Effect_Bui_jinbishouji_Body_002", 1);
  if (building.stored_food > 0) AddParticleForUI("Effect_Bui_maisuishouji_Body_002", 1);
}

void BattlePreLoadRes::AddParticleForUI(const std::string& name, int32_t num) { count(effectsForUI_, name, num); }

std::vector<NeedLoadAssetsItem> BattlePreLoadRes::GetNeedLoadAssetsItems() const {
  const NeededAssets& needed = neededAssets();
  std::vector<NeedLoadAssetsItem> all(std::begin(kAlways), std::end(kAlways));
  const auto add = [&](AssetType kind, std::initializer_list<const Counts*> lists) {
    NeedLoadAssetsItem& item = all.emplace_back(NeedLoadAssetsItem{.AssetType = kind});
    for (const Counts* const list : lists)
      for (const auto& [name, number] : *list)
        if (std::ranges::find(item.FileNames, name) == item.FileNames.end()) item.FileNames.push_back(name);
  };
  add(AssetType::ParticleForBattle, {&effects_, &needed.effects});
  add(AssetType::ParticleForUI, {&effectsForUI_});
  add(AssetType::Sound, {&sounds_, &needed.sounds});
  add(AssetType::Voice, {&voices_, &needed.voices});
  add(AssetType::HeroModel, {&heroes_});
  add(AssetType::BuildModel, {&buildings_});
  add(AssetType::UnitModel, {&units_});
  add(AssetType::ScenePrefab, {&ruins_});
  return all;
}

Routine BattlePreLoadRes::Load(Callback<float> onProgress, Callback<> comFun) const {
  struct EffectPoolSize {
    std::string name;
    bool isUI;
    int32_t number;
  };
  std::vector<EffectPoolSize> pools;
  for (const Counts* const list : {&effects_, &std::as_const(neededAssets()).effects})
    for (const auto& [name, number] : *list) pools.push_back({name, false, number});
  for (const auto& [name, number] : effectsForUI_) pools.push_back({name, true, number});
  std::vector<std::string> bodies;
  // Number of copies that are created in advance of each model of a soldier or of a hero that isn't senior.
  constexpr int32_t kOfAKind = 8;
  const auto addBodies = [&](const Counts& counts, auto& models, int32_t most) {
    for (const auto& [name, number] : counts) {
      const auto look = models.GetAssetItem(name);
      if (!look) continue;
      BattleFramework::PoolManager::Instance().AddPool(name, look);
      bodies.insert(bodies.end(), static_cast<size_t>(most > 0 ? most : number), name);
    }
  };
  addBodies(heroes_, AssetItemManager_HeroModel::Instance(), 0);
  addBodies(units_, AssetItemManager_UnitModel::Instance(), kOfAKind);
  addBodies(ruins_, AssetItemManager_ScenePrefab::Instance(), 0);
  int32_t bars = 0;
  for (const Counts* const list : {&units_, &buildings_})
    for (const auto& [name, number] : *list) bars += number;

  UnitCombineManager::Instance().Clear();  // removes the soldiers of the last battle, because their ids are used again
  StopwatchItem budget(StopwatchUseType::OneFrame, true);
  const auto steps = static_cast<float>(pools.size() + bodies.size() + static_cast<size_t>(bars));
  float done = 0;
  for (const EffectPoolSize& copies : pools) {
    for (int32_t i = 0; i < copies.number; ++i) {
      PoolInstantiater::Cache(copies.name, copies.isUI, 1);
      if (!budget.CheckTimeOver()) continue;
      co_await nextFrame();
      budget.ResetAndStart();
    }
    EventHelper::Do(onProgress, ++done / steps);
  }
  for (const std::string& name : bodies) {
    BattleFramework::PoolManager::Instance().PrePopulate(name, 1);
    EventHelper::Do(onProgress, ++done / steps);
    if (!budget.CheckTimeOver()) continue;
    co_await nextFrame();
    budget.ResetAndStart();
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
