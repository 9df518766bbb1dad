#include "core/OstraUtil.h"

#include <algorithm>
#include <regex>

#include "app/Input.h"
#include "app/Platform.h"
#include "core/GameUtility.h"
#include "core/Reflection.h"
#include "core/RunTimer.h"
#include "drawing/Renderer.h"
#include "resources/Resources.h"

namespace Ostra::OstraUtil {

namespace {

template <class Fits>
Ref<Object> findChildNamed(Ref<Object> parent, const Fits& fits, bool recursive) {
  const auto children = parent->children();
  const auto found = std::ranges::find_if(children, [&](const Ref<Object>& child) { return fits(child->name); });
  if (found != children.end()) return *found;
  if (recursive)
    for (const Ref<Object>& child : children)
      if (const Ref<Object> below = findChildNamed(child, fits, true)) return below;
  return {};
}

}  // namespace

void ClearChildren(Ref<Object> parent, Ref<Object> kept) {
  for (const Ref<Object>& child : parent->children()) {
    if (child == kept) continue;
    child->setActive(false);
    destroy(child);
  }
}

void ClearChildrenImmediate(Ref<Object> parent) {
  while (parent->childCount() > 0) destroyNow(parent->child(0));
}

void ActiveChildren(Ref<Object> parent, bool active, size_t start, const std::vector<Ref<Object>>& excludeChildren) {
  const auto children = parent->children();
  for (size_t i = children.size(); i-- > start;)
    if (std::ranges::find(excludeChildren, children[i]) == excludeChildren.end()) children[i]->setActive(active);
}

size_t GetChildCount(Ref<Object> parent, bool includeInactive) {
  if (includeInactive) return parent->childCount();
  return static_cast<size_t>(
      std::ranges::count_if(parent->children(), [](const auto& child) { return child->active(); }));
}

void UpdateLayer(Ref<Object> object, int32_t layer, bool recursive) {
  object->layer = layer;
  if (recursive) WEFTHelper::SetChildLayer(object, layer);
}

Ref<Object> FindChild(Ref<Object> parent, const std::string& pattern, bool recursive) {
  const std::regex expression(pattern);
  return findChildNamed(
      parent, [&](const std::string& name) { return std::regex_search(name, expression); }, recursive);
}

Ref<Object> FindChildIndexOfName(Ref<Object> parent, const std::string& part, bool recursive) {
  return findChildNamed(
      parent, [&](const std::string& name) { return name.find(part) != std::string::npos; }, recursive);
}

void DetailQuality(Ref<Object> object) {
  constexpr std::string_view kBalloon = "model_bld_qiqiu";
  for (const Ref<MeshRenderer>& renderer : object->componentsBelow<MeshRenderer>(Search::Active))
    if (renderer->object().name != kBalloon) renderer->castsShadow = renderer->receivesShadow = false;
}

void ScaleSkillTipParticle(Ref<Object> object, vec3 scale) {
  for (const Ref<Object>& child : object->children()) child->transform.setLocalScale(scale);
}

Ref<Object> CreateObject(Prefab prefab, Ref<Object> parent, bool updateLayer, const LocalTransform& placement) {
  if (!prefab) {
    Log::error("Try to Instantiate null Object.");
    return {};
  }
  const Ref<Object> created = instantiate(*prefab);
  if (updateLayer && parent) WEFTHelper::SetLayer(created, parent->layer);
  created->setParent(parent, Object::Keep::LocalPlace);
  created->transform.setLocalPosition(placement.position);
  created->transform.setLocalScale(placement.scale);
  created->transform.setLocalAngles(placement.angles);
  return created;
}

Ref<Object> CreateObject(const std::string& path, Ref<Object> parent, bool updateLayer) {
  const auto original = loadResource<Template>(path);
  if (!original) {
    Log::error("Load {} failed.", path);
    return {};
  }
  if (!parent) return instantiate(*original);
  return CreateObject(original, parent, updateLayer, {.scale = original->root().transform.localScale()});
}

Ref<Object> CreateObjectWithoutUniform(Prefab prefab, Ref<Object> parent, bool updateLayer) {
  const Transform& place = parent->transform;
  return CreateObject(prefab, parent, updateLayer, {place.localPosition(), place.localScale(), place.angles()});
}

Routine DelayFrameCall(int frames, Callback<> callback) {
  for (; frames > 0; --frames) co_await nextFrame();
  callback();
}

Routine DelayTimeCall(float delay, Callback<> callback) {
  co_await seconds(delay);
  callback();
}

void DelayFrameCall(int frames, Ref<Component> behaviour, Callback<> callback) {
  if (behaviour->object().activeInTree()) behaviour->start(DelayFrameCall(frames, std::move(callback)));
}

RoutineHandle DelayTimeCall(float delay, Ref<Component> behaviour, Callback<> callback) {
  if (behaviour && behaviour->object().active()) return behaviour->start(DelayTimeCall(delay, std::move(callback)));
  if (behaviour) Log::info("{}", behaviour->object().name);
  return {};
}

void ReleaseResource() { service<Resources>().releaseUnused(); }

Routine StartReleaseResource() {
  co_await nextFrame();
  ReleaseResource();
}

Ref<Camera> GetCamera(const std::string& name, const std::string& tag) { return Camera::find(name, tag); }

bool IsSeenByCamera3D(vec3 point) {
  const Ref<Camera> camera = GetCamera(GameConstant::Camera3D);
  if (!camera) return false;
  const vec3 pixel = camera->worldToScreen(point);
  const ScreenSize& screen = service<ScreenSize>();
  return pixel.x >= 0 && pixel.x <= static_cast<float>(screen.width) && pixel.y >= 0 &&
         pixel.y <= static_cast<float>(screen.height);
}

vec3 GetInputPos() { return vec3(service<Input>().pointer(), 0); }

mat4 GetTransformMatrix(const Transform& transform) { return glm::mat4_cast(transform.rotation()); }

std::string GetPlatform() { return EnumHelper::GetName(service<Platform>().kind); }

}  // namespace Ostra::OstraUtil

namespace Ostra {

struct SceneTools {};

// For scripts: native.SceneTools.GetInputPos()
const MemberTable<SceneTools> kSceneTools = {
    Members<&OstraUtil::GetInputPos, &OstraUtil::GetPlatform, &OstraUtil::ScaleSkillTipParticle, &OstraUtil::GetCamera,
        &OstraUtil::UpdateLayer, &OstraUtil::ClearChildrenImmediate, &OstraUtil::IsSeenByCamera3D,
        taking<int, Ref<Component>, Callback<>>(&OstraUtil::DelayFrameCall),
        taking<float, Ref<Component>, Callback<>>(&OstraUtil::DelayTimeCall)>{},
    {"TransformInitialize", +[](Ref<Object> object) { GameUtility::TransformInitialize(object->transform); }},
    {"TransformChangeParent",  // keeps the local transform
        +[](Ref<Object> object, Ref<Object> parent) { GameUtility::TransformChangeParent(object->transform, parent); }},
    {"StartReleaseResource", +[] { RunTimer::Instance().start(OstraUtil::StartReleaseResource()); }},
};
[[maybe_unused]] const bool kOstraUtil = TypeRegistration::addName("OstraUtil", typeOf<SceneTools>());

}  // namespace Ostra
