#include "core/OstraSynchronize.h"

#include <algorithm>

#include "core/EventHelper.h"

namespace Ostra::OstraSynchronize {

namespace {

struct ManagerListEntry {
  std::weak_ptr<const void> life;
  IOstraSynchronize* item = nullptr;
};

struct ManagerList {
  std::mutex mutex;
  std::vector<ManagerListEntry> items;
  Ref<OstraSynchronizeScript> script;

  // Iterates by index, because managers may register and unregister during a call. The lock isn't held during calls.
  template <class Call>
  void forEach(const Call& call) {
    for (size_t i = 0;; ++i) {
      ManagerListEntry next;
      {
        const std::scoped_lock lock(mutex);
        if (i >= items.size()) return;
        next = items[i];
      }
      if (const auto held = next.life.lock()) EventHelper::Do([&] { call(*next.item); });
    }
  }
};

ManagerList& managerList() { return service<ManagerList>(); }

}  // namespace

void OstraSynchronizeScript::AddSynchronizeItem(IOstraSynchronize& synchItem) {
  ManagerList& all = managerList();
  if (onMainThread() && !all.script && World::current().playing()) {
    all.script = makeObject("SynchronizeScript")->add<OstraSynchronizeScript>();
    keepAcrossScenes(all.script->object());
  }
  const std::scoped_lock lock(all.mutex);
  all.items.push_back({synchItem.life(), &synchItem});
}

void OstraSynchronizeScript::RemoveSynchronizeItem(IOstraSynchronize& synchItem) {
  const std::scoped_lock lock(managerList().mutex);
  auto& items = managerList().items;
  const auto found = std::ranges::find(items, &synchItem, &ManagerListEntry::item);
  // Clears the entry instead of erasing it. Otherwise a running loop would skip the next manager.
  if (found != items.end()) *found = {};
}

void OstraSynchronizeScript::onFrame() {
  managerList().forEach([](IOstraSynchronize& item) { item.Synchronize(); });
  const std::scoped_lock lock(managerList().mutex);
  std::erase_if(managerList().items, [](const ManagerListEntry& item) { return item.life.expired(); });
}

void OstraSynchronizeScript::onDestroyed() {
  managerList().forEach([](IOstraSynchronize& item) { item.Dispose(); });
  const std::scoped_lock lock(managerList().mutex);
  managerList().items.clear();
}

const MemberTable<OstraSynchronizeScript> kOstraSynchronizeScript = {};

}  // namespace Ostra::OstraSynchronize
