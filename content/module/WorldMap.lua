local Offer = require "Offer"
local isOpen = native.UnlockFunctionHelper.IsUnlock

-- Returns the ids of the table's rows that are unlocked and that the player hasn't seen yet. `kind` is the kind of the
-- badges that mark seen rows.
local function unseen(kind, name, isUnlocked)
  local ids, known = {}, native["GameData::NewStatusData"].Instance()
  for _, row in ipairs(native.Tables.All(name)) do
    if isUnlocked(row) and not known:GetNewStatus(kind, row.ListID) then ids[#ids + 1] = row.ListID end
  end
  return ids
end
local function learn(kind, ids)
  for _, id in ipairs(ids) do native["GameData::NewStatusData"].Instance():SetNewStatus(kind, id, true) end
  require("RedHint").LookAgain()
end

-- A red dot marks newly unlocked kinds of battles until the player opens the map.
local function newWays()
  return unseen("KnownWay", "Function_unlock", function(row) return row.ListID:match("^Map_") and isOpen(row.ListID) end)
end

-- A red dot marks new camps until the player opens their list.
local function newCamps()
  local hall = isOpen "Button_lueduo" and native.PlayerInfo.Instance():MapRawData():GetTownHall()
  return unseen("KnownCamp", "PlunderStage", function(row) return hall and row.TownhallLevel <= hall.level end)
end

-- The base class of screens that list battles against the computer. Won stages are at the end of the list, unless their
-- reward is waiting.
local Stages = class("HotScript.GameModule.WorldMap.UI.Stages", Offer)

function Stages:Created() end

-- The kind of the list on the map in which the player started the last battle. When the map opens the next time, it
-- also opens this list. nil: it opens no list, for example after an attack on a camp.
local left

function Stages:Show(mode)
  local offers, stages, passed = native.StageViewModel, {}, {}
  for _, stage in ipairs(offers.of(mode)) do
    local hasPrize = offers.hasPrize(stage.tid)
    local to = offers.hasPassed(stage.tid) and not hasPrize and passed or stages
    to[#to + 1] = {
      offer = stage, word = text(hasPrize and "UI_WorldMap_Take" or "UI_WorldMap_Fight"), opens = hasPrize,
      take = function()
        if hasPrize then
          return offers.takePrize(stage.tid, function()
            require("RedHint").LookAgain()
            self:Show(mode)
          end)
        elseif offers.fight(mode, stage.tid) then
          local isOutside = mode == native.BattleModeType.PlunderMonster
          if isOutside then native.PveData.Instance():IsOpenExplorer(true) end -- after the return home
          left = self.page == mode and not isOutside and mode or nil
          return
        end
        self:Show(mode) -- the battle didn't start, so the list is shown again
      end,
    }
  end
  table.move(passed, 1, #passed, #stages + 1, stages)
  if mode == native.BattleModeType.PlunderMonster then learn("KnownCamp", newCamps()) end
  self.stages = stages
  self:ShowRows(self.List_Offers, stages)
end

-- The world map. The campaign follows a road from the player's city. The places beside the road open other kinds of
-- battles.
local Panel_WorldMap = class("HotScript.GameModule.WorldMap.UI.Panel_WorldMap", Stages)
local Mode = native.BattleModeType
local Campaign = Mode.WorldMapStagePve
local function enter(mode) return function() native.PlayerScene.ChangeToBattleScene(mode) end end

local function affairs() return native["GameData::EventData"].Instance() end
-- A red dot marks new military affairs until the player has opened their list.
local function hasNewAffair() return isOpen "Map_Affairs" and affairs():IsHasNewEvent() end
local function learnAffairs()
  for _, affair in ipairs(affairs().EventList) do affairs():CheckNewEvent(affair.startTime) end
  require("RedHint").LookAgain()
end

local Ways = {
  Home = {title = "UI_WorldMap_Home", go = function(map) map:CloseThis() end},
  Tower = {title = "UI_WorldMap_Tower", opens = "Map_Tower", mode = Mode.ZivozideThreeArmyPve},
  Events = {title = "UI_WorldMap_Events", opens = "Map_Events", mode = Mode.MissionEventStagePve},
  Affairs = {title = "UI_WorldMap_Affairs", opens = "Map_Affairs", mode = Mode.EventStagePev, look = learnAffairs},
  Camps = {title = "UI_WorldMap_Camps", opens = "Button_lueduo", mode = Mode.PlunderMonster},
  Arena = {title = "UI_Arena_Title", opens = "Map_Arena", go = enter(Mode.Arena)},
  Drill = {title = "UI_Drill_Title", opens = "Map_Drill", go = enter(Mode.Preforming)},
  Expedition = {
    title = "UI_Expedition_Title", opens = "Map_Expedition", go = function() native.Screens.Show("Dialog_Expedition") end,
  },
}

-- When a mission becomes visible for the first time, the clouds over it drift away.
function Panel_WorldMap:ShowClouds(number, isSeen, wasSeen)
  local clouds, known = "Clouds_" .. number, native["GameData::NewStatusData"].Instance()
  self.Land_World:SetShown(clouds, not isSeen or not wasSeen)
  if not isSeen or wasSeen then return end
  known:SetNewStatus("KnownLand", clouds, true)
  self.Land_World:DriftApart(clouds)
  native.SoundManager.Instance():PlaySound("SOUND_EFFECT_CLOUDS_PART")
  native.Screens.DriftAlert(text("mission_name_" .. number))
end

function Panel_WorldMap:Refresh(param) self.mission = param and param.MoveToMissionListID end

function Panel_WorldMap:Open()
  self.Text_Title.text = text("UI_WorldMap_Title")
  self:ShowOwn(Campaign)
  self.Text_Chest.text = native.StageViewModel.chest()
  self.card, self.list = native.Screens.Parts(self.Group_Stage), self.adaptor:object():child("Box")
  self.card.Button_Take.onEnableClick:add(function() self:Fight() end)
  self.Button_Back.onEnableClick:add(function()
    self.list:setActive(false)
    self.Group_Stage:setActive(self.isStageBelow)
    self:ShowOwn(Campaign)
  end)
  self.Land_World.OnLookedAround:add(function() self.Group_Stage:setActive(false) end)
  for name, way in pairs(Ways) do self:ShowWay(name, way) end
  self:ShowStages()
  if self.leftFrom then self.leftFrom() end
  learn("KnownWay", newWays())
end

-- Sets up the sign of a place on the map, and returns its parts.
function Panel_WorldMap:Sign(name, title, tap)
  local sign = native.Screens.Parts(self[name])
  sign.Text_Place.text = title
  local plate = sign.Image_Plate:object():component("RectTransform")
  plate.sizeDelta = {x = 28 + 17 * utf8.len(title), y = plate.sizeDelta.y}
  sign.Button_Place.onEnableClick:add(tap)
  return sign
end

-- Shows the combat power of the player's heroes that may fight in this kind of battle.
function Panel_WorldMap:ShowOwn(mode)
  self.Text_Own.text = text("UI_WorldMap_Own", native.StageViewModel.ownStrength(mode))
end

-- Sets up a place on the world map, such as the arena. Most places also have a button beside the map.
function Panel_WorldMap:ShowWay(name, way)
  local isThere, button = not way.opens or isOpen(way.opens), self["Button_" .. name]
  local function go()
    if way.go then return way.go(self) end
    self.Text_Kind.text, self.page = text(way.title), way.mode
    if not self.list:active() then self.isStageBelow = self.Group_Stage:active() end
    self.list:setActive(true)
    self.Group_Stage:setActive(false)
    self:Show(way.mode)
    self:ShowOwn(way.mode)
    if way.look then way.look() end
  end
  if way.mode and way.mode == left then self.leftFrom, left = go, nil end
  local sign = self:Sign("Way_" .. name, text(way.title), go)
  self["Way_" .. name]:setActive(isThere)
  sign.Group_Stars:setActive(false)
  sign.Text_Place.color = Colours.gold
  if not button then return end
  self["Text_" .. name].text = text(way.title)
  button:object():setActive(isThere)
  button.onEnableClick:add(go)
end

-- Returns the missions in which the player has won a stage, or may fight one. Updates can add stages to earlier missions,
-- so these needn't be complete.
local function openMissions(stages)
  local open, hasPassed = {}, native.StageViewModel.hasPassed
  for _, stage in ipairs(stages) do
    local row = native.Tables.Get("Stage", stage.tid)
    if row.PreStage == "" or hasPassed(row.PreStage) or hasPassed(stage.tid) then open[row.Mission] = true end
  end
  return open
end

-- Clouds cover the missions that aren't open yet. The map scrolls to the next stage, or to the last one if the player
-- has won all. If the screen was opened for a mission that the player has reached, it scrolls to the last stage reached
-- there.
function Panel_WorldMap:ShowStages()
  local stages = native.StageViewModel.of(Campaign)
  local open, missions, mission, isClear, reached, asked = openMissions(stages), 0, nil, true, nil, nil
  for _, stage in ipairs(stages) do
    local row, hasPassed = native.Tables.Get("Stage", stage.tid), native.StageViewModel.hasPassed(stage.tid)
    local isSeen = open[row.Mission] or false
    if row.Mission ~= mission then
      missions, mission = missions + 1, row.Mission
      local known = native["GameData::NewStatusData"].Instance():GetNewStatus("KnownLand", "Clouds_" .. missions)
      self:ShowClouds(missions, isSeen, missions == 1 or known or hasPassed)
    end
    local isNext = isClear and not hasPassed
    self[stage.tid]:setActive(isSeen)
    self:ShowStage(stage, hasPassed, isNext)
    if hasPassed or isNext then
      if isClear then reached = stage end
      if mission == self.mission then asked = stage end
    end
    isClear = isClear and hasPassed
  end
  self.Land_World:LookAt((asked or reached).tid, true)
  self:Choose(asked or reached)
end

function Panel_WorldMap:ShowStage(stage, hasPassed, isNext)
  local sign = self:Sign(stage.tid, stage.name, function() self:Choose(stage) end)
  sign.Group_Stars:setActive(hasPassed)
  sign.Group_Next:setActive(isNext)
  for i = 1, stage.most do sign["Star_" .. i]:component("Image").color = i <= stage.held and Colours.bright or Colours.dark end
  sign.Text_Place.color = (hasPassed or isNext) and Colours.paper or Colours.mist
end

-- Updates the open list, or else the card of the chosen stage.
function Panel_WorldMap:ShowPrices()
  if not self.chosen then return end
  if self.list:active() then return self:Show(self.page) end
  for _, stage in ipairs(native.StageViewModel.of(Campaign)) do
    if stage.tid == self.chosen.tid then self.ShowCosts(self.card, stage.costs) end
  end
end

-- Selects a stage of the campaign: shows its card, and scrolls the map to it.
function Panel_WorldMap:Choose(stage)
  local card = self.card
  self.chosen = stage
  self.Group_Stage:setActive(true)
  card.Image_Icon.sprite = stage.icon
  card.Text_Name.text, card.Text_Time.text = stage.name, stage.time
  card.Text_Words.text = text(native.Tables.Get("Stage", stage.tid).InfoTextID)
  card.Text_Context.text, card.Text_Missing.text = stage.info, stage.missing
  card.Text_Take.text = text("UI_WorldMap_Fight")
  card.Button_Take:SetButtonEnable(stage.missing == "")
  self.ShowCosts(card, stage.costs)
  self.Land_World:LookAt(stage.tid, false)
end

function Panel_WorldMap:Fight()
  self.card.Button_Take:SetButtonEnable(not native.StageViewModel.fight(Campaign, self.chosen.tid))
end

-- The screen with the camps outside the city, and with the levels that were found there today.
local Dialog_ExplorerUI = class("HotScript.GameModule.Explorer.UI.Dialog_ExplorerUI", Stages)

function Dialog_ExplorerUI:Open()
  native.PveData.Instance():IsOpenExplorer(false)
  self.Text_Title.text = text("UI_WorldMap_Camps")
  self:FollowDays("Show")
  self:Show()
end

function Dialog_ExplorerUI:Show() Stages.Show(self, Mode.PlunderMonster) end

-- The expedition, a series of walled cities that changes each day. The player attacks them one after the other.
local Dialog_Expedition = class("HotScript.GameModule.Expedition.UI.Dialog_Expedition", Stages)

function Dialog_Expedition:Open()
  self.Text_Title.text = text("UI_Expedition_Title")
  self:FollowDays("Show")
  self:Show()
end

function Dialog_Expedition:Show()
  self:ShowOffers(self.List_Offers, native.StageViewModel.expedition(), text("UI_WorldMap_Fight"), function()
    native.BattleRequests.expedition()
  end)
end

-- Tells the client how many cities of today's expedition the player has conquered.
local Dialog_ExpeditionCtrl = class("HotScript.GameModule.Expedition.UI.Dialog_Expedition.Dialog_ExpeditionCtrl")
Dialog_ExpeditionCtrl.Instance = Dialog_ExpeditionCtrl()

function Dialog_ExpeditionCtrl:GetNowPass()
  local won = 0
  for _, city in ipairs(native.StageViewModel.expedition()) do
    if city.missing == text("UI_Expedition_Passed") then won = won + 1 end
  end
  return won
end

-- The level that the player must win before a building can be built. The building's table row contains the id of the
-- level.
local Dialog_BuildingBattle = class("HotScript.GameModule.Building.UI.Dialog_BuildingBattle", Offer)

function Dialog_BuildingBattle:Refresh() self:Show() end

function Dialog_BuildingBattle:Show()
  local row = native.Tables.Get("buildings", self.param)
  for _, level in ipairs(native.StageViewModel.of(Mode.PVE)) do
    if level.tid == row.UnlockLevelID then self.level = level end
  end
  self.Text_Title.text = self.level.name
  self.Image_Icon.sprite = self.level.icon
  local strength, gains = self.level.info:match("^(.-)　(.*)$")
  self.Text_Level.text = strength .. "　" .. text("UI_WorldMap_Own", native.StageViewModel.ownStrength(Mode.PVE))
  self.Text_Context.text = text("UI_BuildingBattle", text(row.NameTextID), gains)
  self.Text_OK.text = text("UI_WorldMap_Fight")
  self.ShowCosts(self, self.level.costs)
  self:ShowState(self.level.missing)
end

function Dialog_BuildingBattle:Take()
  self.Button_OK:SetButtonEnable(not native.StageViewModel.fight(Mode.PVE, self.level.tid))
end

return {newWays = newWays, newCamps = newCamps, hasNewAffair = hasNewAffair, forgetList = function() left = nil end}
