local Offer = require "Offer"

-- The board of bounty tasks. It also has the chests that the points of the week unlock.
local Panel_RandomTask = class("HotScript.GameModule.RandomTask.UI.Panel_RandomTask", Offer)
local Second = 1000

local function board() return native.RandomTaskData.Instance() end
local function mayRenew() return native.RandomTaskData.IsOpen() and board():CheckRefresh() end
local function ask(message, id) native.HandleMessageRandomTask.HandleMessage(message, {id}) end
local function duration(milliseconds) return native.DisplayItems.duration(milliseconds // Second) end

-- The states of a task.
local Offered, InHand, Done, Failed = 1, 2, 3, 4
-- How a task is shown in each state:
--   word      the id of the text on the button
--   message   the request that the button sends
--   band      the colour behind the icon
--   note      returns a text about the state, such as the time left
-- If the action of an accepted task has an entry in `Ways`, the button opens that place instead.
local States = {
  [Offered] = {
    word = "UI_Task_Accept", message = "C2S_Access_Random_Taske", band = {r = 0.3, g = 0.38, b = 0.5, a = 0.5},
    note = function(task) return task.limitTime > 0 and text("UI_Task_Limit", duration(task.limitTime)) or "" end,
  },
  [InHand] = {
    word = "UI_Task_HandIn", message = "C2S_Random_Task_Add", band = {r = 0.3, g = 0.6, b = 0.95, a = 0.6},
    note = function(task, left) return task.limitTime > 0 and text("UI_Task_Left", duration(left)) or "" end,
  },
  [Done] = {
    word = "UI_Task_Finish", message = "C2S_Random_Task_Finish", band = {r = 0.45, g = 0.85, b = 0.4, a = 0.7},
    note = function() return text("UI_Task_Done") end,
  },
  [Failed] = {
    word = "UI_Task_Again", message = "C2S_Access_Random_Taske", band = {r = 0.9, g = 0.35, b = 0.3, a = 0.5},
    note = function() return text("UI_Task_Failed") end,
  },
}

local function enterArena() native.PlayerScene.ChangeToBattleScene(native.BattleModeType.Arena) end
-- The places where the player can do the actions of the tasks. The keys are values of BountyAction. The values are rows
-- of the table Goto, or functions. Gold and food are delivered on the board itself, so these actions have no entry.
local Ways = {
  [1] = "Goto_TownHall", [2] = "Goto_WorldMap", [3] = "Goto_FeiTing", [4] = enterArena, [5] = "Goto_HeroLevelUp",
  [6] = "Goto_Tree", [9] = "Goto_GoldMine", [10] = "Goto_OilWell", [11] = "Goto_TrainHero", [12] = "Goto_Altar",
  [13] = "Goto_Draft", [14] = "Goto_Draft", [15] = "Goto_Heroes", [30] = "Goto_Spoils", [33] = "Goto_Market",
}

-- Returns the reason why the button of a task is disabled; empty: it is enabled.
local function missing(task, state)
  if state == Done and board():CheckTaskDailyFinishNum() then return text("UI_Task_Enough") end
  if state ~= InHand then return "" end
  return native.DisplayItems.missingIn(native.DisplayItems.costs(task.needReq))
end

function Panel_RandomTask:Created()
  Offer.Created(self)
  self.chests = {}
  for i = 1, #native.Tables.All("Random_task_reward") do self.chests[i] = native.Screens.Parts(self["Chest_" .. i]) end
end

function Panel_RandomTask:Open()
  self.Text_Title.text = text("UI_Task_Title")
  self.Text_OK.text = text("UI_Task_Renew")
  if #board().taskVOList == 0 and mayRenew() and native.PlayerInfo.Pd():IsLogin() then self:Take() end
  self:EachSecond(function() self:Show() end)
end

function Panel_RandomTask:Show()
  local tasks = board().taskVOList
  local isFull = board():CheckTaskDailyFinishNum()
  self.Text_Today.text = text(isFull and "UI_Task_TodayFull" or "UI_Task_Today", board().randomFinishNum, board().MostForToday())
  self.Text_Today.color = isFull and Colours.missing or Colours.mist
  self:Fill(self.List_Tasks, tasks, function(cell, task) self:ShowTask(cell, task) end)
  self:ShowWeek()
  local costs = board():NextBoardCost()
  self.ShowCosts({Cost_1 = self.Cost_Renew}, costs)
  self.Text_Free.text = #costs == 0 and text("UI_Task_Free") or ""
  self.Button_OK:SetButtonEnable(not self.isUnseen and mayRenew() and (#costs == 0 or costs[1].isEnough))
end

function Panel_RandomTask:ShowTask(cell, task)
  local left = task:GetTaskTime() -- if the time is over, this call fails the task
  local state = task:State()
  local way, lacks = States[state], missing(task, state)
  local icon = native.IconType.TaskIcon
  cell.Image_Icon.sprite = native.Icons.Get(icon, task.icon)
  cell.Image_Quality.sprite = native.Icons.Get(icon, task.topIcon)
  cell.Image_Status.sprite, cell.Image_Status.color = native.Icons.Get(icon, task.statusIcon), way.band
  cell.Text_Name.text, cell.Text_Context.text = task.name, task.desc
  cell.Text_Count.text = native.Texts.Number(task.num) .. " / " .. native.Texts.Number(task.pointNum)
  cell.Image_Progress.fillAmount = task.num / math.max(1, task.pointNum)
  self.ShowCosts(cell, native.DisplayItems.asGains(native.DisplayItems.costs(task.getReq)))
  local points = task.weekTaskPointNum > 0 and "  " .. text("UI_Task_Gives", task.weekTaskPointNum) or ""
  cell.Text_Time.text = lacks ~= "" and lacks or way.note(task, left) .. points
  cell.Text_Time.color = (lacks ~= "" or state == Failed) and Colours.missing or state == Done and Colours.paper or Colours.mist
  local goal = state == InHand and Ways[task.action]
  cell.Text_Take.text = text(goal and "UI_Task_Go" or way.word)
  cell.Button_Take:object():component("Image").color = goal and Colours.steel or Colours.red
  cell.Button_Take:SetButtonEnable(lacks == "")
  self.onTap(cell, cell.Button_Take, function()
    if type(goal) == "function" then return goal() end
    if goal then native.GotoManager.Instance():Goto(goal, nil) else self:Tap(task, way.message) end
  end)
  cell.Button_Extra:object():setActive(state == InHand)
  self.onTap(cell, cell.Button_Extra, function() self:GiveUp(task) end)
end

-- Returns true if the task is in progress. If its time has just ended, the task fails now.
local function isInHand(task)
  task:GetTaskTime()
  return task:CheckTaskStatus(InHand)
end

function Panel_RandomTask:Tap(task, message)
  if message == "C2S_Random_Task_Add" and not isInHand(task) then return self:Show() end
  if message == "C2S_Random_Task_Add" and board():CheckTaskDailyFinishNum() then
    native.Screens.Confirm(text("UI_Task_Title"), text("UI_Task_HandInAsk"), function(yes)
      if yes and isInHand(task) then ask(message, task.tempId) end
      self:Show()
    end)
  elseif message == "C2S_Random_Task_Finish" then
    native.GameRules.CheckResIsFullByReq(task.getReq, function(yes)
      if not yes or not task:CheckTaskStatus(Done) then return self:Show() end
      native.HandleMessageRandomTask.HandleMessage(function()
        native.DisplayItems.showReq(task.getReq)
        require("RedHint").LookAgain()
        self:Show()
      end, message, {task.tempId})
    end)
  else
    ask(message, task.tempId)
  end
  self:Show()
end

function Panel_RandomTask:GiveUp(task)
  native.Screens.Confirm(text("UI_Task_Title"), text("UI_Task_GiveUp", task.name), function(yes)
    if yes and isInHand(task) then ask("C2S_Give_Up_Random_Task", task.tempId) end
    self:Show()
  end)
end

-- Requests a new board. It replaces failed tasks, and tasks that the player hasn't accepted.
function Panel_RandomTask:Take()
  native.HandleMessageRandomTask.HandleMessage(function() self:ShowDrawn() end, "C2S_Random_Task_RefResh", {})
end

-- The distances between the chests on the bar are equal, even if the distances between their points aren't.
function Panel_RandomTask:ShowWeek()
  self.Text_Week.text = text("UI_Task_Week", duration(board():GetWeekRefreshTime()))
  local points = board():RandomTaskActiveNum()
  self.Text_Points.text = text("UI_Task_Points") .. " " .. points
  local chests, filled, before = native.Tables.All("Random_task_reward"), 0, 0
  for i, chest in ipairs(chests) do
    local parts, state = self.chests[i], board():CheckTaskActiveReceived(chest.ListID)
    filled = filled + math.max(0, math.min(1, (points - before) / (chest.Point - before)))
    before = chest.Point
    parts.Text_Point.text = tostring(chest.Point)
    parts.Image_Icon.color = state == 2 and Colours.dark or Colours.bright
    parts.Image_Glow:object():setActive(state == 1)
    self.onTap(parts, parts.Button_Open, function() self:OpenChest(chest, state) end)
  end
  native.Screens.Parts(self.Progress_Week).Image_Progress.fillAmount = filled / #chests
end

function Panel_RandomTask:OpenChest(chest, state)
  if state == 2 then return native.Screens.DriftAlert(text("UI_Task_ChestTaken")) end
  local tips = text("UI_Task_ChestNeeds", chest.Point)
  native.ItemDialogs.BoxAward(text("UI_Task_Chest"), state == 1, native.DisplayItems.ofReq(chest.Reward), function()
    native.GameRules.CheckResIsFullByReq(chest.Reward, function(yes)
      -- If a new week has begun in the meantime, the chest is locked again.
      board():GetWeekRefreshTime()
      if not yes or board():CheckTaskActiveReceived(chest.ListID) ~= 1 then return end
      ask("C2S_Random_Task_Reward_Receive", chest.ListID)
      native.DisplayItems.showReq(chest.Reward)
      self:Show()
    end)
  end, tips)
end
