#pragma once

#include <algorithm>
#include <vector>

#include "objects/Component.h"
#include "world/Global.h"

namespace Ostra {

// For components that are asked for in every frame, wherever they are: those that run are known without a search.
//
//   class Camera : public InstanceList<Camera> { ... for (const Ref<Camera>& camera : running()) ...
template <class T>
class InstanceList : public Component {
public:
  void onEnabled() override { list().push_back(static_cast<T*>(this)); }
  void onDisabled() override {
    std::erase_if(list(), [&](const Ref<T>& each) { return each.id() == id(); });
  }

protected:
  // In the order in which they were switched on. What ends in this frame may still be there, as none.
  static const std::vector<Ref<T>>& running() { return list(); }

private:
  static std::vector<Ref<T>>& list() { return service<std::vector<Ref<T>>>(); }
};

}  // namespace Ostra
