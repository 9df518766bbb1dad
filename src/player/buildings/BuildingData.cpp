#include "buildings/BuildingData.h"

#include "buildings/BuildGroups.h"
#include "buildings/BuildHelper.h"
#include "buildings/ProducedResource.h"
#include "core/GameConfigManager.h"
#include "core/GameResType.h"
#include "core/Session.h"
#include "heroes/HeroData.h"
#include "rules/Buildings.h"
#include "rules/Production.h"
#include "state/BattleHooks.h"
#include "state/BuffContainer.h"
#include "state/GameRules.h"
#include "state/ReqsData.h"
#include "state/UserBuffManager.h"
#include "tables/ClanBuildTableItem.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "tables/MonsterBuildTableItem.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/obstaclesTableItem.h"

namespace Ostra {

namespace {

constexpr int32_t kAnyTarget = 1023;  // bit mask: all kinds of targets are preferred equally

// Returns the type of the buff that speeds up the production, such as "Gold_speedup".
std::string speedUpOf(const BuildingData& building) { return fmt::format("{}_speedup", producedResource(building)); }

}  // namespace

BuildingData::BuildingData(const std::string& TID, int32_t nLevel, BuildingDataType type) : BuildingData() {
  is_new = 1;
  switch (type) {
    case BuildingDataType::Decorate: UpBuildingDecorateData(TID); break;
    case BuildingDataType::Obstacles: UpBuildingObstacleData(TID); break;
    default: UpBuildingData(TID, nLevel);
  }
  if (!producedResource(*this).empty()) ReSetProduceInfo(ResourceMax);
}

// --- From the tables.

// Copies the columns that all tables of buildings have.
template <class Row>
void BuildingData::fillCommon(const Row& row) {
  ListID = row.ListID;
  tid = row.TID;
  level = row.Level;
  tid_level = fmt::format("{}@{}", tid, level);
  model = row.Model;
  Name = LanguageManager::GetLanguageText(row.NameTextID);
  gridW = row.Width;
  gridH = row.Height;
  Height = row.Height;
  baseGridKey_.clear();
}

// Copies the columns that the tables of players' and monsters' buildings have in common.
template <class Row>
void BuildingData::fillUnit(const Row& row) {
  const auto likes = [](int32_t kind) { return kind == 0 ? kAnyTarget : kind; };
  fillCommon(row);
  BuildingType = BuildingDataType::Normal;
  CodeName = BuildingCodenameClient = row.BuildingCodenameClient;
  Group = row.Group;
  BuildingW = row.BuildingW;
  BuildingH = row.BuildingH;
  building_class = BattleType = row.BattleType;
  DamagedBuilding = row.DamagedBuilding;
  BuildingRuin = row.BuildRuin;
  BrokenEffect = row.BrokenEffect;
  BuildCostReq = row.BuildCostReq;
  ResourcePerHour = row.ResourcePerHour;
  ResourceMax = row.ResourceMax;
  ResourceIconLimit = row.ResourceIconLimit;
  GetChangeToByIndex = {row.ChangeTo1, row.ChangeTo2, row.ChangeTo3};
  GetChangeCostReqByIndex = {row.ChangeCostReq1, row.ChangeCostReq2, row.ChangeCostReq3};
  AttackSkill = row.AttackSkill;
  Level2Effect = row.Level2Effect;
  Level3Effect = row.Level3Effect;
  Summon = row.Summon;
  AlertDistance = row.AlertDistance;
  Healing = row.Healing;
  SearchInterval = row.SearchInterval;
  NormalAttack = row.NormalAttack;
  CrossLayerBuff = row.CrossLayerBuff;
  DefAI = row.DefAI;
  SoldiersSummoned = row.SoldiersSummoned;
  Dominate = row.Dominate;
  SoldierTroops = row.SoldierTroops;
  LikeType = row.LikeType;
  Like1 = likes(row.Like1);
  Like2 = likes(row.Like2);
  Like3 = likes(row.Like3);
  ScoreBuilding = row.ScoreBuilding;
}

void BuildingData::fillFromBuilding(const buildingsTableItem& row) {
  staticBuild = &row;
  nextBdData = TableHelper::GetBuildByTIDLevel(row.TID, row.Level + 1);
  fillUnit(row);
  if (Group == BuildGroupType::Shenqi) shenqiId = "1";
}

void BuildingData::fillFromMonster(const MonsterBuildTableItem& row) {
  staticMonsterBuild = &row;
  staticBuild = TableHelper::GetBuildByCodeNameAndLevel(row.BuildingCodenameClient, row.Level);
  if (!staticBuild)
    Log::error("未找到MonsterBuild:{} 的对应建筑BuildingCodenameClient:{},Level:{}", row.ListID,
        row.BuildingCodenameClient, row.Level);
  fillUnit(row);
  stored_glod = row.MoneyStock;
  stored_food = row.FoodStock;
}

void BuildingData::fillFromObstacle(const obstaclesTableItem& row) {
  staticObstacles = &row;
  fillCommon(row);
  BuildingType = BuildingDataType::Obstacles;
  building_class = BuildBattleType::Obstacles;
  CodeName = BuildingCodenameClient = row.BuildingCodenameClient;
  Group = row.Group;
  BuildingW = row.BuildingW;
  BuildingH = row.BuildingH;
}

void BuildingData::fillFromDecorate(const decoratesTableItem& row) {
  DecorateTable = &row;
  fillCommon(row);
  BuildingType = BuildingDataType::Decorate;
  building_class = BuildBattleType::Decorate;
  CodeName = BuildingCodenameClient = row.BuildingCodenameClient;
  Group = row.Group;
  BuildingW = row.Width;
  BuildingH = row.Height;
}

void BuildingData::fillFromClan(const ClanBuildTableItem& row) {
  constexpr int32_t kClanHeight = 2;
  ClanBuildTable = &row;
  fillCommon(row);
  BuildingType = BuildingDataType::ClanBuilding;
  building_class = BuildBattleType::Decorate;
  CodeName = BuildingCodenameClient = Group = row.BuildingCodename;
  BuildingW = row.BuildingW;
  BuildingH = row.BuildingH;
  Height = kClanHeight;
}

// Fills the building from the row, if there is one. Then reports the new level, because it may unlock functions. The
// stage editor reports nothing.
template <class Row>
void BuildingData::fillAndReport(const Row* row, void (BuildingData::*fill)(const Row&)) {
  const int32_t before = level;
  if (!row) return;
  (this->*fill)(*row);
  if (!GameConfigManager::IsGameEditor() && !ListID.empty())
    battleHooks().unlocked(BuildingCodenameClient, level, before);
}

void BuildingData::UpBuildingData(const std::string& TID, int32_t nLevel) {
  fillAndReport(TableHelper::GetBuildByTIDLevel(TID, nLevel), &BuildingData::fillFromBuilding);
}
void BuildingData::UpBuildingObstacleData(const std::string& TID, int32_t) {
  fillAndReport(TableHelper::GetObstacleByTID(TID), &BuildingData::fillFromObstacle);
}
void BuildingData::UpBuildingDecorateData(const std::string& TID, int32_t) {
  fillAndReport(TableHelper::GetDecorateByTID(TID), &BuildingData::fillFromDecorate);
}
void BuildingData::UpMonsterBuildingData(const MonsterBuildTableItem& row) { fillFromMonster(row); }
void BuildingData::UpClanBuildingData(const ClanBuildTableItem& row) { fillFromClan(row); }

void BuildingData::FillFromShortData(BuildingDataType buildingType, const std::string& listID, int32_t posX,
    int32_t posY, int64_t guid, int32_t obstaclesRewardGem, const std::string& fire) {
  BuildingType = buildingType;
  ListID = listID;
  PosX = posX;
  PosY = posY;
  Guid = guid;
  ObstaclesRewardGem = obstaclesRewardGem;
  WorkFire = fire.empty() ? "0" : fire;
  const auto fill = [this](const auto* row, auto fill) {
    if (row) (this->*fill)(*row);
  };
  switch (buildingType) {
    case BuildingDataType::Normal:
      return fill(ExcelData::GetbuildingsTableItem(listID), &BuildingData::fillFromBuilding);
    case BuildingDataType::Obstacles:
      return fill(ExcelData::GetobstaclesTableItem(listID), &BuildingData::fillFromObstacle);
    case BuildingDataType::Decorate:
      return fill(ExcelData::GetdecoratesTableItem(listID), &BuildingData::fillFromDecorate);
    case BuildingDataType::ClanBuilding:
      return fill(ExcelData::GetClanBuildTableItem(listID), &BuildingData::fillFromClan);
  }
}

void BuildingData::FillFromHeroData(const NotNull<HeroData>& hero) {
  const buildingsTableItem* row = TableHelper::GetBuildByCodeNameAndLevel("SHENJIANG", 1);
  if (!row) throw Error("The table buildings has no altar for the hero {}", hero->GUID);
  PosX = hero->PosX;
  PosY = hero->PosY;
  Guid = BuildHelper::HeroGUIDToBuildGUID(hero->GUID);
  ObstaclesRewardGem = 0;
  AssocHeroData = hero;
  AssociateHeroKey = hero->GUID;
  tid_type = row->BuildingType;
  fillFromBuilding(*row);
}

const std::string& BuildingData::base_grid_key() const {
  if (baseGridKey_.empty()) baseGridKey_ = fmt::format("{}@{}", PosX, PosY);
  return baseGridKey_;
}

// --- Production.

std::string_view producedResource(const BuildingData& building) {
  return building.staticBuild ? building.staticBuild->ProducesResource.view() : std::string_view();
}

int32_t& producedAmount(BuildingData& building) {
  return producedResource(building) == GameResType::Gold ? building.stored_glod : building.stored_food;
}

rules::ResourceAmountModifier productionBonus() {
  const UserBuff::BuffItem buff = UserBuff::UserBuffManager::Instance().GetBuffItem(UserBuff::BuffAction::ResProduce);
  return {buff.AddValue, buff.AddRate, buff.SetValue};
}

int32_t BuildingData::GetOutPutResource(WallTime serverTime) const {
  const BuildingBuffData* const speedUp = BuffList.find(speedUpOf(*this));
  return rules::produced({ResourcePerHour, ResourceMax},
      producedResource(*this) == GameResType::Gold ? stored_glod : stored_food, last_collect_time, serverTime,
      speedUp ? rules::ProductionSpeedUp{speedUp->StartTime, speedUp->EndTime, speedUp->BuffRate}
              : rules::ProductionSpeedUp{},
      productionBonus());
}

float speedUpRate(const BuildingData& building) {
  const BuildingBuffData* const speedUp = building.BuffList.find(speedUpOf(building));
  return speedUp && speedUp->IsStillWork() ? speedUp->BuffRate : 0;
}

float BuildingData::GetLeftProduceTime(WallTime time) const {
  return static_cast<float>(rules::secondsToFull({ResourcePerHour, ResourceMax}, GetOutPutResource(time)));
}

void BuildingData::StartCollectResource(WallTime collectTime) {
  stored_glod = stored_food = 0;
  last_collect_time = collectTime;
  const BuildingBuffData* const speedUp = BuffList.find(speedUpOf(*this));
  if (speedUp && speedUp->EndTime <= collectTime) RemoveBuildingBuff(speedUpOf(*this));
}

void BuildingData::ReSetProduceInfo(int32_t produce) {
  producedAmount(*this) = produce;
  last_collect_time = session().serverNow();
}

// --- Construction and repair.

void BuildingData::StartBuild(WallTime nowTime, int32_t second) {
  StartBuildTime = nowTime;
  BuildSecond = second;
}

void BuildingData::FinishBuild(WallTime finishedTime) {
  constexpr int32_t kUpgrade = 2;
  if (is_Creating == kUpgrade && !producedResource(*this).empty())
    last_collect_time = rules::sinceAfterUpgrade(last_collect_time, StartBuildTime, finishedTime);
  StartBuild({}, 0);
}

TimeSpan BuildingData::GetLeftBuildTime(WallTime nowTime) const {
  return StartBuildTime + std::chrono::seconds(BuildSecond) - nowTime;
}

bool BuildingData::IsRepair() const { return GetLeftRepairTime(session().serverNow()) >= TimeSpan(0); }
TimeSpan BuildingData::GetLeftRepairTime(WallTime nowTime) const { return RecoverEndTime - nowTime; }
void BuildingData::AddRepairTime(int64_t seconds) {
  constexpr int64_t kLongest = 1'000'000'000;
  RecoverEndTime -= std::chrono::seconds(std::clamp(seconds, -kLongest, kLongest));
}

// --- Buffs.

void BuildingData::AddNewBuff(const BuildingBuffData& buff) {
  if (!buff.BuffType.empty()) BuffList.insert(buff.BuffType, buff);
}

const BuildingBuffData* BuildingData::GetBuffDataByType(const std::string& type) {
  const BuildingBuffData* const buff = BuffList.find(type);
  if (!buff || buff->IsStillWork() || type == speedUpOf(*this)) return buff;
  RemoveBuildingBuff(type);
  return nullptr;
}

void BuildingData::RemoveBuildingBuff(const std::string& type) { BuffList.erase(type); }

// --- Transformations and layouts.

int32_t BuildingData::GetTransformState() const {
  if (GetChangeToByIndex.empty() || GetChangeToByIndex.front().empty()) return 0;
  for (const std::string& req : GetChangeCostReqByIndex)
    if (!req.empty() && !Holdings::IsHaveCostReq(req, 1)) return 0;
  const buildingsTableItem* const highest = TableHelper::GetMaxLevelBuildByTID(tid);
  if (highest && level < highest->Level) return 0;
  const buildingsTableItem* const target = ExcelData::GetbuildingsTableItem(GetChangeToByIndex.front() + "1");
  return target && !rules::missingRequirements(*target, GameUtility::playerProgress()).hall;
}

bool BuildingData::CoudldUseInEdit() const {
  return BuildingType == BuildingDataType::Decorate ||
         (BuildingType == BuildingDataType::Normal && rules::canBeMoved(CodeName, false));
}

std::string BuildingData::ToString() const { return fmt::format("GUID:{}|Name:{}", Guid, Name); }

const EnumTable<BuildingDataType> kBuildingDataType = Members<BuildingDataType::Normal, BuildingDataType::Obstacles,
    BuildingDataType::Decorate, BuildingDataType::ClanBuilding>{};
const EnumTable<BuildingDirection> kBuildingDirection =
    Members<BuildingDirection::Front, BuildingDirection::Left, BuildingDirection::Back, BuildingDirection::Right>{};

const MemberTable<BuildingData> kBuildingData = {
    Members<&BuildingData::BuildingType, &BuildingData::staticBuild, &BuildingData::nextBdData,
        &BuildingData::staticMonsterBuild, &BuildingData::staticObstacles, &BuildingData::DecorateTable,
        &BuildingData::ClanBuildTable, &BuildingData::Guid, &BuildingData::PosX, &BuildingData::PosY,
        &BuildingData::level, &BuildingData::ListID, &BuildingData::tid, &BuildingData::tid_level,
        &BuildingData::CodeName, &BuildingData::BuildingCodenameClient, &BuildingData::Group, &BuildingData::Name,
        &BuildingData::model, &BuildingData::DamagedBuilding, &BuildingData::BuildingRuin, &BuildingData::BrokenEffect,
        &BuildingData::building_class, &BuildingData::tid_type, &BuildingData::direction, &BuildingData::gridW,
        &BuildingData::gridH, &BuildingData::BuildingW, &BuildingData::BuildingH, &BuildingData::Height,
        &BuildingData::AssocHeroData, &BuildingData::AssociateHeroKey, &BuildingData::shenqiId, &BuildingData::WorkFire,
        &BuildingData::shenqiExp, &BuildingData::ObstaclesRewardGem, &BuildingData::is_Creating,
        &BuildingData::StartBuildTime, &BuildingData::BuildSecond, &BuildingData::RecoverEndTime,
        &BuildingData::IsCreate, &BuildingData::ResourcePerHour, &BuildingData::ResourceMax,
        &BuildingData::ResourceIconLimit, &BuildingData::stored_glod, &BuildingData::stored_food,
        &BuildingData::cur_stored_glod, &BuildingData::cur_stored_food, &BuildingData::last_collect_time,
        &BuildingData::HaveStartCollect, &BuildingData::BuffList, &BuildingData::BuildCostReq,
        &BuildingData::GetChangeToByIndex, &BuildingData::GetChangeCostReqByIndex, &BuildingData::BattleType,
        &BuildingData::AttackSkill, &BuildingData::Level2Effect, &BuildingData::Level3Effect, &BuildingData::Summon,
        &BuildingData::AppearTime, &BuildingData::AlertDistance, &BuildingData::Healing, &BuildingData::SearchInterval,
        &BuildingData::NormalAttack, &BuildingData::CrossLayerBuff, &BuildingData::DefAI,
        &BuildingData::SoldiersSummoned, &BuildingData::Dominate, &BuildingData::SoldierTroops,
        &BuildingData::Distance_Revise, &BuildingData::ScaleNum, &BuildingData::LikeType, &BuildingData::Like1,
        &BuildingData::Like2, &BuildingData::Like3, &BuildingData::ScoreBuilding, &BuildingData::is_destroy,
        &BuildingData::is_new, &BuildingData::UpBuildingData, &BuildingData::UpBuildingObstacleData,
        &BuildingData::UpBuildingDecorateData, &BuildingData::UpMonsterBuildingData, &BuildingData::UpClanBuildingData,
        &BuildingData::FillFromShortData, &BuildingData::FillFromHeroData, &BuildingData::base_grid_key,
        &BuildingData::SetGridKey, &BuildingData::GetOutPutResource, &BuildingData::GetLeftProduceTime,
        &BuildingData::StartCollectResource, &BuildingData::ReSetProduceInfo, &BuildingData::StartBuild,
        &BuildingData::FinishBuild, &BuildingData::GetLeftBuildTime, &BuildingData::IsRepair,
        &BuildingData::GetLeftRepairTime, &BuildingData::AddRepairTime, &BuildingData::AddNewBuff,
        &BuildingData::GetBuffDataByType, &BuildingData::RemoveBuildingBuff, &BuildingData::GetTransformState,
        &BuildingData::CoudldUseInEdit, &BuildingData::ChangeFireLevel, &BuildingData::ToString>{},
    {"Of", +[](const std::string& tid, int32_t level, BuildingDataType type) {
       return std::make_shared<BuildingData>(tid, level, type);
     }}};

}  // namespace Ostra
