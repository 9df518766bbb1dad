#pragma once

#include <algorithm>
#include <vector>

#include "objects/Component.h"
#include "world/Global.h"

namespace Ostra {

// Base of component classes that keep a list of their running instances. Code that needs these components every frame
// doesn't have to search the object tree.
//
//   class Camera : public ComponentWithInstanceList<Camera> { ... for (const Ref<Camera>& camera : running()) ...
template <class T>
class ComponentWithInstanceList : public Component {
public:
  void onEnabled() override { list().push_back(static_cast<T*>(this)); }
  void onDisabled() override {
    std::erase_if(list(), [&](const Ref<T>& each) { return each.id() == id(); });
  }

protected:
  // Returns the running components in the order in which they were enabled. Components that ended in this frame may
  // still be in the list, as null.
  static const std::vector<Ref<T>>& running() { return list(); }

private:
  static std::vector<Ref<T>>& list() { return service<std::vector<Ref<T>>>(); }
};

}  // namespace Ostra
