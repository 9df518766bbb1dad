#include "panels/Panel_MapGridEditScript.h"

#include "ground/GameMapRoot.h"
#include "ground/GameSceneHelper.h"
#include "ground/Ground.h"
#include "scenes/GameSceneManager.h"
#include "tables/Texts.h"
#include "ui/Screens.h"

namespace Ostra::MapGridEdit {

namespace {

Color colorOf(int32_t type) {
  switch (type) {
    case MapGridType::MAP_GRID_TYPE_BARRIER: return {1, 0, 0};
    case MapGridType::MAP_GRID_TYPE_MOVE: return {1, 0.92f, 0.016f};
    case MapGridType::MAP_GRID_TYPE_CROSS: return {0, 1, 0};
    case MapGridType::MAP_GRID_TYPE_JUMP: return {0, 0, 1};
    case MapGridType::MAP_GRID_TYPE_PUT: return {1, 0, 1};
    default: return {0.5f, 0.5f, 0.5f};  // no cell type is selected: touches move the camera
  }
}

}  // namespace

void Panel_MapGridEditScript::Open() {
  EditorScene_ = KvLib::GameSceneManager::Instance().Cur<MapGridEditScene>();
  choose(MapGridType::MAP_GRID_TYPE_NONE, 0);
}

void Panel_MapGridEditScript::OnClickNewGameMap() {
  editor().CreateNewGameMapGrid();
  showGrid();
}

void Panel_MapGridEditScript::OnClickLoadGameMap() {
  if (!exists(editor().file())) return screens().DriftAlertName("UI_MapGrid_None");
  editor().open();
  showGrid();
}

void Panel_MapGridEditScript::OnClickSaveMap() {
  if (editor().CurGameMap->MapInfoList.empty()) return;  // there is no grid yet
  editor().save();
  screens().DriftAlert(textOf("UI_StageEditor_Saved", {editor().file().string()}));
}

void Panel_MapGridEditScript::showGrid() {
  const GameMapData& grid = *editor().CurGameMap;
  Text_MapName->text = grid.MapName;
  Text_MapWidth->text = fmt::format("W : {}", grid.SizeW);
  Text_MapHeight->text = fmt::format("H : {}", grid.SizeH);
}

void Panel_MapGridEditScript::ClearMapCahche() {
  start(GameMapRoot::Instance()->GameScene->Init(
      editor().CurGameMap->MapGridInfoName, nullptr, [] { globalData().BuildArray.clear(); }));
}

void Panel_MapGridEditScript::showCells(bool show) {
  Group_Cell->setActive(show);
  Group_Map->setActive(!show);
}

void Panel_MapGridEditScript::choose(int32_t type, int32_t altitude) {
  if (!EditorScene_) return;  // the panel was opened without its scene
  EditorScene_->SetSelectItem(type, altitude);
  Image_Select->color = colorOf(type);
}

using Panel = Panel_MapGridEditScript;
const MemberTable<Panel, KvLib::BaseWidget> kPanel_MapGridEditScript = {
    Members<&Panel::Text_MapName, &Panel::Text_MapWidth, &Panel::Text_MapHeight, &Panel::Group_Cell, &Panel::Group_Map,
        &Panel::Image_Select, &Panel::OnClickNewGameMap, &Panel::OnClickLoadGameMap, &Panel::OnClickSaveMap,
        &Panel::ClearMapCahche, &Panel::OnClickMapType, &Panel::OnClickCellType>{},
    {"OnClickCameraMove", &Panel::brush<-2, 0>},
    {"OnClickMapGridCellPut", &Panel::brush<-3, 0>},
    {"OnClickMapGridCellBarrier0", &Panel::brush<-1, 0>},
    {"OnClickMapGridCellBarrier1", &Panel::brush<-1, 1>},
    {"OnClickMapGridCellBarrier2", &Panel::brush<-1, 2>},
    {"OnClickMapGridCellBarrier3", &Panel::brush<-1, 3>},
    {"OnClickMapGridCellBarrier4", &Panel::brush<-1, 4>},
    {"OnClickMapGridCellBarrier5", &Panel::brush<-1, 5>},
    {"OnClickMapGridCellBarrier6", &Panel::brush<-1, 6>},
    {"OnClickMapGridCell0", &Panel::brush<0, 0>},
    {"OnClickMapGridCell1", &Panel::brush<0, 3>},
    {"OnClickMapGridCell2", &Panel::brush<0, 6>},
    {"OnClickMapGridCellCross_0", &Panel::brush<1, 0>},
    {"OnClickMapGridCellCross_1", &Panel::brush<1, 1>},
    {"OnClickMapGridCellCross_2", &Panel::brush<1, 2>},
    {"OnClickMapGridCellCross_3", &Panel::brush<1, 3>},
    {"OnClickMapGridCellCross_4", &Panel::brush<1, 4>},
    {"OnClickMapGridCellCross_5", &Panel::brush<1, 5>},
    {"OnClickMapGridCellCross_6", &Panel::brush<1, 6>},
    {"OnClickMapGridCellJump_0", &Panel::brush<2, 0>},
    {"OnClickMapGridCellJump_1", &Panel::brush<2, 1>},
    {"OnClickMapGridCellJump_2", &Panel::brush<2, 2>},
    {"OnClickMapGridCellJump_3", &Panel::brush<2, 3>},
    {"OnClickMapGridCellJump_4", &Panel::brush<2, 4>},
    {"OnClickMapGridCellJump_5", &Panel::brush<2, 5>},
    {"OnClickMapGridCellJump_6", &Panel::brush<2, 6>},
};

}  // namespace Ostra::MapGridEdit
