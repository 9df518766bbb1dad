#pragma once

#include <string>
#include <vector>

#include "objects/Component.h"
#include "values/OrderedMap.h"

namespace Ostra {

// Shows the upgrade sign of a building, and the effects of its buffs.
class BuildingAccessoryCtrl : public Component {
public:
  Ref<Object> LevelUpSign;
  Ref<Object> EffectPos;  // parent of the effects
  vec3 levelupSignScale{1};

  void SetLevelupState(bool state, vec2 posInfo);             // posInfo: size of the building's footprint
  void PlayEffect(const std::string& name);                   // plays the effect once
  void RefreshBuffList(const std::vector<std::string>& ids);  // shows these effects and removes all others

private:
  OrderedMap<std::string, Ref<Object>> buffEffectList_;
};

}  // namespace Ostra
