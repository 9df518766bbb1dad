#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/WEFTHelper.h"
#include "objects/Camera.h"
#include "world/Log.h"

namespace Ostra {

namespace GameConstant {
inline constexpr const char* Camera3D = "3DCamera";      // looks at the scene
inline constexpr const char* CameraUI_New = "UICamera";  // looks at the interface
}  // namespace GameConstant

// Creates, finds, clears and delays, for the client's own code.
namespace OstraUtil {

void ClearChildren(Ref<Object> parent, Ref<Object> kept = {});  // gone from sight at once, and at the frame's end
void ClearChildrenImmediate(Ref<Object> parent);
void ActiveChildren(
    Ref<Object> parent, bool active, size_t start = 0, const std::vector<Ref<Object>>& excludeChildren = {});
size_t GetChildCount(Ref<Object> parent, bool includeInactive);
void UpdateLayer(Ref<Object> object, int32_t layer, bool recursive);
// Direct children come first, then what lies below each of them. None when no name fits.
Ref<Object> FindChild(Ref<Object> parent, const std::string& pattern, bool recursive);  // a regular expression
Ref<Object> FindChildIndexOfName(Ref<Object> parent, const std::string& part, bool recursive);
void DetailQuality(Ref<Object> object);                      // its meshes neither cast nor show shadows, for speed
void ScaleSkillTipParticle(Ref<Object> object, vec3 scale);  // its direct children

// Copies of a prefab or of a template among the resources. What fails is logged and gives none. `updateLayer` puts the
// whole copy on the layer of its parent.
struct Placement {
  vec3 position{0}, scale{1}, angles{0};
};
Ref<Object> CreateObject(Prefab prefab, Ref<Object> parent, bool updateLayer, const Placement& placement = {});
Ref<Object> CreateObject(const std::string& path, Ref<Object> parent = {}, bool updateLayer = false);
Ref<Object> CreateObjectWithoutUniform(Prefab prefab, Ref<Object> parent, bool updateLayer);  // placed as the parent is

// The same, as their component T. A copy without one is destroyed, and logged.
template <class T>
Ref<T> componentOf(Ref<Object> created, const std::string& madeFrom) {
  const Ref<T> component = created ? created->component<T>() : Ref<T>();
  if (created && !component) {
    Log::error("Missing Component '{}', {}", typeOf<T>().name(), madeFrom);
    destroy(created);
  }
  return component;
}
template <class T>
Ref<T> CreateObject(Prefab prefab, Ref<Object> parent, bool updateLayer) {
  return componentOf<T>(CreateObject(prefab, parent, updateLayer), "name = " + (prefab ? (*prefab).name : ""));
}
template <class T>
Ref<T> CreateObject(const std::string& path, Ref<Object> parent, bool updateLayer) {
  return componentOf<T>(CreateObject(path, parent, updateLayer), "path = " + path);
}

// The parent's child at that place, shown; made when there are too few.
template <class T>
Ref<T> CreateItemByIndex(Ref<Object> parent, size_t index, Prefab prefab) {
  const Ref<Object> item = index < parent->childCount() ? parent->child(index) : CreateObject(prefab, parent, true);
  if (!item) return {};
  item->setActive(true);
  return item->component<T>();
}
template <class T>
Ref<T> TouchComponent(Ref<Object> object) {  // added when missing
  const Ref<T> held = object->component<T>();
  return held ? held : object->add<T>();
}
template <class T>
void RemoveComponent(Ref<Object> object) {
  if (const Ref<T> held = object->component<T>()) destroyNow(held);
}

// Calls back after so many frames (0: at once) or seconds of the game clock, unless the behaviour's object is inactive
// by then or now.
void DelayFrameCall(int frames, Ref<Component> behaviour, Callback<> callback);
RoutineHandle DelayTimeCall(float seconds, Ref<Component> behaviour, Callback<> callback);
Routine DelayFrameCall(int frames, Callback<> callback);
Routine DelayTimeCall(float seconds, Callback<> callback);

void ReleaseResource();          // forgets the built-in resources that nobody holds
Routine StartReleaseResource();  // in the next frame

Ref<Camera> GetCamera(const std::string& name, const std::string& tag = {});  // the first; an empty text fits all
bool IsSeenByCamera3D(vec3 point);                                            // false without such a camera
vec3 GetInputPos();                                                           // the first finger, else the mouse
mat4 GetTransformMatrix(const Transform& transform);                          // its rotation in the world alone
std::string GetPlatform();

}  // namespace OstraUtil

}  // namespace Ostra
