#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class IHotScriptPlayerArmorData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<void(int64_t)> RemoveArmorModel{this, "RemoveArmorModel"};
  HotMethod<void(int64_t, std::string, int32_t, int32_t, int32_t, int32_t)> AddArmorModel{this, "AddArmorModel"};
};

}  // namespace Ostra
