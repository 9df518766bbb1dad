#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "units/MeshCombiner.h"

namespace Ostra {

// Draws buildings with the same model together. BuildingShadowBakerManager draws the shadows and bases of buildings
// together, by material.
class BuildingPolyfoldManager : public MeshCombiner<BuildingPolyfoldManager> {};
class BuildingShadowBakerManager : public MeshCombiner<BuildingShadowBakerManager> {};

// Lists the parts of a building's model that are drawn together with other buildings. The component is at the root of
// the model.
class BuildModelInfoScript : public Component {
public:
  std::vector<Ref<MeshRenderer>> Bodys;
  Ref<MeshRenderer> YinYing, DiZuo;  // YinYing: shadow on the ground; DiZuo: base

  void ClearInfo();
};

// Draws the buildings of a loaded map together. Buildings that are added or changed later are drawn separately.
class BuildingCombineManager : public Singleton<BuildingCombineManager> {
public:
  struct NeedCombine {
    std::string Model;
    std::vector<int64_t> GuidList;
    std::vector<Ref<Object>> BuildGoList;  // the objects of the buildings, in the order of GuidList
  };

  // Returns whether the building is drawn together with others. Also true for buildings without a BuildModelInfoScript,
  // which have no parts for this.
  bool IsBaked(int64_t guid) const { return gameObjectsDic_.contains(guid); }
  Routine CombineBuildings(std::vector<NeedCombine> needCombines, Callback<> onCombineFinished);
  void CombineBuilding(int64_t guid, const std::string& model, Ref<Object> worker, bool isCombineBody,
      const Callback<int64_t, std::string>& onCombineFinished);
  void RemoveBuilding(int64_t guid, const std::string& model);  // from now on, the building is drawn separately
  void Clear() { gameObjectsDic_.clear(); }

private:
  bool add(int64_t guid, const std::string& model, Ref<Object> building, bool isCombineBody);

  std::unordered_map<int64_t, Ref<Object>> gameObjectsDic_;
};

// Lets scripts end the combined drawing. The buildings and soldiers that are in the scene are then drawn separately.
class PolyfoldManager : public Singleton<PolyfoldManager> {
public:
  void ClearPolyfoldData();
};

}  // namespace Ostra
