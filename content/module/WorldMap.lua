local Offer = require "Offer"

-- Battles against the computer, in a list. What comes next stands first; what was passed can be fought again.
local Stages = class("HotScript.GameModule.WorldMap.UI.Stages", Offer)

function Stages:Created() end

function Stages:Show(mode)
  local offers, stages, passed = native.StageOffers, {}, {}
  for _, stage in ipairs(offers.of(mode)) do
    local hasPrize = offers.hasPrize(stage.tid)
    local to = offers.hasPassed(stage.tid) and not hasPrize and passed or stages
    to[#to + 1] = {
      offer = stage, word = text(hasPrize and "UI_WorldMap_Take" or "UI_MainView_Attack"), opens = hasPrize,
      take = function()
        if hasPrize then
          offers.takePrize(stage.tid)
          require("RedHint").LookAgain()
        elseif offers.fight(mode, stage.tid) then
          return
        end
        self:Show(mode)  -- he is still here
      end,
    }
  end
  table.move(passed, 1, #passed, #stages + 1, stages)
  self.stages = stages
  self:ShowRows(self.List_Offers, stages)
end

-- The campaign, the tower, and what is on for a while.
local Panel_WorldMap = class("HotScript.GameModule.WorldMap.UI.Panel_WorldMap", Stages)
local Mode = native.BattleModeType
local Modes = {
  Mode.WorldMapStagePve, Mode.ZivozideThreeArmyPve, Mode.MissionEventStagePve, Mode.EventStagePev, Mode.PlunderMonster,
}

function Panel_WorldMap:Refresh(param) self.mission = param and param.MoveToMissionListID end

function Panel_WorldMap:Open()
  self.Text_Title.text = text("UI_WorldMap_Title")
  self.Text_Own.text = text("UI_WorldMap_Own", native.StageOffers.ownStrength())
  self.Text_Chest.text = native.StageOffers.chest()
  self.Text_Expedition.text = text("UI_WorldMap_Expedition")
  self.Button_Expedition.onEnableClick:add(function() native.Screens.Show("Dialog_Expedition") end)
  self.Tabs_Mode.SelectItemChanged:add(function(_, i)
    self.page = Modes[i + 1]
    self:Show(self.page)
  end)
  self.Tabs_Mode:SelectItem(0)
  self:MoveTo(self.mission)
  for button, mode in pairs{Arena = Mode.Arena, Drill = Mode.Preforming} do
    self["Text_" .. button].text = text("UI_" .. button .. "_Title")
    self["Button_" .. button].onEnableClick:add(function() native.PlayerScene.ChangeToBattleScene(mode) end)
  end
end

-- Whoever comes back to a mission sees its next stage.
function Panel_WorldMap:MoveTo(mission)
  for place, stage in ipairs(self.stages) do
    if native.Tables.Get("Stage", stage.offer.tid).Mission == mission then
      return self.List_Offers:InitScrollView(place - 1, true)
    end
  end
end

-- Camps outside the city, and what was found there today.
local Dialog_ExplorerUI = class("HotScript.GameModule.Explorer.UI.Dialog_ExplorerUI", Stages)

function Dialog_ExplorerUI:Open()
  self.Text_Title.text = text("UI_Explorer_Title")
  self:Show(Mode.PlunderMonster)
end

-- Five walled cities in a row, each day others.
local Dialog_Expedition = class("HotScript.GameModule.Expedition.UI.Dialog_Expedition", Stages)

function Dialog_Expedition:Open()
  self.Text_Title.text = text("UI_WorldMap_Expedition")
  self:ShowOffers(self.List_Offers, native.StageOffers.expedition(), text("UI_MainView_Attack"), function()
    native.Outings.expedition()
  end)
end

-- Who stands in the way of a building: its row names a level that must be won first.
local Dialog_BuildingBattle = class("HotScript.GameModule.Building.UI.Dialog_BuildingBattle", Offer)

function Dialog_BuildingBattle:Refresh(building)
  local row = native.Tables.Get("buildings", building)
  for _, level in ipairs(native.StageOffers.of(Mode.PVE)) do
    if level.tid == row.UnlockLevelID then self.level = level end
  end
  self.Text_Title.text = self.level.name
  self.Image_Icon.sprite = self.level.icon
  self.Text_Level.text = self.level.info
  self.Text_Context.text = text("UI_BuildingBattle", text(row.NameTextID), native.StageOffers.ownStrength())
  self.Text_OK.text = text("UI_MainView_Attack")
  self.ShowCosts(self, self.level.costs)
  self:ShowState(self.level.missing)
end

function Dialog_BuildingBattle:Take()
  self.Button_OK:SetButtonEnable(not native.StageOffers.fight(Mode.PVE, self.level.tid))
end
