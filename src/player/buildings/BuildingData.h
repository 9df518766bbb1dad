#pragma once

#include <memory>
#include <string>
#include <vector>

#include "buildings/BuildingBuffData.h"
#include "buildings/BuildingTypes.h"
#include "reflection/NotNull.h"
#include "tables/TimeHelper.h"
#include "values/OrderedMap.h"
#include "values/Ref.h"

namespace Ostra {

class BuildingInfo;
class HeroData;
struct buildingsTableItem;
struct ClanBuildTableItem;
struct decoratesTableItem;
struct MonsterBuildTableItem;
struct obstaclesTableItem;

// Something that is placed in a city or on a battle map, such as a building, an obstacle or a decoration. The data of
// the city, the ground's list of buildings and the object in the scene share this record.
class BuildingData {
public:
  BuildingData() = default;
  // A new building. If it produces a resource, it starts full.
  BuildingData(const std::string& TID, int32_t nLevel, BuildingDataType type);

  BuildingDataType BuildingType = {};
  // The building's rows in the tables. Only the pointers for its kind of building are set. The others are null.
  const buildingsTableItem* staticBuild = nullptr;
  const buildingsTableItem* nextBdData = nullptr;  // row of the next level; null: there is no next level
  const MonsterBuildTableItem* staticMonsterBuild = nullptr;
  const obstaclesTableItem* staticObstacles = nullptr;
  const decoratesTableItem* DecorateTable = nullptr;
  const ClanBuildTableItem* ClanBuildTable = nullptr;

  int64_t Guid = 0;
  int32_t PosX = 0, PosY = 0;  // the cell of the footprint with the lowest x and y
  int32_t level = 0;
  // Ids of the table row and of the kind of building: see "Ids" in ARCHITECTURE.md. `CodeName` and
  // `BuildingCodenameClient` have the same value. `tid_level` is the TID with the level, such as
  // "TID_BUILDING_ZHUBICHANG@3".
  std::string ListID, tid, tid_level, CodeName, BuildingCodenameClient, Group;
  std::string Name;  // shown to the player
  std::string model, DamagedBuilding, BuildingRuin, BrokenEffect;
  std::string building_class;  // "Function", "Resource", "Defense", "Wall", "Hero", "Obstacles" or "Decorate"
  std::string tid_type;        // the column `BuildingType` of the table buildings; only set for altars of heroes
  BuildingDirection direction = {};
  int32_t gridW = 0, gridH = 0;          // footprint in cells when the building faces the front
  int32_t BuildingW = 0, BuildingH = 0;  // the part of the footprint that blocks paths, in cells
  int32_t Height = 0;
  Ref<BuildingInfo> buildingInfo;  // the building's object in the scene

  std::shared_ptr<HeroData> AssocHeroData;  // the hero on the altar; null: none
  int64_t AssociateHeroKey = 0;
  // `shenqiId` is the artefact that the building shows. `WorkFire` is the level of the workshop's fire.
  std::string shenqiId, WorkFire;
  int32_t shenqiExp = 0;
  int32_t ObstaclesRewardGem = 0;

  int32_t is_Creating = 0;  // 0: finished, 1: under construction, 2: being upgraded
  WallTime StartBuildTime;
  int32_t BuildSecond = 0;
  WallTime RecoverEndTime;  // end of the gate's repair
  bool IsCreate = false;    // true for a new building until BuildingInfo::Create is called

  int32_t ResourcePerHour = 0, ResourceMax = 0, ResourceIconLimit = 0;
  // Gold and food in the building. If the building produces a resource, this is the amount at last_collect_time: see
  // producedAmount(). If it stores gold or food, this is its share of what the player has.
  int32_t stored_glod = 0, stored_food = 0;
  int32_t cur_stored_glod = 0, cur_stored_food = 0;  // the part that the attackers haven't taken yet in a battle
  WallTime last_collect_time;
  bool HaveStartCollect = false;  // the player's storage was full, and the player declined to collect

  OrderedMap<std::string, BuildingBuffData> BuffList;  // buffs by their type

  std::string BuildCostReq;
  // The code names of the buildings into which this one can be transformed, and the id of each transformation's cost in
  // the table req. Unused entries are empty.
  std::vector<std::string> GetChangeToByIndex, GetChangeCostReqByIndex;

  // Values for the building's unit in a battle.
  std::string BattleType, AttackSkill, Level2Effect, Level3Effect, Summon;
  int32_t AppearTime = -1;
  int32_t AlertDistance = 0, Healing = 0, SearchInterval = 0, NormalAttack = 0, CrossLayerBuff = 0, DefAI = 0;
  float SoldiersSummoned = 0, Dominate = 0, SoldierTroops = 0, Distance_Revise = 0, ScaleNum = -1;
  int32_t LikeType = 0, Like1 = 0, Like2 = 0, Like3 = 0;
  bool ScoreBuilding = false;
  int32_t is_destroy = 0, is_new = 0;

  void UpBuildingData(const std::string& TID, int32_t nLevel);
  void UpBuildingObstacleData(const std::string& TID, int32_t nLevel = 1);
  void UpBuildingDecorateData(const std::string& TID, int32_t nLevel = 1);
  void UpMonsterBuildingData(const MonsterBuildTableItem& row);
  void UpClanBuildingData(const ClanBuildTableItem& row);
  void FillFromShortData(BuildingDataType buildingType, const std::string& listID, int32_t posX, int32_t posY,
      int64_t guid, int32_t obstaclesRewardGem, const std::string& fire);
  void FillFromHeroData(const NotNull<HeroData>& hero);

  const std::string& base_grid_key() const;  // the key of the building's cell, such as "12@7"
  void SetGridKey(const std::string& key) { baseGridKey_ = key; }

  int32_t GetOutPutResource(WallTime serverTime) const;  // the produced amount that the building holds at `serverTime`
  float GetLeftProduceTime(WallTime time) const;         // seconds until the building is full, without speed-ups
  void StartCollectResource(WallTime collectTime);
  void ReSetProduceInfo(int32_t produce);

  void StartBuild(WallTime nowTime, int32_t second);
  void FinishBuild(WallTime finishedTime);
  TimeSpan GetLeftBuildTime(WallTime nowTime) const;  // negative: the construction is finished
  bool IsRepair() const;
  TimeSpan GetLeftRepairTime(WallTime nowTime) const;
  void AddRepairTime(int64_t seconds);  // makes the repair end earlier

  // Does nothing if the buff is unknown, or if the building has a buff of this type.
  void AddNewBuff(const BuildingBuffData& buff);
  // Returns the building's buff of this type; null: there is none. Removes the buff if it has expired. Only a speed-up
  // of the production is kept until the next collection.
  const BuildingBuffData* GetBuffDataByType(const std::string& type);
  void RemoveBuildingBuff(const std::string& type);

  int32_t GetTransformState() const;  // 1: the building can be transformed into another one now, 0: it can't
  bool CoudldUseInEdit() const;       // whether the player can move the building in the layout editor
  void ChangeFireLevel(const std::string& level) { WorkFire = level; }
  std::string ToString() const;

private:
  template <class Row>
  void fillAndReport(const Row* row, void (BuildingData::*fill)(const Row&));
  template <class Row>
  void fillCommon(const Row& row);
  template <class Row>
  void fillUnit(const Row& row);
  void fillFromBuilding(const buildingsTableItem& row);
  void fillFromMonster(const MonsterBuildTableItem& row);
  void fillFromObstacle(const obstaclesTableItem& row);
  void fillFromDecorate(const decoratesTableItem& row);
  void fillFromClan(const ClanBuildTableItem& row);

  mutable std::string baseGridKey_;
};

}  // namespace Ostra
