#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class IHotScriptMilestoneData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<std::string> MilestoneLevel{this, "MilestoneLevel"};  // a whole number
};

}  // namespace Ostra
