#include "interpreter/HotFace.h"

namespace Ostra {

void HotMember::lookUp(Lookup& lookup, const char* prefix, int arguments) const {
  lookup.method = face_->instance().domain().method(face_->instance(), std::string(prefix) + name_, arguments);
  lookup.done = true;
}

void HotMember::throwWrongAnswer(const std::exception& fault) const {
  throw Error("{}.{}: {}", face_->instance().TypeFullName(), name_, fault.what());
}

}  // namespace Ostra
