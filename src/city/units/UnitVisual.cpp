#include "units/UnitVisual.h"

#include "assets/PoolManager.h"
#include "core/WEFTHelper.h"
#include "drawing/Renderer.h"
#include "ground/CurrentScene.h"
#include "units/BaseObject.h"
#include "world/World.h"

namespace Ostra {

using BattleFramework::ObjectID, BattleFramework::PoolManager;

namespace {

constexpr const char *kArmour = "Figure/Body/Rank", *kCloth = "Cloth";
constexpr float kLeap = 1;              // length of the longest step that is interpolated, in cells
constexpr vec3 kPavement{0, 0.03f, 0};  // offset that lifts the model onto the pavement

// Returns the speed at which the walking animation matches the ground, in cells per second. It depends on the length of
// the legs.
float strideOf(const Object& model) {
  constexpr float kSpeedPerLegLength = 3.7f;  // walking speed for each unit of leg length, in cells per second
  const Ref<Object> leg = model.child("Figure/RightLeg");
  return leg ? kSpeedPerLegLength * (leg->transform.position().y - model.transform.position().y) : 1;
}

// Returns the shorter turn from one direction to the other, in degrees: -180 to 180.
float turnBetween(float from, float to) { return std::remainder(to - from, 360.0f); }

}  // namespace

void UnitVisual::attachModel(const std::shared_ptr<Template>& look, const std::string& pool) {
  auto& pools = PoolManager::Instance();
  if (pools.IsHasPool(pool)) {
    model = pools.Spawn(pool, vec3(0), quat(1, 0, 0, 0));
    model->setParent(&object(), Object::Keep::LocalPlace);
    model->transform.setLocalPosition(vec3(0));
    model->transform.setLocalAngles(vec3(0));
    model->transform.setLocalScale(vec3(1));
    model->setActive(true);
  } else {
    model = WEFTHelper::AddChild(&object(), look);
  }
  animator = model->component<Animator>();
  stride = strideOf(*model);
}

Ref<Object> UnitVisual::modelOf(Object& unit) {
  const Ref<UnitVisual> body = unit.component<UnitVisual>();
  return body && body->model ? body->model : Ref<Object>(unit);
}

// Resets the model before it returns to the pool: removes its rank, the colours of its side and its effects.
void UnitVisual::releaseModel() {
  if (!model || !model->component<ObjectID>()) return;
  const Ref<Object> mine = std::exchange(model, {});
  animator = {};
  for (const Ref<ObjectID>& effect : mine->componentsBelow<ObjectID>(Search::All))
    if (&effect->object() != mine.get()) PoolManager::Instance().UnSpawn(effect->object());
  if (const Ref<Object> armour = mine->child(kArmour)) armour->setActive(false);
  for (const Ref<MeshRenderer>& renderer : mine->componentsBelow<MeshRenderer>(Search::All))
    if (renderer->object().name == kCloth) renderer->object().setActive(false);
  PoolManager::Instance().UnSpawn(mine);
}

void UnitVisual::showSide(const Object& model, bool isFoe) {
  constexpr Color kFoe{0.8f, 0.22f, 0.15f, 1}, kFriend{0.2f, 0.46f, 0.86f, 1};
  for (const Ref<MeshRenderer>& renderer : model.componentsBelow<MeshRenderer>(Search::All)) {
    if (renderer->object().name != kCloth) continue;
    renderer->object().setActive(true);
    renderer->color = isFoe ? kFoe : kFriend;
  }
}

// Soldiers of level 1 have no armour.
void UnitVisual::showRank(int32_t level) {
  constexpr Color kMetals[] = {{0.66f, 0.42f, 0.24f}, {0.8f, 0.83f, 0.88f}, {1, 0.78f, 0.25f}, {0.45f, 0.9f, 0.75f}};
  const Ref<Object> armour = model->child(kArmour);
  if (!armour || level < 2) return;
  armour->setActive(true);
  armour->component<MeshRenderer>()->color = kMetals[std::min<size_t>(static_cast<size_t>(level), 5) - 2];
}

UnitVisual::PositionAtFixedStep UnitVisual::now() const {
  return {transform().localPosition(), transform().localAngles().y, aside};
}

// Saves the position for show(), and starts or stops the walking animation. A unit that turns without moving takes
// small steps.
void UnitVisual::onUpdate() {
  from_ = std::exchange(to_, now());
  const float way = glm::distance(from_.position, to_.position);
  if (way > kLeap) from_ = to_;
  const bool isTurning = from_.angle != to_.angle, isWalking = from_.position != to_.position || isTurning;
  if (isWalking)
    moveLegs(std::max(way / World::current().clock.delta(), isTurning ? stride / 2 : 0));
  else if (isWalking_)
    moveLegs(0);
  isWalking_ = isWalking;
  isMoving_ = from_ != to_;
  if (!isMoving_) show(1);
}

void UnitVisual::moveLegs(float speed) {
  if (!animator) return;
  animator->set("isMove", speed > 0);
  animator->speed = speed > 0 ? speed / stride : 1;
}

void UnitVisual::StartAI(bool isStart) {
  if (const Ref<GameBattle::BaseObject> unit = component<GameBattle::BaseObject>())
    showSide(*model, CurrentScene::IsBattleScene() && unit->groupType == GameBattle::BaseObject::Camp::Enemy);
  from_ = to_ = now();
  isMoving_ = isWalking_ = false;
  moveLegs(0);
  show(1);
}

void UnitVisual::show(float sinceStep) {
  if (!model || (!isMoving_ && sinceStep < 1)) return;
  const float left = 1 - sinceStep, turn = turnBetween(to_.angle, from_.angle) * left;
  const vec2 beside = glm::mix(to_.aside, from_.aside, left);
  const vec3 behind = (from_.position - to_.position) * left + vec3(beside.x, 0, beside.y);
  model->transform.setLocalPosition(glm::inverse(transform().localRotation()) * behind + kPavement);
  model->transform.setLocalAngles({0, turn, 0});
}

const MemberTable<UnitVisual> kUnitVisual = {};

}  // namespace Ostra
