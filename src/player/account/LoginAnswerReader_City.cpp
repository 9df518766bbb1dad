#include <algorithm>

#include "account/LoginAnswerReader.h"
#include "buildings/BuildGroups.h"
#include "buildings/BuildHelper.h"
#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "buildings/ProducedResource.h"
#include "buildings/WorkShopModel.h"
#include "heroes/BattleSkillData.h"
#include "heroes/DraftModel.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/HeroRecords.h"
#include "heroes/LineupHelper.h"
#include "heroes/PlayerBattleSkillData.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/PlayerSoldierData.h"
#include "heroes/RecruitModel.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptHeroDrinkData.h"
#include "hotscript/proxies/IHotScriptShenqiData.h"
#include "net/XqProtocol.h"
#include "state/JsonNeeds.h"
#include "state/PlayerData.h"
#include "state/PlayerEquipmentData.h"
#include "tables/ExcelData.h"
#include "tables/SpellTableItem.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"
#include "world/Log.h"

namespace Ostra {

using namespace GameData;

namespace {

WallTime timeOf(const Json& object, const char* key) {
  return TimeHelper::JavaLongTimeToDateTime(needLong(object, key));
}

// Calls `take(codeName, attribute)` for each attribute of a building. An attribute is {"codeName", "value"}.
template <class Take>
void eachAttribute(const Json& instance, const Take& take) {
  for (const Json& attribute : needList(instance, "att")) take(needText(attribute, "codeName"), attribute);
}

// Adds the gold, the food and the capacities of a storage building to the player's totals.
void addStorage(const Json& instance, const buildingsTableItem& row) {
  if (row.MaxMoney != 0) {
    player().SetGold(player().gold() + needInt(instance, "num"));
    player().AddGoldMaxNum(row.MaxMoney);
  }
  if (row.MaxFood != 0) {
    player().SetFood(player().food() + needInt(instance, "num"));
    player().AddFoodMaxNum(row.MaxFood);
  }
}

void readTasks(const Json& instance, BuildingData& building) {
  for (const Json& task : needList(instance, "taskList")) {
    const std::string name = needText(task, "codename");
    if (name == "TaskProduce") building.last_collect_time = timeOf(task, "startTime");
    if (name != "TaskBuilding") continue;
    const int32_t level = needInt(task, "targetLevel");
    const buildingsTableItem* const row =
        level < 2 ? ExcelData::GetbuildingsTableItem(building.ListID)
                  : TableHelper::GetBuildByCodeNameAndLevel(needText(instance, "codename"), level);
    building.is_Creating = level < 2 ? 1 : 2;
    building.StartBuildTime = timeOf(task, "startTime");
    building.BuildSecond = row ? row->BuildingTimeSec : 0;
  }
}

void readBuildingBuffs(const Json& instance, BuildingData& building) {
  building.BuffList.clear();
  for (const Json& entry : needList(instance, "buffs")) {
    BuildingBuffData buff(needText(entry, "instanceId"), timeOf(entry, "startTime"));
    if (buff.ListID.empty()) continue;
    buff.EndTime = timeOf(entry, "endTime");
    buff.Scope = needText(entry, "scope");
    building.AddNewBuff(buff);
  }
}

}  // namespace

const Json* LoginAnswerReader::findBuilding(std::string_view codename) const {
  for (const Json& each : needList(city_, "instances"))
    if (needText(each, "codename") == codename) return &each;
  return nullptr;
}

Routine LoginAnswerReader::readHeroes() {
  const JsonArray& instances = needList(city_, "instances");
  const auto home = std::ranges::find_if(instances, [](const Json& each) { return member(each, "heros"); });
  std::vector<int64_t> ids;
  std::vector<PlayerInfo::Hero> heroes;
  const LineupData& lineups = LineupData::Instance();
  if (home != instances.end())
    co_await readEach(needJson(*home, "heros"), [&](const Json& entry) {
      XqProtocol::S2C_HeroData record;
      XqProtocol::StrictReading reading("a hero");
      TypeConverter<XqProtocol::S2C_HeroData>::read(entry, record, reading);
      std::vector<std::shared_ptr<SoldierModel>> soldiers;
      for (const int64_t id : record.supportUnitIds) soldiers.push_back(PlayerSoldierData::Instance().GetDataByKey(id));
      std::vector<std::shared_ptr<EquipmentModel>> equipment;
      for (const int64_t id : record.equipmentIds)
        equipment.push_back(PlayerEquipmentData::Instance().GetDataByKey(id));
      const auto hero = HeroDataHelper::NewHeroData(record, soldiers, equipment);
      if (lineups.IsInLineup(BattleLineupType::Defend, hero->GUID)) {
        const Pos place = lineups.GetPos(BattleLineupType::Defend, hero->GUID);
        hero->PosX = place.x;
        hero->PosY = place.y;
      }
      ids.push_back(hero->GUID);
      heroes.push_back(hero);
    });
  if (home != instances.end() || !PlayerHeroData::Instance().IsInit()) PlayerHeroData::Instance().Load(ids, heroes);
}

void LoginAnswerReader::readWorkshop() {
  constexpr int32_t kProduction = BuildTaskType::TASK_TYPE_WORK;
  info_.PlayersWorks.clear();
  const Json* const workshop = findBuilding("Work");
  if (!workshop) return;
  *WorkShopModel::WorkShopLevel = needInt(*workshop, "level");
  int64_t place = -1;
  for (const Json& task : needList(*workshop, "taskList")) {
    ++place;
    if (needInt(task, "taskType") != kProduction) continue;
    const std::string product = needText(task, "codename");
    if (!ExcelData::HasworkListID(product)) {
      Log::error("未找到工坊制造:{}", product);
      continue;
    }
    info_.PlayersWorks[place] = std::make_shared<WorkShopModel>(
        place, product, timeOf(task, "startTime"), timeOf(task, "finishTime"), needJson(task, "buffUsed").as_bool());
  }
}

void LoginAnswerReader::readRecruiting() {
  const Json* const inn = findBuilding("TrainHero");
  if (!inn) return;
  eachAttribute(*inn, [](const std::string& name, const Json& attribute) {
    if (name == "midTime") *RecruitModel::LastHeroNormalFreeTimeStamp = timeOf(attribute, "value");
    if (name == "largeTime") *RecruitModel::LastHeroSupperFreeTimeStamp = timeOf(attribute, "value");
    if (name == "smallDayCount") *RecruitModel::DayRecruitPreferenceCount = needInt(attribute, "value");
    if (name == "largeCount") *RecruitModel::HeroLargeRecruitCount = needInt(attribute, "value");
  });
}

void LoginAnswerReader::readDraft() {
  const Json* const office = findBuilding("Draft");
  if (!office) return;
  *DraftModel::DraftLevel = needInt(*office, "level");
  eachAttribute(*office, [](const std::string& name, const Json& attribute) {
    if (name == "draftCount") DraftModel::DraftCount(needInt(attribute, "value"));
  });
  DraftModel::SetDraftType(needText(*office, "type"), timeOf(*office, "endDraftTime"));
  if (!DraftModel::DraftType().empty() && DraftModel::GetLastDraftSeconds() < 0) DraftModel::SetDraftType("", {});
}

Routine LoginAnswerReader::readBuildings() {
  player().SetGold(0);
  player().SetMaxGold(0);
  player().SetFood(0);
  player().SetMaxFood(0);
  std::vector<Building> buildings;
  Building artifact;
  co_await readEach(needJson(city_, "instances"), [&](const Json& entry) {
    const Building building = readBuilding(entry);
    if (!building) return;
    if (building->Group == BuildGroupType::Shenqi) artifact = building;
    buildings.push_back(building);
  });
  info_.MapRawData(
      MapRawData::ParseFromLoginJsonData(buildings, LineupHelper::GetHeroDataList(BattleLineupType::Defend), {}));
  if (const auto& shenqi = HotScriptClassMapping::ShenqiData) shenqi->Load(artifact);
}

// Returns null if the tables don't have the building. The city is then shown without it.
LoginAnswerReader::Building LoginAnswerReader::readBuilding(const Json& instance) {
  const std::string codename = needText(instance, "codename");
  const int32_t level = needInt(instance, "level");
  const BuildingDataType kind = BuildHelper::GetBuildingDataType(codename, level);
  const std::string listID = BuildHelper::GetListID(kind, codename, level);
  if (listID.empty()) return nullptr;

  const Json& pos = needJson(instance, "pos");
  const auto building = std::make_shared<BuildingData>();
  building->FillFromShortData(kind, listID, needInt(pos, "x"), needInt(pos, "y"), needLong(instance, "instanceId"), 0,
      codename == "Work" ? needText(instance, "fire") : "");
  if (building->staticBuild) addStorage(instance, *building->staticBuild);
  readTasks(instance, *building);
  readBuildingBuffs(instance, *building);

  if (!producedResource(*building).empty()) producedAmount(*building) = needInt(instance, "tmpStorageValue");
  if (building->tid == BuildTID::GATE) building->RecoverEndTime = timeOf(instance, "endTime");
  if (building->tid == BuildTID::KINGDOM) {
    info_.SignInKingDom = needInt(instance, "signIn");
    info_.DailyDonateTimesKingDom = needInt(instance, "dailyDonateTimes");
  }
  if (building->Group == BuildGroupType::Shenqi) {
    building->shenqiId = needText(instance, "shenqiId");
    building->shenqiExp = needInt(instance, "shenqiExp");
  }
  if (const auto& drinks = HotScriptClassMapping::HeroDrinkData;
      drinks && codename.find("TrainHero") != codename.npos) {
    Json freeTime;
    eachAttribute(instance, [&](const std::string& name, const Json& attribute) {
      if (name == "drinkFreeTime") freeTime = needJson(attribute, "value");
    });
    drinks->InitData(needJson(instance, "herosDrink"), freeTime);
  }
  return building;
}

void LoginAnswerReader::readTactics() {
  PlayerBattleSkillData& tactics = PlayerBattleSkillData::Instance();
  tactics.Load({}, {});
  tactics.StudySkillKey.clear();  // the tactic that was studied in the last city
  tactics.StudyTime.StopNow();
  for (const Json& lab : needList(city_, "instances")) {
    const Json* const known = member(lab, "techLabLevels");
    if (!known) continue;
    OrderedMap<std::string, std::shared_ptr<BattleSkillData>> skills;
    for (const Json& entry : known->as_array()) {
      const auto skill = std::make_shared<BattleSkillData>(entry);
      skills[skill->Skill_Name()] = skill;
    }
    tactics.Load(skills);

    const std::string studied = needText(lab, "levelUpCodeName");
    if (studied.empty()) continue;
    if (!tactics.ContainsKey(studied)) {
      const auto unstudied = std::make_shared<BattleSkillData>(studied);
      if (!unstudied->StaticSpellTable()) continue;  // the table Spell lacks this tactic
      PlayerInfo::AddPlayerBattleSkill(unstudied);
    }
    const auto skill = tactics.GetDataByKey(studied);
    const int32_t level = skill->Skill_Level() + 1;
    const SpellTableItem* const row =
        skill->StaticSpellTable() ? TableHelper::GetSpellByLevel(skill->StaticSpellTable()->ClientCodename, level)
                                  : nullptr;
    if (!row) continue;
    const WallTime start = timeOf(lab, "lasttime") - std::chrono::seconds(row->CostTime);
    tactics.StartStudySkill(studied, level, start, row->CostTime);
    if (!isHome()) tactics.StudyTime.OnFinish = nullptr;  // only the owner of the city reports the end of a study
  }
  if (const auto used = LineupData::Instance().GetSpells(BattleLineupType::Attack))
    for (const std::string& name : *used) PlayerInfo::AddBattleOutSkill(name);
}

}  // namespace Ostra
