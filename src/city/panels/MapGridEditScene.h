#pragma once

#include <filesystem>

#include "core/Singletons.h"
#include "ground/GameMapData.h"
#include "scenes/GameSceneBase.h"
#include "world/Global.h"

namespace Ostra::MapGridEdit {

// Starts the editor for map grids, in which developers set the types of the cells. Run `./run --scene MapGridEdit`. The
// editor saves a grid as content/GameAssets/JsonData/MAP.json. The game doesn't load this file: the cells of its maps
// are in content/maps/.
class MapGridEdit : public SingleTon<MapGridEdit> {
public:
  std::string CurMapFileName;  // map to open, such as "Map1"

  void onStart() override;
};

class MapGridEditScene : public KvLib::GameSceneBase {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::MapGridEditScene; }

  std::shared_ptr<GameMapData> CurGameMap;
  const std::string& scenename() const { return scenename_; }

  // Sets the type and the height that touched cells get. MAP_GRID_TYPE_NONE: touches move the camera.
  void SetSelectItem(int32_t type, int32_t altitude);
  void LoadGameMapGrid(const GameMapData& gameMapData);  // replaces the current grid
  void CreateNewGameMapGrid();
  std::filesystem::path file() const { return *Folder / (scenename_ + ".json"); }
  void save() const;  // writes `file()`
  void open();        // loads `file()`
  static Global<std::filesystem::path> Folder;
  Ref<GameMapCellData> GetCurMouseGridInfo(vec2 pixel) const;  // null: outside the grid
  void SetCurMouseGridInfo(vec2 pixel, int32_t type, int32_t altitude);
  void OnDragEvent(vec2 delta);
  void OnPressEvent(bool pressed);

protected:
  void init(const Value& objParam) override;  // {"MapName": ...}
  void load() override;
  void exit() override;

private:
  void InitGamrGridCell();
  std::optional<ivec2> cellAt(vec2 pixel) const;

  Ref<Object> SceneObject_, tools_;
  std::string scenename_;
  int32_t brushType_ = MapGridType::MAP_GRID_TYPE_NONE, brushAltitude_ = 0;
};

}  // namespace Ostra::MapGridEdit
