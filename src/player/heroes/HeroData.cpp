#include "heroes/HeroData.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "core/Reflection.h"
#include "heroes/HeroPropertyHelper.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/SoldierModel.h"
#include "reflection/NotNull.h"
#include "rules/Heroes.h"
#include "state/EquipmentModel.h"
#include "tables/EnemyHeroTableItem.h"
#include "tables/EquipmentTableItem.h"
#include "tables/ExcelData.h"
#include "tables/Globals.h"
#include "tables/HeroAwakenTableItem.h"
#include "tables/LanguageManager.h"
#include "tables/TableHelper.h"
#include "tables/heroTableItem.h"
#include "tables/hero_advanceTableItem.h"
#include "tables/unitTableItem.h"
#include "world/Log.h"

namespace Ostra {

namespace {

constexpr int32_t kPlacesBeforeTheCity = 5;
constexpr std::array kPotentialStats = {"MaxHP", "SecondAttack", "Technique", "SecondCityAttack", "Defence"};

// A soldier or a piece of equipment knows its hero and its slot. These functions keep both sides consistent.
template <class Part>
void bind(HeroData& hero, std::shared_ptr<Part>& slot, const std::shared_ptr<Part>& part, int32_t index) {
  slot = part;
  part->BindingHeroIndex = index;
  part->BindingHeroData(hero.shared_from_this());
}

template <class Slots, class Part>
int32_t unbind(Slots& slots, const std::shared_ptr<Part>& part) {
  const auto slot = std::ranges::find(slots, part);
  const int32_t index = slot == slots.end() ? -1 : static_cast<int32_t>(slot - slots.begin());
  const NotNull<Part> kept(part);  // a copy, because `part` may refer to the slot, which is cleared
  if (index >= 0) slot->reset();
  kept->BindingHeroIndex = 0;
  kept->BindingHeroData(nullptr);
  return index;
}

template <class Slots, class Part>
void setSlot(HeroData& hero, Slots& slots, const std::shared_ptr<Part>& part, int32_t index) {
  if (index < 0 || static_cast<size_t>(index) >= slots.size())
    throw Error("{} has no slot {}. Slots count from 0.", hero.ToString(), index);
  std::shared_ptr<Part>& slot = slots[static_cast<size_t>(index)];
  const std::shared_ptr<Part> kept = part;
  if (slot) unbind(slots, slot);
  if (kept) bind(hero, slot, kept, index);
}

}  // namespace

HeroData::HeroData() = default;
HeroData::~HeroData() = default;

int32_t HeroData::EquNum() const {
  if (!heroTableItem) return 0;
  int32_t slots = heroTableItem->AwakenEquNum;
  for (const int32_t level :
      {heroTableItem->EquOnlockLevel1, heroTableItem->EquOnlockLevel2, heroTableItem->EquOnlockLevel3})
    if (level != -1) ++slots;
  return slots;
}

bool HeroData::IsMastery() const {
  return std::ranges::any_of(masteryMap, [](const auto& mastery) { return mastery.second.level > 0; });
}

bool HeroData::IsPotential() const {
  return std::ranges::any_of(potentialMap, [](const auto& points) { return points.second > 0; });
}

int32_t HeroData::UnitNum() const { return tab_advance ? tab_advance->UnitNum : 0; }

BattleCallUnitData& HeroData::HeroCallUnitData() {
  if (!callUnits_) callUnits_ = std::make_unique<BattleCallUnitData>();
  return *callUnits_;
}

void HeroData::FormationIndex(int32_t index) {
  const bool fits = !IsDefense2Status() || (index >= 1 && index <= kPlacesBeforeTheCity);
  PosX = fits ? index : 1;
  if (!fits) throw Error("城外英雄索引必须在1-5之间:{}", index);
}

void HeroData::SetAttackStatus(bool value) {
  attackStatus = value ? 1 : 0;
  SetNeedChangeBattleData(BattleLineupType::Attack);
}
void HeroData::SetDefenseStatus(bool value) {
  defense1Status = value ? 1 : 0;
  SetNeedChangeBattleData(BattleLineupType::Defend);
}
void HeroData::SetArenaStatus(bool value) {
  arenaStatus = value ? 1 : 0;
  SetNeedChangeBattleData(BattleLineupType::Arena);
}

void HeroData::SetStart(int32_t star) {
  Star = star;
  const auto& store = GameData::PlayerHeroData::Instance();
  const std::shared_ptr<HeroData> mine = store.IsInit() ? store.GetDataByKey(GUID) : nullptr;
  tab_advance = TableHelper::GetHeroAdvanceByQualityAndStar(mine ? mine->Quality : Quality, star);
  UpdateSkillLevels();
}

void HeroData::ChangeAwakeLevel(int32_t level) {
  AwakenCount += level;
  UpdateSkillLevels();
}

void HeroData::UpdateSkillLevels() {
  if (tab_advance) {
    ActiveSkillsLevel = tab_advance->ActiveSkillsLevel;
    PassiveSkillsLevel = tab_advance->PassiveSkillsLevel;
    NormalSkillsLevel = tab_advance->NormalSkillsLevel;
  }
  constexpr int32_t kNone = -1;
  const HeroAwakenTableItem* const awaken =
      IsAwake() && heroTableItem ? ExcelData::GetHeroAwakenTableItem(
                                       fmt::format("HeroAwaken_{}_{}", heroTableItem->AwakenTypeNum, AwakenCount))
                                 : nullptr;
  ExtraSkillsLevel = awaken ? awaken->ExtraSkillsLevel : kNone;
}

void HeroData::SetSoldier(const std::shared_ptr<SoldierModel>& soldier, int32_t slot) {
  setSlot(*this, AddditionSoldier, soldier, slot);
}
int32_t HeroData::unSetSoldier(const std::shared_ptr<SoldierModel>& soldier) {
  return unbind(AddditionSoldier, soldier);
}
void HeroData::SetEquipment(int32_t slot, const std::shared_ptr<EquipmentModel>& equipment) {
  setSlot(*this, EquipmentIds, equipment, slot);
}
int32_t HeroData::unSetEquipment(const std::shared_ptr<EquipmentModel>& equipment) {
  return unbind(EquipmentIds, equipment);
}

void HeroData::RemoveHeroEquAndUnit() {
  for (const auto& soldier : AddditionSoldier)
    if (soldier) unSetSoldier(soldier);
  for (const auto& equipment : EquipmentIds)
    if (equipment) unSetEquipment(equipment);
}

bool HeroData::CheckEquipmentInHero(std::string_view equipListID, int64_t guid) const {
  return std::ranges::any_of(EquipmentIds, [&](const auto& equipment) {
    return equipment && equipment->tableEquipment && equipment->tableEquipment->ListID == equipListID &&
           (guid == 0 || equipment->GUID == guid);
  });
}

bool HeroData::CheckUnitInHero(std::string_view name, int64_t guid) const {
  return std::ranges::any_of(AddditionSoldier, [&](const auto& soldier) {
    return soldier && soldier->tableSoldier && soldier->tableSoldier->ClientName == name &&
           (guid == 0 || soldier->GUID == guid);
  });
}

bool HeroData::CheckCanBeUsedNeedChangeHero() const {
  const auto isFilled = [](const auto& slot) { return slot != nullptr; };
  return Level == 1 && Star == 0 && !IsAwake() && !IsLocked && !IsAttackStatus() && !IsDefending() &&
         !IsArenaStatus() &&
         (std::ranges::any_of(AddditionSoldier, isFilled) || std::ranges::any_of(EquipmentIds, isFilled));
}

void HeroData::AddHeroExprience(const OrderedMap<std::string, int32_t>& addMap) {
  for (const auto& [stat, points] : addMap)
    if (int32_t* const held = potentialMap.find(stat))
      *held += points;
    else
      Log::error("给英雄加潜力报错没找到key");
}

int32_t HeroData::GetHeroExprienceValue() const {
  if (!heroTableItem) return 0;
  return rules::HeroUpgradeRules(loadedTables()).potentialLeft(HeroPropertyHelper::stateOf(*this));
}

int32_t HeroData::GetBeforeHeroExprienceValue() const {
  int32_t sum = 0;
  for (const auto& [stat, points] : potentialMap) sum += points;
  return sum;
}

void HeroData::resetFosterSlots() {
  for (auto& [slot, isFilled] : fosterSlot) isFilled = false;
}

void HeroData::AddHeroFosterStair(int32_t value) {
  fosterStair += value;
  resetFosterSlots();
}

void HeroData::ChangeHeroFosterState(const std::vector<std::string>& keys) {
  for (const std::string& key : keys) ChangeHeroFosterState(key);
}
void HeroData::ChangeHeroFosterState(const std::string& key) {
  if (bool* const isFilled = fosterSlot.find(key)) *isFilled = true;
}

void HeroData::ChangeMasteryLevel(const std::string& listID, int32_t level) { masteryMap[listID].level += level; }

void HeroData::ChangeMasteryExp(int32_t num) {
  if (Level >= Globals::number("MASTERY_HERO_LEVELS")) masteryExp += num;
}

void HeroData::DisPoseRebirth(HeroRebirthType type) {
  switch (type) {
    case HeroRebirthType::LevelRebirth: return LevelRebirth();
    case HeroRebirthType::FosterRebirth: return FosterRebirth();
    case HeroRebirthType::MasteryRebirth: return MasteryRebirth();
    case HeroRebirthType::ExperienceRebirth: return ExperienceRebirth();
    case HeroRebirthType::TupoRebirth: return TupoCountRebirth();
  }
  Log::error("未处理的重置消息回复类型");
}

void HeroData::FosterRebirth() {
  resetFosterSlots();
  fosterStair = 0;
}

void HeroData::MasteryRebirth() {
  if (!heroTableItem) return;
  for (int32_t i = 0; i < std::min(heroTableItem->MasteryNum, heroTableItem->MasteryIDCount()); ++i)
    if (MasteryVO* const mastery = masteryMap.find(heroTableItem->GetMasteryIDByIndex(i).view())) mastery->level = 0;
}

void HeroData::ExperienceRebirth() {
  RefreshPotentialCount = 0;
  drawnPotential.clear();
  for (const std::string_view stat : kPotentialStats) potentialMap[std::string(stat)] = 0;
}

std::string HeroData::ToString() const {
  return fmt::format("GUID:{}|{}", GUID, LanguageManager::GetLanguageText(NameTextID));
}

// --- Stats.

namespace {

constexpr std::array kModelTypes = {BattleLineupType::NoLineup, BattleLineupType::Attack, BattleLineupType::Defend,
    BattleLineupType::Arena, BattleLineupType::Performing};

}  // namespace

void HeroData::initPlayerBattleUnitModelItem() {
  hasSingleModel_ = false;
  for (size_t i = 0; i < models_.size(); ++i) models_[i] = std::make_unique<BattleUnitModelItem>(*this, kModelTypes[i]);
}

void HeroData::InitNoPlayerBattleUnitModelItem() {
  hasSingleModel_ = true;
  models_[0] = std::make_unique<BattleUnitModelItem>(*this, BattleLineupType::NoLineup);
}

BattleUnitModelItem* HeroData::getBattleUnitModelItem(BattleLineupType type) const {
  const auto found = hasSingleModel_ ? kModelTypes.end() : std::ranges::find(kModelTypes, type);
  return models_[found == kModelTypes.end() ? 0 : static_cast<size_t>(found - kModelTypes.begin())].get();
}

std::shared_ptr<BattleUnitModel> HeroData::GetBattleUnitModel(BattleLineupType type) const {
  if (BattleUnitModelItem* const item = getBattleUnitModelItem(type)) return item->BattleUnitModel();
  EventHelper::DoException("获得战斗数据:{}为null,英雄:{}", EnumHelper::GetName(type), ToString());
  return nullptr;
}

void HeroData::SetNeedChangeBattleData(BattleLineupType type) {
  if (BattleUnitModelItem* const item = getBattleUnitModelItem(type)) item->SetNeedUpdate();
}

void HeroData::SetNeedUpdateAllBattleData() {
  for (const auto& item : models_)
    if (item) item->SetNeedUpdate();
}

void HeroData::CalculationBattleData(BattleLineupType type) {
  if (BattleUnitModelItem* const item = getBattleUnitModelItem(type)) item->Calculation();
}

const EnumTable<HeroFromType> kHeroFromType = Members<HeroFromType::Other, HeroFromType::My, HeroFromType::PVE>{};
const EnumTable<HeroRebirthType> kHeroRebirthType =
    Members<HeroRebirthType::LevelRebirth, HeroRebirthType::FosterRebirth, HeroRebirthType::MasteryRebirth,
        HeroRebirthType::ExperienceRebirth, HeroRebirthType::TupoRebirth>{};

const MemberTable<MasteryVO> kMasteryVO = Members<&MasteryVO::level>{};

const MemberTable<HeroData> kHeroData = {
    Members<&HeroData::kSlots, &HeroData::GUID, &HeroData::From, &HeroData::RefreshPotentialCount,
        &HeroData::potentialMap, &HeroData::drawnPotential, &HeroData::fosterStair, &HeroData::fosterSlot,
        &HeroData::masteryMap, &HeroData::masteryExp, &HeroData::codeName, &HeroData::PosX, &HeroData::PosY,
        &HeroData::Exp, &HeroData::Level, &HeroData::tupoCount, &HeroData::Star, &HeroData::AwakenCount,
        &HeroData::IsLocked, &HeroData::AppearTime, &HeroData::NormalSkillsLevel, &HeroData::PassiveSkillsLevel,
        &HeroData::ActiveSkillsLevel, &HeroData::ExtraSkillsLevel, &HeroData::AddditionSoldier, &HeroData::EquipmentIds,
        &HeroData::attackStatus, &HeroData::defense1Status, &HeroData::defense2Status, &HeroData::arenaStatus,
        &HeroData::IsGuideUse, &HeroData::IsHelpBattle, &HeroData::AddPartyTimes, &HeroData::LegionStatus,
        &HeroData::LegionGrade, &HeroData::TreasureHuntStatus, &HeroData::enemyHeroPreciousStoneDic,
        &HeroData::enemyHeroPreciousStoneGongmingListID, &HeroData::EnemyHeroTableItem, &HeroData::EnemyHeroListID,
        &HeroData::heroTableItem, &HeroData::tab_advance, &HeroData::ownRow, &HeroData::ListID, &HeroData::NameTextID,
        &HeroData::Icon, &HeroData::Model, &HeroData::NormalSkills, &HeroData::ActiveSkills, &HeroData::ExtraSkills,
        &HeroData::PassiveSkills, &HeroData::UnitType, &HeroData::SearchInterval, &HeroData::Healing,
        &HeroData::JumpDown, &HeroData::Quality, &HeroData::HeroCareer, &HeroData::HeroType, &HeroData::Forces,
        &HeroData::MyInnerType, &HeroData::MyOutsiderType, &HeroData::EnemyInnerType, &HeroData::EnemyOutsiderType,
        &HeroData::LikeType, &HeroData::Like1, &HeroData::Like2, &HeroData::Like3, &HeroData::EnemyInnerAlertDistance,
        &HeroData::ModelRadius, &HeroData::Distance_Revise, &HeroData::PassiveSkillsReplace, &HeroData::ScaleNum,
        &HeroData::IsAwake, &HeroData::EquNum, &HeroData::IsMastery, &HeroData::IsPotential, &HeroData::UnitNum,
        &HeroData::IsAttackStatus, &HeroData::IsDefense1Status, &HeroData::IsDefense2Status, &HeroData::IsArenaStatus,
        &HeroData::IsLegionStatus, &HeroData::IsTreasureHuntStatus, taking<>(&HeroData::FormationIndex),
        taking<int32_t>(&HeroData::FormationIndex), &HeroData::SetAttackStatus, &HeroData::SetDefenseStatus,
        &HeroData::SetArenaStatus, &HeroData::SetLegionnStatus, &HeroData::SetStart, &HeroData::UpdateSkillLevels,
        &HeroData::SetSoldier, &HeroData::unSetSoldier, &HeroData::SetEquipment, &HeroData::unSetEquipment,
        &HeroData::RemoveHeroEquAndUnit, &HeroData::CheckEquipmentInHero, &HeroData::CheckUnitInHero,
        &HeroData::CheckCanBeUsedNeedChangeHero, &HeroData::AddHeroExprience, &HeroData::GetHeroExprienceValue,
        &HeroData::GetBeforeHeroExprienceValue, &HeroData::AddHeroFosterStair,
        taking<const std::vector<std::string>&>(&HeroData::ChangeHeroFosterState),
        taking<const std::string&>(&HeroData::ChangeHeroFosterState), &HeroData::ChangeMasteryLevel,
        &HeroData::ChangeMasteryExp, &HeroData::ChangeAwakeLevel, &HeroData::ChangeRefreshPotentialCount,
        &HeroData::DisPoseRebirth, &HeroData::LevelRebirth, &HeroData::FosterRebirth, &HeroData::MasteryRebirth,
        &HeroData::ExperienceRebirth, &HeroData::TupoCountRebirth, &HeroData::ToString,
        &HeroData::initPlayerBattleUnitModelItem, &HeroData::InitNoPlayerBattleUnitModelItem,
        &HeroData::GetBattleUnitModel, &HeroData::BattleData, &HeroData::SetNeedChangeBattleData,
        &HeroData::SetNeedUpdateAllBattleData, &HeroData::CalculationBattleData>{},
    {"getBattleUnitModelItem",  // a part of the hero: the returned pointer keeps the hero alive
        +[](std::shared_ptr<HeroData> hero, BattleLineupType type) {
          if (!hero) throw Error("The hero is nil. Pass a HeroData.");
          return std::shared_ptr<BattleUnitModelItem>(hero, hero->getBattleUnitModelItem(type));
        }},
    {"HeroCallUnitData",
        +[](std::shared_ptr<HeroData> hero) {
          if (!hero) throw Error("The hero is nil. Pass a HeroData.");
          return std::shared_ptr<BattleCallUnitData>(hero, &hero->HeroCallUnitData());
        }},
};

// The members of EquipmentModel are listed here, because some of them need the definition of HeroData.
const MemberTable<EquipmentModel> kEquipmentModel = Members<&EquipmentModel::FromJson, &EquipmentModel::FromGain,
    &EquipmentModel::FromTable, &EquipmentModel::Preview, &EquipmentModel::GUID, &EquipmentModel::tableEquipment,
    &EquipmentModel::levels, &EquipmentModel::star, &EquipmentModel::EquipmentSpecialDic, &EquipmentModel::isLock,
    &EquipmentModel::BindingHeroIndex, &EquipmentModel::OnBingdingHeroChange, taking<>(&EquipmentModel::IsNewGet),
    taking<bool>(&EquipmentModel::IsNewGet), taking<>(&EquipmentModel::BindingHeroData),
    taking<const std::shared_ptr<HeroData>&>(&EquipmentModel::BindingHeroData), &EquipmentModel::InitEquipmentModel,
    &EquipmentModel::InitEquipmentSpecial, &EquipmentModel::GetAdvanceSpecialList,
    &EquipmentModel::CalculationEquAttrNoSpecial>{};

const MemberTable<EquipmentSpecial> kEquipmentSpecial =
    Members<&EquipmentSpecial::Id, &EquipmentSpecial::SpecialEffect, &EquipmentSpecial::IsLock>{};

}  // namespace Ostra
