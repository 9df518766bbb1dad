#pragma once

#include <memory>

#include "objects/Component.h"
#include "world/Global.h"

namespace Ostra {

// For plain objects of which a run has one, made when first asked for: class PathFindingAI : public
// Singleton<PathFindingAI>. All of these belong to the main thread.
template <class T>
class Singleton {
public:
  static T& Instance() { return service<T>(); }
  Singleton(const Singleton&) = delete;
  Singleton& operator=(const Singleton&) = delete;

protected:
  Singleton() = default;
};

namespace KvLib {

// The same for those that can be dropped: the next to ask gets a fresh one.
template <class T>
class Singleton {
public:
  static T& Instance() {
    std::unique_ptr<T>& held = instance();
    if (!held) held = std::make_unique<T>();
    return *held;
  }

protected:
  Singleton() = default;
  static void setNull() { instance().reset(); }

private:
  static std::unique_ptr<T>& instance() { return service<std::unique_ptr<T>>(); }
};

}  // namespace KvLib

// For components that scenes bring along: the one that was created last, else the first active one, else none.
template <class T>
class SingleTon : public Component {
public:
  static Ref<T> Instance() {
    Ref<T>& held = instance();
    if (!held) held = findComponent<T>();
    return held;
  }

  // Who overrides this calls it first.
  void onCreated() override { instance() = static_cast<T*>(this); }

private:
  static Ref<T>& instance() { return service<Ref<T>>(); }
};

}  // namespace Ostra

namespace Ostra::ostra_util {

// For components that are never searched for: none until one was created.
template <class T>
class Singleton : public Component {
public:
  static Ref<T> Instance() { return instance(); }

  void onCreated() override { instance() = static_cast<T*>(this); }
  void onDestroyed() override { instance() = nullptr; }

protected:
  Singleton() = default;

private:
  static Ref<T>& instance() { return service<Ref<T>>(); }
};

}  // namespace Ostra::ostra_util
