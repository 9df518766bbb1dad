local Offer = require "Offer"

-- The next level of a building.
local Dialog_BuildingUpgrade = class("HotScript.GameModule.Building.UI.Dialog_BuildingUpgrade", Offer)

function Dialog_BuildingUpgrade:Refresh(building)
  local offer = native.CityOffers.upgrade(building)
  local isLast = offer.tid == ""
  self.Text_Title.text = building.Name
  self.Text_OK.text = text("UI_BuildingUpgrade_00")
  self.Text_Level.text = text("UI_BuildingUpgrade_01", building.level, building.level + 1)
  if isLast then self.Text_Level.text = text("UI_BuildingUpgrade_03") end
  self.Text_Context.text = offer.time ~= "" and text("UI_BuildingUpgrade_02", offer.time) or ""
  self.Image_Icon.sprite = offer.icon
  self.ShowCosts(self, offer.costs)
  self:ShowState(offer.missing)
  self.Button_OK:object():setActive(not isLast and building.is_Creating == 0)
end

function Dialog_BuildingUpgrade:Take()
  local building = self.param
  self:CloseThis()
  native.CityOffers.startUpgrade(building)
end

-- What a building is and does. Work at it can be stopped here.
local Dialog_BuildingInfoUI = class("HotScript.GameModule.Building.UI.Dialog_BuildingInfoUI", Offer)

function Dialog_BuildingInfoUI:Refresh(building)
  local look = native.CityOffers.details(building)
  self.Text_Title.text = building.Name
  self.Text_OK.text = text("UI_BuildingInfo_00")
  self.Text_Level.text = "Lv" .. building.level
  self.Image_Icon.sprite = look.icon
  local lines = {look.info}
  if building.ResourcePerHour > 0 then
    lines[#lines + 1] = text("UI_BuildingInfo_02") .. "  " .. native.Texts.Number(building.ResourcePerHour)
    lines[#lines + 1] = text("UI_BuildingInfo_03") .. "  " .. native.Texts.Number(building.ResourceMax)
  end
  self.Text_Context.text = table.concat(lines, "\n")
  self.ShowCosts(self, {})
  self:ShowState("")
  self.Button_OK:object():setActive(building.is_Creating > 0)
end

function Dialog_BuildingInfoUI:Take()
  local building = self.param
  self:CloseThis()
  native.CityOffers.stopWork(building)
end

-- The others that a grown-up building can become.
local Dialog_BuildingTransform = class("HotScript.GameModule.Building.UI.Dialog_BuildingTransform", Offer)

function Dialog_BuildingTransform:Created() end

function Dialog_BuildingTransform:Refresh(building)
  self.Text_Title.text = text("UI_Reform_Title", building.Name)
  self:ShowOffers(self.List_Offers, native.CityOffers.reforms(building), text("gaizao"), function(offer)
    self:CloseThis()
    native.CityOffers.reform(building, tonumber(offer.tid))
  end)
end

-- A broken gate: how long it takes yet, and what it costs to have it whole at once.
local Dialog_GateRepair = class("HotScript.GameModule.GateRepair.UI.Dialog_GateRepair", Offer)

function Dialog_GateRepair:Refresh(param)
  self.Text_Title.text = text("jiasuxiufu")
  self.Text_OK.text = text("UI_GateRepair_Finish")
  self.Text_Context.text = text("UI_GateRepair_Info")
  self.Image_Icon.sprite = native.CityOffers.details(param.BuildData).icon
  self.adaptor:start(function()
    while self.param == param do
      local offer = native.CityOffers.repair(param.BuildData)
      if offer.level == 0 then return self:CloseThis() end
      self.Text_Level.text = text("UI_GateRepair_Left", offer.time)
      self.ShowCosts(self, offer.costs)
      self:ShowState(offer.missing)
      coroutine.yield(1)
    end
  end)
end

function Dialog_GateRepair:Take()
  local gate = self.param.BuildData
  self:CloseThis()
  native.CityOffers.finishRepair(gate)
end
