#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "units/MeshCombiner.h"

namespace Ostra {

// Draws the bodies of soldiers with the same model together. UnitShadowBakerManager draws the shadows of soldiers
// together, whatever their models.
class UnitPolyfoldManager : public MeshCombiner<UnitPolyfoldManager> {};
class UnitShadowBakerManager : public MeshCombiner<UnitShadowBakerManager> {};

// Draws soldiers of the same model together.
class UnitCombineManager : public Singleton<UnitCombineManager> {
public:
  struct NeedCombine {
    std::string Model;
    std::vector<int64_t> GuidList;
    std::vector<Ref<Object>> GoList;  // the objects of the soldiers, in the order of GuidList
  };

  // Returns whether the soldier is drawn together with others.
  bool IsBaked(int64_t guid) const { return gameObjectsDic_.contains(guid); }
  // Draws the bodies of these soldiers together, but not their shadows. For many soldiers, this takes several frames.
  Routine CombineUnit(std::vector<NeedCombine> needCombines);
  // Draws one more soldier and its shadow together with the others.
  void CombineUnit(int64_t guid, const std::string& model, Ref<Object> worker,
      const Callback<int64_t, std::string>& onCombineFinished);
  void Remove(int64_t guid, const std::string& model);  // from now on, the soldier is drawn separately
  void Clear() { gameObjectsDic_.clear(); }

private:
  std::unordered_map<int64_t, Ref<Object>> gameObjectsDic_;
};

}  // namespace Ostra
