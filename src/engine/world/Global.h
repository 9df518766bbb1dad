#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "world/World.h"

namespace Ostra {

// A class-wide value that belongs to the world instead of the process: each world starts with a fresh one, made on
// first use. Declare it with static storage, in place of the value itself:
//
//   static Global<int> counter{3};
//   ++*counter;
class GlobalSlot {
protected:
  GlobalSlot();
  ~GlobalSlot() = default;
  void* find() const { return World::current().globals_[index_].load(std::memory_order_acquire); }
  void* keep(const std::function<std::shared_ptr<void>()>& make) const;

private:
  size_t index_;
};

template <class T>
class Global : GlobalSlot {
public:
  Global() : make_([] { return std::make_shared<T>(); }) {}
  template <class First, class... More>
  explicit Global(First first, More... more) : make_([=] { return std::make_shared<T>(first, more...); }) {}
  Global(const Global&) = delete;
  Global& operator=(const Global&) = delete;

  T& operator*() const {
    void* found = find();
    return *static_cast<T*>(found ? found : keep(make_));
  }
  T* operator->() const { return &**this; }

private:
  std::function<std::shared_ptr<void>()> make_;
};

// The one T of this world, made when it is first asked for. Services are destroyed newest first, after all objects.
template <class T>
T& service() {
  static const Global<T>& slot = *new Global<T>;
  return *slot;
}

}  // namespace Ostra
