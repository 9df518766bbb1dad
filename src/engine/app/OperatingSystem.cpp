#include "app/OperatingSystem.h"

#include <SDL.h>

#include <algorithm>

#include "objects/Component.h"
#include "objects/Objects.h"
#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

void OperatingSystem::setFocus(bool focused) {
  World::current().objects().notifyFocus(focused);
  focusChanged(focused);
}

void OperatingSystem::quit() {
  if (std::exchange(quitting, true)) return;
  exiting();
}

void OperatingSystem::openAddress(const std::string& address) {
  constexpr std::string_view kSchemes[] = {"http://", "https://"};
  if (std::ranges::none_of(kSchemes, [&](std::string_view scheme) { return address.starts_with(scheme); }))
    return Log::error("Opening '{}' in the browser: it isn't a web address", address);
  if (!(browser ? browser(address) : SDL_OpenURL(address.c_str()) == 0))
    Log::error("Opening {} in the browser: {}", address, SDL_GetError());
}

std::string OperatingSystem::clipboard() const {
  if (!SDL_GetCurrentVideoDriver()) return copied_;
  const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void OperatingSystem::setClipboard(const std::string& text) {
  copied_ = text;
  if (SDL_GetCurrentVideoDriver() && SDL_SetClipboardText(text.c_str()) != 0)
    Log::warning("Copying a text to the clipboard: {}", SDL_GetError());
}

bool OperatingSystem::message(const std::string& name, const std::string& method, const std::string& text) {
  bool heard = false;
  if (const Ref<Object> object = findObject(name))
    for (const Ref<Component>& component : object->components<Component>()) {
      if (!component || !component->type().method(method, 1)) continue;  // an earlier call may have destroyed it
      heard = true;
      try {
        component->call(method, {text});
      } catch (...) {
        Log::currentException(fmt::format("The message {} to {}", method, pathOf(component)));
      }
    }
  if (!heard)
    Log::warning("The message {} has no receiver: no component of an object '{}' has such a method", method, name);
  return heard;
}

}  // namespace Ostra
