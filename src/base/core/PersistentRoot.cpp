#include "core/PersistentRoot.h"

#include "app/Input.h"
#include "core/EventHelper.h"
#include "core/Hooks.h"
#include "core/Persistent.h"

namespace Ostra {

namespace {

Global<Ref<GameObject_DonotDestroyOnLoadScript>> instance;

}  // namespace

GameObject_DonotDestroyOnLoadScript& GameObject_DonotDestroyOnLoadScript::Instance() {
  return persistent(
      *instance, [] { return makeObject("GameObject_DontDestroyOnLoad")->add<GameObject_DonotDestroyOnLoadScript>(); });
}

void GameObject_DonotDestroyOnLoadScript::onCreated() {
  if (*instance) return;
  *instance = this;
  keepAcrossScenes(object());
}

void GameObject_DonotDestroyOnLoadScript::onFrame() {
  if (*instance != this) return;
  const Input& input = service<Input>();
  const bool wasHeld = std::exchange(isBackHeld_, input.held.contains(Key::Escape));
  if (input.pressed.contains(Key::Escape) && !wasHeld) hooks().quitChannel();  // a held key is reported repeatedly
}

void GameObject_DonotDestroyOnLoadScript::onFocus(bool focused) { EventHelper::Do(OnFocus, focused); }

void GameObject_DonotDestroyOnLoadScript::onDestroyed() { EventHelper::Do(OnExit); }

const MemberTable<GameObject_DonotDestroyOnLoadScript> kGameObject_DonotDestroyOnLoadScript = {};

}  // namespace Ostra
