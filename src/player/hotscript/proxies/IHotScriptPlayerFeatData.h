#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

struct Feat_levelTableItem;

class IHotScriptPlayerFeatData : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotMethod<bool(std::shared_ptr<Feat_levelTableItem>)> IsAllReady{this, "IsAllReady"};  // for the next official rank
};

}  // namespace Ostra
