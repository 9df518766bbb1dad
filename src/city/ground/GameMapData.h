#pragma once

#include <memory>
#include <string>
#include <vector>

#include "objects/Component.h"

namespace Ostra::MapGridEdit {

// What a map-grid file says of a cell.
struct MapGridType {
  static constexpr int32_t MAP_GRID_TYPE_PUT = -3;  // troops are dropped here
  static constexpr int32_t MAP_GRID_TYPE_NONE = -2;
  static constexpr int32_t MAP_GRID_TYPE_BARRIER = -1;
  static constexpr int32_t MAP_GRID_TYPE_MOVE = 0;
  static constexpr int32_t MAP_GRID_TYPE_CROSS = 1;  // a stair
  static constexpr int32_t MAP_GRID_TYPE_JUMP = 2;   // a high wall
};
struct MapGridAltitude {
  enum : int32_t {
    MAP_GRID_ALTITUDE_0,
    MAP_GRID_ALTITUDE_1,
    MAP_GRID_ALTITUDE_2,
    MAP_GRID_ALTITUDE_3,
    MAP_GRID_ALTITUDE_4,
    MAP_GRID_ALTITUDE_5,
    MAP_GRID_ALTITUDE_6,
    MAP_GRID_ALTITUDE_7,
    MAP_GRID_ALTITUDE_8,
    MAP_GRID_ALTITUDE_9,
    MAP_GRID_ALTITUDE_10,
  };
};

struct GameMapDataInfo {
  int32_t type = 0, altitude = 0;
  friend bool operator==(const GameMapDataInfo&, const GameMapDataInfo&) = default;
};

// How the editor of map grids shows a cell: one of its markers.
class GameMapCellData : public Component {
public:
  Ref<Object> MapCell_barrier, MapCell_move, MapCell_cross, MapCell_put, MapCell_jump;
  int32_t m_type = 0, altitude_ = 0;

  void SetMapGridCell(int32_t x, int32_t z, int32_t type, int32_t altitude);
  void ChangeMapGridCellType(int32_t type);
  int32_t GetMapGridCellType() const { return m_type; }
};

// A map-grid file: what each cell of a map's ground is.
//
//   {"MapName":"Map1","Width":2,"Height":1,"MapGrids":[{"MapGridType":0,"MapGridAltitude":0},...]}
//
// Height is how many cells there are along x, Width along y. The entries of one x follow each other.
class GameMapData {
public:
  std::string MapGridInfoName;  // of the file
  std::string MapName;          // of the map's template
  int32_t SizeW = 0, SizeH = 0;
  std::vector<GameMapDataInfo> MapInfoList;
  const GameMapDataInfo& cell(int32_t x, int32_t y) const {
    return MapInfoList[static_cast<size_t>(x) * static_cast<size_t>(SizeW) + static_cast<size_t>(y)];
  }

  // Throws when the text is damaged or something is missing. One that holds no object gives an empty record.
  static std::shared_ptr<GameMapData> ParseFromJsonString(
      const std::string& mapGridInfoName, const std::string& jsonString);
  // The same on a worker. What is wrong is reported, and leaves the record as it was.
  static Routine ParseFromJsonString(
      std::string mapGridInfoName, std::string jsonString, std::shared_ptr<GameMapData> gameMapData);
  std::string EncodeToJson() const;
  static std::string GetMapName(const std::string& jsonString);  // empty when there is none
  static std::string GetMapNameByMapGridInfoName(const std::string& mapGridInfoName);

  // For the editor: its cells stand below an object of their own.
  Ref<Object> GridGameObject();
  void SetGameMapCellData(int32_t x, int32_t y, Ref<GameMapCellData> cell);
  Ref<GameMapCellData> MapGrids(int32_t x, int32_t y) const;

private:
  Ref<Object> gridGameObject_;
  std::vector<Ref<GameMapCellData>> mapGrids_;
};

}  // namespace Ostra::MapGridEdit
