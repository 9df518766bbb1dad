#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "units/MeshHolder.h"

namespace Ostra {

// In the scene: the bodies of soldiers by their model, and all their shadows.
class UnitPolyfoldManager : public MeshHolder<UnitPolyfoldManager> {};
class UnitShadowBakerManager : public MeshHolder<UnitShadowBakerManager> {};

// Draws soldiers of one kind together. A battle hands over those that it keeps ready.
class UnitCombineManager : public Singleton<UnitCombineManager> {
public:
  struct NeedCombine {
    std::string Model;
    std::vector<int64_t> GuidList;
    std::vector<Ref<Object>> GoList;  // one for each id
  };

  bool IsBaked(int64_t guid) const { return gameObjectsDic_.contains(guid); }
  Routine CombineUnit(std::vector<NeedCombine> needCombines);  // their bodies, a part of a frame at a time
  void CombineUnit(int64_t guid, const std::string& model, Ref<Object> worker,
      const Callback<int64_t, std::string>& onCombineFinished);  // with his shadow
  void Remove(int64_t guid, const std::string& model);           // he draws himself again
  void Clear() { gameObjectsDic_.clear(); }

private:
  std::unordered_map<int64_t, Ref<Object>> gameObjectsDic_;
};

}  // namespace Ostra
