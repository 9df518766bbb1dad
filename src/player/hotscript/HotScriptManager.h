#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/Progress.h"
#include "core/Singletons.h"
#include "interpreter/HotProxy.h"
#include "ui/UICtrl.h"

namespace Ostra {

namespace KvLib {
class IGameSceneBase;
}
class HotUICtrl;
class HotProgressTask;
class HotScene;

// The proxy class for an interface T, such as HotUICtrl for IUICtrl. With it, the client uses an object of the module
// as a T.
template <class T>
struct ProxyClassFor {
  using Proxy = T;
};
template <>
struct ProxyClassFor<IUICtrl> {
  using Proxy = HotUICtrl;
};
template <>
struct ProxyClassFor<IProgressItemBase> {
  using Proxy = HotProgressTask;
};
template <>
struct ProxyClassFor<KvLib::IGameSceneBase> {
  using Proxy = HotScene;
};

// Loads and starts the script module. HotScriptClassMapping then holds the module's objects.
class HotScriptManager : public Singleton<HotScriptManager> {
public:
  static constexpr const char* DLLAssetName = "HotScriptDLL";

  HotScriptManager();

  // Loads and starts the module, then calls `onFinished`. If a downloaded module can't be started, starts the installed
  // module instead. If that fails, too, calls `onFailed` with the reason. If a module is already loaded, does nothing
  // and calls neither function.
  void Init(const Callback<>& onFinished, const Callback<std::string>& onFailed = {});
  // Unloads the module. Its objects can be used until the next module has started.
  void Dispose();

  // Frees objects that closed screens left in the module. This takes milliseconds, so call it while clouds cover the
  // screen.
  void FreeUnused();

  const std::shared_ptr<ScriptDomain>& appdomain() const { return appdomain_; }  // null while no module is loaded

  // Returns the classes whose `Attributes` contain the attribute, in the order of their definition.
  std::vector<HotObject> GetTypesByAttribute(const std::string& attribute) const;
  HotObject GetHotScriptTypeByFullName(const std::string& typeName) const;

  // These functions call a method of a class of the module. They throw if no module is loaded. If `instance` is empty,
  // the method must be static.
  Value Invoke(const std::string& fullClassName, const std::string& methodName, const HotObject& instance = {},
      const ValueList& args = {});
  template <class T>
  T Invoke(const std::string& fullClassName, const std::string& methodName, const HotObject& instance = {},
      const ValueList& args = {}) {
    T result{};
    if (const Value answer = Invoke(fullClassName, methodName, instance, args))
      TypeConverter<T>::fromValue(answer, result);
    return result;
  }
  // Returns null if the module doesn't have the class.
  template <class T>
  std::shared_ptr<T> InstantiateObject(const std::string& typeName, const ValueList& args = {}) {
    const HotObject made = domain().create(typeName, args);
    return made ? std::make_shared<typename ProxyClassFor<T>::Proxy>(made) : nullptr;
  }

private:
  ScriptDomain& domain() const;
  void load();

  std::shared_ptr<ScriptDomain> appdomain_;
  std::weak_ptr<ScriptDomain> previousDomain_;
};

// Runs the text of a module, which contains several files. Each file begins with a line "--@ NAME". The files run in
// their order. A file that needs a later one calls require "NAME".
void runModule(ScriptDomain& domain, const std::string& text);

}  // namespace Ostra
