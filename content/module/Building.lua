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
