#include "app/Application.h"

#include "objects/Component.h"
#include "objects/Objects.h"
#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

void Application::setFocus(bool focused) {
  World::current().objects().tellFocus(focused);
  focusChanged(focused);
}

void Application::quit() {
  if (std::exchange(quitting, true)) return;
  exiting();
}

bool Application::message(const std::string& name, const std::string& method, const std::string& text) {
  bool heard = false;
  if (const Ref<Object> object = findObject(name))
    for (const Ref<Component>& component : object->components<Component>()) {
      if (!component->type().method(method, 1)) continue;
      heard = true;
      try {
        component->call(method, {text});
      } catch (...) {
        Log::currentException(fmt::format("The message {} to {}", method, component->path()));
      }
    }
  if (!heard) Log::warning("Nobody hears the message {} to '{}'", method, name);
  return heard;
}

}  // namespace Ostra
