#include "camera/GroundViewer.h"

#include "camera/CameraShots.h"
#include "drawing/Shapes.h"
#include "ground/GameMapRoot.h"
#include "ground/GridQueries.h"
#include "ground/PathFinder.h"
#include "ground/SceneHoldAreaDrawer.h"
#include "resources/Resources.h"
#include "ui/TouchEvent.h"

namespace Ostra {

namespace {

constexpr int32_t kTile = 3;  // length of the tile's sides, in cells
constexpr float kAbove = 0.08f;

// Appearance of a type of cell.
struct CellLook {
  PassGridType type;
  Color color;
  float extraHeight = 0;
};
constexpr CellLook kLooks[] = {{PassGridType::CANPASS, {0.62f, 0.74f, 0.45f}},
    {PassGridType::CANPUT, {0.87f, 0.79f, 0.5f}}, {PassGridType::STAIR, {0.8f, 0.68f, 0.52f}, -1.5f},
    {PassGridType::HIGHWALL, {0.55f, 0.52f, 0.5f}, 2.2f}, {PassGridType::NOTPASS, {0.4f, 0.56f, 0.35f}}};

const CellLook& cellLookOf(PassGridType type) { return *std::ranges::find(kLooks, type, &CellLook::type); }

vec3 middleOf(const GridInfo& cell) {
  return ground().MapCenter->transform.position() + vec3(cell.PX, cell.gridHeight, cell.PY) + vec3(0.5f, 0, 0.5f);
}

}  // namespace

Routine GroundViewer::show() {
  const Ref<GameMapRoot> root = GameMapRoot::Instance();
  helper_ = root->GameScene;
  camera_ = CameraMove::Instance();
  co_await helper_->Init(mapGridInfoName, nullptr);
  buildGround();
  camera_->Init(root->MapRoot);
  CameraShots::Instance()->StartCameraAnimEnd();

  root->SceneHoldArea->InitCityArea(false);
  root->SceneHoldArea->ShowCityArea(0, 0, false);
  if (const Ref<TouchEvent> surface = TouchEvent::Instance()) {
    surface->onPress += {this, &GroundViewer::press};
    surface->onDrag += {this, &GroundViewer::drag};
  }
}

void GroundViewer::onDestroyed() {
  const Ref<TouchEvent> surface = TouchEvent::Instance();
  if (!surface) return;
  surface->onPress -= {this, &GroundViewer::press};
  surface->onDrag -= {this, &GroundViewer::drag};
}

void GroundViewer::buildGround() {
  const Ref<Object> land = makeObject("Land", object());
  std::vector<Shape> blocks;
  for (const GridInfo& cell : ground().GridArray) {
    const CellLook& look = cellLookOf(cell.gridType);
    const float shade = (cell.PX + cell.PY) % 2 ? 1 : 0.95f;
    const float height =
        1 + static_cast<float>(cell.gridHeight) + (cell.gridHeight > 0 || look.extraHeight > 0 ? look.extraHeight : 0);
    blocks.push_back({.position = middleOf(cell) - vec3(0, 1 + cell.gridHeight, 0),
        .size = {1, height, 1},
        .color = {look.color.r * shade, look.color.g * shade, look.color.b * shade, 1}});
    if (cell.gridType != PassGridType::NOTPASS || (cell.PX * 7 + cell.PY * 3) % 4) continue;
    const Ref<Object> tree = makeObject("Tree", land);
    tree->transform.setPosition(middleOf(cell));
    tree->transform.setLocalScale(vec3(1 + 0.2f * static_cast<float>((cell.PX * 5 + cell.PY) % 4)));
    tree->add<MeshRenderer>()->mesh = loadResource<Mesh>(cell.PY % 2 ? "Town/Tree" : "Town/Pine");
    tree->component<MeshRenderer>()->sharedMaterials = {loadResource<Material>("Materials/Town")};
  }
  land->add<MeshRenderer>()->mesh = makeMesh(blocks);
}

void GroundViewer::press(bool isDown) {
  camera_->OnPressed(isDown);
  if (!isDown && !isDragged_) tap();
  isDragged_ = false;
}

void GroundViewer::drag(vec2 delta) {
  isDragged_ = true;
  camera_->OnDrag(delta);
}

void GroundViewer::tap() {
  const auto point = camera_->GetMapPosition(CameraMove::GetInputPos(), true);
  const GridInfo* cell = point ? GridQueries::GetGridInfo(*point) : nullptr;
  if (!cell) return;
  if (cell->IsObstacle) return camera_->PlayShakeScreen(0, 0, 0);
  showTile(*cell);
  if (last_) showPath(*last_, *cell);
  last_ = cell;
}

// Shows a tile of 3 x 3 cells: green if a building can stand there, else red.
void GroundViewer::showTile(const GridInfo& cell) {
  RectBuilder builder(kTile, kTile, 0);
  builder.SetBasePoint(middleOf(cell) - vec3(kTile / 2, kAbove, kTile / 2));
  builder.SetData(ByteMatrix(kTile, kTile, RectBuilder::Hold));
  RectBuilder::Triangles area = builder.BuildTriangles(RectBuilder::SplitMode::Rect, 0);

  bool isFree = true;
  for (int32_t x = -1; x <= 1; ++x)
    for (int32_t y = -1; y <= 1; ++y) {
      const GridInfo* near = ground().GridArray.find(cell.PX + x, cell.PY + y);
      isFree &= near && near->gridType == PassGridType::CANPASS && near->gridHeight == cell.gridHeight;
    }
  if (!tile_) {
    tile_ = makeObject("Tile", object());
    tile_->add<TriangleDrawer>();
    tile_->component<MeshRenderer>()->setMaterial(loadResource<Material>("Materials/SceneHoldArea"));
  }
  const Ref<TriangleDrawer> drawer = tile_->component<TriangleDrawer>();
  drawer->Rebuild(std::move(area.vertices), std::move(area.triangles));
  drawer->SetColor(isFree ? Color{0.3f, 1, 0.35f, 0.65f} : Color{1, 0.25f, 0.2f, 0.65f});
}

void GroundViewer::showPath(const GridInfo& from, const GridInfo& to) {
  Game::AI::PathFinderFast finder(&ground().mmMatrix);
  finder.SearchLimit = 20000;
  const auto way = finder.FindPath({from.leftdown()->AA, from.leftdown()->BB}, {to.leftdown()->AA, to.leftdown()->BB});
  if (!pathLine_) {
    pathLine_ = makeObject("Way", object())->add<LineRenderer>();
    pathLine_->setMaterial(loadResource<Material>("Materials/PathFindLine"));
    pathLine_->width = pathLine_->endWidth = 0.16f;
  }
  pathLine_->points.clear();
  for (const Game::AI::PathFinderNode& node : way) {
    const GridInfo& cell = *ground().MiniArray(node.X, node.Y).gridInfo;
    pathLine_->points.push_back(middleOf(cell) + vec3(node.X % 2 ? 0.25f : -0.25f, 0.3f, node.Y % 2 ? 0.25f : -0.25f));
  }
}

const MemberTable<GroundViewer> kGroundViewer = Members<&GroundViewer::mapGridInfoName>{};

}  // namespace Ostra
