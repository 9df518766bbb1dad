#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class IHotScriptServerMessageManager : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<void()> Init{this, "Init"};
};

}  // namespace Ostra
