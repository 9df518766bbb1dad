local Offer = require "Offer"

-- Where the player fights against the computer: the campaign, the tower, and what is on for a while.
local Panel_WorldMap = class("HotScript.GameModule.WorldMap.UI.Panel_WorldMap", Offer)
local Modes = {
  native.BattleModeType.WorldMapStagePve, native.BattleModeType.ZivozideThreeArmyPve,
  native.BattleModeType.MissionEventStagePve, native.BattleModeType.PlunderMonster,
}

function Panel_WorldMap:Created() end

function Panel_WorldMap:Open()
  self.Text_Title.text = text("UI_WorldMap_Title")
  self.Text_Own.text = text("UI_WorldMap_Own", native.StageOffers.ownStrength())
  self.Text_Expedition.text = text("UI_WorldMap_Expedition")
  self.Button_Expedition.onEnableClick:add(function() native.Outings.expedition() end)
  self.Tabs_Mode.SelectItemChanged:add(function(_, i) self:Show(Modes[i + 1]) end)
  self.Tabs_Mode:SelectItem(0)
end

-- What comes next stands first; what was passed can be fought again.
function Panel_WorldMap:Show(mode)
  local stages, passed = {}, {}
  for _, stage in ipairs(native.StageOffers.of(mode)) do
    local to = native.StageOffers.hasPassed(stage.tid) and passed or stages
    to[#to + 1] = stage
  end
  table.move(passed, 1, #passed, #stages + 1, stages)
  self:ShowOffers(self.List_Offers, stages, text("UI_MainView_Attack"), function(stage)
    native.StageOffers.fight(mode, stage.tid)
  end)
end
