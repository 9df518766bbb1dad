#include "ui/ChildComponents.h"

namespace Ostra {

Ref<Object> childNamed(const Object& whole, std::string_view name) {
  const Object* found = nullptr;
  int count = 0;
  whole.walk([&](const Object& object) {
    if (object.name == name) found = &object, ++count;
    return count < 2;
  });
  return count == 1 ? const_cast<Object*>(found) : nullptr;
}

}  // namespace Ostra
