#include "heroes/PlayerHeroData.h"

#include <algorithm>

#include "core/Hooks.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/HeroHelper.h"
#include "heroes/SoldierModel.h"
#include "rules/HeroAndGearCapacity.h"
#include "state/CityHooks.h"
#include "state/EquipmentModel.h"
#include "state/PlayerDataReset.h"
#include "tables/EquipmentTableItem.h"
#include "tables/Equipment_resonateTableItem.h"
#include "tables/ExcelData.h"
#include "tables/buildingsTableItem.h"
#include "tables/heroTableItem.h"

namespace Ostra::GameData {

const PlayerDataReset kHeroRecord = PlayerDataReset::of<PlayerHeroData>();

DataOperateResult PlayerHeroData::Add(const int64_t& key, std::shared_ptr<HeroData> hero) {
  if (ContainsKey(key)) return DataOperateResult::HasItem;
  marks.AddMark(NotNull(hero)->ListID);
  EventHelper::Do(OnCalculateUserHeroForce);
  return DataDictionary::Add(key, std::move(hero));
}

DataOperateResult PlayerHeroData::Remove(const int64_t& key) {
  if (const auto hero = GetDataByKey(key)) HeroDataHelper::IsNewGet(*hero, false);
  return DataDictionary::Remove(key);
}

DataOperateResult PlayerHeroData::UpdateData(const int64_t& key, std::shared_ptr<HeroData> hero) {
  NotNull(hero)->SetNeedUpdateAllBattleData();
  return DataDictionary::UpdateData(key, std::move(hero));
}

void PlayerHeroData::SetNeedUpdateAllHeroBattleProperty() {
  for (const auto& [id, hero] : *this) hero->SetNeedUpdateAllBattleData();
}

bool PlayerHeroData::CheckHousingNum(int32_t addNum) const {
  const std::string row = cityHooks().buildingRow("TID_BUILDING_JIUGUAN");
  const buildingsTableItem* const training = row.empty() ? nullptr : ExcelData::GetbuildingsTableItem(row);
  return rules::HeroAndGearCapacity{.tavern = training}.hasRoom("Her", Length(), addNum);
}

int32_t PlayerHeroData::GetSameHeroCount(const std::string& listID) const {
  return static_cast<int32_t>(
      std::ranges::count_if(*this, [&](const auto& entry) { return entry.second->ListID == listID; }));
}

// --- Changes of one hero.

template <class Change>
bool PlayerHeroData::change(int64_t guid, const Change& change) {
  const std::shared_ptr<HeroData> hero = GetDataByKey(guid);
  if (!hero) {
    EventHelper::DoException("Can't change the hero {}: the player has no such hero", guid);
    return false;
  }
  change(*hero);
  UpdateData(guid, hero);
  return true;
}

void PlayerHeroData::ChangeHeroMastery(int64_t heroId, const std::string& masteryKey, int32_t num, int32_t changeNum) {
  change(heroId, [&](HeroData& hero) {
    hero.ChangeMasteryLevel(masteryKey, num);
    hero.ChangeMasteryExp(changeNum);
  });
}
void PlayerHeroData::ChangeLevel(int64_t guid, int32_t level) {
  change(guid, [&](HeroData& hero) { hero.Level += level; });
}
void PlayerHeroData::ChangeHeroLegionGrade(int64_t guid, int32_t level) {
  change(guid, [&](HeroData& hero) { hero.LegionGrade += level; });
}
void PlayerHeroData::SetSoldier(int64_t guid, const std::shared_ptr<SoldierModel>& soldier, int32_t soldierIndex) {
  change(guid, [&](HeroData& hero) { hero.SetSoldier(soldier, soldierIndex); });
}
void PlayerHeroData::SetEquipment(
    int64_t guid, int32_t equipmentIndex, const std::shared_ptr<EquipmentModel>& equipment) {
  if (change(guid, [&](HeroData& hero) { hero.SetEquipment(equipmentIndex, equipment); }) && equipment)
    showResonance(*GetDataByKey(guid), *equipment);
}
void PlayerHeroData::RemoveHeroEquAndUnit(int64_t guid) {
  change(guid, [](HeroData& hero) { hero.RemoveHeroEquAndUnit(); });
}
void PlayerHeroData::ChangeAwakeLevel(int64_t guid, int32_t level) {
  if (change(guid, [&](HeroData& hero) { hero.ChangeAwakeLevel(level); })) EventHelper::Do(OnCalculateUserHeroForce);
}
void PlayerHeroData::DisPoseRebirth(int64_t guid, HeroRebirthType type) {
  change(guid, [&](HeroData& hero) { hero.DisPoseRebirth(type); });
}
void PlayerHeroData::AddHeroExprience(int64_t guid, const OrderedMap<std::string, int32_t>& addMap) {
  change(guid, [&](HeroData& hero) { hero.AddHeroExprience(addMap); });
}
void PlayerHeroData::SetDrawnPotential(int64_t guid, const OrderedMap<std::string, int32_t>& drawn) {
  change(guid, [&](HeroData& hero) {
    hero.drawnPotential = drawn;
    hero.ChangeRefreshPotentialCount(1);
  });
}
void PlayerHeroData::AddHeroFosterStair(int64_t guid, int32_t value) {
  change(guid, [&](HeroData& hero) { hero.AddHeroFosterStair(value); });
}
void PlayerHeroData::ChangeHeroFosterState(int64_t guid, const std::vector<std::string>& keys) {
  change(guid, [&](HeroData& hero) { hero.ChangeHeroFosterState(keys); });
}
void PlayerHeroData::ChangeHeroFosterState(int64_t guid, const std::string& key) {
  change(guid, [&](HeroData& hero) { hero.ChangeHeroFosterState(key); });
}
void PlayerHeroData::SetStar(int64_t guid, int32_t star) {
  if (change(guid, [&](HeroData& hero) { hero.SetStart(star); })) EventHelper::Do(OnCalculateUserHeroForce);
}

// Shows a dialog if the new piece belongs to an active resonance.
void PlayerHeroData::showResonance(const HeroData& hero, const EquipmentModel& equipment) {
  if (!equipment.tableEquipment) return;
  std::string completed;
  for (const Equipment_resonateTableItem* row : HeroHelper::GetMeetResoance(hero.EquipmentIds))
    for (int32_t i = 0; i < row->ConditionCount(); ++i)
      if (row->GetConditionByIndex(i) == equipment.tableEquipment->ListID) completed = row->ListID;
  if (!completed.empty()) hooks().show("Dialog_EquipResonanceActive", {completed});
}

// --- Lineups.

void PlayerHeroData::setStatus(BattleLineupType type, HeroData& hero, Pos pos, bool value) {
  switch (type) {
    case BattleLineupType::Attack: return hero.SetAttackStatus(value);
    case BattleLineupType::Defend:
      hero.PosX = pos.x;
      hero.PosY = pos.y;
      return hero.SetDefenseStatus(value);
    case BattleLineupType::Arena: return hero.SetArenaStatus(value);
    default: return;
  }
}

void PlayerHeroData::SetLineupStatus(BattleLineupType type, int64_t guid, int32_t x, int32_t y, bool value) {
  if (ContainsKey(guid)) change(guid, [&](HeroData& hero) { setStatus(type, hero, {x, y}, value); });
}

void PlayerHeroData::SetAllLineupStatus(BattleLineupType type, const LineupVO& lineup) {
  if (!lineup.lineupHeros) return;
  for (const LineupHero& entry : std::vector(*lineup.lineupHeros))
    if (ContainsKey(entry.heroId))
      SetLineupStatus(type, entry.heroId, entry.pos.x, entry.pos.y, true);
    else
      return;
}

void PlayerHeroData::SetAllLineupDownStatus(BattleLineupType type, const std::vector<LineupHero>& heroes) {
  for (const LineupHero& entry : heroes)
    if (ContainsKey(entry.heroId))
      SetLineupStatus(type, entry.heroId, 0, 0, false);
    else
      return;
}

void PlayerHeroData::UpdateLineupStatus(
    BattleLineupType type, int64_t upHeroID, int64_t downHeroID, int32_t x, int32_t y, int32_t) {
  const auto up = GetDataByKey(upHeroID), down = GetDataByKey(downHeroID);
  if (!up || !down) return;
  setStatus(type, *down, {}, false);
  setStatus(type, *up, {x, y}, true);
  UpdateData(upHeroID, up);
  UpdateData(downHeroID, down);
}

void PlayerHeroData::ReplaceLineup(BattleLineupType type, int64_t guid, int64_t otherGUID) {
  const auto hero = GetDataByKey(guid), other = GetDataByKey(otherGUID);
  if (!hero || !other) return;
  const Pos place = {hero->PosX, hero->PosY};
  setStatus(type, *hero, {other->PosX, other->PosY}, true);
  setStatus(type, *other, place, true);
  UpdateData(guid, hero);
  UpdateData(otherGUID, other);
}

const MemberTable<PlayerHeroData> kPlayerHeroData = {
    DictionaryMembers<PlayerHeroData>{},
    Members<&PlayerHeroData::Instance, &PlayerHeroData::marks, &PlayerHeroData::OnCalculateUserHeroForce,
        &PlayerHeroData::SetNeedUpdateAllHeroBattleProperty, &PlayerHeroData::CheckHousingNum,
        &PlayerHeroData::GetSameHeroCount, &PlayerHeroData::ChangeHeroMastery, &PlayerHeroData::ChangeLevel,
        &PlayerHeroData::ChangeHeroLegionGrade, &PlayerHeroData::SetSoldier, &PlayerHeroData::SetEquipment,
        &PlayerHeroData::RemoveHeroEquAndUnit, &PlayerHeroData::ChangeAwakeLevel, &PlayerHeroData::DisPoseRebirth,
        &PlayerHeroData::AddHeroExprience, &PlayerHeroData::SetDrawnPotential, &PlayerHeroData::AddHeroFosterStair,
        taking<int64_t, const std::vector<std::string>&>(&PlayerHeroData::ChangeHeroFosterState),
        taking<int64_t, const std::string&>(&PlayerHeroData::ChangeHeroFosterState), &PlayerHeroData::SetStar,
        &PlayerHeroData::SetLineupStatus, &PlayerHeroData::SetAllLineupStatus, &PlayerHeroData::SetAllLineupDownStatus,
        &PlayerHeroData::UpdateLineupStatus, &PlayerHeroData::ReplaceLineup>{},
};

}  // namespace Ostra::GameData
