#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class IHotScriptNoticeData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<bool> IsInit{this, "IsInit"};
  HotMethod<void(std::string)> LoadNoticeList{this, "LoadNoticeList"};  // the answer of the notice service
};

}  // namespace Ostra
