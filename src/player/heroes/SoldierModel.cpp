#include "heroes/SoldierModel.h"

#include "core/EventHelper.h"
#include "heroes/HeroData.h"
#include "heroes/PlayerSoldierData.h"
#include "reflection/Type.h"
#include "state/LocalGameData.h"
#include "state/PlayerDataReset.h"
#include "tables/ExcelData.h"
#include "tables/TableHelper.h"
#include "tables/unitTableItem.h"

namespace Ostra {

namespace {

constexpr int64_t kDisplayOnlyId = 9999;  // the id of soldiers that don't belong to a player

GameData::NewStatusData& badges() { return GameData::NewStatusData::Instance(); }

// Notifies listeners of the player's soldiers. Compares the objects, because another player's soldier may have the same
// id.
void notifyPlayerSoldierData(SoldierModel& soldier) {
  auto& store = GameData::PlayerSoldierData::Instance();
  if (store.IsInit() && store.GetDataByKey(soldier.GUID).get() == &soldier)
    store.UpdateData(soldier.GUID, soldier.shared_from_this());
}

const PlayerDataReset kPractice({.clear = [] {
  reset(*SoldierPracticeModel::TotalSoldierRefreshCount, *SoldierPracticeModel::SoldierRefreshDic);
}});

}  // namespace

SoldierModel::SoldierModel(std::string_view codeName)
    : GUID(kDisplayOnlyId), tableSoldier(ExcelData::GetunitDic().find(codeName)) {
  if (!tableSoldier) tableSoldier = TableHelper::GetSoldierByCodeName(codeName);
  if (tableSoldier)
    levels = tableSoldier->Level;
  else
    EventHelper::DoException("The table unit has no soldier '{}'", codeName);
}

SoldierModel::SoldierModel(const Json& json, bool isNew) {
  InitSoldierModel(json);
  if (isNew) IsNewGet(true);
}

SoldierModel::SoldierModel(int64_t id, std::string_view codename, const Json* extraData, bool isNew, int32_t level) {
  InitSoldierModel(id, codename, extraData, level);
  IsNewGet(isNew);
}

bool SoldierModel::IsNewGet() const { return badges().IsNew(GameData::NewStatusType::SoldierItem, GUID); }
void SoldierModel::IsNewGet(bool value) { badges().SetNewStatus(GameData::NewStatusType::SoldierItem, GUID, value); }

void SoldierModel::BindingHeroData(const std::shared_ptr<HeroData>& hero) {
  hero_ = hero;
  notifyPlayerSoldierData(*this);
}

void SoldierModel::InitSoldierModel(const Json& json) {
  GUID = jsonInteger<int64_t>(json.at("instanceId"));
  isLock = jsonInteger<int32_t>(json.at("isLock")) != 0;
  setRow(jsonText(json.at("codeName")), jsonInteger<int32_t>(json.at("level")));
  InitSoldierSpecial(json.at("speciality"));
}

void SoldierModel::InitSoldierModel(int64_t id, std::string_view codename, const Json* extraData, int32_t level) {
  GUID = id;
  isLock = false;
  setRow(codename, level);
  if (extraData && !extraData->is_null()) InitSoldierSpecial(extraData->at("specialitys"));
}

void SoldierModel::InitSoldierSpecial(const Json& specialJson) {
  for (const Json& entry : specialJson.as_array()) {
    const auto id = jsonInteger<int32_t>(entry.at("id"));
    SoldierSpecialDic[id] = {id, jsonText(entry.at("codeName")), jsonText(entry.at("status")) != "0"};
  }
}

void SoldierModel::SetSoldierSpecial(
    const std::vector<GameModel::ProtocolStructure::SoldierSpeciality>& soldierSpecialitys) {
  for (const auto& entry : soldierSpecialitys)
    SoldierSpecialDic[entry.id] = {entry.id, entry.codeName, entry.status != 0};
}

void SoldierModel::LevelUp() {
  if (tableSoldier) setRow(tableSoldier->ClientName, levels + 1);
  notifyPlayerSoldierData(*this);
}

void SoldierModel::Rebirth() {
  if (tableSoldier) setRow(tableSoldier->ClientName, 1);
  notifyPlayerSoldierData(*this);
}

void SoldierModel::setRow(std::string_view codename, int32_t level) {
  levels = level;
  tableSoldier = TableHelper::GetSoldierByClientNameAndLevel(codename, level);
  if (!tableSoldier) EventHelper::DoException("The soldier {} '{}' has no row for level {}", GUID, codename, level);
  supportPropertyDic_.clear();
}

const OrderedMap<std::string, double>& SoldierModel::GetSupportProperty() {
  if (!supportPropertyDic_.empty() || !tableSoldier) return supportPropertyDic_;
  std::string_view names = tableSoldier->ValidAttribute;
  while (!names.empty()) {
    const size_t end = std::min(names.find(','), names.size());
    const std::string name(names.substr(0, end));
    names.remove_prefix(std::min(end + 1, names.size()));
    if (name.empty()) continue;
    const Value column = tableSoldier->GetValue(name);
    if (!column.is<float>() && !column.is<int32_t>())
      EventHelper::DoException(
          "unit '{}': ValidAttribute names '{}', which is no column of numbers", tableSoldier->ListID, name);
    // Converted as text, so that 0.1 doesn't become 0.10000000149.
    else if (!supportPropertyDic_.insert(name, std::stod(column.text())))
      EventHelper::DoException("unit '{}': ValidAttribute names '{}' twice", tableSoldier->ListID, name);
  }
  return supportPropertyDic_;
}

Global<int32_t> SoldierPracticeModel::TotalSoldierRefreshCount;
Global<OrderedMap<int64_t, int32_t>> SoldierPracticeModel::SoldierRefreshDic;

int32_t SoldierPracticeModel::GetSoldierRefreshCount(int64_t guid) { return (*SoldierRefreshDic)[guid]; }

void SoldierPracticeModel::AddSoldierRefreshCount(int64_t guid, int32_t add) {
  (*SoldierRefreshDic)[guid] += add;
  *TotalSoldierRefreshCount += add;
}

void BattleCallUnitData::InitUnitModel(const Json& units) {
  Tab_unit_list.clear();
  for (const Json& unit : units.as_array()) {
    const std::string name = jsonText(unit.at("codeName"));
    const auto level = jsonInteger<int32_t>(unit.at("level"));
    if (const unitTableItem* row = TableHelper::GetSoldierByClientNameAndLevel(name, level))
      Tab_unit_list.push_back(row);
    else
      EventHelper::DoException("A hero can't summon '{}': the table unit has no row for level {}", name, level);
  }
}

void BattleCallUnitData::InitUnitModel(const std::shared_ptr<SoldierModel>& soldier) {
  if (soldier && soldier->tableSoldier) Tab_unit_list.push_back(soldier->tableSoldier);
}

const MemberTable<SoldierSpecial> kSoldierSpecial =
    Members<&SoldierSpecial::Id, &SoldierSpecial::SpecialEffect, &SoldierSpecial::IsLock>{};

const MemberTable<SoldierModel> kSoldierModel = {
    Members<&SoldierModel::SOLDIER_BIND_HERO_TYPE_NONE, &SoldierModel::SOLDIER_BIND_HERO_TYPE_SUPPORT,
        &SoldierModel::GUID, &SoldierModel::tableSoldier, &SoldierModel::levels, &SoldierModel::isLock,
        &SoldierModel::SoldierSpecialDic, &SoldierModel::BindingHeroIndex, taking<>(&SoldierModel::IsNewGet),
        taking<bool>(&SoldierModel::IsNewGet), taking<>(&SoldierModel::BindingHeroData),
        taking<const std::shared_ptr<HeroData>&>(&SoldierModel::BindingHeroData),
        taking<const Json&>(&SoldierModel::InitSoldierModel),
        taking<int64_t, std::string_view, const Json*, int32_t>(&SoldierModel::InitSoldierModel),
        &SoldierModel::InitSoldierSpecial, &SoldierModel::SetSoldierSpecial, &SoldierModel::LevelUp,
        &SoldierModel::Rebirth, &SoldierModel::GetSupportProperty>{},
    {"Of", &made<SoldierModel, std::string_view>},
};

const MemberTable<BattleCallUnitData> kBattleCallUnitData =
    Members<&BattleCallUnitData::Tab_unit_list, taking<const Json&>(&BattleCallUnitData::InitUnitModel),
        taking<const std::shared_ptr<SoldierModel>&>(&BattleCallUnitData::InitUnitModel)>{};

const MemberTable<SoldierPracticeModel> kSoldierPracticeModel = {
    Members<&SoldierPracticeModel::GetSoldierRefreshCount, &SoldierPracticeModel::AddSoldierRefreshCount>{},
    {"TotalSoldierRefreshCount", +[] { return *SoldierPracticeModel::TotalSoldierRefreshCount; }},
    {"SoldierRefreshDic", +[] { return *SoldierPracticeModel::SoldierRefreshDic; }},
};

}  // namespace Ostra
