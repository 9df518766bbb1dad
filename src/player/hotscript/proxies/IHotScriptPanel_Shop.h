#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptPanel_Shop : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectMethod<bool()> IsPanelShopNull{this, "IsPanelShopNull"};
  ScriptObjectMethod<void(bool)> SetPanelShopActive{this, "SetPanelShopActive"};
  ScriptObjectMethod<void()> InitHeroList{this, "InitHeroList"};
  ScriptObjectMethod<void()> InitDecorateList{this, "InitDecorateList"};
  ScriptObjectMethod<void(std::string)> InitBuildingList{this, "InitBuildingList"};
  ScriptObjectProperty<Ref<Object>> Content_Item{this, "Content_Item"};  // the parent of the list's items
};

}  // namespace Ostra
