#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class IHotScriptGiftData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<bool(int32_t)> HasData{this, "HasData"};  // 1: the gift of the first purchase
};

}  // namespace Ostra
