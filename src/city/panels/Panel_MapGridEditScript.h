#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "panels/MapGridEditScene.h"
#include "ui/BaseWidget.h"

namespace Ostra::MapGridEdit {

// What can be done in the editor of map grids: a new grid, and what a touch paints. All its buttons are named in the
// table at the end of the .cpp.
class Panel_MapGridEditScript : public KvLib::BaseWidget {
public:
  Ref<Text> Text_MapName, Text_MapWidth, Text_MapHeight;
  Ref<Object> Group_Cell, Group_Map;
  Ref<Image> Image_Select;  // the colour of what is painted

  void OnClickNewGameMap();
  void OnClickLoadGameMap();
  void OnClickSaveMap();
  void ClearMapCahche();  // the ground anew, from the file of the present grid
  void OnClickMapType() { showCells(false); }
  void OnClickCellType() { showCells(true); }
  template <int32_t type, int32_t altitude>
  void brush() {
    choose(type, altitude);
  }

  void Open() override;

private:
  void showGrid();
  void showCells(bool show);
  void choose(int32_t type, int32_t altitude);

  std::shared_ptr<MapGridEditScene> EditorScene_;
};

}  // namespace Ostra::MapGridEdit
