#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptPlayerGuideManager : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotEvent<std::string> OnPlayerGuideFinished{this, "OnPlayerGuideFinished"};
  HotProperty<bool> IsRunGuide{this, "IsRunGuide"};
  HotMethod<void(std::vector<std::string>, std::string)> InitPlayerGuide{this, "InitPlayerGuide"};
  HotMethod<bool(std::string)> IsFinishedPlayerGuide{this, "IsFinishedPlayerGuide"};
  HotMethod<void(std::string)> AddGuideByID{this, "AddGuideByID"};
  HotMethod<void()> SkipAll{this, "SkipAll"};
  HotMethod<void()> Dispose{this, "Dispose"};
  HotMethod<void(std::string)> StartGuide{this, "StartGuide"};
};

}  // namespace Ostra
