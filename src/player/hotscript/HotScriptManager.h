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
class HotProgressItem;
class HotScene;

// The class that stands for an object of the module where the client asks for a T.
template <class T>
struct ProxyOf {
  using Proxy = T;
};
template <>
struct ProxyOf<IUICtrl> {
  using Proxy = HotUICtrl;
};
template <>
struct ProxyOf<IProgressItemBase> {
  using Proxy = HotProgressItem;
};
template <>
struct ProxyOf<KvLib::IGameSceneBase> {
  using Proxy = HotScene;
};

// Loads the script module and starts it. HotScriptClassMapping then holds what it offers.
class HotScriptManager : public Singleton<HotScriptManager> {
public:
  static constexpr const char* DLLAssetName = "HotScriptDLL";

  HotScriptManager();

  // Calls back inside this call when the module runs. One that was downloaded and can't be started is reported, and the
  // installed one takes its place. When that fails, too, `onFailed` hears why; the next call tries again. While a
  // module is loaded, this does nothing.
  void Init(const Callback<>& onFinished, const Callback<std::string>& onFailed = {});
  // Whoever holds objects of the module may go on using them until the next one runs.
  void Dispose();

  void FreeUnused();  // what closed screens left in the module: takes milliseconds, so do it behind the clouds

  const std::shared_ptr<Domain>& appdomain() const { return appdomain_; }  // none while no module is loaded

  // Classes that name the attribute in their own `Attributes`, in the order of their definition.
  std::vector<HotObject> GetTypesByAttribute(const std::string& attribute) const;
  HotObject GetHotScriptTypeByFullName(const std::string& typeName) const;

  // These throw when no module is loaded. Without an instance the method is a static one.
  Value Invoke(const std::string& fullClassName, const std::string& methodName, const HotObject& instance = {},
      const ValueList& args = {});
  template <class T>
  T Invoke(const std::string& fullClassName, const std::string& methodName, const HotObject& instance = {},
      const ValueList& args = {}) {
    T result{};
    if (const Value answer = Invoke(fullClassName, methodName, instance, args)) Ops<T>::fromValue(answer, result);
    return result;
  }
  // None when the module has no such class.
  template <class T>
  std::shared_ptr<T> InstantiateObject(const std::string& typeName, const ValueList& args = {}) {
    const HotObject made = domain().create(typeName, args);
    return made ? std::make_shared<typename ProxyOf<T>::Proxy>(made) : nullptr;
  }

private:
  Domain& domain() const;
  void load();

  std::shared_ptr<Domain> appdomain_;
  std::weak_ptr<Domain> last_;
};

// The module is one text of many files, each behind a line "--@ NAME". They run in their order; one that needs another
// earlier says require "NAME".
void runModule(Domain& domain, const std::string& text);

}  // namespace Ostra
