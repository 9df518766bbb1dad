#include "panels/MapGridEditScene.h"

#include "camera/CameraMove.h"
#include "core/EventHelper.h"
#include "ground/Ground.h"
#include "overlays/DrawMapGrid.h"
#include "resources/Resources.h"
#include "scenes/GameSceneManager.h"
#include "scenes/GameScenes.h"
#include "town/GameMapManager.h"
#include "town/MapRawDataSceneLoader.h"
#include "ui/Screens.h"
#include "ui/TouchEvent.h"
#include "world/Files.h"

namespace Ostra::MapGridEdit {

void MapGridEdit::onStart() {
  if (CurMapFileName.empty())
    return EventHelper::DoException(
        "The map-grid editor can't open: set CurMapFileName of {}, for example to Map1", path());
  using KvLib::GameSceneManager;
  GameSceneManager::Instance().LoadScene2<MapGridEditScene>(
      GameSceneManager::AnimType::None, {}, ValueMap{{"MapName", CurMapFileName}});
}

void MapGridEditScene::init(const Value& objParam) {
  scenename_ = objParam.as<ValueMap>().at("MapName").as<std::string>();
  sceneLoader = std::make_shared<MapRawDataSceneLoader>(MapRawDataSceneLoader::Map{
      .sceneName = OstraSceneNames::GameMap,
      .mapName = scenename_,
      .wallTextureName = "Wall1",
      .contents = MapRawData::EmptyData(),
  });
}

void MapGridEditScene::load() {
  SceneObject_ = makeObject("SceneObject");
  SceneObject_->transform.setPosition(ground().MapCenter->transform.position());
  tools_ = instantiate(*loadResource<Template>("City/MapGridTools"), SceneObject_);
  const Ref<TouchEvent> touches = TouchEvent::Instance();
  touches->onDrag = {this, &MapGridEditScene::OnDragEvent};
  touches->onPress = {this, &MapGridEditScene::OnPressEvent};
  const Ref<CameraMove> camera = CameraMove::Instance();
  camera->ActionEnable(true);
  camera->component<CameraMoveLimit>()->LimitRange = false;
  CurGameMap = std::make_shared<GameMapData>();
  screens().Show(UIID::Panle_MapGridEdit);
}

void MapGridEditScene::exit() {
  const Ref<TouchEvent> touches = TouchEvent::Instance();
  touches->onDrag -= {this, &MapGridEditScene::OnDragEvent};
  touches->onPress -= {this, &MapGridEditScene::OnPressEvent};
  if (GameMapManager::Instance().IsLoad()) GameMapManager::Instance().Dispose();
}

// --- The grid.

void MapGridEditScene::CreateNewGameMapGrid() {
  const DrawMapGridTip& size = *tools_->componentBelow<DrawMapGridTip>(Search::All);
  CurGameMap->MapName = scenename_;
  CurGameMap->SizeH = size.m_gridH;
  CurGameMap->SizeW = size.m_gridW;
  CurGameMap->MapInfoList.assign(static_cast<size_t>(size.m_gridH) * static_cast<size_t>(size.m_gridW), {});
  InitGamrGridCell();
}

void MapGridEditScene::LoadGameMapGrid(const GameMapData& gameMapData) {
  destroyNow(CurGameMap->GridGameObject());  // InitGamrGridCell() creates a new one
  *CurGameMap = gameMapData;
  InitGamrGridCell();
}

Global<std::filesystem::path> MapGridEditScene::Folder{"content/GameAssets/JsonData"};

void MapGridEditScene::save() const { replaceFile(file(), CurGameMap->EncodeToJson()); }

void MapGridEditScene::open() {
  const auto text = readFile(file());
  if (!text) throw Error("There is no map-grid file {}. Create and save a grid first.", file().string());
  LoadGameMapGrid(*GameMapData::ParseFromJsonString(scenename_, *text));
}

void MapGridEditScene::InitGamrGridCell() {
  const Ref<Object> grid = CurGameMap->GridGameObject(), cell = tools_->child("MapCell");
  grid->setParent(SceneObject_, Object::Keep::LocalPlace);
  for (const Ref<Object>& old : grid->children()) destroyNow(old);
  for (int32_t x = 0; x < CurGameMap->SizeH; ++x) {
    for (int32_t y = 0; y < CurGameMap->SizeW; ++y) {
      const Ref<GameMapCellData> made = instantiate(*cell, grid)->component<GameMapCellData>();
      const GameMapDataInfo& info = CurGameMap->cell(x, y);
      made->SetMapGridCell(x, y, info.type, info.altitude);
      made->object().setActive(true);
      CurGameMap->SetGameMapCellData(x, y, made);
    }
  }
}

std::optional<ivec2> MapGridEditScene::cellAt(vec2 pixel) const {
  const auto point = CameraMove::Instance()->GetMapPosition(pixel, false);
  if (!point) return std::nullopt;
  const vec3 from = *point - CurGameMap->GridGameObject()->transform.position();
  const ivec2 cell(glm::floor(vec2(from.x, from.z)));
  const bool isInside = cell.x >= 0 && cell.y >= 0 && cell.x < CurGameMap->SizeH && cell.y < CurGameMap->SizeW;
  return isInside ? std::optional(cell) : std::nullopt;
}

Ref<GameMapCellData> MapGridEditScene::GetCurMouseGridInfo(vec2 pixel) const {
  const auto cell = cellAt(pixel);
  return cell ? CurGameMap->MapGrids(cell->x, cell->y) : nullptr;
}

void MapGridEditScene::SetCurMouseGridInfo(vec2 pixel, int32_t type, int32_t altitude) {
  const auto cell = cellAt(pixel);
  if (!cell) return;
  CurGameMap->MapInfoList[static_cast<size_t>(cell->x * CurGameMap->SizeW + cell->y)] = {type, altitude};
  CurGameMap->MapGrids(cell->x, cell->y)->SetMapGridCell(cell->x, cell->y, type, altitude);
}

// --- Touches.

void MapGridEditScene::SetSelectItem(int32_t type, int32_t altitude) {
  brushType_ = type;
  brushAltitude_ = altitude;
}

void MapGridEditScene::OnDragEvent(vec2 delta) {
  if (brushType_ == MapGridType::MAP_GRID_TYPE_NONE) return CameraMove::Instance()->OnDrag(delta);
  OnPressEvent(true);
}

void MapGridEditScene::OnPressEvent(bool pressed) {
  if (brushType_ == MapGridType::MAP_GRID_TYPE_NONE) return CameraMove::Instance()->OnPressed(pressed);
  if (pressed) SetCurMouseGridInfo(CameraMove::GetInputPos(), brushType_, brushAltitude_);
}

const MemberTable<MapGridEdit> kMapGridEdit = Members<&MapGridEdit::CurMapFileName>{};
const MemberTable<MapGridEditScene, KvLib::GameSceneBase> kMapGridEditScene = {};

}  // namespace Ostra::MapGridEdit
