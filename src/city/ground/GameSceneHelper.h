#pragma once

#include <functional>

#include "buildings/MapRawData.h"
#include "core/HandOver.h"
#include "core/Singletons.h"
#include "ground/Ground.h"
#include "scenes/GameSceneBase.h"

namespace Ostra {

class GroupLineRender;

class SceneHoldAreaDrawer;

enum class BattleStage : int32_t { OutCastle, Castle };
enum class BattleType : int32_t { None, PVP, PVE };

// What the ground has made and taken away by who knows the buildings.
struct GroundHandOvers {
  using Record = std::shared_ptr<BuildingData>;

  // Its object; the second says whether it takes its cells, too.
  HandOver<Ref<IAttackable>(const Record& record, bool is_building)> show{"the objects of buildings"};
  // A new one: its id. `listId` is a row of the table MonsterBuild, or empty.
  HandOver<int64_t(const std::string& tid, const std::string& baseKey, int64_t guid, const std::string& listId)> create{
      "new buildings", 0};
  HandOver<int64_t(const std::string& tid, const std::string& baseKey, int64_t guid)> createObstacle{
      "new obstacles", 0};
  HandOver<int64_t(const std::string& tid, const std::string& baseKey, int64_t guid)> createDecorate{
      "new decorations", 0};
  HandOver<Ref<IAttackable>(int64_t guid)> remove{"buildings that go"};  // the object stays
};
inline GroundHandOvers& groundHandOvers() { return service<GroundHandOvers>(); }

// What the ground asks of a unit that fights.
class IFightingUnit {
public:
  virtual ~IFightingUnit() = default;
  virtual vec3 position() const = 0;
  virtual float BlockSize() const = 0;
  virtual float FireRadius() const = 0;
  virtual Ref<IAttackable> BuildInfo() const = 0;  // none: it is no building
  virtual vec2 GetNextPos() const = 0;             // x and z of where it will stand next
};

// Fills the ground of a scene, and answers questions about it. Points are those of the world, unless they are called
// game coordinates; a vec2 holds x and z. All belongs to the main thread, but FloatToInt, WorldToGameCoordinate and
// GetCenterPosInMiniGrid.
class GameSceneHelper : public SingleTon<GameSceneHelper> {
public:
  static constexpr float x_unit = 1, y_unit = 1, gameGridUnit = 1, halfGridUnit = 0.5f, mimiGridUnit = 0.25f;
  static constexpr vec3 mimiVector{0.25f, 0, 0.25f};  // from a cell's corner to the middle of its first quarter
  static constexpr vec3 OldMapCenterPos{-15.4f, 12.45f, 3.95f};
  static constexpr int32_t GATE_WALL_UNLOCK_STATE_LEVEL_0 = 1, GATE_WALL_UNLOCK_STATE_LEVEL_1 = 2,
                           GATE_WALL_UNLOCK_STATE_LEVEL_2 = 3, GATE_WALL_UNLOCK_STATE_LEVEL_All = 4;

  // --- The scene.
  static KvLib::GameSceneType scene_status();
  static bool IsBattleScene();
  static BattleStage CurBattleStage();
  static BattleType CurBattleType();
  static bool IsStageOfHeroes();  // nothing is besieged there
  static bool IsPlunderScene();
  static bool IsCityScene();  // one in which buildings are placed: the city and its editors
  // None before a map is loaded.
  static Ref<SceneHoldAreaDrawer> CityHoldDrawer();
  static Ref<SceneHoldAreaDrawer> CityHoldDrawerPutHero();
  static Ref<Object> BuildRootTrans();  // below it buildings are placed

  void InitMapCells();                     // finds the map's centre among the siblings of its own object
  void ReMapCenter(int32_t w, int32_t h);  // moves it to where all maps have it
  static vec3 GetSceneCenter();
  static vec2 GetBasePoint() { return ground().basePoint; }
  static float SceneHeight();
  // The planes of the raised layers: rays pass through them while they are off.
  static Ref<Object> layerOne();
  static Ref<Object> layerTwo();
  static void SetLayerTouch(bool isShow);

  static bool IsHasGate() { return ground().is_has_gate; }
  static void IsHasGate(bool value) { ground().is_has_gate = value; }
  static bool IsCanPutAllLayer1();  // troops may be dropped on all of the lowest layer
  static void IsCanPutAllLayer1(bool value) { ground().is_can_put_all_layer_1 = value; }
  static bool IsGateBrake();  // the gate of the shown city is being repaired

  // Of a step onto this cell. Blocked cells and walls keep their own weights.
  static void SetMatrix(const GridInfo& gridInfo, uint8_t weight, uint8_t jumpWeight = 0);
  static void SetMiniGridWeight(int32_t gx, int32_t gy, int32_t miniX, int32_t miniY, uint8_t w);

  // --- Places and cells. None outside the grid.
  static vec2 WorldToGameCoordinate(vec2 worldCoordinate) { return worldCoordinate - ground().basePoint; }
  static vec2 GameToWorldCoordinate(vec2 gameCoordinate) { return gameCoordinate + ground().basePoint; }
  static vec2 GameCoordinateToGridKey(vec2 gameCoordinate) { return glm::floor(gameCoordinate); }
  static vec2 GameGridKeyToGameCoordinate(vec2 gameKey) { return gameKey; }
  static vec2 GameMiniGridKeyToGameCoordinate(vec2 gameKey) { return gameKey * 0.5f; }
  // Toward zero; what lies within 0.001 of the next whole number counts as that one.
  static int32_t FloatToInt(float tx);
  static vec3 GetGridPos(vec3 worldPos);  // relative to the map's centre

  static GridInfo* GameCoordinateToGridInfo(vec2 gameCoordinate);
  static GridInfo* WorldCoordinateToGridInfo(vec2 worldCoordinate);
  static GridInfo* GetGridInfo(vec3 worldPos);
  // With autoCreate there is one everywhere: outside the grid a new one that only the caller knows.
  static std::shared_ptr<GridInfo> GetGridInfo(int32_t x, int32_t y, bool autoCreate);
  static std::shared_ptr<GridInfo> GetGridInfoByWorldPos(vec3 pos);
  static std::shared_ptr<GridInfo> GetCurrentGridInfo(vec2 movePosition);
  static GridInfo& WorldCoordinateFindNearestGridInfo(vec2 worldCoordinate);
  static MiniGridInfo& WorldCoordinateFindNearestMiniGridInfo(vec2 worldCoordinate);
  static MiniGridInfo* GameCoordinateToMiniGridInfo(vec2 worldCoordinate);  // of the world, in spite of its name
  static MiniGridInfo* WorldCoordinateToMiniGridInfo(vec2 worldCoordinate) {
    return GameCoordinateToMiniGridInfo(worldCoordinate);
  }
  static MiniGridInfo* IsFaceBuilding(vec3 facePos) { return GameCoordinateToMiniGridInfo({facePos.x, facePos.z}); }
  static vec2 GetCenterPosInMiniGrid(const MiniGridInfo& grid) { return grid.GridPosition(); }

  static int32_t GetGridCellHeight(float fX, float fY);  // game coordinates; 0 outside
  static int32_t GetGridHeight(float x, float z);

  static bool IsGridInRange(int32_t x, int32_t y) {
    return x >= 0 && x < ground().Grid_X && y >= 0 && y < ground().Grid_Y;
  }
  static bool IsGridType(int32_t x, int32_t y, PassGridType gridType);
  static bool IsInBuildArea(const GridInfo& gridInfo) { return IsGridInRange(gridInfo.PX, gridInfo.PY); }
  static bool IsLevelGround(int32_t x, int32_t y, int32_t gridWidth, int32_t gridHeight);  // to build on
  static bool IsInCenterMap(vec3 objPos);
  static bool IsInCenterOutSideMap(vec3 objPos, int32_t offsetX = 0, int32_t offsetY = 0);

  // Moves the target cell of a dragged building so that it fits.
  static void ValidateGridInfo(std::shared_ptr<GridInfo>& gridInfo, const IAttackable& buildingInfo);
  // Where a building of this footprint stands under the middle of the screen.
  static ivec2 CellInSight(int32_t gridWidth, int32_t gridHeight);
  static std::string GetBaseKey(int32_t gridWidth, int32_t gridHeight);  // the same as "12@7"

  // --- Whether something may stand there.
  static bool IsCanPutGrid(vec3 pos);
  static bool IsValidGrid(int32_t x, int32_t y, int32_t miniX, int32_t miniY, bool CanHighWall);
  static bool IsInBattleArea(vec3 worldPos);            // the player may drop units there now
  static int32_t CheckPutSoliderStatus(vec3 position);  // 0: yes; 1: too near to a building; -1: not there
  static bool HasObstacleBetween(vec3 from, vec3 to);

  // --- Units of a battle.
  static void GridInfoChangeCount(int32_t gx, int32_t gy, int32_t tV, int32_t miniX = 0, int32_t miniY = 0);
  static int32_t GetGridCharCount(int32_t gx, int32_t gy);  // 100 outside the grid
  // The free cell in reach of the target that is nearest to the attacker.
  static vec2 GetAttackPoint(const IFightingUnit& baseObj, const IFightingUnit& trooperInfo, float gridW = 0);
  static vec2 GetRandAttackPoint(const IFightingUnit& baseObj, const IFightingUnit& trooperInfo, float gridW = 0) {
    return GetAttackPoint(baseObj, trooperInfo, gridW);
  }
  // Beside a building.
  static vec2 GetRandAttackPoint(const IAttackable& buildInfo, const IFightingUnit& trooperInfo);

  // --- Free places. `a` is 2 to look two cells away first. Draws come from the generator that is handed in.
  static vec3 FindNearPosCanPut(vec3 pos, int32_t a);
  static vec3 FindNearPosOutCityCanPut(vec3 pos, int32_t a);
  static vec3 FindPos(float x, float y, float w, float h, Random& random = service<Random>());  // zero: there is none
  static vec3 FindOutCityPos(float x, float y, float w, float h);
  static vec3 FindWalkPos(vec3 from, float dis, Random& random = service<Random>());
  static vec3 FindOutCityWalkPos(vec3 from, float dis, Random& random = service<Random>());
  // Around (1), ahead (2) or behind (3). The list is good until the next call.
  static const std::vector<MiniGridInfo*>& FindNearGrid(vec3 pos, float range, int32_t type, vec3 forward, vec3 right);

  // --- Walls, hero points, buildings.
  static Ref<ICityGate> ChengmenGroup() { return ground().chengmen_group; }
  static void ChengmenGroup(Ref<ICityGate> group) { ground().chengmen_group = group; }
  static Ref<Component> GateRuinGroup() { return ground().gateRuin_group; }
  static void GateRuinGroup(Ref<Component> group) { ground().gateRuin_group = group; }
  static Ref<IGateWall> GateWallGroup() { return ground().gateWall_group; }
  static void GateWallGroup(Ref<IGateWall> group) { ground().gateWall_group = group; }
  static Ref<Object> GetGateWall(int32_t x, int32_t y);
  static void SetGateWallUnlockState(int32_t state);  // only ever lower
  static int32_t GetGateWallUnlockState() { return ground().gateWallUnlockState; }
  static void OpenGate() {}

  void InitBattleHerroPoints();
  // The places before the gate, where heroes stand who defend the city outside. They count from 1; -1: none.
  void InitGateHeroPoints(Ref<Object> layout);  // its children
  int32_t GetGateHeroPointIndex(vec2 screenPos) const { return PickGateHeroPoint(screenPos); }
  int32_t GetGateHeroPointIndex(const GridInfo& cell) const;  // the nearest to a cell before the city
  vec3 GetGateHeroPointPos(int32_t index) const;

  static std::shared_ptr<BuildingData> GetBuildingDataByGuid(int64_t guid);
  static std::shared_ptr<BuildingData> GetBuildingByTid(std::string_view tid);

  // --- Filling it.
  // From a map-grid file (empty: a grid without cells) and what stands in the city (none: nothing). Run it on something
  // that outlives the scene.
  Routine Init(std::string mapGridInfoName, std::shared_ptr<MapRawData> mapRawData, Callback<> onFinished = {});
  static void addBuildByRawDataItems(const std::vector<MapRawData::ItemRawData>& buildings);
  static int64_t GetNewBuildingId() { return newIds(1); }
  static int64_t GetNewCharacterId() { return newIds(1); }
  static int64_t CurrentMillisecond();
  static void CleanStaticData();  // forgets the gates
  void OnLoad();                  // the map and all on it are there

  // --- The held area: which cells are taken.
  void InitCityHoldDrawerPutHero();
  void InitCityHoldDrawer();
  // Fills the masks of the three layers anew, and gives the lowest.
  const ByteMatrix& GetHoldArray(int32_t height, bool isExtendBorder);
  static ByteMatrix GetCanPutHoldArray(int32_t height);
  void ShowDropArena(float time);  // the outline of where troops are dropped; 0: until it is hidden
  static ByteMatrix GetObstacleArray();
  void hideDropArena();

  ByteMatrix OutCityHold, DataHight0, DataHight3, DataHight6;
  bool isSneakAttack = false, isCanPutAllLayer1 = false, isFirstShowArea = false;
  Ref<GroupLineRender> rectLine;

  std::vector<vec3> m_gateHeroPoints;
  Ref<Object> m_gateHeroLayoutTran, internalHeroLayoutTran;
  std::vector<Ref<Object>> m_gateHeroPointEffects, internalHeroPointEffects;

  void onDestroyed() override;

private:
  struct AttackSearch;

  static int64_t newIds(int64_t count);
  static Routine readMapData(std::string mapGridInfoName);
  static Routine initMapGridInfos();
  static void shapeLayer(Object& layer, int32_t height);
  void InitInternalHeroPointEffects();
  int32_t PickGateHeroPoint(vec2 v) const;
  bool isHeld(const GridInfo& grid, int32_t height, bool isExtendBorder) const;
};

}  // namespace Ostra
