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

// The walls of a map, as the ground and the camera know them. Those that players see derive from these.
class ICityGate : public Component {
public:
  virtual std::optional<vec3> GetGatePos() const = 0;  // none: it has no gate
  virtual bool IsGateBreak() const = 0;
  virtual bool Is_skip() const = 0;  // the player skips the attack on it
  virtual void SetShowSkipUI(bool show) = 0;
};
class IGateWall : public Component {
public:
  std::vector<Ref<Object>> gateWall;  // its segments, six at most
};

// What else the whole scene shares.
struct GlobalData {
  static constexpr uint8_t emptyWeight = 1;      // free ground
  static constexpr uint8_t wallWeight = 20;      // a building or units stand there
  static constexpr uint8_t highWallWeight = 80;  // a wall, for those who walk
  static constexpr uint8_t noWalkableWeight = 100;
  static constexpr uint8_t notPassWeight = 120;  // what a blocked cell costs
  static constexpr float fOverFlowZ = 0.5f;      // for dragging buildings

  std::unordered_map<std::string, Ref<Object>> BuildArray;  // building objects by the key of each of their cells

  void initGame();
  // Whoever places or removes a building calls it: ways are looked for anew.
  void clearPaths() { ++changes_; }
  uint32_t changes() const { return changes_; }  // another number means: what stands on the ground is not the same

private:
  uint32_t changes_ = 0;
};

// The ground of the loaded scene, read by all that stands, walks or is placed:
//
//   const GridInfo* cell = ground().GridArray.find(x, y);
//
// GameSceneHelper makes it; GroundCells, GroundUnits and GroundBuildings answer questions about it. Game coordinates are
// those of the world minus basePoint, and a cell is 1 wide.
struct Ground {
  static constexpr int32_t kMostCells = 64;  // on each side: the weights have this size

  vec2 basePoint{0};  // x and z of the map's centre object, where cell (0, 0) begins
  int32_t Grid_X = kMostCells, Grid_Y = kMostCells;
  int32_t MiniGrid_X = 2 * kMostCells, MiniGrid_Y = 2 * kMostCells;
  CellArray<GridInfo> GridArray;
  CellArray<MiniGridInfo> MiniArray;

  ByteMatrix mmMatrix{2 * kMostCells, 2 * kMostCells};  // what a step costs, by quarters of cells

  // Buildings, obstacles and decorations by their ids, in the order in which they came.
  OrderedMap<int64_t, std::shared_ptr<BuildingData>> BuildingList;
  Ref<IAttackable> SelectBuilding;  // the one that the player is placing
  bool InInternal = false;          // the city shows its hall

  Ref<Object> MapCenter;
  vec3 OutSideMapCenter{0};  // where the field before the city begins
  int32_t OutSideGrid_X = 20, OutSideGrid_Y = 19;
  Ref<Object> outCenterTran;
  std::shared_ptr<MapGridEdit::GameMapData> mapData;
  std::shared_ptr<Texture> texture;  // a pixel for each cell, coloured by height and walls

  Ref<ICityGate> chengmen_group;
  Ref<Component> gateRuin_group;
  Ref<IGateWall> gateWall_group;
  int32_t tempGate[6] = {};  // segments that were touched
  int32_t gateWallUnlockState = 4;
  bool is_has_gate = false;
  bool is_can_put_all_layer_1 = false;

  // Results of the last search, kept for their memory.
  std::vector<MiniGridInfo*> tempListGrid;
  std::bitset<4 * kMostCells * kMostCells> searched;

  int64_t lastId = 0;  // given to a new building

  // Of a step onto this cell. Blocked cells and walls keep their own weights.
  void setWeight(const GridInfo& cell, uint8_t weight);

  // How it is made: its size, then each cell, then the texture.
  void resize(int32_t width, int32_t height);
  void buildCell(int32_t x, int32_t y, MapGridEdit::GameMapDataInfo info);
  void paint();
};

inline const Global<Ground> theGround;  // asked for all the time: quicker than a service
inline Ground& ground() { return *theGround; }

inline GlobalData& globalData() { return service<GlobalData>(); }

}  // namespace Ostra
