local Offer = require "Offer"

-- What can be built in the city, by kind, and heroes who defend it.
local Panel_Shop = class("HotScript.GameModule.Shop.UI.Panel_Shop.Panel_ShopScript", Offer)
local Categories = {"Resource", "Function", "Defense"}
local Heroes = 3    -- the place of their tab
local ForArena = 2  -- they are chosen for a place there, and nothing can be built

function Panel_Shop:Created() end

-- With an altar it is about who relieves the hero there.
function Panel_Shop:Refresh(param, kind, altar)
  self.isForArena = param and param.Page == Heroes and kind == ForArena
  self.page, self.relieved = self.isForArena and Heroes or kind or 0, altar and altar.AssociateHeroKey or 0
end

function Panel_Shop:Open()
  self.Text_Title.text = text("UI_Shop_00")
  self.Tabs_Kind.SelectItemChanged:add(function(_, kind) self:Show(kind) end)
  self.Tabs_Kind:SelectItem(self.page)
  self.Tabs_Kind:object():setActive(not self.isForArena)
end

function Panel_Shop:Show(kind)
  self.page = kind
  self.Text_Empty.text = ""
  if kind == Heroes then return self:ShowHeroes() end
  local category = Categories[kind + 1]
  local goods = category and native.CityOffers.buildings(category) or native.CityOffers.decorations()
  for _, offer in ipairs(goods) do
    local count = offer.most > 0 and text("UI_Shop_02", offer.held, offer.most) .. "　" or ""
    offer.time = count .. (offer.time ~= "" and text("UI_Shop_Time", offer.time) or "")
  end
  self:ShowOffers(self.List_Offers, goods, text("UI_Shop_00"), function(offer)
    self:CloseThis()
    native.CityOffers.place(offer.tid, category == nil)
  end)
end

function Panel_Shop:ShowHeroes()
  local heroes = self.isForArena and native.ArenaOffers.heroes() or native.DefenderOffers.heroes(self.relieved)
  self.Text_Empty.text = #heroes == 0 and text("UI_Shop_NoHeroes") or ""
  for _, offer in ipairs(heroes) do offer.time = "Lv" .. offer.level end
  self:ShowOffers(self.List_Offers, heroes, text("UI_Defender_Place"), function(offer)
    self:CloseThis()
    if self.isForArena then return native.News.Tell("ArenaHeroCtrl.OnSelectBattleCard", {tonumber(offer.tid)}) end
    native.DefenderOffers.place(offer.tid, self.relieved)
  end)
end
