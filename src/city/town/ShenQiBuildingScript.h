#pragma once

#include <string>
#include <vector>

#include "objects/Component.h"

namespace Ostra {

// The building that shows the artefact of the city's owner on a pedestal, with an effect around it.
class ShenQiBuildingScript : public Component {
public:
  std::vector<Ref<Object>> Dizuos;  // pedestals, named after their models
  Ref<Object> lastShowShenqiDizuo;  // the visible pedestal; the others are far away
  Ref<Object> texiaoguadian;        // parent of the effects

  // `effectLayer` -1: the effect keeps its own layer.
  void SetData(const std::string& shenqiListID, int32_t effectLayer);
  void Hide();

private:
  void showPedestal(const std::string& name);

  std::string lastID_, lastEffectName_;
  Ref<Object> lastEffect_;
};

}  // namespace Ostra
