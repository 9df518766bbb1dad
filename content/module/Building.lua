local Offer = require "Offer"

-- The base class of screens with a building and its stats. Their templates use Widgets/Building. The window is as high
-- as its content.
local Building = class("HotScript.GameModule.Building.UI.Building", Offer)
local Head, More, Costs, Foot = 292, 116, 68, 68
Building.Head = Head

function Building:ShowFacts(building, withNext)
  self:Fill(self.List_Facts, native.BuildingFact.of(building), function(cell, fact)
    cell.Text_Name.text = fact.name
    local gain = withNext and fact.next ~= "" and "  →  <color=#87FF7E>" .. fact.next .. "</color>" or ""
    cell.Text_Value.text = fact.now .. gain
  end)
end

function Building:ShowMore(more)
  self.Group_More:setActive(#more > 0)
  self.Text_More.text = text("UI_BuildingUpgrade_More")
  self:Fill(self.List_More, more, function(cell, building)
    cell.Image_Icon.sprite = building.icon
    cell.Text_Name.text = building.name
    cell.Text_Value.text = building.now
  end)
end

-- Shows the stats of a building's next level, and upgrades the building.
local Dialog_BuildingUpgrade = class("HotScript.GameModule.Building.UI.Dialog_BuildingUpgrade", Building)

function Dialog_BuildingUpgrade:Refresh() self:Show() end

function Dialog_BuildingUpgrade:Show()
  local building = self.param
  self.Text_Title.text = text("UI_BuildingUpgrade_Title", building.Name)
  local offer, more = native.CityViewModel.upgrade(building), native.BuildingFact.unlocked(building)
  local isLast = offer.tid == ""
  self.Text_OK.text = text("UI_BuildingUpgrade_00")
  self.Text_Level.text = isLast and "Lv" .. building.level or text("UI_BuildingUpgrade_01", building.level, building.level + 1)
  self.Text_Context.text = isLast and text("UI_BuildingUpgrade_03") or offer.info
  self.Text_Time.text = offer.time ~= "" and text("UI_BuildingUpgrade_02", offer.time) or ""
  self.Image_Icon.sprite = isLast and native.CityViewModel.details(building).icon or offer.icon
  self:ShowFacts(building, true)
  self:ShowMore(more)
  self:FitHeight(isLast and Head or Head + Costs + Foot + (#more > 0 and More or 0))
  self.ShowCosts(self, offer.costs)
  self:ShowState(offer.missing)
  self.Button_OK:object():setActive(not isLast and building.is_Creating == 0)
end

-- Returns true if the player has bought a speed-up for a mine or a farm that is still running.
local function isSpedUp(building)
  for _, kind in ipairs {"Gold_speedup", "Elixir_speedup"} do
    local speedUp = building:GetBuffDataByType(kind)
    if speedUp and speedUp:IsStillWork() then return true end
  end
  return false
end

-- A building produces nothing during its upgrade, but the time of its speed-up goes on.
function Dialog_BuildingUpgrade:Take()
  local building = self.param
  self:CloseThis()
  if not isSpedUp(building) then return native.CityViewModel.startUpgrade(building) end
  native.Screens.Confirm(text("UI_BuildingUpgrade_Title", building.Name), text("UI_BuildingUpgrade_SpedUp"), function(yes)
    if yes then native.CityViewModel.startUpgrade(building) end
  end)
end

-- Describes a building and its stats. The player can also cancel its construction or its upgrade here.
local Dialog_BuildingInfoUI = class("HotScript.GameModule.Building.UI.Dialog_BuildingInfoUI", Building)

function Dialog_BuildingInfoUI:Refresh(building)
  local isAtWork, look = building.is_Creating > 0, native.CityViewModel.details(building)
  self.Text_Title.text = building.Name
  self.Text_OK.text = text("UI_BuildingInfo_00")
  self.Text_Level.text = "Lv" .. building.level
  self.Image_Icon.sprite = look.icon
  self.Text_Context.text = look.info
  self.Text_Time.text = ""
  self:ShowFacts(building, false)
  self:ShowMore({})
  self:FitHeight(isAtWork and Head + Foot or Head)
  self.ShowCosts(self, {})
  self:ShowState("")
  self.Button_OK:object():setActive(isAtWork)
end

function Dialog_BuildingInfoUI:Take()
  local building = self.param
  self:CloseThis()
  native.CityViewModel.stopWork(building)
end

-- Lists the kinds of buildings into which a building can be converted.
local Dialog_BuildingTransform = class("HotScript.GameModule.Building.UI.Dialog_BuildingTransform", Offer)

function Dialog_BuildingTransform:Created() end

function Dialog_BuildingTransform:Refresh() self:Show() end

function Dialog_BuildingTransform:Show()
  local building = self.param
  self.Text_Title.text = text("UI_Reform_Title", building.Name)
  local reforms = native.CityViewModel.reforms(building)
  self:FitHeight(94 + 104 * #reforms)
  self:ShowOffers(self.List_Offers, reforms, text("gaizao"), function(offer)
    self:CloseThis()
    native.CityViewModel.reform(building, tonumber(offer.tid))
  end)
end

-- The repair of a broken gate, with the remaining time and the price for finishing the repair at once.
local Dialog_GateRepair = class("HotScript.GameModule.GateRepair.UI.Dialog_GateRepair", Offer)

function Dialog_GateRepair:Refresh(param)
  self.Text_Title.text = text("jiasuxiufu")
  self.Text_OK.text = text("UI_GateRepair_Finish")
  self.Text_Context.text = text("UI_GateRepair_Info")
  self.Image_Icon.sprite = native.CityViewModel.details(param.BuildData).icon
  self.adaptor:start(function()
    while self.param == param do
      local repair = native.CityViewModel.repair(param.BuildData)
      if repair.left == 0 then return self:CloseThis() end
      self.Text_Level.text = text("UI_GateRepair_Left", repair.time)
      self.ShowCosts(self, repair.costs)
      self:ShowState(repair.missing)
      coroutine.yield(1)
    end
  end)
end

function Dialog_GateRepair:Take()
  local gate = self.param.BuildData
  self:CloseThis()
  native.CityViewModel.finishRepair(gate)
end

return Building
