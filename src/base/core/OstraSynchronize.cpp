#include "core/OstraSynchronize.h"

#include <algorithm>

#include "core/EventHelper.h"

namespace Ostra::OstraSynchronize {

namespace {

struct RegisteredManager {
  std::weak_ptr<const void> life;
  IOstraSynchronize* item = nullptr;
};

struct Registered {
  std::mutex mutex;
  std::vector<RegisteredManager> items;
  Ref<OstraSynchronizeScript> script;

  // Iterates by index, because managers may register and leave during a call. The lock isn't held during calls.
  template <class Call>
  void forEach(const Call& call) {
    for (size_t i = 0;; ++i) {
      RegisteredManager next;
      {
        const std::scoped_lock lock(mutex);
        if (i >= items.size()) return;
        next = items[i];
      }
      if (const auto held = next.life.lock()) EventHelper::Do([&] { call(*next.item); });
    }
  }
};

Registered& registered() { return service<Registered>(); }

}  // namespace

void OstraSynchronizeScript::AddSynchronizeItem(IOstraSynchronize& synchItem) {
  Registered& all = registered();
  if (onMainThread() && !all.script && World::current().playing()) {
    all.script = makeObject("SynchronizeScript")->add<OstraSynchronizeScript>();
    keepAcrossScenes(all.script->object());
  }
  const std::scoped_lock lock(all.mutex);
  all.items.push_back({synchItem.life(), &synchItem});
}

void OstraSynchronizeScript::RemoveSynchronizeItem(IOstraSynchronize& synchItem) {
  const std::scoped_lock lock(registered().mutex);
  auto& items = registered().items;
  const auto found = std::ranges::find(items, &synchItem, &RegisteredManager::item);
  if (found != items.end()) *found = {};  // leaves an empty place, so that a running loop doesn't skip others
}

void OstraSynchronizeScript::onFrame() {
  registered().forEach([](IOstraSynchronize& item) { item.Synchronize(); });
  const std::scoped_lock lock(registered().mutex);
  std::erase_if(registered().items, [](const RegisteredManager& item) { return item.life.expired(); });
}

void OstraSynchronizeScript::onDestroyed() {
  registered().forEach([](IOstraSynchronize& item) { item.Dispose(); });
  const std::scoped_lock lock(registered().mutex);
  registered().items.clear();
}

const Described<OstraSynchronizeScript> kOstraSynchronizeScript = {};

}  // namespace Ostra::OstraSynchronize
