#include "camera/CameraMove.h"
#include "core/EventHelper.h"
#include "core/KvEventManager.h"
#include "core/LogConsole.h"
#include "core/OstraUtil.h"
#include "ground/GameSceneHelper.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHandOvers.h"

// Where the camera flies by itself: along ways from its template, around things, and from one part of a scene to
// another.
namespace Ostra {

using KvLib::GameSceneType;

namespace {

constexpr const char* kLimits = "CameraPrefab/CameraMoveLimitParam_";

// Whether the player may act in the battle.
void enableBattle(bool enabled) { KvEventManager::Inst().CallEvent("BattleScene.EnableEvent", {enabled}); }

bool isGateSkipped() {
  const Ref<ICityGate> gate = GameSceneHelper::ChengmenGroup();
  return gate && gate->Is_skip();
}

void showSkip(bool show) {
  if (const Ref<ICityGate> gate = GameSceneHelper::ChengmenGroup()) gate->SetShowSkipUI(show);
}

void enterCastle() {
  if (!isGateSkipped()) battleHandOvers().enterCastle();
}

// The value at a part of the way, of a list that has none, one for all the way, or two.
std::optional<vec3> along(const std::vector<vec3>& values, float t) {
  if (values.empty()) return std::nullopt;
  return values.size() == 1 ? values[0] : values[0] + (values[1] - values[0]) * t;
}

}  // namespace

// --- Ways.

void CameraMove::PlayBezier(BezierPathData path, Callback<> cb) {
  m_bBezier = false;
  m_bezierPaths = std::move(path.paths);
  SetBezierPath(0);
  m_bBezier = !m_bezierPaths.empty();
  m_rotateTime = 0;
  m_rotateCallback = std::move(cb);
  if (!m_bBezier) EventHelper::Do(std::exchange(m_rotateCallback, {}));
}

void CameraMove::PlayBezier(int32_t index, Callback<> cb) {
  if (!m_startAnimData || index < 0 || index >= std::ssize(m_startAnimData->bezierPath)) return;
  PlayBezier(m_startAnimData->bezierPath[static_cast<size_t>(index)], std::move(cb));
  const bool isFree = !m_bezierPaths.empty() && m_bezierPaths[0].rotations.empty() && m_bezierPaths[0].focus.empty();
  if (index == 0 && isFree) SetRotation({90, 0, 0});  // it looks straight down, unless the way says otherwise
}

void CameraMove::SetBezierPath(int32_t index) {
  m_bezierIndex = index;
  if (index < 0 || index >= std::ssize(m_bezierPaths)) return;
  const CameraMoveParam::BezierPath& path = m_bezierPaths[static_cast<size_t>(index)];
  m_bezier4.SetPoints(path.points);
  m_rotateMaxTime = path.time;
  evaluateBezier(0);
}

void CameraMove::SetBezierPathToEnd() {
  if (m_bezierPaths.empty()) return;
  SetBezierPath(static_cast<int32_t>(m_bezierPaths.size()) - 1);
  evaluateBezier(1);
}

void CameraMove::StartBezierAnim(float, Callback<> cb) {
  m_bBezier = !m_bezierPaths.empty();
  m_rotateTime = 0;
  m_rotateCallback = std::move(cb);
}

void CameraMove::evaluateBezier(float t) {
  const CameraMoveParam::BezierPath& path = m_bezierPaths[static_cast<size_t>(m_bezierIndex)];
  SetPosition(m_bezier4.Evaluate(t));
  if (const auto focus = along(path.focus, t)) LookAt(*focus);
  if (const auto rotation = along(path.rotations, t)) SetRotation(*rotation);
}

void CameraMove::updateBezier(float delta) {
  if (!m_bBezier) return;
  m_rotateTime += delta;
  if (m_rotateTime < m_rotateMaxTime) return evaluateBezier(m_rotateTime / m_rotateMaxTime);
  if (m_bezierIndex + 1 < std::ssize(m_bezierPaths)) {
    m_rotateTime -= m_rotateMaxTime;
    return SetBezierPath(m_bezierIndex + 1);
  }
  m_bBezier = false;
  evaluateBezier(1);
  LastCamera();
  Zoom(0);
  EventHelper::Do(std::exchange(m_rotateCallback, {}));
}

void CameraMove::SurroundRotateCamera(float angle, float time, Callback<> callback) {
  m_rotateAngle = angle;
  m_bSurroundRotating = true;
  m_rotateTime = 0;
  m_rotateMaxTime = time;
  m_rotateFocus = GetCameraFocus();
  m_rotatePos = GetPosition() - m_rotateFocus;
  m_rotateCallback = std::move(callback);
}

void CameraMove::StartSurroundRotateCamera(float angle, float time, Callback<> callback) {
  PlayCamera([=, this](float t, Callback<> done) { SurroundRotateCamera(angle, t, std::move(done)); }, time,
      std::move(callback));
}

void CameraMove::updateOrbit(float delta) {
  if (!m_bSurroundRotating) return;
  m_rotateTime += delta;
  const bool isOver = m_rotateTime >= m_rotateMaxTime;
  const float angle = isOver ? m_rotateAngle : m_rotateTime * m_rotateAngle / m_rotateMaxTime;
  SetPosition(m_rotateFocus + rotationFromAngles({0, angle, 0}) * m_rotatePos);
  place().lookAt(m_rotateFocus);
  if (!isOver) return;
  m_bSurroundRotating = false;
  EventHelper::Do(std::exchange(m_rotateCallback, {}));
}

vec3 CameraMove::checkRotation(vec3 self, vec3 other) {
  for (int i = 0; i < 3; ++i)
    if (std::abs(self[i] - other[i]) > 180 && self[i] < other[i]) self[i] += 360;
  return self;
}

// --- The opening shot.

bool CameraMove::IsChengmenAndAnim() const {
  const Ref<ICityGate> gate = GameSceneHelper::ChengmenGroup();
  return gate && gate->GetGatePos() && !gate->IsGateBreak() && !battleHandOvers().battle().surprise && !gate->Is_skip();
}

const CameraMove::StartAnimData* CameraMove::GetAnimByWall(bool is_city, bool is_gate) const {
  static constexpr StartAnim kAnims[3][3] = {
      {&CameraMoveParam::startAnimMyCity_1, &CameraMoveParam::startAnimMyCity_2, &CameraMoveParam::startAnimMyCity_3},
      {&CameraMoveParam::startAnimGateCity_1, &CameraMoveParam::startAnimGateCity_2,
          &CameraMoveParam::startAnimGateCity_3},
      {&CameraMoveParam::startAnimBattleCity_1, &CameraMoveParam::startAnimBattleCity_2,
          &CameraMoveParam::startAnimBattleCity_3}};
  const int32_t state = GameSceneHelper::GetGateWallUnlockState();
  if (state < 1 || state > GameSceneHelper::GATE_WALL_UNLOCK_STATE_LEVEL_All) return nullptr;
  const auto& anims = kAnims[is_city ? 0 : is_gate ? 1 : 2];
  const StartAnimData& anim = (*m_param).*anims[std::min(state, 3) - 1];
  return anim.bezierPath.empty() ? &((*m_param).*anims[0]) : &anim;  // a template may have one for all states
}

const CameraMove::StartAnimData* CameraMove::GetStartAnimData() const {
  const GameSceneType scene = GameSceneHelper::scene_status();
  const BattleType battle = GameSceneHelper::CurBattleType();
  if (scene == GameSceneType::PlayerScene) return GetAnimByWall(true, false);
  const auto ofWalls = [&] { return IsChengmenAndAnim() ? nullptr : GetAnimByWall(false, false); };
  if (battle == BattleType::PVP || scene == GameSceneType::PlunderRecordScene) return ofWalls();
  if (battle != BattleType::PVE) return &m_param->startAnimPlunder;
  if (battleHandOvers().battle().mapName != "Map1") return nullptr;
  return scene == GameSceneType::MissionEventStagePveScene ? ofWalls() : &m_param->startAnimPveCastle;
}

void CameraMove::PrepareOpeningShot() {
  UpdateBattleStage();
  const StartAnimData* anim = GetStartAnimData();
  if (!anim || anim->bezierPath.empty()) return;
  SetBezierPaths(anim->bezierPath[0].paths);
  SetBezierPath(0);
}

bool CameraMove::PlayOpeningShot(Callback<> onFinished) {
  const Ref<CameraMove> camera = Instance();
  if (camera) camera->StartCameraAnim(std::move(onFinished));
  return static_cast<bool>(camera);
}

void CameraMove::StartCameraAnim(Callback<> callback) {
  m_startAnimEnd = false;
  m_startAnimPlaying = true;
  m_startCameraAnimCallback = std::move(callback);
  m_startCameraIndex = -1;
  m_openGateCoroutine = {};
  UpdateBattleStage();
  if (GameSceneHelper::CurBattleType() == BattleType::PVP && IsChengmenAndAnim()) {
    ActionEnable(true);
    StartCameraAnimEnd();
    return SetGateCameraPos();
  }
  m_startAnimData = GetStartAnimData();
  if (m_startAnimData) return StartCameraAnim(0, true);
  ActionEnable(true);
  StartCameraAnimEnd();
}

void CameraMove::StartCameraAnim(int32_t index, bool rotate) {
  StopSurroundRotateCamera();
  StopBezierAnim();
  if (m_startCameraIndex >= 0) SetBezierPathToEnd();
  m_startCameraIndex = index;
  if (!m_startAnimData || index < 0 || index >= std::ssize(m_startAnimData->bezierPath)) return StartCameraAnimEnd();

  if (index == m_startAnimData->rotateIndex && rotate)
    return SurroundRotateCamera(360, m_startAnimData->rotateTime, [=, this] { StartCameraAnim(index, false); });
  if (index == m_startAnimData->openGateIndex) {
    if (m_openGateCoroutine) EditorLog::Log("The gate is being opened already");
    m_openGateCoroutine = start(OpenGate());
  }
  PlayBezier(index, [=, this] { StartCameraAnim(index + 1, true); });
}

void CameraMove::StartCameraAnimEnd() {
  if (!m_startAnimEnd) {
    m_startAnimPlaying = false;
    m_startAnimEnd = true;
    SetCameraSpeed(1);
    EventHelper::Do(std::exchange(m_startCameraAnimCallback, {}));
  }
  ResetToDefaultCamera();
}

void CameraMove::SkipToGateView() {
  StopBezierAnim();
  StopSurroundRotateCamera();
  if (m_startAnimData && !m_startAnimData->bezierPath.empty()) {
    SetBezierPaths(m_startAnimData->bezierPath.back().paths);
    SetBezierPathToEnd();
  }
  m_openGateCoroutine.stop();
  m_openGateCoroutine = {};
  StartCameraAnimEnd();
}

Routine CameraMove::OpenGate() {
  const float enterDelay = m_startAnimData->enterBattleDelay;
  co_await seconds(m_startAnimData->openGateDelay);
  GameSceneHelper::OpenGate();
  co_await seconds(enterDelay);
  battleHandOvers().defendersLeave();
}

void CameraMove::SetGateCameraPos() {
  ResetToDefaultCamera();
  const Ref<ICityGate> gate = GameSceneHelper::ChengmenGroup();
  if (!gate || !gate->GetGatePos() || GameSceneHelper::IsGateBrake()) return battleHandOvers().showGate(false);
  const CameraMoveParam::BezierPath& view = m_param->pathGateBreak.paths.at(0);
  place().setLocalPosition(view.points.at(0));
  place().setLocalAngles(view.rotations.at(0));
  ActionEnable(false);
}

// --- Shots from one part of a scene to another.

void CameraMove::later(float delay, Callback<> shot) {
  if (delay > 0)
    OstraUtil::DelayTimeCall(delay, this, std::move(shot));
  else
    shot();
}

void CameraMove::beginShot() {
  ActionEnable(false);
  enableBattle(false);
}

// A flight begins with what is seen now.
CameraMove::BezierPathData CameraMove::fromHere(BezierPathData path) const {
  if (path.paths.empty()) return path;
  CameraMoveParam::BezierPath& first = path.paths.front();
  if (!first.points.empty()) first.points[0] = GetPosition();
  if (!first.rotations.empty()) first.rotations[0] = GetRotation();
  if (!first.focus.empty()) first.focus[0] = GetCameraFocus();
  return path;
}

// Unless the player skips the attack on the gate meanwhile.
void CameraMove::flyToGate(float delay, Path path, Callback<> prepare, bool isSkipShownLater) {
  if (!isSkipShownLater) showSkip(true);
  later(delay, [=, this] {
    if (isGateSkipped()) return;
    beginShot();
    prepare();
    PlayBezier(fromHere((*m_param).*path), &enterCastle);
    if (isSkipShownLater) showSkip(true);
  });
}

void CameraMove::SwitchFromOutToGate(float delay) {
  flyToGate(
      delay, &CameraMoveParam::pathOutToGate, [this] { UpdateBattleStage(); }, false);
}

void CameraMove::SwitchFromCastleToGate(float delay) {
  const auto prepare = [this] {
    const vec3 position = GetPosition();
    loadLimits(std::string(kLimits) + "gate_castle");
    SetPosition(position);
  };
  flyToGate(delay, &CameraMoveParam::pathOutToGate, prepare, true);
}

void CameraMove::SwitchFromCastleToGateBrake(float delay) {
  flyToGate(delay, &CameraMoveParam::pathGateBreak, {}, false);
}

void CameraMove::SwitchFromGateToCastleNoAnim(float delay) {
  if (!isGateSkipped()) showSkip(false);
  later(delay, [this] {
    ActionEnable(false);
    const StartAnimData* anim = GetAnimByWall(false, true);
    PlayBezier(fromHere(anim && !anim->bezierPath.empty() ? anim->bezierPath[0] : BezierPathData()), [this] {
      enableBattle(true);
      battleHandOvers().beginCastleStage();
      UpdateBattleStage();
      ActionEnable(true);
    });
  });
}

void CameraMove::SwitchFromSkipToCastle(float delay) {
  StopSurroundRotateCamera();
  StopBezierAnim();
  later(delay, [this] {
    enableBattle(true);
    if (isGateSkipped()) UpdateBattleStage();
    battleHandOvers().beginCastleStage();
    ActionEnable(true);
  });
}

void CameraMove::show(float delay, Path path) {
  later(delay, [=, this] {
    beginShot();
    PlayBezier(fromHere((*m_param).*path), [this] {
      ActionEnable(true);
      enableBattle(true);
    });
  });
}
void CameraMove::SwitchShowToCastle(float delay) { show(delay, &CameraMoveParam::pathShowToCastle); }
void CameraMove::SwitchShowToOut(float delay) { show(delay, &CameraMoveParam::pathShowToOut); }

void CameraMove::SwitchFromOut2ToOut(Callback<> callback) {
  constexpr float kSpeed = 40;
  beginShot();
  BezierPathData path = fromHere(m_param->pathOut2ToOut);
  CameraMoveParam::BezierPath& way = path.paths.at(0);
  way.points.at(1) = way.points.at(0);
  way.time = glm::length(way.points.at(3) - way.points[0]) / kSpeed;
  PlayBezier(std::move(path), [this, callback = std::move(callback)] {
    ActionEnable(true);
    enableBattle(true);
    UpdateBattleStage();
    EventHelper::Do(callback);
  });
}

void CameraMove::playStartAnim(float delay, StartAnim anim) {
  later(delay, [=, this] {
    m_startAnimEnd = false;
    m_startAnimPlaying = true;
    m_startCameraIndex = -1;
    m_startCameraAnimCallback = {};
    m_openGateCoroutine = {};
    m_startAnimData = &((*m_param).*anim);
    UpdateBattleStage();
    StartCameraAnim(0, true);
  });
}
void CameraMove::SwitchSearchToCity(float delay) { playStartAnim(delay, &CameraMoveParam::startAnimSearchToCastle); }
void CameraMove::SwitchSearchToOut(float delay) { playStartAnim(delay, &CameraMoveParam::startAnimSearchToCastle); }
void CameraMove::SwitchIntoMyCity_1(float delay) { playStartAnim(delay, &CameraMoveParam::startAnimMyCity_1); }
void CameraMove::SwitchIntoMyCity_2(float delay) { playStartAnim(delay, &CameraMoveParam::startAnimMyCity_2); }
void CameraMove::SwitchIntoMyCity_3(float delay) { playStartAnim(delay, &CameraMoveParam::startAnimMyCity_3); }
void CameraMove::SwitchIntoBattleCity_1(float delay) { playStartAnim(delay, &CameraMoveParam::startAnimBattleCity_1); }
void CameraMove::SwitchIntoBattleCity_2(float delay) { playStartAnim(delay, &CameraMoveParam::startAnimBattleCity_2); }
void CameraMove::SwitchIntoBattleCity_3(float delay) { playStartAnim(delay, &CameraMoveParam::startAnimBattleCity_3); }
void CameraMove::SwitchGateIntoCity_1(float delay) { playStartAnim(delay, &CameraMoveParam::startAnimGateCity_1); }
void CameraMove::SwitchGateIntoCity_2(float delay) { playStartAnim(delay, &CameraMoveParam::startAnimGateCity_2); }
void CameraMove::SwitchGateIntoCity_3(float delay) { playStartAnim(delay, &CameraMoveParam::startAnimGateCity_3); }

void CameraMove::playPrologue(float delay, Path path, const char* limits, Callback<> nextAction) {
  later(delay, [=, this] {
    beginShot();
    PlayBezier(fromHere((*m_param).*path), [=, this] {
      enableBattle(false);
      ActionEnable(true);
      EventHelper::Do(nextAction);
      if (limits) loadLimits(std::string(kLimits) + limits);
    });
  });
}
void CameraMove::SwitchFromPrologue1To2(float delay, Callback<> nextAction) {
  playPrologue(delay, &CameraMoveParam::pathPrologue1To2, "prologue_2", std::move(nextAction));
}
void CameraMove::SwitchFromPrologue2To2_1(float delay, Callback<> nextAction) {
  playPrologue(delay, &CameraMoveParam::pathPrologue2To2_1, "prologue_2_1", std::move(nextAction));
}
void CameraMove::SwitchFromPrologue2To3(float delay, Callback<> nextAction) {
  playPrologue(delay, &CameraMoveParam::pathPrologue2To3, "prologue_3", std::move(nextAction));
}
void CameraMove::SwitchFromPrologue3To4(float delay, Callback<> nextAction) {
  playPrologue(delay, &CameraMoveParam::pathPrologue3To4, "prologue_4", std::move(nextAction));
}
void CameraMove::SwitchFromPrologue3To5(float delay, Callback<> nextAction) {
  playPrologue(delay, &CameraMoveParam::pathPrologue3To5, "prologue_5", std::move(nextAction));
}
void CameraMove::SwitchFromPrologue5To3(float delay, Callback<> nextAction) {
  playPrologue(delay, &CameraMoveParam::pathPrologue5To3, "prologue_3", std::move(nextAction));
}
void CameraMove::SwitchFromPrologue4ToEnd(float delay, Callback<> nextAction) {
  playPrologue(delay, &CameraMoveParam::pathPrologue4ToEnd, nullptr, std::move(nextAction));
}

void CameraMove::SwitchFromCityToInternal(float delay, Callback<>) {
  later(delay, [this] { loadLimits(std::string(kLimits) + "internal"); });
}

void CameraMove::SwitchFromInternalToCity(float delay, Callback<>) {
  const int32_t open = std::min(GameSceneHelper::GetGateWallUnlockState(), 3);
  if (open >= 1) LimitPrefabPath = fmt::format("{}player_castle_layer_{}", kLimits, open);
  later(delay, [this] { loadLimits(LimitPrefabPath); });
}

void CameraMove::MoveToTargetPosition(
    vec3 target, vec3 targetRot, float speed, bool limitRage, float delay, Callback<> nextAction) {
  EventHelper::Do(*OnStartMoveToTargetPosition);
  m_cameraMoveLimit->LimitRange = limitRage;
  const vec3 from = GetPosition(), rotation = GetRotation(), way = target - from;
  CameraMoveParam::BezierPath path;
  path.time = glm::length(way) / speed;
  path.points = {from, from + way / 3.0f, from + way * (2 / 3.0f), target};
  path.rotations = {checkRotation(rotation, targetRot), checkRotation(targetRot, rotation)};
  later(delay, [this, path, nextAction = std::move(nextAction)] {
    ActionEnable(false);
    PlayBezier({false, {path}}, [this, nextAction] {
      ActionEnable(true);
      EventHelper::Do(nextAction);
      EventHelper::Do(*OnFinishedMoveToTargetPosition);
    });
  });
}

// --- Views of one thing.

void CameraMove::PlayCamera(const std::function<void(float, Callback<>)>& action, float time, Callback<> callback) {
  CameraMoveLimit& limit = *m_cameraMoveLimit;
  const std::array flags = {&limit.LimitRange, &limit.ZoomFocus, &limit.ZoomSpring, &limit.RotateX, &limit.RotateY};
  std::array<bool, flags.size()> before;
  for (size_t i = 0; i < flags.size(); ++i) before[i] = std::exchange(*flags[i], false);
  action(time, [=, this, callback = std::move(callback)] {
    if (m_cameraMoveLimit)
      for (size_t i = 0; i < flags.size(); ++i) *flags[i] = before[i];
    EventHelper::Do(callback);
  });
}

void CameraMove::PlayFeature(FeatureInfo feature, Ref<Object> target, Callback<> onFinish) {
  PlayFeature(std::vector{feature}, target, std::move(onFinish));
}

void CameraMove::PlayFeature(std::vector<FeatureInfo> features, Ref<Object> target, Callback<> onFinish) {
  if (m_featureAnimPlaying) return EditorLog::Log("PlayFeature canceled for it's already playing!");
  m_featureAnimPlaying = true;
  const vec3 position = GetPosition(), rotation = GetRotation();
  const bool wasEnabled = m_actionEnable;
  ActionEnable(false);
  playFeatures(std::move(features), 0, target, [=, this, onFinish = std::move(onFinish)] {
    SetPosition(position);
    SetRotation(rotation);
    m_featureAnimPlaying = false;
    ActionEnable(wasEnabled);
    EventHelper::Do(onFinish);
  });
}

void CameraMove::playFeatures(std::vector<FeatureInfo> features, size_t index, Ref<Object> target, Callback<> finish) {
  if (index >= features.size()) return finish();
  const FeatureInfo feature = features[index];
  PlayCamera([&](float time, Callback<> done) { m_featureAnim->PlayAnim(feature.type, target, time, std::move(done)); },
      feature.time, [=, this] { playFeatures(features, index + 1, target, finish); });
}

}  // namespace Ostra
