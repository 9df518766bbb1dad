#include "camera/CameraShots.h"

#include "app/Input.h"
#include "camera/CameraMove.h"
#include "core/EventHelper.h"
#include "core/KvEventManager.h"
#include "core/LogConsole.h"
#include "core/OstraUtil.h"
#include "ground/CurrentScene.h"
#include "ground/Gates.h"
#include "ground/GridQueries.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHooks.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

using KvLib::GameSceneType;

namespace {

// Sets BattleScene::EnableEvent, if a battle is loaded. While it is false, the tutorial doesn't point at the field.
void enableBattle(bool enabled) { KvEventManager::Inst().CallEvent("BattleScene.EnableEvent", {enabled}); }

bool isGateSkipped() {
  const Ref<ICityGate> gate = Gates::ChengmenGroup();
  return gate && gate->Is_skip();
}

void showSkip(bool show) {
  if (const Ref<ICityGate> gate = Gates::ChengmenGroup()) gate->SetShowSkipUI(show);
}

void enterCastle() {
  if (!isGateSkipped()) battleHooks().enterCastle();
}

// Returns true if the player has tapped the invisible mask that receives all touches during a change of scenes.
bool isMaskTapped() {
  const Input& input = service<Input>();
  if (!screens().IsSwitchMaskShown()) return false;
  return input.mouseReleased[0] || (input.touches.size() == 1 && input.touches[0].phase == Touch::Phase::Ended);
}

// Interpolates a list of values; `t` goes from 0 to 1. The list is empty, contains one constant value, or contains a
// start and an end value.
std::optional<vec3> along(const std::vector<vec3>& values, float t) {
  if (values.empty()) return std::nullopt;
  return values.size() == 1 ? values[0] : values[0] + (values[1] - values[0]) * t;
}

}  // namespace

void CameraShots::Init(CameraMove& camera) {
  camera_ = &camera;
  limit_ = component<CameraMoveLimit>();
  featureAnim_ = OstraUtil::TouchComponent<CameraFeatureAnim>(object());
  featureAnim_->SetCamera(&camera);
}

const CameraMoveParam& CameraShots::param() const { return *camera_->m_param; }

void CameraShots::onFrame() {
  if (!camera_) return;
  if (isMaskTapped()) SkipPart();
  if (!camera_->CanMove_ByPlayerGuide) return;
  const float delta = World::current().clock.unscaledDelta() * static_cast<float>(camera_->GetCameraSpeed());
  updateOrbit(delta);
  updateBezier(delta);
}

// --- The opening shot.

const CameraShots::StartAnimData* CameraShots::GetAnimByWall(CityShot shot) const {
  static constexpr StartAnim kAnims[3][3] = {
      {&CameraMoveParam::startAnimMyCity_1, &CameraMoveParam::startAnimMyCity_2, &CameraMoveParam::startAnimMyCity_3},
      {&CameraMoveParam::startAnimGateCity_1, &CameraMoveParam::startAnimGateCity_2,
          &CameraMoveParam::startAnimGateCity_3},
      {&CameraMoveParam::startAnimBattleCity_1, &CameraMoveParam::startAnimBattleCity_2,
          &CameraMoveParam::startAnimBattleCity_3}};
  const int32_t state = Gates::GetGateWallUnlockState();
  if (state < 1 || state > Gates::GATE_WALL_UNLOCK_STATE_LEVEL_All) return nullptr;
  return &(param().*kAnims[static_cast<size_t>(shot)][std::min(state, 3) - 1]);
}

const CameraShots::StartAnimData* CameraShots::GetStartAnimData() const {
  const GameSceneType scene = CurrentScene::scene_status();
  const BattleType battle = CurrentScene::CurBattleType();
  if (scene == GameSceneType::PlayerScene) return GetAnimByWall(CityShot::OwnCity);
  const auto ofWalls = [&] { return camera_->IsChengmenAndAnim() ? nullptr : GetAnimByWall(CityShot::AttackedCity); };
  if (battle == BattleType::PVP || scene == GameSceneType::PlunderRecordScene) return ofWalls();
  if (battle != BattleType::PVE) return &param().startAnimPlunder;
  if (battleHooks().battle().mapName != "Map1") return nullptr;
  return scene == GameSceneType::MissionEventStagePveScene ? ofWalls() : &param().startAnimPveCastle;
}

void CameraShots::PrepareScene(bool hasShot) {
  if (const Ref<CameraShots> shots = Instance()) shots->prepare(hasShot);
}

void CameraShots::prepare(bool hasShot) {
  camera_->UpdateBattleStage();
  startAnimData_ = hasShot ? GetStartAnimData() : nullptr;
  // If the shot begins with a turn, the camera stays at its current position.
  if (!startAnimData_ || startAnimData_->rotateIndex == 0) return;
  PlayBezier(0, {});
  StopBezierAnim();
}

bool CameraShots::PlayOpeningShot(Callback<> onFinished) {
  const Ref<CameraShots> shots = Instance();
  if (shots) shots->StartCameraAnim(std::move(onFinished));
  return static_cast<bool>(shots);
}

void CameraShots::StartCameraAnim(Callback<> callback) {
  startAnimEnd_ = false;
  startAnimPlaying_ = true;
  startCameraAnimCallback_ = std::move(callback);
  startCameraIndex_ = -1;
  openGateCoroutine_ = {};
  camera_->UpdateBattleStage();
  if (CurrentScene::CurBattleType() == BattleType::PVP && camera_->IsChengmenAndAnim()) {
    camera_->ActionEnable(true);
    StartCameraAnimEnd();
    return camera_->SetGateCameraPos();
  }
  startAnimData_ = GetStartAnimData();
  if (startAnimData_) return StartCameraAnim(0, true);
  camera_->ActionEnable(true);
  StartCameraAnimEnd();
}

void CameraShots::StartCameraAnim(int32_t index, bool rotate) {
  StopSurroundRotateCamera();
  StopBezierAnim();
  if (startCameraIndex_ >= 0) SetBezierPathToEnd();
  startCameraIndex_ = index;
  if (!startAnimData_ || index < 0 || index >= std::ssize(startAnimData_->bezierPath)) return StartCameraAnimEnd();

  if (index == startAnimData_->rotateIndex && rotate)
    return SurroundRotateCamera(360, startAnimData_->rotateTime, [=, this] { StartCameraAnim(index, false); });
  if (index == startAnimData_->openGateIndex) {
    if (openGateCoroutine_) EditorLog::Log("The gate is being opened already");
    openGateCoroutine_ = start(OpenGate());
  }
  PlayBezier(index, [=, this] { StartCameraAnim(index + 1, true); });
}

void CameraShots::StartCameraAnimEnd() {
  if (!startAnimEnd_) {
    startAnimPlaying_ = false;
    startAnimEnd_ = true;
    camera_->SetCameraSpeed(1);
    EventHelper::Do(std::exchange(startCameraAnimCallback_, {}));
  }
  camera_->ResetToDefaultCamera();
}

void CameraShots::SkipPart() {
  if (startAnimPlaying_) StartCameraAnim(startCameraIndex_ + 1, true);
}

void CameraShots::SkipToGateView() {
  StopBezierAnim();
  StopSurroundRotateCamera();
  if (startAnimData_ && !startAnimData_->bezierPath.empty()) {
    SetBezierPaths(startAnimData_->bezierPath.back().paths);
    SetBezierPathToEnd();
  }
  openGateCoroutine_.stop();
  openGateCoroutine_ = {};
  StartCameraAnimEnd();
}

Routine CameraShots::OpenGate() {
  const float enterDelay = startAnimData_->enterBattleDelay;
  co_await seconds(startAnimData_->openGateDelay);
  Gates::OpenGate();
  co_await seconds(enterDelay);
  battleHooks().defendersLeave();
}

// --- From one part of a scene to another.

void CameraShots::callAfter(float delay, Callback<> shot) {
  if (delay > 0)
    OstraUtil::DelayTimeCall(delay, this, std::move(shot));
  else
    shot();
}

void CameraShots::beginShot() {
  camera_->ActionEnable(false);
  enableBattle(false);
}

// Returns the path, with the current position and direction of the camera as its start.
CameraShots::BezierPathData CameraShots::startingAtCamera(BezierPathData path) const {
  if (path.paths.empty()) return path;
  CameraMoveParam::BezierPath& first = path.paths.front();
  if (!first.points.empty()) first.points[0] = camera_->GetPosition();
  if (!first.rotations.empty()) first.rotations[0] = camera_->GetRotation();
  if (!first.focus.empty()) first.focus[0] = camera_->GetCameraFocus();
  return path;
}

// Moves the camera to the gate after `delay` seconds, unless the player has skipped the attack on the gate by then.
void CameraShots::flyToGate(float delay, Path path, Callback<> prepare, bool isSkipShownLater) {
  if (!isSkipShownLater) showSkip(true);
  callAfter(delay, [=, this] {
    if (isGateSkipped()) return;
    beginShot();
    prepare();
    PlayBezier(startingAtCamera(param().*path), &enterCastle);
    if (isSkipShownLater) showSkip(true);
  });
}

void CameraShots::SwitchFromOutToGate(float delay) {
  flyToGate(delay, &CameraMoveParam::pathOutToGate, [this] { camera_->UpdateBattleStage(); }, false);
}

void CameraShots::SwitchFromCastleToGate(float delay) {
  const auto prepare = [this] {
    const vec3 position = camera_->GetPosition();
    camera_->LoadLimits("gate_castle");
    camera_->SetPosition(position);
  };
  flyToGate(delay, &CameraMoveParam::pathOutToGate, prepare, true);
}

void CameraShots::SwitchFromCastleToGateBrake(float delay) {
  flyToGate(delay, &CameraMoveParam::pathGateBreak, {}, false);
}

void CameraShots::SwitchFromGateToCastleNoAnim(float delay) {
  if (!isGateSkipped()) showSkip(false);
  callAfter(delay, [this] {
    camera_->ActionEnable(false);
    const StartAnimData* anim = GetAnimByWall(CityShot::FromGate);
    PlayBezier(startingAtCamera(anim && !anim->bezierPath.empty() ? anim->bezierPath[0] : BezierPathData()), [this] {
      enableBattle(true);
      battleHooks().beginCastleStage();
      camera_->UpdateBattleStage();
      camera_->ActionEnable(true);
    });
  });
}

void CameraShots::SwitchFromSkipToCastle(float delay) {
  StopSurroundRotateCamera();
  StopBezierAnim();
  callAfter(delay, [this] {
    enableBattle(true);
    if (isGateSkipped()) camera_->UpdateBattleStage();
    battleHooks().beginCastleStage();
    camera_->ActionEnable(true);
  });
}

void CameraShots::SwitchFromOut2ToOut(Callback<> callback) {
  constexpr float kSpeed = 40;
  beginShot();
  BezierPathData path = startingAtCamera(param().pathOut2ToOut);
  CameraMoveParam::BezierPath& way = path.paths.at(0);
  way.points.at(1) = way.points.at(0);
  way.time = glm::length(way.points.at(3) - way.points[0]) / kSpeed;
  PlayBezier(std::move(path), [this, callback = std::move(callback)] {
    camera_->ActionEnable(true);
    enableBattle(true);
    camera_->UpdateBattleStage();
    EventHelper::Do(callback);
  });
}

void CameraShots::SwitchFromCityToInternal(float delay, Callback<>) {
  callAfter(delay, [this] { camera_->LoadLimits("internal"); });
}

void CameraShots::SwitchFromInternalToCity(float delay, Callback<>) {
  camera_->ChooseCityLimits();
  callAfter(delay, [this] { limit_->InitCamera(camera_->LimitPrefabPath); });
}

void CameraShots::MoveToTargetPosition(
    vec3 target, vec3 targetRot, float speed, bool limitRage, float delay, Callback<> nextAction) {
  EventHelper::Do(*CameraMove::OnStartMoveToTargetPosition);
  limit_->LimitRange = limitRage;
  const vec3 from = camera_->GetPosition(), rotation = camera_->GetRotation(), way = target - from;
  CameraMoveParam::BezierPath path;
  path.time = glm::length(way) / speed;
  path.points = {from, from + way / 3.0f, from + way * (2 / 3.0f), target};
  path.rotations = {checkRotation(rotation, targetRot), checkRotation(targetRot, rotation)};
  callAfter(delay, [this, path, nextAction = std::move(nextAction)] {
    camera_->ActionEnable(false);
    PlayBezier({false, {path}}, [this, nextAction] {
      camera_->ActionEnable(true);
      EventHelper::Do(nextAction);
      EventHelper::Do(*CameraMove::OnFinishedMoveToTargetPosition);
    });
  });
}

// Camera flights that scripts can start. The table at the end of this file gives each flight its name.

template <CameraShots::Path path>
void CameraShots::playPath(float delay) {
  callAfter(delay, [this] {
    beginShot();
    PlayBezier(startingAtCamera(param().*path), [this] {
      camera_->ActionEnable(true);
      enableBattle(true);
    });
  });
}

template <CameraShots::StartAnim anim>
void CameraShots::playOpening(float delay) {
  callAfter(delay, [this] {
    startAnimEnd_ = false;
    startAnimPlaying_ = true;
    startCameraIndex_ = -1;
    startCameraAnimCallback_ = {};
    openGateCoroutine_ = {};
    startAnimData_ = &(param().*anim);
    camera_->UpdateBattleStage();
    StartCameraAnim(0, true);
  });
}

// Plays a camera flight of the prologue. Then loads the camera limits `limits`. Empty: keeps the current limits.
template <CameraShots::Path path, const char* limits>
void CameraShots::playPrologue(float delay, Callback<> nextAction) {
  callAfter(delay, [this, nextAction = std::move(nextAction)] {
    beginShot();
    PlayBezier(startingAtCamera(param().*path), [this, nextAction] {
      enableBattle(false);
      camera_->ActionEnable(true);
      EventHelper::Do(nextAction);
      if (*limits) camera_->LoadLimits(limits);
    });
  });
}

// --- Flights along a path.

void CameraShots::PlayBezier(BezierPathData path, Callback<> cb) {
  isOnCurve_ = false;
  bezierPaths_ = std::move(path.paths);
  SetBezierPath(0);
  isOnCurve_ = !bezierPaths_.empty();
  rotateTime_ = 0;
  rotateCallback_ = std::move(cb);
  if (!isOnCurve_) EventHelper::Do(std::exchange(rotateCallback_, {}));
}

void CameraShots::PlayBezier(int32_t index, Callback<> cb) {
  if (!startAnimData_ || index < 0 || index >= std::ssize(startAnimData_->bezierPath)) return;
  PlayBezier(startAnimData_->bezierPath[static_cast<size_t>(index)], std::move(cb));
  const bool isFree = !bezierPaths_.empty() && bezierPaths_[0].rotations.empty() && bezierPaths_[0].focus.empty();
  // If the first path of the shot defines no direction, the camera looks straight down.
  if (index == 0 && isFree) camera_->SetRotation({90, 0, 0});
}

void CameraShots::SetBezierPath(int32_t index) {
  bezierIndex_ = index;
  if (index < 0 || index >= std::ssize(bezierPaths_)) return;
  const CameraMoveParam::BezierPath& path = bezierPaths_[static_cast<size_t>(index)];
  bezier4_.SetPoints(path.points);
  rotateMaxTime_ = path.time;
  evaluateBezier(0);
}

void CameraShots::SetBezierPathToEnd() {
  if (bezierPaths_.empty()) return;
  SetBezierPath(static_cast<int32_t>(bezierPaths_.size()) - 1);
  evaluateBezier(1);
}

void CameraShots::StartBezierAnim(float, Callback<> cb) {
  isOnCurve_ = !bezierPaths_.empty();
  rotateTime_ = 0;
  rotateCallback_ = std::move(cb);
}

void CameraShots::evaluateBezier(float t) {
  const CameraMoveParam::BezierPath& path = bezierPaths_[static_cast<size_t>(bezierIndex_)];
  camera_->SetPosition(bezier4_.Evaluate(t));
  if (const auto focus = along(path.focus, t)) camera_->LookAt(*focus);
  if (const auto rotation = along(path.rotations, t)) camera_->SetRotation(*rotation);
}

void CameraShots::updateBezier(float delta) {
  if (!isOnCurve_) return;
  rotateTime_ += delta;
  if (rotateTime_ < rotateMaxTime_) return evaluateBezier(rotateTime_ / rotateMaxTime_);
  if (bezierIndex_ + 1 < std::ssize(bezierPaths_)) {
    rotateTime_ -= rotateMaxTime_;
    return SetBezierPath(bezierIndex_ + 1);
  }
  isOnCurve_ = false;
  evaluateBezier(1);
  camera_->LastCamera();
  camera_->Zoom(0);
  EventHelper::Do(std::exchange(rotateCallback_, {}));
}

vec3 CameraShots::checkRotation(vec3 self, vec3 other) {
  for (int i = 0; i < 3; ++i)
    if (std::abs(self[i] - other[i]) > 180 && self[i] < other[i]) self[i] += 360;
  return self;
}

// --- Turns around the focus.

void CameraShots::SurroundRotateCamera(float angle, float time, Callback<> callback) {
  rotateAngle_ = angle;
  isSurroundRotating_ = true;
  rotateTime_ = 0;
  rotateMaxTime_ = time;
  rotateFocus_ = camera_->GetCameraFocus();
  rotatePos_ = camera_->GetPosition() - rotateFocus_;
  rotateCallback_ = std::move(callback);
}

void CameraShots::StartSurroundRotateCamera(float angle, float time, Callback<> callback) {
  PlayCamera([=, this](float t, Callback<> done) { SurroundRotateCamera(angle, t, std::move(done)); }, time,
      std::move(callback));
}

void CameraShots::updateOrbit(float delta) {
  if (!isSurroundRotating_) return;
  rotateTime_ += delta;
  const bool isOver = rotateTime_ >= rotateMaxTime_;
  const float angle = isOver ? rotateAngle_ : rotateTime_ * rotateAngle_ / rotateMaxTime_;
  camera_->SetPosition(rotateFocus_ + rotationFromAngles({0, angle, 0}) * rotatePos_);
  camera_->GetCamera()->transform().lookAt(rotateFocus_);
  if (!isOver) return;
  isSurroundRotating_ = false;
  EventHelper::Do(std::exchange(rotateCallback_, {}));
}

// --- View from above.

void CameraShots::turnAround(vec3 center, float angle) {
  camera_->GetCamera()->transform().turnAround(center, rotateAxis_, angle);
  camera_->LookAt(center);
}

void CameraShots::InitVerticalRotateCamera() {
  constexpr float kAside = -0.1f;  // exactly from above, the camera's up direction would be undefined
  const vec3 back = -camera_->GetCamera()->transform().forward(), up = glm::normalize(limit_->GetScaneUp());
  const vec3 axis = glm::cross(back, up);
  const float distance =
      param().startZoomDistance > limit_->GetCameraNear() ? param().startZoomDistance : limit_->GetCameraFar();
  rotateTarget_ = camera_->GetCameraFocus();
  rotateFocus_ = GridQueries::GetSceneCenter();
  rotateAngle_ = glm::degrees(std::acos(glm::clamp(glm::dot(back, up), -1.0f, 1.0f)));
  rotateAxis_ = glm::length(axis) > 0 ? glm::normalize(axis) : limit_->GetSceneRight();
  camera_->SetPosition(rotateFocus_ + up * distance);
  turnAround(rotateFocus_, kAside);
  camera_->LastCamera();
}

void CameraShots::VerticalRotateCamera(float time, Callback<> callback) {
  rotateTime_ = 0;
  rotateMaxTime_ = time;
  rotateCallback_ = std::move(callback);
  isTurningUp_ = true;
  camera_->ZoomTo(camera_->GetDefaultDistance(), param().startZoomTime - 0.1f, {});
}

void CameraShots::UpdateVirticalRotateCamera(float delta) {
  if (!isTurningUp_) return;
  rotateTime_ += delta;
  if (rotateTime_ <= rotateMaxTime_) {
    const vec3 focus = glm::mix(rotateFocus_, rotateTarget_, rotateTime_ / rotateMaxTime_);
    turnAround(focus, -rotateAngle_ * delta / rotateMaxTime_);
    return limit_->SetCameraFocus(focus);
  }
  isTurningUp_ = false;
  camera_->ResetToDefaultCamera();
  EventHelper::Do(std::exchange(rotateCallback_, {}));
}

// --- Views of one object.

void CameraShots::PlayCamera(const std::function<void(float, Callback<>)>& action, float time, Callback<> callback) {
  CameraMoveLimit& limit = *limit_;
  const std::array flags = {&limit.LimitRange, &limit.ZoomFocus, &limit.ZoomSpring, &limit.RotateX, &limit.RotateY};
  std::array<bool, flags.size()> before;
  for (size_t i = 0; i < flags.size(); ++i) before[i] = std::exchange(*flags[i], false);
  action(time, [=, this, callback = std::move(callback)] {
    if (limit_)
      for (size_t i = 0; i < flags.size(); ++i) *flags[i] = before[i];
    EventHelper::Do(callback);
  });
}

void CameraShots::PlayFeature(FeatureInfo feature, Ref<Object> target, Callback<> onFinish) {
  PlayFeature(std::vector{feature}, target, std::move(onFinish));
}

void CameraShots::PlayFeature(std::vector<FeatureInfo> features, Ref<Object> target, Callback<> onFinish) {
  if (featureAnimPlaying_) return EditorLog::Log("PlayFeature canceled for it's already playing!");
  featureAnimPlaying_ = true;
  const vec3 position = camera_->GetPosition(), rotation = camera_->GetRotation();
  const bool wasEnabled = camera_->ActionEnable();
  camera_->ActionEnable(false);
  playFeatures(std::move(features), 0, target, [=, this, onFinish = std::move(onFinish)] {
    camera_->SetPosition(position);
    camera_->SetRotation(rotation);
    featureAnimPlaying_ = false;
    camera_->ActionEnable(wasEnabled);
    EventHelper::Do(onFinish);
  });
}

void CameraShots::playFeatures(std::vector<FeatureInfo> features, size_t index, Ref<Object> target, Callback<> finish) {
  if (index >= features.size()) return finish();
  const FeatureInfo feature = features[index];
  PlayCamera([&](float time, Callback<> done) { featureAnim_->PlayAnim(feature.type, target, time, std::move(done)); },
      feature.time, [=, this] { playFeatures(features, index + 1, target, finish); });
}

namespace {

constexpr char kNone[] = "", kPart2[] = "prologue_2", kPart2_1[] = "prologue_2_1", kPart3[] = "prologue_3",
               kPart4[] = "prologue_4", kPart5[] = "prologue_5";

}  // namespace

const MemberTable<CameraShots::FeatureInfo> kFeatureInfo =
    Members<&CameraShots::FeatureInfo::type, &CameraShots::FeatureInfo::time>{};

struct CameraShotsMembers {
  using Param = CameraMoveParam;
  using Shots = CameraShots;

  static inline const MemberTable<CameraShots> kCameraShots = {
      Members<&Shots::Instance, &Shots::SwitchFromOutToGate, &Shots::SwitchFromCastleToGate,
          &Shots::SwitchFromCastleToGateBrake, &Shots::SwitchFromGateToCastleNoAnim, &Shots::SwitchFromSkipToCastle,
          &Shots::SwitchFromOut2ToOut, &Shots::SwitchFromCityToInternal, &Shots::SwitchFromInternalToCity,
          &Shots::MoveToTargetPosition, &Shots::SurroundRotateCamera, &Shots::StartSurroundRotateCamera,
          &Shots::StopSurroundRotateCamera, &Shots::InitVerticalRotateCamera, &Shots::VerticalRotateCamera,
          &Shots::UpdateVirticalRotateCamera, &Shots::IsStartAnimEnd, &Shots::SkipToGateView, &Shots::StartBezierAnim,
          &Shots::StopBezierAnim, &Shots::SwitchFromGateToCastle, &Shots::SwitchFromPrologueOutToIn1,
          taking<Callback<>>(&Shots::StartCameraAnim), taking<int32_t, bool>(&Shots::StartCameraAnim),
          taking<int32_t, Callback<>>(&Shots::PlayBezier),
          taking<CameraShots::BezierPathData, Callback<>>(&Shots::PlayBezier),
          taking<std::vector<CameraShots::FeatureInfo>, Ref<Object>, Callback<>>(&Shots::PlayFeature),
          taking<CameraShots::FeatureInfo, Ref<Object>, Callback<>>(&Shots::PlayFeature)>{},
      {"SwitchShowToCastle", &Shots::playPath<&Param::pathShowToCastle>},
      {"SwitchShowToOut", &Shots::playPath<&Param::pathShowToOut>},
      {"SwitchSearchToCity", &Shots::playOpening<&Param::startAnimSearchToCastle>},
      {"SwitchSearchToOut", &Shots::playOpening<&Param::startAnimSearchToCastle>},
      {"SwitchIntoMyCity_1", &Shots::playOpening<&Param::startAnimMyCity_1>},
      {"SwitchIntoMyCity_2", &Shots::playOpening<&Param::startAnimMyCity_2>},
      {"SwitchIntoMyCity_3", &Shots::playOpening<&Param::startAnimMyCity_3>},
      {"SwitchIntoBattleCity_1", &Shots::playOpening<&Param::startAnimBattleCity_1>},
      {"SwitchIntoBattleCity_2", &Shots::playOpening<&Param::startAnimBattleCity_2>},
      {"SwitchIntoBattleCity_3", &Shots::playOpening<&Param::startAnimBattleCity_3>},
      {"SwitchGateIntoCity_1", &Shots::playOpening<&Param::startAnimGateCity_1>},
      {"SwitchGateIntoCity_2", &Shots::playOpening<&Param::startAnimGateCity_2>},
      {"SwitchGateIntoCity_3", &Shots::playOpening<&Param::startAnimGateCity_3>},
      {"SwitchFromPrologue1To2", &Shots::playPrologue<&Param::pathPrologue1To2, kPart2>},
      {"SwitchFromPrologue2To2_1", &Shots::playPrologue<&Param::pathPrologue2To2_1, kPart2_1>},
      {"SwitchFromPrologue2To3", &Shots::playPrologue<&Param::pathPrologue2To3, kPart3>},
      {"SwitchFromPrologue3To4", &Shots::playPrologue<&Param::pathPrologue3To4, kPart4>},
      {"SwitchFromPrologue3To5", &Shots::playPrologue<&Param::pathPrologue3To5, kPart5>},
      {"SwitchFromPrologue5To3", &Shots::playPrologue<&Param::pathPrologue5To3, kPart3>},
      {"SwitchFromPrologue4ToEnd", &Shots::playPrologue<&Param::pathPrologue4ToEnd, kNone>},
  };
};

}  // namespace Ostra
