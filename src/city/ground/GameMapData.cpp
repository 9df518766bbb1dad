#include "ground/GameMapData.h"

#include <atomic>

#include "assets/AssetItemManagers.h"
#include "core/EventHelper.h"
#include "core/ThreadRun.h"
#include "values/Json.h"

namespace Ostra::MapGridEdit {

namespace {

int32_t wholeNumber(const Json& object, std::string_view name) {
  const Json* value = member(object, name);
  const int64_t* number = value ? value->if_int64() : nullptr;
  if (!number || !std::in_range<int32_t>(*number)) throw Error("'{}' is missing or isn't a whole number", name);
  return static_cast<int32_t>(*number);
}

std::string mapNameIn(const Json& file) {
  const Json* name = member(file, "MapName");
  return name ? jsonText(*name) : std::string();
}

// If the file can't be read, throws an error that contains the name of the file.
std::shared_ptr<GameMapData> read(const std::string& name, const std::string& text) {
  auto data = std::make_shared<GameMapData>();
  const Json file = parseLargeJson(text, name);
  if (!file.is_object()) return data;
  try {
    data->MapGridInfoName = name;
    data->MapName = mapNameIn(file);
    data->SizeW = wholeNumber(file, "Width");
    data->SizeH = wholeNumber(file, "Height");
    const Json* grids = member(file, "MapGrids");
    const JsonArray* cells = grids ? grids->if_array() : nullptr;
    if (!cells) throw Error("'MapGrids' is missing or isn't a list");
    data->MapInfoList.reserve(cells->size());
    for (const Json& cell : *cells)
      data->MapInfoList.push_back({wholeNumber(cell, "MapGridType"), wholeNumber(cell, "MapGridAltitude")});
  } catch (const std::exception& error) {
    throw Error("Can't read the map grid {}: {}", name, error.what());
  }
  return data;
}

}  // namespace

std::shared_ptr<GameMapData> GameMapData::ParseFromJsonString(
    const std::string& mapGridInfoName, const std::string& jsonString) {
  return read(mapGridInfoName, jsonString);
}

Routine GameMapData::ParseFromJsonString(
    std::string mapGridInfoName, std::string jsonString, std::shared_ptr<GameMapData> gameMapData) {
  struct MapParseJob {
    std::shared_ptr<GameMapData> result;
    std::string fault;
    std::atomic<bool> finished = false;
  };
  const auto work = std::make_shared<MapParseJob>();
  ThreadRun::runUnlimited([work, name = std::move(mapGridInfoName), text = std::move(jsonString)] {
    try {
      work->result = read(name, text);
    } catch (const std::exception& error) {
      work->fault = error.what();
    }
    work->finished.store(true, std::memory_order_release);
  });
  co_await nextFrame();
  co_await until([work] { return work->finished.load(std::memory_order_acquire); });
  if (!work->result)
    EventHelper::DoException(work->fault);
  else if (!work->result->MapGridInfoName.empty())
    *gameMapData = std::move(*work->result);
}

std::string GameMapData::EncodeToJson() const {
  JsonArray cells;
  cells.reserve(MapInfoList.size());
  for (const GameMapDataInfo& cell : MapInfoList)
    cells.push_back(JsonObject{{"MapGridType", cell.type}, {"MapGridAltitude", cell.altitude}});
  return writeJson(JsonObject{{"MapName", MapName.empty() ? Json() : Json(MapName)}, {"Width", SizeW},
      {"Height", SizeH}, {"MapGrids", std::move(cells)}});
}

std::string GameMapData::GetMapName(const std::string& jsonString) {
  return mapNameIn(parseLargeJson(jsonString, "a map grid"));
}

std::string GameMapData::GetMapNameByMapGridInfoName(const std::string& mapGridInfoName) {
  const auto file = AssetItemManager_JsonData::Instance().GetAssetItem(mapGridInfoName);
  return file ? GetMapName(file->text()) : std::string();
}

Ref<Object> GameMapData::GridGameObject() {
  if (!gridGameObject_) gridGameObject_ = makeObject("MapGameObject");
  return gridGameObject_;
}

void GameMapData::SetGameMapCellData(int32_t x, int32_t y, Ref<GameMapCellData> cell) {
  if (x < 0 || x >= SizeH || y < 0 || y >= SizeW)
    throw Error("Cell ({}, {}) is outside the map grid {}", x, y, MapGridInfoName);
  mapGrids_.resize(static_cast<size_t>(SizeH) * static_cast<size_t>(SizeW));
  mapGrids_[static_cast<size_t>(x) * static_cast<size_t>(SizeW) + static_cast<size_t>(y)] = cell;
}

Ref<GameMapCellData> GameMapData::MapGrids(int32_t x, int32_t y) const {
  const size_t at = static_cast<size_t>(x) * static_cast<size_t>(SizeW) + static_cast<size_t>(y);
  return x >= 0 && y >= 0 && y < SizeW && at < mapGrids_.size() ? mapGrids_[at] : nullptr;
}

void GameMapCellData::SetMapGridCell(int32_t x, int32_t z, int32_t type, int32_t altitude) {
  altitude_ = altitude;
  transform().setLocalPosition(vec3(x, altitude, z));
  ChangeMapGridCellType(type);
}

void GameMapCellData::ChangeMapGridCellType(int32_t type) {
  for (const Ref<Object>& marker : object().children()) marker->setActive(false);
  const auto markerOf = [&] {
    switch (type) {
      case MapGridType::MAP_GRID_TYPE_PUT: return MapCell_put;
      case MapGridType::MAP_GRID_TYPE_MOVE: return MapCell_move;
      case MapGridType::MAP_GRID_TYPE_CROSS: return MapCell_cross;
      case MapGridType::MAP_GRID_TYPE_JUMP: return MapCell_jump;
      default: return MapCell_barrier;
    }
  };
  markerOf()->setActive(true);
  m_type = type;
}

const MemberTable<GameMapCellData> kGameMapCellData =
    Members<&GameMapCellData::MapCell_barrier, &GameMapCellData::MapCell_move, &GameMapCellData::MapCell_cross,
        &GameMapCellData::MapCell_put, &GameMapCellData::MapCell_jump>{};

}  // namespace Ostra::MapGridEdit
