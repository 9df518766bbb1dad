#include "interpreter/HotFace.h"

namespace Ostra {

void HotMember::lookUp(Lookup& lookup, const char* prefix, int arguments) const {
  lookup.method = face_->instance().domain().method(face_->instance(), std::string(prefix) + name_, arguments);
  lookup.done = true;
}

void HotMember::throwNothing() const {
  throw Error("{}.{} answers with nothing", face_->instance().TypeFullName(), name_);
}

}  // namespace Ostra
