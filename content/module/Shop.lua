local Offer = require "Offer"

-- What can be built in the city, by kind, and heroes who defend it.
local Panel_Shop = class("HotScript.GameModule.Shop.UI.Panel_Shop.Panel_ShopScript", Offer)
local Categories = {"Resource", "Function", "Defense"}
local Heroes = 3  -- the place of their tab

function Panel_Shop:Created() end

-- With an altar it is about who relieves the hero there.
function Panel_Shop:Refresh(_, kind, altar)
  self.kind, self.relieved = kind or 0, altar and altar.AssociateHeroKey or 0
end

function Panel_Shop:Open()
  self.Text_Title.text = text("UI_Shop_00")
  self.Tabs_Kind.SelectItemChanged:add(function(_, kind) self:Show(kind) end)
  self.Tabs_Kind:SelectItem(self.kind)
end

function Panel_Shop:Show(kind)
  if kind == Heroes then return self:ShowHeroes() end
  local category = Categories[kind + 1]
  local goods = category and native.CityOffers.buildings(category) or native.CityOffers.decorations()
  self:Fill(self.List_Goods, goods, function(cell, offer)
    cell.Image_Icon.sprite = offer.icon
    cell.Text_Name.text = offer.name
    cell.Text_Count.text = text("UI_Shop_02", offer.built, offer.most)
    cell.Text_Missing.text = offer.missing
    cell.Text_Build.text = text("UI_Shop_00")
    cell.Button_Build:SetButtonEnable(offer.missing == "")
    self.onTap(cell, cell.Button_Build, function() self:Build(offer.tid, category == nil) end)
    self.ShowCosts(cell, offer.costs)
  end)
end

function Panel_Shop:ShowHeroes()
  self:Fill(self.List_Goods, native.DefenderOffers.heroes(self.relieved), function(cell, offer)
    cell.Image_Icon.sprite = offer.icon
    cell.Text_Name.text = offer.name
    cell.Text_Count.text = "Lv" .. offer.level
    cell.Text_Missing.text = offer.missing
    cell.Text_Build.text = text("UI_Defender_Place")
    cell.Button_Build:SetButtonEnable(offer.missing == "")
    self.onTap(cell, cell.Button_Build, function()
      self:CloseThis()
      native.DefenderOffers.place(offer.tid, self.relieved)
    end)
    self.ShowCosts(cell, offer.costs)
  end)
end

function Panel_Shop:Build(tid, isDecoration)
  self:CloseThis()
  native.CityOffers.place(tid, isDecoration)
end
