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
  self:FollowDays("Restock")
end

function Panel_SpecialShop:Refresh(param)
  self.isHonor = param.ShopType == Honor
  self.Text_Title.text = text(self.isHonor and "rongyushangdian" or "shenmishangdian")
  self.Text_OK.text = text("UI_Market_Others")
  self.Group_Others:setActive(not self.isHonor)
  self.today = {} -- the goods of the day arrive later
  self:Show()
  self:Restock()
end

function Panel_SpecialShop:Show()
  local shop, price = native.ShopViewModel, native.DisplayItems.costs("req_rarities")
  self.ShowCosts(native.Screens.Parts(self.Group_Others), price)
  self.Button_OK:SetButtonEnable(not self.isUnseen and price[1].isEnough)
  local goods = self.isHonor and shop.goods("Honor") or shop.rarities(self.today)
  if self.isHonor then self:FitTo(self.List_Offers, #goods, false) end
  self:ShowOffers(self.List_Offers, goods, text("UI_Market_Buy"), function(offer)
    if self.isHonor then return shop.buy(offer.tid, function() end) end
    shop.buyRarity(offer.tid, function()
      native.RandomTaskData.OnPanel_SpecialShopScript_TaskProcess()
      self:Restock()
    end)
  end)
end

-- Asks for the goods of the day. `areOthers`: true if the player pays for other goods.
function Panel_SpecialShop:Restock(areOthers)
  if self.isHonor then return end
  native.ShopViewModel.askRarities(areOthers == true, function(today)
    self.today = today
    if areOthers then self:ShowDrawn() else self:Show() end
  end)
end

function Panel_SpecialShop:Take() self:Restock(true) end
