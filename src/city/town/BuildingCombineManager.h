#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "units/MeshHolder.h"

namespace Ostra {

// In the scene: the bodies of buildings by their model, and what lies below them by its material.
class BuildingPolyfoldManager : public MeshHolder<BuildingPolyfoldManager> {};
class BuildingShadowBakerManager : public MeshHolder<BuildingShadowBakerManager> {};

// At the root of a building's model: what of it is drawn together with others of its kind.
class BuildModelInfoScript : public Component {
public:
  std::vector<Ref<MeshRenderer>> Bodys;
  Ref<MeshRenderer> YinYing, DiZuo;  // its shadow on the ground, and its base

  void ClearInfo();
};

// Draws the buildings that came with a map together. Who comes later, or changes, draws himself.
class BuildingCombineManager : public Singleton<BuildingCombineManager> {
public:
  struct NeedCombine {
    std::string Model;
    std::vector<int64_t> GuidList;
    std::vector<Ref<Object>> BuildGoList;  // one for each id
  };

  bool IsBaked(int64_t guid) const { return gameObjectsDic_.contains(guid); }
  Routine CombineBuildings(std::vector<NeedCombine> needCombines, Callback<> onCombineFinished);
  void CombineBuilding(int64_t guid, const std::string& model, Ref<Object> worker, bool isCombineBody,
      const Callback<int64_t, std::string>& onCombineFinished);
  void RemoveBuilding(int64_t guid, const std::string& model);  // it draws itself again
  void Clear() { gameObjectsDic_.clear(); }

private:
  bool add(int64_t guid, const std::string& model, Ref<Object> building, bool isCombineBody);

  std::unordered_map<int64_t, Ref<Object>> gameObjectsDic_;
};

// What a script may ask for: everything in the scene draws itself again.
class PolyfoldManager : public Singleton<PolyfoldManager> {
public:
  void ClearPolyfoldData();
};

}  // namespace Ostra
