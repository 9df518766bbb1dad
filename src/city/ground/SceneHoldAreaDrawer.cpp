#include "ground/SceneHoldAreaDrawer.h"

#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "core/OstraUtil.h"
#include "core/ThreadRun.h"
#include "ground/GameMapRoot.h"
#include "ground/GameSceneHelper.h"
#include "resources/Resources.h"
#include "state/BattleHooks.h"

namespace Ostra {

namespace {

constexpr int32_t kBorder = 1;  // width of the border around occupied cells, in cells
constexpr float kAboveGround = 0.1f;

Color withAlpha(Color color, float alpha) { return {color.r, color.g, color.b, color.a * alpha}; }

// Returns a mask of the cells at `height` with a type that allows the deployment of troops. Buildings aren't checked.
ByteMatrix openGround(int32_t height) {
  const Ground& ground = Ostra::ground();
  ByteMatrix open(ground.GridArray.width(), ground.GridArray.height());
  for (const GridInfo& cell : ground.GridArray)
    if (cell.gridHeight == height && (cell.gridType == PassGridType::CANPASS || cell.gridType == PassGridType::CANPUT))
      open.set(cell.PX, cell.PY, 1);
  return open;
}

vec3 middleOfFirstCell() { return ground().MapCenter->transform.position() + vec3(0.5f, 0, 0.5f); }

// Returns the object's TriangleDrawer. If it has none, adds one.
Ref<TriangleDrawer> triangleDrawerOn(Ref<Object> object) {
  const Ref<TriangleDrawer> held = object->component<TriangleDrawer>();
  if (held) return held;
  const Ref<TriangleDrawer> drawer = object->add<TriangleDrawer>();
  const Ref<MeshRenderer> renderer = object->component<MeshRenderer>();
  renderer->castsShadow = renderer->receivesShadow = false;
  if (const auto material = loadResource<Material>("Materials/SceneHoldArea"))
    renderer->setMaterial(std::make_shared<Material>(*material));
  return drawer;
}

}  // namespace

Ref<SceneHoldAreaDrawer> SceneHoldAreaDrawer::CityHoldDrawer() {
  const Ref<GameMapRoot> root = GameMapRoot::Instance();
  return root ? root->SceneHoldArea : nullptr;
}

Ref<SceneHoldAreaDrawer> SceneHoldAreaDrawer::CityHoldDrawerPutHero() {
  const Ref<GameMapRoot> root = GameMapRoot::Instance();
  return root ? root->SceneHoldAreaPutHero : nullptr;
}

Ref<LineDrawer> SceneHoldAreaDrawer::lineDrawer() const {
  const Ref<Camera> camera = Camera::main();
  return camera ? OstraUtil::TouchComponent<LineDrawer>(camera->object()) : nullptr;
}

void SceneHoldAreaDrawer::InitCityArea(bool isFree) {
  isFree_ = isFree;
  if (!rectDrawer_) rectDrawer_ = triangleDrawerOn(object());
}

void SceneHoldAreaDrawer::SetColor(Color rectColor, Color lineColor) {
  rectColor_ = rectColor;
  lineColor_ = lineColor;
  setAlpha(1);
}

void SceneHoldAreaDrawer::setAlpha(float alpha) {
  if (rectDrawer_) rectDrawer_->SetColor(withAlpha(rectColor_, alpha));
  if (const Ref<LineDrawer> lines = rectDrawer_ ? lineDrawer() : nullptr) lines->SetColor(withAlpha(lineColor_, alpha));
}

void SceneHoldAreaDrawer::ShowCityArea(float showTime, float fadeOutTime, bool isExtendBorder) {
  if (GameConfigManager::IsGameEditor() || battleHooks().battle().replay) return;
  showing_.stop();
  if (state_ == State::Fadeout) setState(State::None);  // otherwise the end of the fade would hide the new highlight
  if (height > 0) {
    extendBorder_ = isExtendBorder;
    return Show(showTime, fadeOutTime, occupiedCells(), height);
  }
  showing_ = start(showLayers(showTime, fadeOutTime, isExtendBorder));
}

// Highlights the occupied cells of the three terraces, one terrace in each frame.
Routine SceneHoldAreaDrawer::showLayers(float showTime, float fadeOutTime, bool isExtendBorder) {
  co_await nextFrame();
  const Ref<GameSceneHelper> ground = GameSceneHelper::Instance();
  ground->GetHoldArray(0, isExtendBorder);
  const auto outline = std::make_shared<Outline>();
  outline->missing = 1 + (layer2 ? 1 : 0) + (layer3 ? 1 : 0);
  extendBorder_ = isExtendBorder;
  co_await nextFrame();
  showLayer(occupiedCells(), height, showTime, fadeOutTime, outline);
  for (const Ref<SceneHoldAreaDrawer>& layer : {layer2, layer3}) {
    co_await nextFrame();
    if (!layer) continue;
    layer->ShowDropArea = ShowDropArea;
    layer->object().setActive(true);
    layer->InitCityArea(false);
    layer->SetColor(rectColor_, lineColor_);
    layer->extendBorder_ = isExtendBorder;
    layer->showLayer(layer->occupiedCells(), layer->height, showTime, fadeOutTime, outline);
  }
}

// Returns the occupied cells of this drawer's layer, as GetHoldArray last computed them.
const ByteMatrix& SceneHoldAreaDrawer::occupiedCells() const {
  const GameSceneHelper& ground = *GameSceneHelper::Instance();
  return height == 6 ? ground.DataHight6 : height == 3 ? ground.DataHight3 : ground.DataHight0;
}

void SceneHoldAreaDrawer::Show(float showTime, float fadeOutTime, const ByteMatrix& data, int32_t ofHeight) {
  const auto outline = std::make_shared<Outline>();
  outline->missing = 1;
  showLayer(data, ofHeight, showTime, fadeOutTime, outline);
}

void SceneHoldAreaDrawer::ShowOutCityArea(float showTime, float fadeOutTime) {
  Show(showTime, fadeOutTime, GameSceneHelper::Instance()->OutCityHold, 0);
}

void SceneHoldAreaDrawer::showLayer(
    const ByteMatrix& data, int32_t ofHeight, float showTime, float fadeOutTime, std::shared_ptr<Outline> outline) {
  if (!rectDrawer_ || data.empty()) return;
  SetColor(rectColor_, lineColor_);
  build(data, ofHeight, std::move(outline));
  setState(showTime > 0 ? State::Show : State::None);
  showTime_ = showTime;
  fadeOutTime_ = fadeOutTime;
  rectDrawer_->Active(true);
  if (const Ref<LineDrawer> lines = lineDrawer()) lines->Active(true);
}

void SceneHoldAreaDrawer::build(const ByteMatrix& data, int32_t ofHeight, std::shared_ptr<Outline> outline) {
  RectBuilder builder(data.width(), data.height(), kBorder, isFree_);
  builder.SetBasePoint(middleOfFirstCell());
  builder.SetExtendBorder(extendBorder_);
  if (isFree_) builder.SetGround(openGround(ofHeight));
  const auto work = [self = Ref(this), number = ++buildNumber_, builder = std::move(builder), data, ofHeight,
                        mode = m_splitMode, outline = std::move(outline)]() mutable {
    builder.SetData(data);
    RectBuilder::Triangles area = builder.BuildTriangles(mode, ofHeight);
    ThreadRun::QueueOnMainThread([=, area = std::move(area), lines = builder.BuildBorders()]() mutable {
      if (self) self->showBuild(number, ofHeight, std::move(area), lines, *outline);
    });
  };
  ThreadRun::RunAsync(work);
}

void SceneHoldAreaDrawer::showBuild(
    uint32_t number, int32_t ofHeight, RectBuilder::Triangles area, const std::vector<vec3>& lines, Outline& outline) {
  if (number != buildNumber_) return;  // the highlight is already being computed again, so this result is outdated
  rectDrawer_->Rebuild(std::move(area.vertices), std::move(area.triangles));
  if (ofHeight == 3) EventHelper::Do(std::exchange(ShowDropArea, {}));
  outline.vertices.insert(outline.vertices.end(), lines.begin(), lines.end());
  if (--outline.missing > 0) return;
  if (const Ref<LineDrawer> drawer = lineDrawer()) drawer->SetVertices(outline.vertices);
}

void SceneHoldAreaDrawer::Hide() {
  setState(State::Hide);
  showing_.stop();
  if (!rectDrawer_) return;
  rectDrawer_->Active(false);
  for (const Ref<SceneHoldAreaDrawer>& layer : {layer2, layer3})
    if (layer) layer->object().setActive(false);
  if (const Ref<LineDrawer> lines = lineDrawer()) lines->Active(false);
}

void SceneHoldAreaDrawer::FadeOut(float time) {
  showing_.stop();  // the highlight may still be incomplete
  if (state_ == State::Fadeout || state_ == State::Hide) return;
  setState(State::Fadeout);
  fadeOutTime_ = time;
}

void SceneHoldAreaDrawer::Flash() {
  if (!flash_) {
    flash_ = object().add<UTweenAlpha>();
    flash_->from = 1;
    flash_->to = 0.3f;
    flash_->m_duration = 0.7f;
    flash_->m_style = AutoRun::Style::PingPong;
  }
  setState(State::Flash);
}

void SceneHoldAreaDrawer::setState(State state) {
  state_ = state;
  time_ = 0;
  if (!flash_) return;
  if (state == State::Flash) {
    flash_->Play();
  } else {
    flash_->ResetToBeginning();
    flash_->Stop();
  }
}

void SceneHoldAreaDrawer::onFrame() {
  time_ += World::current().clock.delta();
  if (state_ == State::Flash) {
    setAlpha(flash_->GetAlpha());
  } else if (state_ == State::Fadeout) {
    if (time_ > fadeOutTime_) return Hide();
    setAlpha(fadeOutTime_ > 0 ? (fadeOutTime_ - time_) / fadeOutTime_ : 0);
  } else if (state_ == State::Show && time_ >= showTime_) {
    if (fadeOutTime_ > 0)
      FadeOut(fadeOutTime_);
    else
      Hide();
  }
}

void SceneHoldAreaDrawer::DrawMapGrid() {
  const vec3 base = ground().MapCenter->transform.position() + vec3(0, kAboveGround, 0);
  const auto width = static_cast<float>(ground().Grid_X), depth = static_cast<float>(ground().Grid_Y);
  std::vector<vec3> lines;
  for (float i = 0; i <= depth; ++i) lines.insert(lines.end(), {base + vec3(0, 0, i), base + vec3(width, 0, i)});
  for (float i = 0; i <= width; ++i) lines.insert(lines.end(), {base + vec3(i, 0, 0), base + vec3(i, 0, depth)});
  const Ref<Object> grid = OstraUtil::CreateObject(Prefab(), object(), true);
  grid->name = "MapGrid";
  grid->add<LineDrawer>()->SetVertices(std::move(lines));
}

void SceneHoldAreaDrawer::DrawObstacleArea() {
  const ByteMatrix obstacles = GameSceneHelper::GetObstacleArray();
  RectBuilder builder(obstacles.width(), obstacles.height(), 0);
  builder.SetBasePoint(ground().MapCenter->transform.position() + vec3(0.25f, kAboveGround, 0.25f));
  builder.SetUnitSize(0.5f, 0.5f);
  builder.SetExtendBorder(false);
  builder.SetData(obstacles);
  RectBuilder::Triangles area = builder.BuildTriangles(m_splitMode, 0);
  Log::info("Obstacle area triangle count: {}", area.triangles.size() / 3);
  const Ref<Object> cover = OstraUtil::CreateObject(Prefab(), object(), true);
  cover->name = "Obstacles";
  const Ref<TriangleDrawer> drawer = triangleDrawerOn(cover);
  drawer->Rebuild(std::move(area.vertices), std::move(area.triangles));
  drawer->SetColor(rectColor_);
}

const EnumTable<RectBuilder::SplitMode> kSplitMode =
    Members<RectBuilder::SplitMode::Rect, RectBuilder::SplitMode::Square>{};

const MemberTable<SceneHoldAreaDrawer> kSceneHoldAreaDrawer =
    Members<&SceneHoldAreaDrawer::layer2, &SceneHoldAreaDrawer::layer3, &SceneHoldAreaDrawer::height,
        &SceneHoldAreaDrawer::RectColor, &SceneHoldAreaDrawer::LineColor, &SceneHoldAreaDrawer::m_splitMode,
        &SceneHoldAreaDrawer::ShowDropArea, &SceneHoldAreaDrawer::InitCityArea, &SceneHoldAreaDrawer::SetColor,
        &SceneHoldAreaDrawer::ShowCityArea, &SceneHoldAreaDrawer::Show, &SceneHoldAreaDrawer::ShowOutCityArea,
        &SceneHoldAreaDrawer::ShowPutHeroArea, &SceneHoldAreaDrawer::Hide, &SceneHoldAreaDrawer::FadeOut,
        &SceneHoldAreaDrawer::Flash, &SceneHoldAreaDrawer::DrawMapGrid, &SceneHoldAreaDrawer::DrawObstacleArea>{};

}  // namespace Ostra
