#pragma once

#include <bitset>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "drawing/Texture.h"
#include "ground/ByteMatrix.h"
#include "ground/GridInfo.h"
#include "values/OrderedMap.h"
#include "world/Global.h"
#include "world/Random.h"

namespace Ostra {

namespace MapGridEdit {
class GameMapData;
struct GameMapDataInfo;
}  // namespace MapGridEdit

// Interfaces of the city gate and of the walls between the terraces, for the ground and the camera. CityWall.h and
// GateWall.h implement them.
class ICityGate : public Component {
public:
  virtual std::optional<vec3> GetGatePos() const = 0;  // none: there is no gate
  virtual bool IsGateBreak() const = 0;
  virtual bool Is_skip() const = 0;  // the player has chosen to skip the attack on the gate
  virtual void SetShowSkipUI(bool show) = 0;
};
class IGateWall : public Component {
public:
  std::vector<Ref<Object>> gateWall;  // segments of the walls between the terraces
};

// Costs of entering cells, and the objects of placed buildings.
struct GlobalData {
  static constexpr uint8_t emptyWeight = 1;         // free cell
  static constexpr uint8_t wallWeight = 20;         // cell that a unit has reserved, or with a wall between terraces
  static constexpr uint8_t highWallWeight = 80;     // a high wall
  static constexpr uint8_t noWalkableWeight = 100;  // blocked ground, and the borders of buildings, in Ground::mmMatrix
  static constexpr uint8_t notPassWeight = 120;     // blocked ground, in GridInfo::cost
  // Height above the lowest terrace at which a building is shown while the player drags it outside the grid.
  static constexpr float fOverFlowZ = 0.5f;

  // Objects of buildings, by the keys of their cells, such as "12@7".
  std::unordered_map<std::string, Ref<Object>> BuildArray;

  void initGame();
  // Call it after placing or removing a building. All cached paths become invalid.
  void clearPaths() { ++changes_; }
  uint32_t changes() const { return changes_; }  // number of calls of clearPaths

private:
  uint32_t changes_ = 0;
};

// The ground of the loaded scene, with its cells and buildings.
//
//   const GridInfo* cell = ground().GridArray.find(x, y);
//
// GameSceneHelper creates the ground. GridQueries, FreeUnitPositionFinder and BuildingLookup have functions to query
// the ground. Game coordinates are world coordinates minus basePoint. A cell is 1 wide.
struct Ground {
  static constexpr int32_t kMostCells = 64;  // maximum length of each side of the grid, in cells

  vec2 basePoint{0};  // x and z of MapCenter, where cell (0, 0) begins
  int32_t Grid_X = kMostCells, Grid_Y = kMostCells;
  int32_t MiniGrid_X = 2 * kMostCells, MiniGrid_Y = 2 * kMostCells;
  CellArray<GridInfo> GridArray;
  CellArray<MiniGridInfo> MiniArray;

  // Costs of entering each quarter cell. Units don't use these costs: see PathGrid.
  ByteMatrix mmMatrix{2 * kMostCells, 2 * kMostCells};

  // Buildings, obstacles and decorations by id, in the order in which they were added.
  OrderedMap<int64_t, std::shared_ptr<BuildingData>> BuildingList;
  Ref<IAttackable> SelectBuilding;  // the building that the player has selected
  bool InInternal = false;          // the inside of the town hall is shown

  Ref<Object> MapCenter;
  vec3 OutSideMapCenter{0};  // corner (not centre) of the field before the city
  int32_t OutSideGrid_X = 20, OutSideGrid_Y = 19;
  Ref<Object> outCenterTran;  // object at the corner of the field before the city
  std::shared_ptr<MapGridEdit::GameMapData> mapData;
  std::shared_ptr<Texture> texture;  // picture of the ground: one pixel for each cell, coloured by height and walls

  Ref<ICityGate> chengmen_group;
  Ref<Component> gateRuin_group;
  Ref<IGateWall> gateWall_group;
  int32_t tempGate[6] = {};         // GetGateWall sets these values, but nothing reads them
  int32_t gateWallUnlockState = 4;  // see Gates::GATE_WALL_UNLOCK_STATE_...
  bool is_has_gate = false;
  bool is_can_put_all_layer_1 = false;  // troops can be deployed on all free cells of the lowest terrace

  // Buffers for the searches of FreeUnitPositionFinder.
  std::vector<MiniGridInfo*> tempListGrid;
  std::bitset<4 * kMostCells * kMostCells> searched;

  int64_t lastId = 0;  // last id that BuildingLookup::newIds has assigned

  // Sets the cost of entering a cell. Blocked cells and high walls keep their own costs.
  void setWeight(const GridInfo& cell, uint8_t weight);

  // To create the ground, call resize, then buildCell for each cell, then paint.
  void resize(int32_t width, int32_t height);
  void buildCell(int32_t x, int32_t y, MapGridEdit::GameMapDataInfo info);
  void paint();
};

inline const Global<Ground> theGround;  // not a service, because access to a Global is faster
inline Ground& ground() { return *theGround; }

inline GlobalData& globalData() { return service<GlobalData>(); }

}  // namespace Ostra
