local Offer = require "Offer"

-- The base class of screens that list players with their heroes. The rows use Widgets/RankRow.
local PlayerRows = class("HotScript.GameModule.Rank.UI.PlayerRows", Offer)
local NoRank = 100000

function PlayerRows:Created()
  self.ranks = native.RankLists.Instance()
  self:Follow(self.ranks.OnChange, "Show")
end

function PlayerRows:ShowPlayer(row, player, score)
  row.Text_Rank.text = player.Rank < NoRank and tostring(player.Rank) or text("UI_Rank_None")
  row.Text_Rank.color = player.Rank <= 3 and Colours.gold or Colours.paper
  row.Report_Player:InitRankHeroItem(player.UserName, player.activityTitle, player.title, player.head, 0)
  row.Text_Score.text = score
  self.onTap(row, row.Button_Record, function()
    native.CommonMessageHandle.Instance():RequestVisitRecord(player.UserID, 0, player.Rank, player.UserName,
      player.VipLevel, player.Score, player.title, player.head)
  end)
  self.ShowLed(row, "Report_Hero_", player.RankHeroList, function(item, hero) item:InitRankHeroItem(hero) end)
end

-- The rank lists, and the player's own rank in them.
local Panel_Rank = class("HotScript.GameModule.Rank.UI.Panel_Rank", PlayerRows)
-- The lists of each tab. The last tab has a list for each kind of activity, of which at most one is running.
local Tabs = {
  {{kind = "Plunder", score = "UI_Rank_Honor"}}, {{kind = "Fight", score = "UI_Rank_Might"}},
  {{kind = "Level", score = "UI_Rank_Level"}}, {{kind = "Pvp"}},
  {
    {kind = "Add", score = "UI_Rank_Add"}, {kind = "Cost", score = "UI_Rank_Cost"},
    {kind = "BattleStar", score = "UI_Rank_BattleStar"}, {kind = "TrainUnit", score = "UI_Rank_TrainUnit"},
  },
}

function Panel_Rank:Open()
  self.own = native.Screens.Parts(self.Group_Own)
  self.Text_Title.text = text("UI_Rank_Title")
  self.Text_Duel.text = text("UI_Duel_Title")
  self.Button_Duel.onEnableClick:add(function() native.Screens.Show("Panel_Duel") end)
  self.Tabs_Kind.SelectItemChanged:add(function(_, i)
    self.page = Tabs[i + 1]
    self:Show() -- shows the data of the last answer until the new one arrives
    for _, list in ipairs(self.page) do self.ranks:ask(native.RankKind[list.kind]) end
  end)
  self.Tabs_Kind:SelectItem(0)
end

function Panel_Rank:Present()
  local present, score
  for _, list in ipairs(self.page) do
    present, score = self.ranks:of(native.RankKind[list.kind]), list.score
    if #present.players > 0 then break end
  end
  return present, score
end

function Panel_Rank:Show()
  if not self.page then return end -- this is an answer to an earlier request; no tab is open yet
  local list, score = self:Present()
  local isOff = #self.page > 1 and #list.players == 0
  self.Text_Empty.text = isOff and text("UI_Rank_NoEvent") or ""
  self.Group_Own:parent():setActive(list.own.UserName ~= "" and not isOff)
  local function scoreOf(player) return score and text(score) .. " " .. native.Texts.Number(player.Score) or "" end
  self:ShowPlayer(self.own, list.own, scoreOf(list.own))
  self.own.Button_Take:object():setActive(false)
  self:Fill(self.List_Players, list.players, function(cell, player)
    self:ShowPlayer(cell, player, scoreOf(player))
    cell.Button_Take:object():setActive(not player.isMyself)
    cell.Text_Take.text = text("UI_Rank_Visit")
    self.onTap(cell, cell.Button_Take, function() native.Duels.visit(player.UserID, "Panel_Rank") end)
  end)
end

-- The players that can be challenged to a duel today. Victories bring honour.
local Panel_Duel = class("HotScript.GameModule.Rank.UI.Panel_Duel", PlayerRows)

function Panel_Duel:Open()
  self.Text_Title.text = text("UI_Duel_Title")
  self.Text_Context.text = text("UI_Duel_Rules", native.Duels.honour())
  self:FollowDays("Show") -- at midnight, the daily attempts are reset
  self:Show() -- shows the data of the last answer until the new one arrives
  self.ranks:ask(native.RankKind.Rival)
end

function Panel_Duel:Show()
  local left = native.Duels.triesLeft()
  self.Text_Tries.text = text("UI_Arena_Tries", left)
  self:Fill(self.List_Players, self.ranks:of(native.RankKind.Rival).players, function(cell, player)
    self:ShowPlayer(cell, player, text("UI_Rank_Honor") .. " " .. native.Texts.Number(player.Score))
    cell.Text_Take.text = text("UI_Arena_Challenge")
    cell.Button_Take:SetButtonEnable(left > 0)
    self.onTap(cell, cell.Button_Take, function() native.Duels.challenge(player.UserID) end)
  end)
end
