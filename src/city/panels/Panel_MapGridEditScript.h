#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "panels/MapGridEditScene.h"
#include "reflection/NotNull.h"
#include "ui/BaseWidget.h"

namespace Ostra::MapGridEdit {

// The tools of the editor for map grids. The table at the end of the .cpp contains the functions of all buttons.
class Panel_MapGridEditScript : public KvLib::BaseWidget {
public:
  Ref<Text> Text_MapName, Text_MapWidth, Text_MapHeight;
  Ref<Object> Group_Cell, Group_Map;
  Ref<Image> Image_Select;  // colour of the selected cell type

  void OnClickNewGameMap();
  void OnClickLoadGameMap();
  void OnClickSaveMap();
  void ClearMapCahche();  // loads the ground again from the packed file `CurGameMap->MapGridInfoName`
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
  MapGridEditScene& editor() const { return *NotNull(EditorScene_); }  // throws if the panel is open in another scene

  std::shared_ptr<MapGridEditScene> EditorScene_;
};

}  // namespace Ostra::MapGridEdit
