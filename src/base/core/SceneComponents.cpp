#include "core/SceneComponents.h"

#include "animation/Animation.h"
#include "app/Input.h"
#include "app/OperatingSystem.h"
#include "core/EventHelper.h"
#include "core/OstraUtil.h"
#include "drawing/ParticleSystem.h"

namespace Ostra {

void TriangleDrawer::onCreated() {
  renderer_ = OstraUtil::TouchComponent<MeshRenderer>(object());
  // Each drawer needs its own mesh, because a copied drawer would otherwise change the mesh of the original.
  renderer_->mesh = std::make_shared<Mesh>();
  if (m_material) renderer_->setMaterial(m_material);
}

void TriangleDrawer::Rebuild() {
  if (!renderer_->mesh) renderer_->mesh = std::make_shared<Mesh>();  // a script has removed the mesh
  Mesh& mesh = *renderer_->mesh;
  mesh.clear();
  for (const int32_t index : triangles_)
    if (index < 0 || static_cast<size_t>(index) >= vertices_.size())
      throw Error("The triangles of {} are invalid: there are {} vertices, none has the index {}", path(),
          vertices_.size(), index);
  for (const vec3 position : vertices_) mesh.vertices.push_back({.position = position});
  mesh.indices.assign(triangles_.begin(), triangles_.end());
}

void TriangleDrawer::Rebuild(std::vector<vec3> vertices, std::vector<int32_t> triangles) {
  SetVertices(std::move(vertices));
  SetTriangles(std::move(triangles));
  Rebuild();
}

void TriangleDrawer::Clear() {
  vertices_.clear();
  triangles_.clear();
  if (renderer_->mesh) renderer_->mesh->clear();
}

void TriangleDrawer::SetColor(Color color) {
  if (const auto material = renderer_ ? renderer_->material() : nullptr) material->set("_Color", color);
}

void Delay::onStart() {
  object().setActive(false);
  callLater("show", delayTime);
}

void DelayDestory::onStart() { start(destroyLater()); }

Routine DelayDestory::destroyLater() {
  co_await seconds(DelayTime);
  Object& own = object();
  own.setActive(false);
  destroy(Ref<Object>(own));
}

void DelayHideObj::onStart() { start(switchLater()); }

Routine DelayHideObj::switchLater() {
  co_await seconds(DelayTime);
  object().setActive(isShow);
}

void GameObjectEventListener::onDestroyed() { EventHelper::Do(OnGameObjectDestroy, Ref<Object>(object())); }

void ClickSpacePlay::onFrame() {
  if (!service<Input>().pressed.contains(Key::Space)) return;
  const auto animations = object().componentsBelow<Animation>(Search::Active);
  const auto particles = object().componentsBelow<ParticleSystem>(Search::Active);
  Log::error("list1-===={}", animations.size());
  Log::error("list2-===={}", particles.size());
  for (const Ref<Animation>& animation : animations) animation->play();
  for (const Ref<ParticleSystem>& system : particles) system->play();
}

void TimeScaleScript::onFrame() {
  const auto& held = service<Input>().held;
  if (!held.contains(Key::LeftShift)) return;
  if (held.contains(Key::Escape)) service<OperatingSystem>().quit();

  for (int digit = 9; digit >= 0; --digit) {
    if (!held.contains(static_cast<Key>(static_cast<int>(Key::Keypad0) + digit))) continue;
    const auto scale = static_cast<float>(digit);
    return World::current().clock.setTimeScale(held.contains(Key::KeypadPeriod) ? scale / 10 : scale);
  }
}

const MemberTable<TriangleDrawer> kTriangleDrawer = Members<&TriangleDrawer::m_material, &TriangleDrawer::SetVertices,
    &TriangleDrawer::SetTriangles, taking<>(&TriangleDrawer::Rebuild),
    taking<std::vector<vec3>, std::vector<int32_t>>(&TriangleDrawer::Rebuild), &TriangleDrawer::Clear,
    &TriangleDrawer::SetColor, taking<>(&TriangleDrawer::Active), taking<bool>(&TriangleDrawer::Active)>{};
const MemberTable<ClickSpacePlay> kClickSpacePlay = {};
const MemberTable<Delay> kDelay = Members<&Delay::delayTime, &Delay::show>{};
const MemberTable<DelayDestory> kDelayDestory = Members<&DelayDestory::DelayTime>{};
const MemberTable<DelayHideObj> kDelayHideObj = Members<&DelayHideObj::DelayTime, &DelayHideObj::isShow>{};
const MemberTable<GameObjectEventListener> kGameObjectEventListener =
    Members<&GameObjectEventListener::OnGameObjectDestroy>{};
const MemberTable<TimeScaleScript> kTimeScaleScript = {};

}  // namespace Ostra
