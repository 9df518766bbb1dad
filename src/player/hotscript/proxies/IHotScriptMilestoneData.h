#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptMilestoneData : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectProperty<std::string> MilestoneLevel{this, "MilestoneLevel"};  // a whole number as text
};

}  // namespace Ostra
