#include "interpreter/HotProxy.h"

namespace Ostra {

std::unordered_map<std::type_index, HotProxy::ProxyCast>& HotProxy::proxyCasts() {
  static std::unordered_map<std::type_index, ProxyCast> proxyCasts;
  return proxyCasts;
}

HotObject HotProxy::scriptObjectOf(const AnySharedPointer& shared) {
  const auto find = proxyCasts().find(*shared.type);
  const HotProxy* const proxy = find == proxyCasts().end() ? nullptr : find->second(shared.object.get());
  return proxy ? proxy->instance() : HotObject();
}

void ScriptObjectMember::lookUp(Lookup& lookup, const char* prefix, int arguments) const {
  const HotObject& instance = proxy_->instance();
  const std::string name = std::string(prefix) + name_;
  lookup.method = instance.domain().method(instance, name, arguments);
  lookup.done = true;
}

void ScriptObjectMember::throwWrongAnswer(const std::exception& fault) const {
  throw Error("{}.{}: {}", proxy_->instance().TypeFullName(), name_, fault.what());
}

}  // namespace Ostra
