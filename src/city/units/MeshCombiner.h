#pragma once

#include <span>
#include <string>

#include "core/Singletons.h"
#include "drawing/MeshBaker.h"
#include "values/OrderedMap.h"

namespace Ostra {

// Draws groups of meshes together, for example the bodies of all soldiers with the same model. Each group has a key.
template <class T>
class MeshCombiner : public SingleTon<T> {
public:
  using Renderers = std::span<const Ref<MeshRenderer>>;

  void Add(const std::string& key, Renderers needAdd) {
    Ref<MeshBaker>& baker = bakers_[key];
    if (!baker) baker = makeObject("Polyfold" + key, &this->object())->template add<MeshBaker>();
    for (const Ref<MeshRenderer>& each : needAdd)
      if (each) baker->add(each);
  }
  void Remove(const std::string& key, Renderers needDel) {
    const Ref<MeshBaker>* const baker = bakers_.find(key);
    for (const Ref<MeshRenderer>& each : needDel)
      if (baker && *baker) (*baker)->remove(each);
  }
  // Ends the combined drawing: each mesh draws itself again. The objects that drew the groups stay for later use.
  void ClearMeshs() {
    for (const auto& [key, baker] : bakers_)
      if (baker) baker->clear();
  }

private:
  OrderedMap<std::string, Ref<MeshBaker>> bakers_;
};

}  // namespace Ostra
