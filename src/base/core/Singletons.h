#pragma once

#include <memory>

#include "objects/Component.h"
#include "world/Global.h"

namespace Ostra {

// Base of classes with one instance that is created at the first access: class LogConsole : public
// Singleton<LogConsole>. Use them on the main thread only.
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

// Base of classes with one instance that can be destroyed. The next access creates a new instance.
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

// Base of components with one instance per scene. Instance() returns the component that was created last. If there is
// none, it returns the first active component of this class, else null.
template <class T>
class SingleTon : public Component {
public:
  static Ref<T> Instance() {
    Ref<T>& held = instance();
    if (!held) held = findComponent<T>();
    return held;
  }

  // An override must call this first.
  void onCreated() override { instance() = static_cast<T*>(this); }

private:
  static Ref<T>& instance() { return service<Ref<T>>(); }
};

}  // namespace Ostra

namespace Ostra::ostra_util {

// Base of components with one instance. Instance() returns null before the component is created and after it was
// destroyed.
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
