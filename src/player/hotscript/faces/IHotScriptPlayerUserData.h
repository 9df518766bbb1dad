#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class IHotScriptPlayerUserData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<int64_t> UserID{this, "UserID"};
  HotProperty<bool> IsBand{this, "IsBand"};
  HotMethod<void(std::string)> LoadFastRegResponse{this, "LoadFastRegResponse"};
};

}  // namespace Ostra
