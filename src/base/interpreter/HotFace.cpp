#include "interpreter/HotFace.h"

#include "world/Log.h"

namespace Ostra {

std::unordered_map<std::type_index, HotFace::Find>& HotFace::finds() {
  static std::unordered_map<std::type_index, Find> finds;
  return finds;
}

HotObject HotFace::behind(const SharedObject& shared) {
  const auto find = finds().find(*shared.type);
  const HotFace* const face = find == finds().end() ? nullptr : find->second(shared.object.get());
  return face ? face->instance() : HotObject();
}

void HotMember::lookUp(Lookup& lookup, const char* prefix, int arguments) const {
  const HotObject& instance = face_->instance();
  const std::string name = std::string(prefix) + name_;
  lookup.method = instance.domain().method(instance, name, arguments);
  lookup.done = true;
  if (!lookup.method && instance.domain().method(instance, name, Domain::kAnyCount))
    Log::errorOnce("{}.{} is not called: it would have to take {} arguments", instance.TypeFullName(), name, arguments);
}

void HotMember::throwWrongAnswer(const std::exception& fault) const {
  throw Error("{}.{}: {}", face_->instance().TypeFullName(), name_, fault.what());
}

}  // namespace Ostra
