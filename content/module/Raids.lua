local Offer = require "Offer"

-- Starts a raid, which begins with the search for an opponent.
local function search() native.Raids.Search(0) end

-- Explains the search for an opponent, and starts it. Names the price for looking at another opponent.
local Dialog_SearchEnemy = class("HotScript.GameModule.Battle.UI.Dialog_SearchEnemy", Offer)

function Dialog_SearchEnemy:Created()
  Offer.Created(self)
  self.Button_Explore.onEnableClick:add(function()
    self:CloseThis()
    native.Screens.Show("Dialog_ExplorerUI")
  end)
end

function Dialog_SearchEnemy:Refresh() self:Show() end

function Dialog_SearchEnemy:Show()
  local offer = native.RaidViewModel.search()
  self.Text_Title.text = text("UI_Match_Title")
  self.Image_Icon.sprite = offer.icon
  self.Text_Level.text = offer.name
  self.Text_Context.text = offer.info
  self.ShowCosts(self, offer.costs)
  self:ShowState("") -- the first opponent is free, so the player needs no gems for missing gold
  self.Text_OK.text = text("UI_Search")
  self.Text_Explore.text = text("UI_WorldMap_Camps")
end

function Dialog_SearchEnemy:Take()
  self:CloseThis()
  search()
end

-- The result of a battle. It first shows the gains. After a defeat, it also gives advice.
local Panel_BattleResultUI = class("HotScript.GameModule.Battle.UI.Panel_BattleResultUI", Offer)
local MostStars, MostGains = 3, 7
local Steps, Tick = 15, 0.06 -- for the numbers that count up: how often they change, and the seconds between
local OfOne, OfBoth = 196, 326 -- height of the statistics for one side and for both sides
-- The suggestions after a defeat, the best first. `goal` is the row of the table Goto that leads the player there.
-- `helps` returns true if the suggestion is useful for this hero now.
local Ways = {
  {name = "Star", goal = "Goto_Stronger_Star", helps = function(hero) return Offer.canRise(hero, "Star") end},
  {name = "Level", goal = "Goto_Stronger_Level", helps = function(hero) return Offer.canRise(hero, "Level") end},
  {
    name = "Soldiers", goal = "Goto_Draft", helps = function(hero)
      for _, place in ipairs(native.HeroSlot.ofSoldiers(hero)) do
        if place.isOpen and not place.isFilled then return true end
      end
    end,
  },
}

-- Returns the best suggestion for making an attacking hero stronger, and the hero. Returns nil if nothing helps.
local function bestWay()
  for _, way in ipairs(Ways) do
    local next = native.GotoManager.Instance():Whom(way.goal)
    for _, hero in ipairs(next and {next} or native.LineupHelper.GetHeroDataList(native.BattleLineupType.Attack)) do
      if way.helps(hero) then return way, hero end
    end
  end
end

function Panel_BattleResultUI:Created()
  Offer.Created(self)
  self.Text_OK.text = text("UI_MainView_Home")
  self.Text_Replay.text = text("UI_Result_Replay")
  self.Button_Replay.onEnableClick:add(function() self:Replay() end)
  self.Button_Facts.onEnableClick:add(function()
    self.areFactsShown = not self.areFactsShown
    self:ShowOutcome()
  end)
  self.Button_Hurry.onEnableClick:add(function() self:Count(1) end)
  for i = 1, MostStars do
    self["Star_" .. i]:component("Image").sprite = native.Icons.Get(native.IconType.TokenIcon, "icon_Tok_9")
  end
end

function Panel_BattleResultUI:Refresh(stage, hasAttackerWon)
  local replay = not self.isReplay and native.PlunderRecordScene.Instance()
  if replay then
    -- Closes before this screen is visible. The result of the replay is shown instead.
    native.Screens.CloseByAnimType(self.adaptor, native.UIAnimationType.None)
    return replay:OnUIEndBattle()
  end
  if not native.PlayerInfo.Pd():IsLogin() then
    -- If the client is under review, this screen also opens after the first battle of a new player. But a film follows,
    -- and there is no city yet.
    return native.Screens.CloseByAnimType(self.adaptor, native.UIAnimationType.None)
  end
  local isDefence = native.RaidViewModel.outcome().isDefence
  local isWin = hasAttackerWon ~= isDefence
  self.isWin, self.part = isWin, 0
  self.Text_Title.text = text((isDefence and "UI_Report_Defence" or "UI_Result") .. (isWin and "_Won" or "_Lost"))
  self.Text_Title.color = isWin and Colours.gold or Colours.mist
  self.Button_Replay:object():setActive(native.Raids.CanReplay())
  local mode, Mode = native.RaidViewModel.outcome().mode, native.BattleModeType
  self.arena = (mode == Mode.Arena or mode == Mode.Preforming) and mode or nil
  local isLedBack = native.CommonMessageHandle.Instance().ComeBackTo ~= "" or native.PveData.Instance():IsOpenExplorer()
  if self.arena or isLedBack then self.Text_OK.text = text("UI_Result_Back") end
  self.isAdvised = not isWin and not self.isReplay
  local canGrow = native.RaidViewModel.outcome().isOfHeroes
  self.Group_Ways:setActive(self.isAdvised and canGrow)
  if self.isAdvised and canGrow then self:ShowWays() end
  if not canGrow then self.advice = text("UI_Result_Otherwise") end
  local battle = native.BattleScene.Instance()
  if battle then self:Follow(battle.OnResult, "ShowOutcome") end
  self:ShowOutcome()
  self.adaptor:start(function()
    for step = 1, Steps do
      coroutine.yield(Tick)
      self:Count(step / Steps)
    end
  end)
end

function Panel_BattleResultUI:ShowWays()
  local best, hero = bestWay()
  self.advice = best and text("UI_Result_Best_" .. best.name, text(hero.NameTextID))
  if best then self.Button_OK:object():component("Image").color = Colours.steel end
  for _, way in ipairs(Ways) do
    local button = self["Button_" .. way.name]
    self["Text_" .. way.name].text = text("UI_Result_" .. way.name)
    button:object():component("Image").color = way == best and Colours.red or Colours.steel
    button.onEnableClick:add(function()
      self.Group_Ways:setActive(false) -- hides the suggestions, because the player is being led to the destination
      native.CommonMessageHandle.Instance().ComeBackTo = ""
      native.PveData.Instance():IsOpenExplorer(false)
      native.GotoManager.Instance():Goto(way.goal, nil)
    end)
  end
end

-- A tap on Button_Facts switches between the gains and the statistics.
function Panel_BattleResultUI:ShowOutcome()
  local outcome = native.RaidViewModel.outcome()
  self.stars, self.gains = outcome.stars, outcome.gains
  local others = #self.gains > 0 and "UI_Result_Gains" or "UI_Result_Less"
  self.Text_Facts.text = text(self.areFactsShown and others or "UI_Result_Facts")
  self.Text_Context.text = outcome.facts
  self.Button_Facts:object():setActive(outcome.isWhole)
  self.Group_Facts:setActive(self.areFactsShown == true)
  self.Group_Stars:setActive(not self.areFactsShown and not outcome.isDefence)
  self.Group_Defenders:setActive(outcome.defenders > 0)
  self.Text_Attackers.text = text("UI_RecorderView_12")
  self.Text_Defenders.text = text("UI_RecorderView_11")
  self.Group_Facts:component("RectTransform").sizeDelta = {x = 596, y = outcome.defenders > 0 and OfBoth or OfOne}
  self.Group_Gains:setActive(#outcome.gains > 0 and not self.areFactsShown)
  self:Say(self.Text_Hint, self.isWin and outcome.hint or "")
  self:Say(self.Text_Lost, self.isAdvised and (self.advice or text("UI_Result_Stronger")) or "")
  for i = 1, MostGains do
    local gain, box = outcome.gains[i], self["Gain_" .. i]
    box:setActive(gain ~= nil)
    if gain then
      local parts = native.Screens.Parts(box)
      parts.Image_Icon.sprite, parts.Image_Frame.sprite = gain.icon, self.Frame(gain.quality)
      parts.Text_Name.text = gain.name
    end
  end
  self:Count(self.part)
  self:FitStory()
end

-- An empty label takes up no space.
function Panel_BattleResultUI:Say(label, words)
  label.text = words
  label:object():setActive(words ~= "")
end

local Around, Spacing = 144, 8
function Panel_BattleResultUI:FitStory()
  local height = Around
  for _, part in ipairs(self.Group_Story:children()) do
    if part:active() then height = height + part:component("RectTransform").sizeDelta.y + Spacing end
  end
  self:FitHeight(height)
end

-- Shows the counting of the gains, while the stars appear one by one. `part` goes from 0 to 1.
function Panel_BattleResultUI:Count(part)
  self.part = math.max(self.part, part)
  for i = 1, MostStars do
    local isLit = i <= self.stars and self.part >= i / MostStars
    self["Star_" .. i]:component("Image").color = isLit and Colours.bright or Colours.dark
  end
  for i = 1, math.min(#self.gains, MostGains) do
    local count, num = native.Screens.Parts(self["Gain_" .. i]).Text_Count, self.gains[i].num
    count.text = (num < 0 and "-" or "+") .. native.Texts.Number(math.ceil(math.abs(num) * self.part))
  end
end

-- Returns to the city, or to the screen on which the player chose the battle, such as the opponents in the arena. After
-- a stage, new heroes and the chest that the stars have opened are shown first.
function Panel_BattleResultUI:Take()
  self.Button_OK:SetButtonEnable(false)
  if self.arena then return native.PlayerScene.ChangeToBattleScene(self.arena) end
  local function home() native.CommonMessageHandle.Instance():SendOnC2S_Return_Home() end
  local stage = native.StageScene.Instance()
  if stage then stage:celebrate(home) else home() end
end

-- The screen closes when the scene of the replay opens. If the replay can't start, the player can still go home.
function Panel_BattleResultUI:Replay()
  self.Button_Replay:SetButtonEnable(false)
  native.Raids.Replay("")
end

-- The result after a replay. It is the same screen without suggestions.
class("HotScript.GameModule.Battle.UI.Panel_RecordResultUI", Panel_BattleResultUI).isReplay = true

-- Tells the player whether the surprise attack has succeeded.
local Panel_SneakView = class("HotScript.GameModule.Battle.UI.Panel_SneakView", Offer)

-- This message is raised when the attack starts. After that, a surprise attack isn't possible any more.
local AttackStarts = "Panel_BattleMainViewScript.FadeOut"

function Panel_SneakView:Created()
  Offer.Created(self)
  self:Follow(AttackStarts, "CloseThis")
end

function Panel_SneakView:Refresh()
  local isSurprised = native.Raids.IsSurprised()
  if isSurprised then native.Raids.ShootAtGuards() end
  self.Text_Title.text = text("UI_Raid_Surprise")
  self.Text_Context.text = text(isSurprised and "UI_Raid_Surprised" or "UI_Raid_Seen")
  self.Text_OK.text = text("UI_Raid_Attack")
end

function Panel_SneakView:Take()
  self:CloseThis()
  native.Raids.Attack()
end

-- The items with which the player can try a surprise attack.
local Dialog_SneakItemChoose = class("HotScript.GameModule.Battle.UI.Dialog_SneakItemChoose", Offer)

function Dialog_SneakItemChoose:Created() self:Follow(AttackStarts, "CloseThis") end

function Dialog_SneakItemChoose:Refresh() self:Show() end

function Dialog_SneakItemChoose:Show()
  self.Text_Title.text = text("UI_Raid_Surprise")
  self.Text_Context.text = text("UI_Raid_Surprise_Rules")
  self:ShowOffers(self.List_Offers, native.RaidViewModel.surprises(), text("UI_Bag_Use"), function(offer)
    self:CloseThis()
    native.RaidViewModel.surprise(offer.tid)
  end)
end

-- The player's last raids, and the last raids on the player's city. Some of them can be replayed.
local Panel_BattleReport = class("HotScript.GameModule.Battle.UI.Panel_BattleReport", Offer)

function Panel_BattleReport:Created() end

function Panel_BattleReport:Refresh()
  self.Text_Title.text = text("UI_Report_Title")
  local reports = native.RaidViewModel.reports()
  self.Text_Empty.text = #reports == 0 and text("UI_Report_None") or ""
  self:FitTo(self.List_Reports, #reports)
  self:Fill(self.List_Reports, reports, function(cell, report)
    cell.Image_Head.sprite = Offer.Head(report.head)
    self.onTap(cell, cell.Button_Visit, function() native.Duels.visit(report.player, "Panel_BattleReport") end)
    self.ShowLed(cell, "Report_Hero_", report.heroes, function(item, hero) item:InitReportHeroItem(hero) end)
    cell.Text_Name.text = report.name .. "  Lv" .. report.level
    cell.Text_Time.text = report.time
    local kind = report.isSuffered and "UI_Report_Defence" or "UI_Result"
    cell.Text_State.text = text(kind .. (report.isWin and "_Won" or "_Lost")) .. "  " .. string.rep("★", report.stars)
    cell.Text_State.color = report.isWin and Colours.gold or Colours.mist
    cell.Text_Context.text = report.facts
    self.ShowCosts(cell, report.gains)
    cell.Text_Take.text = text("UI_Result_Replay")
    cell.Button_Take:object():setActive(report.noReplay == "")
    if report.noReplay ~= "" then cell.Text_Context.text = report.facts .. "  " .. report.noReplay end
    local watch = report.isSuffered and native.Raids.Watch or native.Raids.Replay
    self.onTap(cell, cell.Button_Take, function() watch(report.mark) end)
    cell.Button_Revenge:object():setActive(report.canRevenge)
    cell.Text_Revenge.text = text("UI_Report_Revenge")
    self.onTap(cell, cell.Button_Revenge, function() native.Raids.Revenge(report.mark, false, 0) end)
  end)
end

return {search = search}
