#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/WEFTHelper.h"
#include "objects/Camera.h"
#include "world/Log.h"

namespace Ostra {

namespace GameConstant {
inline constexpr const char* Camera3D = "3DCamera";      // shows the scene
inline constexpr const char* CameraUI_New = "UICamera";  // shows the interface
}  // namespace GameConstant

// Helpers for creating, finding and deleting objects, and for delayed calls.
namespace OstraUtil {

// Removes the children, except `kept`. They disappear at once and are destroyed at the end of the frame.
void ClearChildren(Ref<Object> parent, Ref<Object> kept = {});
void ClearChildrenImmediate(Ref<Object> parent);
void ActiveChildren(
    Ref<Object> parent, bool active, size_t start = 0, const std::vector<Ref<Object>>& excludeChildren = {});
size_t GetChildCount(Ref<Object> parent, bool includeInactive);
void UpdateLayer(Ref<Object> object, int32_t layer, bool recursive);
// Searches the direct children first. If `recursive` is true, searches the descendants of each child afterwards. Null
// if no name matches. `pattern` is a regular expression.
Ref<Object> FindChild(Ref<Object> parent, const std::string& pattern, bool recursive);
// Like FindChild, but searches for a name that contains the text `part`. Returns the object, not its index.
Ref<Object> FindChildIndexOfName(Ref<Object> parent, const std::string& part, bool recursive);
// For speed, switches off the shadows of all active meshes of the object. Only balloons keep their shadows.
void DetailQuality(Ref<Object> object);
void ScaleSkillTipParticle(Ref<Object> object, vec3 scale);  // sets the local scale of the direct children

// The local position, scale and rotation of a new object.
struct LocalTransform {
  vec3 position{0}, scale{1}, angles{0};
};
// Creates a copy of a prefab or of the template at `path`. If there is none, logs an error and returns null.
// `updateLayer`: the new object and its descendants get the layer of the parent.
Ref<Object> CreateObject(Prefab prefab, Ref<Object> parent, bool updateLayer, const LocalTransform& placement = {});
Ref<Object> CreateObject(const std::string& path, Ref<Object> parent = {}, bool updateLayer = false);
// Copies the parent's local position, local scale and world rotation to the new object's local transform.
Ref<Object> CreateObjectWithoutUniform(Prefab prefab, Ref<Object> parent, bool updateLayer);

// Returns the component T of a newly created object. If the object has no such component, destroys the object and logs
// an error.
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

// Returns the component T of the child at this index, and activates the child. If the parent has fewer children,
// creates one.
template <class T>
Ref<T> CreateItemByIndex(Ref<Object> parent, size_t index, Prefab prefab) {
  const Ref<Object> item = index < parent->childCount() ? parent->child(index) : CreateObject(prefab, parent, true);
  if (!item) return {};
  item->setActive(true);
  return item->component<T>();
}
template <class T>
Ref<T> TouchComponent(Ref<Object> object) {  // returns the component; adds it if the object has none
  const Ref<T> held = object->component<T>();
  return held ? held : object->add<T>();
}
template <class T>
void RemoveComponent(Ref<Object> object) {
  if (const Ref<T> held = object->component<T>()) destroyNow(held);
}

// Calls `callback` after a number of frames (0: at once) or seconds of the game clock. The object of `behaviour` must
// be active during the whole delay; otherwise `callback` isn't called. Without `behaviour`, the caller must start the
// returned routine.
void DelayFrameCall(int frames, Ref<Component> behaviour, Callback<> callback);
RoutineHandle DelayTimeCall(float seconds, Ref<Component> behaviour, Callback<> callback);
Routine DelayFrameCall(int frames, Callback<> callback);
Routine DelayTimeCall(float seconds, Callback<> callback);

void ReleaseResource();          // releases built-in resources that aren't in use
Routine StartReleaseResource();  // releases unused built-in resources in the next frame

// Returns the first active camera with this name and tag. An empty text matches all cameras.
Ref<Camera> GetCamera(const std::string& name, const std::string& tag = {});
// Returns whether the 3D camera projects this point onto the screen. False if there is no 3D camera.
bool IsSeenByCamera3D(vec3 point);
// Returns the position of the finger or the mouse in pixels: see Input::pointer.
vec3 GetInputPos();
mat4 GetTransformMatrix(const Transform& transform);  // the object's world rotation, without position and scale
std::string GetPlatform();

}  // namespace OstraUtil

}  // namespace Ostra
