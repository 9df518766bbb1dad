#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "core/EventHelper.h"
#include "world/Event.h"

namespace Ostra {

// A pool of equal objects with a maximum number. Callers borrow objects and return them.
template <class T>
class CacheItem {
public:
  CacheItem(std::string name, int32_t maxCacheCount) : Name(std::move(name)), MaxCount(maxCacheCount) {}

  Event<const std::string&> OnError;
  Event<const std::vector<T>&> OnNeedDestoryItems;  // these objects aren't in the pool; the owner must destroy them

  const std::string Name;
  const int32_t MaxCount;

  int32_t CacheCount() const { return InPoolCount() + OutPoolCount(); }
  int32_t InPoolCount() const { return static_cast<int32_t>(present(inPool_).size()); }
  int32_t OutPoolCount() const { return static_cast<int32_t>(GetOutPoolObjects().size()); }
  const std::vector<T>& GetOutPoolObjects() const { return present(outPool_); }

  void AddCache(const std::vector<T>& items) {
    std::vector<T> left;
    for (const T& item : items)
      if (std::ranges::find(inPool_, item) == inPool_.end()) (CacheCount() < MaxCount ? inPool_ : left).push_back(item);
    if (!left.empty()) EventHelper::Do(OnNeedDestoryItems, left);
  }

  // Removes up to `count` objects from the pool, unused objects first.
  void RemoveCache(int32_t count) {
    std::vector<T> removed;
    for (std::vector<T>* items : {&inPool_, &outPool_})
      for (; count > 0 && !present(*items).empty(); --count) removed.push_back(take(*items));
    EventHelper::Do(OnNeedDestoryItems, removed);
  }

  // Returns the object that has been unused for longest; null if there is no unused object.
  T OutCache() {
    if (present(inPool_).empty()) return {};
    outPool_.push_back(take(inPool_));
    return outPool_.back();
  }

  void InCache(const T& item) {
    const auto lent = std::ranges::find(outPool_, item);
    if (lent == outPool_.end()) return EventHelper::Do(OnError, fmt::format("对象池:{} 放回了不是池内对象", Name));
    inPool_.push_back(item);
    outPool_.erase(lent);
  }

private:
  // Removes destroyed objects from `items` and returns it. Borrowed objects can be destroyed together with their scene.
  static const std::vector<T>& present(std::vector<T>& items) {
    std::erase_if(items, [](const T& item) { return !item; });
    return items;
  }
  static T take(std::vector<T>& items) {
    T item = items.front();
    items.erase(items.begin());
    return item;
  }

  mutable std::vector<T> inPool_, outPool_;
};

}  // namespace Ostra
