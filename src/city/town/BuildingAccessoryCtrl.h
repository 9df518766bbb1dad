#pragma once

#include <string>
#include <vector>

#include "objects/Component.h"
#include "values/OrderedMap.h"

namespace Ostra {

// What is added to the looks of a building: the sign that it can be upgraded, an effect for each of its buffs, and
// effects that pass.
class BuildingAccessoryCtrl : public Component {
public:
  Ref<Object> LevelUpSign;
  Ref<Object> EffectPos;  // effects hang on it
  vec3 levelupSignScale{1};

  void SetLevelupState(bool state, vec2 posInfo);             // posInfo: the building's footprint
  void PlayEffect(const std::string& name);                   // once
  void RefreshBuffList(const std::vector<std::string>& ids);  // shows these, and ends all others

private:
  OrderedMap<std::string, Ref<Object>> buffEffectList_;
};

}  // namespace Ostra
