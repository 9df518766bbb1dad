#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "world/World.h"

namespace Ostra {

// The part of Global that doesn't depend on the type of the value.
class WorldVariableBase {
protected:
  WorldVariableBase();
  ~WorldVariableBase() = default;
  void* find() const { return World::current().globals_[index_].load(std::memory_order_acquire); }
  void* create(const std::function<std::shared_ptr<void>()>& make) const;

private:
  size_t index_;
};

// A global value that belongs to the world, not to the process. Each world creates its own value at the first use.
// Declare it with static storage:
//
//   static Global<int> counter{3};
//   ++*counter;
template <class T>
class Global : WorldVariableBase {
public:
  Global() : make_([] { return std::make_shared<T>(); }) {}
  template <class First, class... More>
  explicit Global(First first, More... more) : make_([=] { return std::make_shared<T>(first, more...); }) {}
  Global(const Global&) = delete;
  Global& operator=(const Global&) = delete;

  T& operator*() const {
    void* found = find();
    return *static_cast<T*>(found ? found : create(make_));
  }
  T* operator->() const { return &**this; }

private:
  std::function<std::shared_ptr<void>()> make_;
};

// Returns the world's only T. It is created at the first call. Services are destroyed after all objects, newest first.
template <class T>
T& service() {
  static const Global<T>& slot = *new Global<T>;
  return *slot;
}

}  // namespace Ostra
