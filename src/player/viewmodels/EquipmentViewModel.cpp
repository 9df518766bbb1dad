#include "viewmodels/EquipmentViewModel.h"

#include <algorithm>

#include "heroes/BuildingAddress.h"
#include "heroes/CombatPowerTracker.h"
#include "heroes/HeroHelper.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/SoldierModel.h"
#include "net/messages/Heroes.h"
#include "rules/Gear.h"
#include "rules/HeroStats.h"
#include "state/PlayerEquipmentData.h"
#include "tables/EquipmentTableItem.h"
#include "tables/Equipment_resonateTableItem.h"
#include "tables/ExcelData.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"
#include "ui/Screens.h"
#include "viewmodels/UpgradeOffer.h"

namespace Ostra {

namespace {

using Equipment = std::shared_ptr<EquipmentModel>;
using GameData::PlayerEquipmentData, GameData::PlayerHeroData;

rules::GearUpgradeRules upgradeRules() { return rules::GearUpgradeRules(loadedTables()); }

CombatPowerTracker combatPowerOfWearer(const EquipmentModel& equipment) {
  const auto wearer = equipment.BindingHeroData();
  return CombatPowerTracker::ofHero(wearer ? wearer->GUID : 0);
}

float statOf(const EquipmentModel& equipment, size_t stat, int32_t level) {  // level 0: the current level
  return static_cast<float>(equipment.CalculationEquAttrNoSpecial(kHeroStatNames[stat], level));
}

bool isStar(const std::string& way) { return way == "Star"; }

// Tells listeners that the equipment and its hero have changed.
void notifyChange(const Equipment& equipment) {
  PlayerEquipmentData::Instance().UpdateData(equipment->GUID, equipment);
  if (const auto wearer = equipment->BindingHeroData()) PlayerHeroData::Instance().UpdateData(wearer->GUID, wearer);
}

int32_t countLocked(const EquipmentModel& equipment) {
  return static_cast<int32_t>(
      std::ranges::count_if(equipment.EquipmentSpecialDic, [](const auto& each) { return each.second.IsLock; }));
}

}  // namespace

std::vector<HeroSlot> HeroSlot::ofEquipment(const NotNull<HeroData>& hero) {
  std::vector<HeroSlot> places;
  for (const rules::UnlockableGearSlot& place : rules::gearSlots(*hero->heroTableItem)) {
    const Equipment worn = EquipmentViewModel::at(hero, static_cast<int32_t>(places.size()));
    HeroSlot shown{.icon = iconOf(IconType::Career, EquipmentType::GetEquipmentTypeIcon(place.type)),
        .isOpen = place.isOpen(hero->Level, hero->AwakenCount)};
    if (worn && worn->tableEquipment) {
      shown.icon = iconOf(IconType::EquipmentIcon, worn->tableEquipment->Icon);
      shown.quality = worn->tableEquipment->Quality;
      shown.level = worn->levels;
      shown.isFilled = true;
    }
    if (!shown.isOpen)
      shown.note =
          place.awakenings > 0 ? textOf("UI_Gear_Awaken", {place.awakenings}) : textOf("UI_Step_Stage", {place.level});
    places.push_back(std::move(shown));
  }
  return places;
}

std::vector<HeroSlot> HeroSlot::ofSoldiers(const NotNull<HeroData>& hero) {
  std::vector<HeroSlot> places;
  for (const auto& soldier : hero->AddditionSoldier) {
    HeroSlot shown{.icon = iconOf(IconType::SoldierIcon, "icon_uni_none")};
    if (soldier && soldier->tableSoldier) {
      shown.icon = iconOf(IconType::SoldierIcon, soldier->tableSoldier->Icon);
      shown.quality = soldier->tableSoldier->Quality;
      shown.level = soldier->levels;
      shown.isFilled = true;
    }
    places.push_back(std::move(shown));
  }
  return places;
}

Equipment EquipmentViewModel::at(const NotNull<HeroData>& hero, int32_t slot) {
  return slot >= 0 && static_cast<size_t>(slot) < HeroData::kSlots ? hero->EquipmentIds[static_cast<size_t>(slot)]
                                                                   : nullptr;
}

std::vector<Equipment> EquipmentViewModel::fitting(int32_t slot) {
  std::vector<Equipment> all;
  for (const Equipment& each : PlayerEquipmentData::Instance().GetAllValues())
    if (each->tableEquipment && each->tableEquipment->EquipmentType == slot + 1) all.push_back(each);
  std::ranges::stable_sort(all, std::greater(),
      [](const Equipment& each) { return std::tuple(each->tableEquipment->Quality, each->star, each->levels); });
  return all;
}

void EquipmentViewModel::wear(int64_t heroId, int32_t slot, const Equipment& equipment) {
  PlayerHeroData& heroes = PlayerHeroData::Instance();
  const auto hero = heroes.GetDataByKey(heroId);
  const Equipment worn = hero ? at(hero, slot) : nullptr;
  if (!hero || worn == equipment) return;
  const CombatPowerTracker combatPower = CombatPowerTracker::ofHero(heroId);
  if (!equipment)
    BuildingAddress::townHall().send(C2S_Hanger_Remove_Equipment{heroId, worn->GUID});
  else if (worn)
    BuildingAddress::townHall().send(C2S_Hanger_Update_Equipment{heroId, slot, equipment->GUID});
  else
    BuildingAddress::townHall().send(C2S_Hanger_Add_Equipment{heroId, slot, equipment->GUID});
  if (equipment)  // removes the equipment from the hero that wore it before
    if (const auto wearer = equipment->BindingHeroData())
      heroes.SetEquipment(wearer->GUID, equipment->BindingHeroIndex, nullptr);
  heroes.SetEquipment(heroId, slot, equipment);
  combatPower.showChange();
}

bool EquipmentViewModel::isOwn(const NotNull<EquipmentModel>& equipment) {
  return PlayerEquipmentData::Instance().GetDataByKey(equipment->GUID) == equipment;
}

std::string EquipmentViewModel::stats(const NotNull<EquipmentModel>& equipment) {
  std::string lines;
  for (size_t stat = 0; stat < kGrowingStats; ++stat)
    if (const float value = statOf(*equipment, stat, 0); value > 0)
      lines += (lines.empty() ? "" : "\n") + statLine(kHeroStatNames[stat], value, value);
  return lines;
}

Offer EquipmentViewModel::step(const NotNull<EquipmentModel>& equipment, const std::string& way) {
  if (!equipment->tableEquipment) throw Error("The equipment has no row in the table Equipment");
  const EquipmentTableItem& kind = *equipment->tableEquipment;
  if (way == "Speciality") {
    Offer offer{
        .tid = way, .name = textOf("UI_Gear_Speciality"), .icon = iconOf(IconType::HeroFosterIcon, "icon_speciality")};
    for (const auto& [id, speciality] : equipment->EquipmentSpecialDic)
      offer.info += effectText(speciality.SpecialEffect);
    if (offer.info.empty()) offer.info = textOf("UI_Gear_NoSpeciality");
    const rules::NextUpgrade next = upgradeRules().specialities(kind, equipment->star, countLocked(*equipment));
    offer.needs(bool(next), "UI_Gear_AllLocked");
    offerUpgrade(offer, next, equipment->levels, equipment->star);
    return offer;
  }
  Offer offer{.tid = way,
      .name = textOf(kind.NameTextID),
      .icon = iconOf(IconType::EquipmentIcon, kind.Icon),
      .level = equipment->levels,
      .time = textOf("UI_Step_Stage", {isStar(way) ? equipment->star : equipment->levels})};
  const rules::NextUpgrade next = isStar(way) ? upgradeRules().equipmentStar(kind, equipment->star)
                                              : upgradeRules().equipmentLevel(kind, equipment->levels);
  if (next && isStar(way) && equipment->star < EquipmentTableItem::AdvancedCount())
    offer.info = effectText(kind.GetAdvancedByIndex(equipment->star));
  if (next && !isStar(way))
    for (size_t stat = 0; stat < kGrowingStats; ++stat)
      offer.info +=
          gainOf(kHeroStatNames[stat], statOf(*equipment, stat, 0), statOf(*equipment, stat, offer.level + 1));
  offerUpgrade(offer, next, equipment->levels, equipment->star);
  return offer;
}

void EquipmentViewModel::raise(const NotNull<EquipmentModel>& equipment, const std::string& way, Callback<> done) {
  if (!step(equipment, way).missing.empty()) return;
  const CombatPowerTracker combatPower = combatPowerOfWearer(*equipment);
  const auto change = [=](int32_t EquipmentModel::* what) {
    ++((*equipment).*what);
    notifyChange(equipment);
  };
  const auto finish = [=] {
    done();
    combatPower.showChange();
  };
  if (!isStar(way))
    return BuildingAddress::townHall().ask<Json>(C2S_Forge_Equipment_Upgrade{equipment->GUID, 1}, [=](const Json&) {
      change(&EquipmentModel::levels);
      finish();
    });
  BuildingAddress::townHall().ask<UpgradeResult>(
      C2S_Forge_Equipment_Advanced{equipment->GUID}, [=](const UpgradeResult& attempt) {
        if (attempt.state == UpgradeResult::kWorked)
          change(&EquipmentModel::star);
        else
          screens().DriftAlertName("UI_Step_Failed");
        finish();
      });
}

std::vector<EquipmentViewModel::Speciality> EquipmentViewModel::specialities(const NotNull<EquipmentModel>& equipment) {
  std::vector<Speciality> places;
  for (const int32_t star : equipment->GetAdvanceSpecialList()) {
    Speciality place{.id = static_cast<int32_t>(places.size()) + 1};
    if (const EquipmentSpecial* const held = equipment->EquipmentSpecialDic.find(place.id)) {
      place.effect = effectText(held->SpecialEffect);
      place.isLocked = held->IsLock;
    }
    if (equipment->star < star) place.missing = textOf("UI_Step_Stars", {star});
    places.push_back(std::move(place));
  }
  return places;
}

void EquipmentViewModel::refresh(const NotNull<EquipmentModel>& equipment, Callback<> done) {
  if (!step(equipment, "Speciality").missing.empty()) return;
  const CombatPowerTracker combatPower = combatPowerOfWearer(*equipment);
  BuildingAddress::townHall().ask<Json>(
      C2S_Forge_Equipment_Speciality_Refresh{equipment->GUID}, [=](const Json& specialities) {
        equipment->InitEquipmentSpecial(specialities);
        notifyChange(equipment);
        done();
        combatPower.showChange();
      });
}

void EquipmentViewModel::lock(const NotNull<EquipmentModel>& equipment, int32_t id, bool isLocked) {
  EquipmentSpecial* const speciality = equipment->EquipmentSpecialDic.find(id);
  if (!speciality) return;
  BuildingAddress::townHall().send(C2S_Forge_Equipment_Speciality_Lock{equipment->GUID, id, isLocked});
  speciality->IsLock = isLocked;
  notifyChange(equipment);
}

Offer EquipmentViewModel::armourStep(int32_t level, int32_t stars, const std::string& way) {
  Offer offer{.tid = way, .level = level};
  offerUpgrade(offer, isStar(way) ? upgradeRules().armourStar(stars) : upgradeRules().armourLevel(level), level, stars);
  return offer;
}

std::string EquipmentViewModel::resonance(const NotNull<EquipmentModel>& equipment) {
  if (!equipment->tableEquipment) return "";
  const auto rows = HeroHelper::GetSameGroupResonateID(equipment->tableEquipment->ResonatGroupID);
  if (equipment->tableEquipment->ResonatGroupID.empty() || rows.empty()) return "";
  std::string pieces;
  for (int32_t i = 0; i < Equipment_resonateTableItem::ConditionCount(); ++i)
    if (const auto* const piece = ExcelData::GetEquipmentTableItem(rows.front()->GetConditionByIndex(i)))
      pieces += (pieces.empty() ? "" : "、") + textOf(piece->NameTextID);
  return textOf("UI_Gear_Set", {textOf(rows.front()->NameTextID), pieces});
}

const MemberTable<HeroSlot> kHeroSlot = Members<&HeroSlot::icon, &HeroSlot::quality, &HeroSlot::level,
    &HeroSlot::isOpen, &HeroSlot::isFilled, &HeroSlot::note, &HeroSlot::ofEquipment, &HeroSlot::ofSoldiers>{};

const MemberTable<EquipmentViewModel::Speciality> kEquipmentViewModelSpeciality =
    Members<&EquipmentViewModel::Speciality::id, &EquipmentViewModel::Speciality::effect,
        &EquipmentViewModel::Speciality::missing, &EquipmentViewModel::Speciality::isLocked>{};

const MemberTable<EquipmentViewModel> kEquipmentViewModel = {
    Members<&EquipmentViewModel::at, &EquipmentViewModel::fitting, &EquipmentViewModel::isOwn,
        &EquipmentViewModel::wear, &EquipmentViewModel::stats>{},
    {"effect", &effectText},
    Members<&EquipmentViewModel::step, &EquipmentViewModel::raise, &EquipmentViewModel::specialities,
        &EquipmentViewModel::refresh, &EquipmentViewModel::lock, &EquipmentViewModel::armourStep,
        &EquipmentViewModel::resonance>{},
    {"takeOff", +[](int64_t heroId, int32_t slot) { EquipmentViewModel::wear(heroId, slot, nullptr); }},
};

}  // namespace Ostra
