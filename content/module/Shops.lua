local Offer = require "Offer"

-- The shop that offers the same items every day.
local Panel_NormalShop = class("HotScript.GameModule.Shop.UI.Panel_NormalShop", Offer)

function Panel_NormalShop:Created() end

function Panel_NormalShop:Refresh() self:Show() end

function Panel_NormalShop:Show()
  self.Text_Title.text = text("shangdian")
  self:ShowOffers(self.List_Offers, native.ShopViewModel.goods("Item"), text("UI_Market_Buy"), function(offer)
    native.ShopViewModel.buy(offer.tid, function() self:Show() end)
  end)
end

-- The parameter with which the client opens these shops.
local Param = class("HotScript.GameModule.Shop.UI.Panel_NormalShop.Param")
Param.ShopType, Param.OpenStyle = 0, 0
function Param:GetShopType() return self.ShopType end

-- The shop that sells for coins of honour, and the shop that sells other goods each day.
local Panel_SpecialShop = class("HotScript.GameModule.Shop.UI.Panel_SpecialShop", Offer)
local Honor = native["HotScript::UI::Param::ShopType"].Honor

function Panel_SpecialShop:Created()
  Offer.Created(self)
  self:FollowDays("Show") -- the goods change each day
end

function Panel_SpecialShop:Refresh(param)
  self.isHonor = param.ShopType == Honor
  self.Text_Title.text = text(self.isHonor and "rongyushangdian" or "shenmishangdian")
  self.Text_OK.text = text("UI_Market_Others")
  self.Group_Others:setActive(not self.isHonor)
  self:ShowGoods({}) -- the goods of the day arrive later
  self:Show()
end

function Panel_SpecialShop:Show() self:Ask(false) end

function Panel_SpecialShop:Ask(areOthers)
  if self.isHonor then return self:ShowGoods(native.ShopViewModel.goods("Honor"), native.ShopViewModel.buy) end
  native.ShopViewModel.askRarities(areOthers, function(goods) self:ShowGoods(goods, native.ShopViewModel.buyRarity) end)
end

function Panel_SpecialShop:ShowGoods(goods, buy)
  local price = native.DisplayItems.costs("req_rarities")
  self.ShowCosts(native.Screens.Parts(self.Group_Others), price)
  self.Button_OK:SetButtonEnable(price[1].isEnough)
  if self.isHonor then self:FitTo(self.List_Offers, #goods, false) end
  self:ShowOffers(self.List_Offers, goods, text("UI_Market_Buy"), function(offer)
    buy(offer.tid, function() -- the goods are shown again after the payment
      if not self.isHonor then native.RandomTaskData.OnPanel_SpecialShopScript_TaskProcess() end
    end)
  end)
end

function Panel_SpecialShop:Take() self:Ask(true) end
