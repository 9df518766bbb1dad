#pragma once

#include <memory>
#include <string>
#include <vector>

#include "objects/Component.h"

namespace Ostra::MapGridEdit {

// Types of cells in a map-grid file.
struct MapGridType {
  static constexpr int32_t MAP_GRID_TYPE_PUT = -3;      // walkable; marked for the deployment of troops
  static constexpr int32_t MAP_GRID_TYPE_NONE = -2;     // no type; the ground treats the cell as walkable
  static constexpr int32_t MAP_GRID_TYPE_BARRIER = -1;  // blocked
  static constexpr int32_t MAP_GRID_TYPE_MOVE = 0;      // walkable
  static constexpr int32_t MAP_GRID_TYPE_CROSS = 1;     // stairs to the next terrace
  static constexpr int32_t MAP_GRID_TYPE_JUMP = 2;      // high wall that some units can jump over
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

// A cell in the editor of map grids. It shows one marker, depending on the type of the cell.
class GameMapCellData : public Component {
public:
  Ref<Object> MapCell_barrier, MapCell_move, MapCell_cross, MapCell_put, MapCell_jump;
  int32_t m_type = 0, altitude_ = 0;

  void SetMapGridCell(int32_t x, int32_t z, int32_t type, int32_t altitude);
  void ChangeMapGridCellType(int32_t type);
  int32_t GetMapGridCellType() const { return m_type; }
};

// The contents of a map-grid file, which gives the type and altitude of each cell of a map.
//
//   {"MapName":"Map1","Width":2,"Height":1,"MapGrids":[{"MapGridType":0,"MapGridAltitude":0},...]}
//
// `Height` is the number of cells along x, `Width` the number along y. Cells with the same x are consecutive in
// `MapGrids`.
class GameMapData {
public:
  std::string MapGridInfoName;  // name of the map-grid file
  std::string MapName;          // name of the map's template
  int32_t SizeW = 0, SizeH = 0;
  std::vector<GameMapDataInfo> MapInfoList;
  const GameMapDataInfo& cell(int32_t x, int32_t y) const {
    return MapInfoList[static_cast<size_t>(x) * static_cast<size_t>(SizeW) + static_cast<size_t>(y)];
  }

  // Throws if the text is damaged or incomplete. If the text isn't a JSON object, returns an empty record.
  static std::shared_ptr<GameMapData> ParseFromJsonString(
      const std::string& mapGridInfoName, const std::string& jsonString);
  // Parses on a worker thread. If that fails, reports the error and leaves `gameMapData` unchanged.
  static Routine ParseFromJsonString(
      std::string mapGridInfoName, std::string jsonString, std::shared_ptr<GameMapData> gameMapData);
  std::string EncodeToJson() const;
  static std::string GetMapName(const std::string& jsonString);  // empty: the file names no map
  static std::string GetMapNameByMapGridInfoName(const std::string& mapGridInfoName);

  // The objects of the cells, for the editor of map grids. GridGameObject is their parent.
  Ref<Object> GridGameObject();
  void SetGameMapCellData(int32_t x, int32_t y, Ref<GameMapCellData> cell);
  Ref<GameMapCellData> MapGrids(int32_t x, int32_t y) const;

private:
  Ref<Object> gridGameObject_;
  std::vector<Ref<GameMapCellData>> mapGrids_;
};

}  // namespace Ostra::MapGridEdit
