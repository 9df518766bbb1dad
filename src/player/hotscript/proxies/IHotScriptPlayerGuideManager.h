#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptPlayerGuideManager : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectEvent<std::string> OnPlayerGuideFinished{this, "OnPlayerGuideFinished"};
  ScriptObjectProperty<bool> IsRunGuide{this, "IsRunGuide"};
  ScriptObjectMethod<void(std::vector<std::string>, std::string)> InitPlayerGuide{this, "InitPlayerGuide"};
  ScriptObjectMethod<bool(std::string)> IsFinishedPlayerGuide{this, "IsFinishedPlayerGuide"};
  ScriptObjectMethod<void(std::string)> AddGuideByID{this, "AddGuideByID"};
  ScriptObjectMethod<void()> SkipAll{this, "SkipAll"};
  ScriptObjectMethod<void()> Dispose{this, "Dispose"};
  ScriptObjectMethod<void(std::string)> StartGuide{this, "StartGuide"};
};

}  // namespace Ostra
