#pragma once

#include <span>
#include <string>

#include "core/Singletons.h"
#include "drawing/MeshBatcher.h"
#include "values/OrderedMap.h"

namespace Ostra {

// Draws groups of meshes together, for example the bodies of all soldiers with the same model. Each group has a key.
template <class T>
class MeshCombiner : public SingleTon<T> {
public:
  using Renderers = std::span<const Ref<MeshRenderer>>;

  void Add(const std::string& key, Renderers needAdd) {
    Ref<MeshBatcher>& batcher = batchers_[key];
    if (!batcher) batcher = makeObject("Polyfold" + key, &this->object())->template add<MeshBatcher>();
    for (const Ref<MeshRenderer>& each : needAdd)
      if (each) batcher->add(each);
  }
  void Remove(const std::string& key, Renderers needDel) {
    const Ref<MeshBatcher>* const batcher = batchers_.find(key);
    for (const Ref<MeshRenderer>& each : needDel)
      if (batcher && *batcher) (*batcher)->remove(each);
  }
  // Ends the combined drawing of all meshes that were added. Meshes that are added later are drawn together again.
  void ClearMeshs() {
    for (const auto& [key, batcher] : batchers_)
      if (batcher) batcher->clear();
  }

private:
  OrderedMap<std::string, Ref<MeshBatcher>> batchers_;
};

}  // namespace Ostra
