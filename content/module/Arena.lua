local Offer = require "Offer"

-- The arena, with the player's rank and the opponents that the player can challenge.
local Panel_Arena = class("HotScript.GameModule.Arena.UI.Panel_Arena", Offer)
Panel_Arena.mode, Panel_Arena.title = native.BattleModeType.Arena, "UI_Arena_Title"
Panel_Arena.unlockedBy = "Map_Arena" -- id of the row in the table Function_unlock

function Panel_Arena:Created()
  self.arena = native.ArenaViewModel.Instance()
  self.Text_Title.text = text(self.title)
  self.Text_Home.text = text("UI_MainView_Home")
  self.Text_LineUp.text = text("UI_Arena_LineUp")
  self.Button_LineUp.onEnableClick:add(function() self.arena:lineUp(self.mode) end)
  self.Button_Home.onEnableClick:add(function() native.CommonMessageHandle.Instance():SendOnC2S_Return_Home() end)
end

function Panel_Arena:Open()
  self:Follow(self.arena.OnChange, "ShowOpponents")
  self:FollowLineup()
  self:FollowStrengths("ShowStrengths")
  self:FollowDays("ShowOpponents") -- at midnight, the daily attempts are reset
  self:ShowOpponents()
  local TellsWhy = true
  if native.UnlockFunctionHelper.IsUnlock(self.unlockedBy, TellsWhy) then self.arena:ask(self.mode) end
end

function Panel_Arena:FollowLineup() self:Follow(native["GameData::LineupData"].Instance().OnUpdateByKey, "ShowOpponents") end

-- Also updates the numbers above the heroes.
function Panel_Arena:ShowStrengths()
  native.News.Tell("InternalHeroCtrl.RefreshHeroInfo", {})
  self:ShowOpponents()
end

function Panel_Arena:ShowOpponents()
  local arena, mode = self.arena, self.mode
  local place, missing, price = arena:place(mode), arena:missing(mode), arena:priceOfTry(mode)
  local own, strength = place > 0 and text("UI_Panel_Arena_13", place) or text("UI_Rank_None"), arena.ownStrength(mode)
  self.Text_Own.text = text("UI_Arena_Own", own, native.Texts.Number(strength))
  self.Text_Tries.text = text("UI_Arena_Tries", arena:triesLeft(mode))
  local isKnown = place > 0 -- false: the server hasn't sent the player's rank yet
  self.Text_Context.text = isKnown and arena:rules(mode) or ""
  self.Text_Missing.text = isKnown and missing or ""
  self.Button_LineUp:object():component("Image").color = strength == 0 and Colours.red or Colours.steel
  self:Fill(self.List_Opponents, arena:opponents(mode), function(cell, opponent)
    cell.Image_Head.sprite = Offer.Head(opponent.Head)
    cell.Text_Name.text = opponent.CityName .. "  Lv" .. opponent.CityLevel
    cell.Text_Place.text = text("UI_Panel_Arena_13", opponent.Index)
    cell.Text_Might.text = text("UI_Arena_Might", native.Texts.Number(opponent.Might))
    cell.Text_Might.color = strength == 0 and Colours.mist or opponent.Might <= strength and Colours.gain or Colours.missing
    self.ShowLed(cell, "Report_Hero_", opponent.ArenaheroData, function(item, hero) item:InitArenaHeroItem(hero) end)
    cell.Text_Take.text = text(price > 0 and "UI_Arena_Buy" or "UI_Arena_Challenge")
    cell.Button_Take:SetButtonEnable(missing == "" or price > 0)
    self.onTap(cell, cell.Button_Take, function()
      if price > 0 then return self:AskToBuy(price) end
      arena:challenge(mode, opponent.UserID)
    end)
  end)
end

function Panel_Arena:AskToBuy(price)
  native.Screens.Confirm(text(self.title), text("UI_Arena_BuyAsk", price), function(yes)
    if yes then self.arena:buyTry() end
  end)
end

-- The drill. It works like the arena, but has the rules of a season, and one opponent at a time.
local Panel_Performing = class("HotScript.GameModule.Arena.UI.Panel_Performing", Panel_Arena)
Panel_Performing.mode, Panel_Performing.title = native.BattleModeType.Preforming, "UI_Drill_Title"
Panel_Performing.unlockedBy = "Map_Drill"

-- Opens the drill. In addition to the arena's content, it shows how long the season lasts, the reward for the player's
-- rank, and the best players.
function Panel_Performing:Open()
  self.drill = native["GameData::PerformingData"].Instance()
  self.drill.OnTimer = function(left)
    self.Text_Season.text = text("UI_Drill_Left", native.DisplayItems.duration(self.drill:secondsLeft()))
    if left == "00:00" then self.arena:ask(self.mode) end -- the next season has other rules and another opponent
  end
  Panel_Arena.Open(self)
end

function Panel_Performing:FollowLineup() self.drill.OnUpdateUI = function() self:ShowOpponents() end end

-- The message also raises OnUpdateUI, which updates the screen.
function Panel_Performing:ShowStrengths() native.News.Tell("PerformingHeroCtrl.RefreshHeroInfo", {}) end

function Panel_Performing:DisposeBehaviour()
  if self.drill then self.drill.OnTimer, self.drill.OnUpdateUI = nil, nil end
  Panel_Arena.DisposeBehaviour(self)
end

function Panel_Performing:ShowOpponents()
  Panel_Arena.ShowOpponents(self)
  local best = self.drill.RankList
  self.Text_Streak.text = #best > 0 and text("UI_Drill_Streak", self.drill.StreakCount) or ""
  self.Text_Prize.text = #best > 0 and self.arena:prize() or ""
  self.Text_Best.text = #best > 0 and text("UI_Drill_Best") or ""
  self:Fill(self.List_Best, best, function(cell, player)
    cell.Player_Best:Init(native.PerformingXeonItemModel{
      Titleid = native.PlayerHeadHelper.GetTitle(player.activityTitle, player.title), Headid = player.head,
      Name = player.userName, Level = player.level,
    })
    cell.Text_Place.text = text("UI_Panel_Arena_13", player.value)
    cell.Text_Might.text = text("UI_Arena_Might", native.Texts.Number(player.might))
  end)
end
