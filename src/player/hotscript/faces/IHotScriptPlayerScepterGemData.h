#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class IHotScriptPlayerScepterGemData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<void(std::string, int32_t)> AddModel{this, "AddModel"};
  HotMethod<void(std::string, int32_t)> RemoveModel{this, "RemoveModel"};
};

}  // namespace Ostra
