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
      offer = stage, word = text(hasPrize and "UI_WorldMap_Take" or "UI_WorldMap_Fight"), opens = hasPrize,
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

-- The campaign, the tower, and what is on for a while. All but the campaign come one by one, as rows of the table
-- Function_unlock say.
local Panel_WorldMap = class("HotScript.GameModule.WorldMap.UI.Panel_WorldMap", Stages)
local Mode, isOpen = native.BattleModeType, native.UnlockFunctionHelper.IsUnlock
local Tabs = {
  {mode = Mode.WorldMapStagePve}, {mode = Mode.ZivozideThreeArmyPve, opens = "Map_Tower"},
  {mode = Mode.MissionEventStagePve, opens = "Map_Events"}, {mode = Mode.EventStagePev, opens = "Map_Affairs"},
  {mode = Mode.PlunderMonster, opens = "Button_lueduo"},
}
local function enter(mode) return function() native.PlayerScene.ChangeToBattleScene(mode) end end
local Elsewhere = {
  Arena = enter(Mode.Arena), Drill = enter(Mode.Preforming),
  Expedition = function() native.Screens.Show("Dialog_Expedition") end,
}

-- Ways that have opened are news until the map is looked at.
local function newWays()
  local ways, known = {}, native["GameData::NewStatusData"].Instance()
  for _, row in ipairs(native.Tables.All("Function_unlock")) do
    local way = row.ListID
    if way:match("^Map_") and isOpen(way) and not known:GetNewStatus("KnownWay", way) then ways[#ways + 1] = way end
  end
  return ways
end
local function learnWays()
  for _, way in ipairs(newWays()) do native["GameData::NewStatusData"].Instance():SetNewStatus("KnownWay", way, true) end
  require("RedHint").LookAgain()
end

function Panel_WorldMap:Refresh(param) self.mission = param and param.MoveToMissionListID end

function Panel_WorldMap:Open()
  self.Text_Title.text = text("UI_WorldMap_Title")
  self.Text_Own.text = text("UI_WorldMap_Own", native.StageOffers.ownStrength())
  self.Text_Chest.text = native.StageOffers.chest()
  self:ShowWhatIsOpen()
  self.Tabs_Mode.SelectItemChanged:add(function(_, i)
    self.page = Tabs[i + 1].mode
    self:Show(self.page)
  end)
  self.Tabs_Mode:SelectItem(0)
  self:MoveTo(self.mission)
  learnWays()
end

function Panel_WorldMap:ShowWhatIsOpen()
  local tabs = 0
  for i, tab in ipairs(self.Tabs_Mode.TabBars:children()) do
    local isThere = not Tabs[i].opens or isOpen(Tabs[i].opens)
    tab:setActive(isThere)
    if isThere then tabs = tabs + 1 end
  end
  if tabs == 1 then self:HideTabs() end
  for name, go in pairs(Elsewhere) do
    local button = self["Button_" .. name]
    self["Text_" .. name].text = text("UI_" .. name .. "_Title")
    button:object():setActive(isOpen("Map_" .. name))
    button.onEnableClick:add(go)
  end
end

-- One tab is nothing to choose from: the list takes its place.
local TabsHeight = 50
function Panel_WorldMap:HideTabs()
  local list = self.List_Offers:object():component("RectTransform")
  local size, place = list.sizeDelta, list.anchoredPosition
  self.Tabs_Mode:object():setActive(false)
  list.sizeDelta = {x = size.x, y = size.y + TabsHeight}
  list.anchoredPosition = {x = place.x, y = place.y + TabsHeight / 2}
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
  self.Text_Title.text = text("UI_Expedition_Title")
  self:ShowOffers(self.List_Offers, native.StageOffers.expedition(), text("UI_WorldMap_Fight"), function()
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
  local strength, gains = self.level.info:match("^(.-)　(.*)$")
  self.Text_Level.text = strength .. "　" .. text("UI_WorldMap_Own", native.StageOffers.ownStrength())
  self.Text_Context.text = text("UI_BuildingBattle", text(row.NameTextID), gains)
  self.Text_OK.text = text("UI_WorldMap_Fight")
  self.ShowCosts(self, self.level.costs)
  self:ShowState(self.level.missing)
end

function Dialog_BuildingBattle:Take()
  self.Button_OK:SetButtonEnable(not native.StageOffers.fight(Mode.PVE, self.level.tid))
end

return {newWays = newWays}
