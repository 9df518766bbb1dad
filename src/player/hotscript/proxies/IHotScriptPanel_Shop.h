#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptPanel_Shop : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotMethod<bool()> IsPanelShopNull{this, "IsPanelShopNull"};
  HotMethod<void(bool)> SetPanelShopActive{this, "SetPanelShopActive"};
  HotMethod<void()> InitHeroList{this, "InitHeroList"};
  HotMethod<void()> InitDecorateList{this, "InitDecorateList"};
  HotMethod<void(std::string)> InitBuildingList{this, "InitBuildingList"};
  HotProperty<Ref<Object>> Content_Item{this, "Content_Item"};  // the parent of the list's items
};

}  // namespace Ostra
