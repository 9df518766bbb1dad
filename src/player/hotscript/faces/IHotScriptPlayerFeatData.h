#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

struct Feat_levelTableItem;

class IHotScriptPlayerFeatData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<bool(std::shared_ptr<Feat_levelTableItem>)> IsAllReady{this, "IsAllReady"};  // for the next level
};

}  // namespace Ostra
