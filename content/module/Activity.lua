local Offer = require "Offer"

-- Activities and their rewards, such as the event of the week, gifts for new players and monthly cards.
local Panel_PlayerActivity = class("HotScript.GameModule.Activity.UI.Panel_PlayerActivity", Offer)
local Activities, State = native.ActivityViewModel, native.ActivityItemState

function Panel_PlayerActivity:Created()
  self.rewarding = {} -- by CodeName: whether the activity had a reward when the list first showed it
  self:Follow(native.PlayerActivityData.Instance().UpdateUI, "Show")
  self.Text_Title.text, self.Text_OK.text = text("UI_Activity_Title"), text("UI_Activity_Take")
  self.Text_Go.text = text("UI_Activity_Go")
  self.Button_OK.onEnableClick:add(function()
    Activities.takeRewards(self.chosen.CodeName, function() self:Show() end)
  end)
  self.Button_Go.onEnableClick:add(function() native.Screens.Show("Panel_ReCharge", "Cards") end)
end

function Panel_PlayerActivity:Open()
  self:Show()
  Activities.ask()
end

-- An activity without goals only points to an offer that costs money, such as the growth fund.
local function isForSale(activity) return #Activities.goals(activity.CodeName) == 0 end

function Panel_PlayerActivity:Show()
  local all = {}
  for _, activity in ipairs(Activities.running()) do
    if not isForSale(activity) or native.PayHelper.CanPay() then all[#all + 1] = activity end
    if self.rewarding[activity.CodeName] == nil then
      self.rewarding[activity.CodeName] = Activities.hasReward(activity.CodeName)
    end
  end
  -- An activity keeps its place when the player has taken its reward, so that the next tap hits the expected one.
  table.sort(all, function(a, b)
    local first, second = self.rewarding[a.CodeName], self.rewarding[b.CodeName]
    if first ~= second then return first end
    return a.CodeName < b.CodeName
  end)
  local name = self.chosen and self.chosen.CodeName
  self.chosen = all[1]
  for _, activity in ipairs(all) do
    if activity.CodeName == name then self.chosen = activity end
  end
  self.Text_Empty.text = #all == 0 and text("UI_Activity_None") or ""
  -- Highlights in the list, by the name of the activity; only the chosen activity's highlight is visible.
  self.marks = {}
  self:Fill(self.List_Activities, all, function(cell, activity)
    activity.OnClickFacade = function()
      self.chosen = activity
      self:ShowChosen()
    end
    cell.Activity_Item:Inite(activity)
    self.marks[activity.CodeName] = cell.Group_Shown
    cell.Group_New:setActive(Activities.hasReward(activity.CodeName))
  end)
  self:ShowChosen()
  require("RedHint").LookAgain()
end

function Panel_PlayerActivity:ShowChosen()
  local chosen = self.chosen
  self.Group_Chosen:setActive(chosen ~= nil)
  if not chosen then return end
  for name, mark in pairs(self.marks) do mark:setActive(name == chosen.CodeName) end
  local goals, canTake = Activities.goals(chosen.CodeName), Activities.hasReward(chosen.CodeName)
  local title, info = chosen.info:match("^(.-)#(.*)$")
  self.Text_Name.text, self.Text_Context.text = text(title), text(info)
  self.Button_OK:object():setActive(#goals > 0)
  self.Button_OK:SetButtonEnable(canTake)
  self.Button_Go:object():setActive(#goals == 0)
  self.page = chosen.CodeName
  -- The goals of some activities are days: day 1, day 2 and so on. Their progress isn't shown. The first days may be
  -- missing.
  local isByDay = #goals > 0 and goals[#goals].GoalNum - goals[1].GoalNum == #goals - 1
  self:Fill(self.List_Goals, goals, function(cell, goal)
    local isOpen = goal.CurState == State.CanNot
    cell.Text_Goal.text = goal.TitleStr
    cell.Text_State.text = isOpen and isByDay and "" or isOpen and math.min(goal.CurNum, goal.GoalNum) .. "/" .. goal.GoalNum
      or goal.CurState == State.Can and goal.ConfirmStr or goal.AlConfirmStr
    cell.Text_State.color = goal.CurState == State.Can and Colours.gain or Colours.mist
    self.ShowCosts(cell, native.DisplayItems.gains(goal.AwardList))
  end)
end
