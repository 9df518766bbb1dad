local Offer = require "Offer"
local guide = require "Guide".Instance

-- The shop for buildings, decorations, and heroes that defend the city.
local Panel_Shop = class("HotScript.GameModule.Shop.UI.Panel_Shop.Panel_ShopScript", Offer)
local Categories = {"Resource", "Function", "Defense"}
local Heroes = 3  -- index of the tab with the heroes
local ForArena = 2 -- a value of Refresh's second parameter: only offers heroes for the arena's lineup

-- A red dot marks the categories in which a higher town hall has unlocked buildings, until the player opens their page.
-- The client marks them with these numbers.
local Numbers = {Resource = 0, Defense = 1, Function = 2}
local function badges() return native["GameData::NewStatusData"].Instance() end
local Unlocked = native["GameData::NewStatusType"].BuildUnlockType
local function hasNew(category) return badges():GetNewStatus(Unlocked, Numbers[category]) end
local function forgetNew(category)
  if not category or not hasNew(category) then return end
  badges():SetNewStatus(Unlocked, Numbers[category], false)
  require("RedHint").LookAgain()
end

-- Returns the offers of a page of the city's shop.
local function offersOf(page)
  if page == Heroes then return native.DefenderViewModel.heroes(0) end
  local category = Categories[page + 1]
  return category and native.CityViewModel.buildings(category) or native.CityViewModel.decorations()
end

-- The shop is closed while the player places a building. If the offer is still available afterwards, the shop opens
-- again on the same page, at this offer. After a hero was placed, it opens at the next hero.
local ClosedShop = class("HotScript.GameModule.Shop.UI.Panel_Shop.TempPanelShop")
ClosedShop.Instance = ClosedShop()
local closed = ClosedShop.Instance

-- Despite its name, returns true if the shop was closed to place a building. The arena and the editors have new
-- buildings, too, but they don't come from the shop.
function ClosedShop:IsPanelShopNull() return self.page ~= nil and native.PlayerScene.Instance() ~= nil end

-- The client calls it when the player has placed the building, and can place another one. `isActive` is always true.
function ClosedShop:SetPanelShopActive(isActive)
  if not self.page or self.page == Heroes then return self:Reopen() end
  -- The shop must not offer more than the player can pay after this purchase. So it waits until the server has answered.
  local answer = Categories[self.page + 1] and "C2S_Building_Create" or "C2S_Building_Decos"
  local function reopen()
    native.Messages.StopListening(answer, reopen)
    self:Reopen()
  end
  native.Messages.Listen(answer, reopen)
end

-- Opens the shop again after the player has cancelled the placement.
local function reopenAfterCancel() closed:Reopen() end
function ClosedShop:FollowCancel()
  local menu = native.Screens.Get("Panel_BuildMessage")
  if not menu then return end
  local button = native.Screens.Parts(menu:object()).Button_Cancel
  button.onEnableClick:remove(reopenAfterCancel)
  button.onEnableClick:add(reopenAfterCancel)
end

-- Does nothing during the guide, because the shop would cover the city.
function ClosedShop:Reopen()
  local page, place = self.page, nil
  self.page = nil
  if not page or guide:get_IsRunGuide() then return end
  for i, offer in ipairs(offersOf(page)) do
    local isSame, isNextHero = offer.tid == self.taken, page == Heroes and not place
    if offer.missing == "" and (isSame or isNextHero) then place = i end
  end
  if place then native.Screens.Show("Panel_Shop", "", page, false, place) end
end

-- Closes the shop, and remembers the page and the chosen offer.
function Panel_Shop:Leave(taken)
  closed.page, closed.taken = self.page, taken.tid
  closed:FollowCancel()
  self:CloseThis()
  -- The player may still be placing another building. ClearPressInfo ends that.
  local builder = native.BuildingBuilder.Instance()
  if builder then builder:ClearPressInfo() end
end

-- Shows the attack range of the building that the player is placing.
local function showRange()
  local builder = native.BuildingBuilder.Instance()
  if builder and builder:GetSelectBuilding() then builder:ShowDefendRange(true, builder:GetSelectBuilding()) end
end

function Panel_Shop:Created() end

-- The parameter that other screens pass when they open the shop.
local Param = class("HotScript.GameModule.Shop.UI.Panel_Shop.Panel_ShopParam")
Param.Page, Param.ListID, Param.ContinueType = 0, "", 0

-- If `altar` isn't nil, the player chooses a hero that replaces the hero on this altar.
function Panel_Shop:Refresh(param, kind, altar, place)
  self.isForArena = param and param.Page == Heroes and kind == ForArena
  self.wanted = param and native.Tables.Find("buildings", param.ListID or "") or guide:Wanted()
  self.page, self.place = self.isForArena and Heroes or kind or param and param.Page or self:PageOfWanted(), place
  self.relieved = altar and altar.AssociateHeroKey or 0
end

function Panel_Shop:PageOfWanted()
  for i, category in ipairs(Categories) do
    if self.wanted and self.wanted.ShopCategory == category then return i - 1 end
  end
  return 0
end

function Panel_Shop:Open()
  native.PveData.Instance():IsOpenShop(false)
  local choice = self.isForArena and "UI_Arena_Choose" or self.relieved ~= 0 and "UI_Hero_Change" or nil
  self.Text_Title.text = text(choice or "UI_Shop_00")
  self.Tabs_Kind.SelectItemChanged:add(function(_, kind) self:Show(kind) end)
  if choice then self:HideTabs() end
  self.Tabs_Kind:SelectItem(self.page)
  if self.place then self.List_Offers:InitScrollView(self.place - 1, true) end
end

-- Hides the tabs if the player must choose a hero. The list gets their space.
function Panel_Shop:HideTabs()
  local list, tabs = self.List_Offers:object():component("RectTransform"), self.Tabs_Kind:object()
  local height = tabs:component("RectTransform").sizeDelta.y + 10
  list.sizeDelta = {x = list.sizeDelta.x, y = list.sizeDelta.y + height}
  list.anchoredPosition = {x = list.anchoredPosition.x, y = list.anchoredPosition.y + height / 2}
  tabs:setActive(false)
end

function Panel_Shop:Show(kind)
  self.page = kind
  self.Text_Empty.text = ""
  if kind == Heroes then return self:ShowHeroes() end
  forgetNew(Categories[kind + 1])
  local goods = offersOf(kind)
  for i, offer in ipairs(goods) do
    if self.wanted and offer.tid == self.wanted.TID then table.insert(goods, 1, table.remove(goods, i)) end
    local count = offer.most > 0 and text("UI_Shop_02", offer.held, offer.most) .. "　" or ""
    offer.time = count .. (offer.time ~= "" and text("UI_Shop_Time", offer.time) or "")
  end
  self:ShowOffers(self.List_Offers, goods, text("UI_Shop_00"), function(offer)
    self:Leave(offer)
    native.CityViewModel.place(offer.tid, Categories[kind + 1] == nil)
    showRange()
  end, function(offer)
    self:Leave(offer)
    self:PutBelowFinger(offer.tid)
  end)
end

-- Puts the building into the city, where it follows the finger until the player lifts it.
function Panel_Shop:PutBelowFinger(building)
  native.BuildingBuilder.Instance():CreateBuildingExt(building, native.PlayerInfo.Instance():MaxInstanceId() + 1, 0)
  showRange()
end

function Panel_Shop:ShowPrices() self:Show(self.page) end

function Panel_Shop:ShowHeroes()
  local heroes = self.isForArena and native.ArenaViewModel.heroes() or native.DefenderViewModel.heroes(self.relieved)
  self.Text_Empty.text = #heroes == 0 and text("UI_Shop_NoHeroes") or ""
  for _, offer in ipairs(heroes) do offer.time = "Lv" .. offer.level end
  self:ShowOffers(self.List_Offers, heroes, text("UI_Defender_Place"), function(offer)
    if self.isForArena then
      self:CloseThis()
      return native.News.Tell("ArenaHeroCtrl.OnSelectBattleCard", {tonumber(offer.tid)})
    end
    if self.relieved == 0 then self:Leave(offer) else self:CloseThis() end
    native.DefenderViewModel.place(offer.tid, self.relieved)
  end)
end

return {hasNew = hasNew}
