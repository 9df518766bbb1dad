local Offer = require "Offer"

-- What can be built in the city, by kind.
local Panel_Shop = class("HotScript.GameModule.Shop.UI.Panel_Shop.Panel_ShopScript", Offer)
local Categories = {"Resource", "Function", "Defense"}

function Panel_Shop:Created() end

function Panel_Shop:Open()
  self.Text_Title.text = text("UI_Shop_00")
  self.Tabs_Kind.SelectItemChanged:add(function(_, kind) self:Show(kind) end)
  self.Tabs_Kind:SelectItem(0)
end

function Panel_Shop:Show(kind)
  local category = Categories[kind + 1]
  local goods = category and native.CityOffers.buildings(category) or native.CityOffers.decorations()
  self:Fill(self.List_Goods, goods, function(cell, offer)
    cell.Image_Icon.sprite = offer.icon
    cell.Text_Name.text = offer.name
    cell.Text_Count.text = text("UI_Shop_02", offer.built, offer.most)
    cell.Text_Missing.text = offer.missing
    cell.Text_Build.text = text("UI_Shop_00")
    cell.Button_Build:SetButtonEnable(offer.missing == "")
    if not cell.offer then cell.Button_Build.onEnableClick:add(function() self:Build(cell.offer.tid, cell.isDecoration) end) end
    cell.offer, cell.isDecoration = offer, category == nil
    self.ShowCosts(cell, offer.costs)
  end)
end

function Panel_Shop:Build(tid, isDecoration)
  self:CloseThis()
  native.CityOffers.place(tid, isDecoration)
end
