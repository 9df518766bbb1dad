#pragma once

#include <string>
#include <vector>

#include "objects/Component.h"

namespace Ostra {

// The building that shows the player's artifact: on which pedestal it stands, and what surrounds it.
class ShenQiBuildingScript : public Component {
public:
  std::vector<Ref<Object>> Dizuos;  // the pedestals, each named after the model that it is
  Ref<Object> texiaoguadian;        // effects hang on it

  void SetData(const std::string& shenqiListID, int32_t effectLayer);  // -1: the effect keeps its own layer
  void Hide();

private:
  void showPedestal(const std::string& name);

  std::string lastID_, lastEffectName_;
  Ref<Object> lastPedestal_, lastEffect_;
};

}  // namespace Ostra
