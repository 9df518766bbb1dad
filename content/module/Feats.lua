local Offer = require "Offer"

-- The player's official rank. The screen has a page for the next rank and its rewards, and one each for talents, laws,
-- the people's questions, and the player's appearance in each rank.
local Panel_Feat = class("HotScript.GameModule.Feat.UI.Panel_Feat.Panel_FeatScript", Offer)
local Pages = {"Rank", "Talents", "Laws", "Question", "Figures"}
local function feats() return native.FeatViewModel end
-- The rows of the table Function_unlock that unlock the pages.
local Locks = {Talents = "Button_tianfu", Laws = "Button_faling", Question = "Button_goverment"}

function Panel_Feat:Created()
  Offer.Created(self)
  self:Follow(native.PlayerInfo.Pd().OnTokenChange, "ShowPrices")
  self:FollowDays("ShowPrices")
  self.Text_Title.text = text("UI_Feat_Title")
  self.Text_OK.text = text("UI_Feat_Rise")
  self.Text_Choose.text = text("feat_reward_title")
  self.Text_Price.text = text("UI_Feat_Price")
  for i = 1, 4 do
    native.Screens.Parts(self["Gain_" .. i]).Button_Gain.onEnableClick:add(function() self:Choose(i) end)
  end
  for i = 1, 2 do
    native.Screens.Parts(self["Answer_" .. i]).Button_Answer.onEnableClick:add(function() self:Answer(i) end)
  end
  self.Ranks_Feat.OnCurIndexAction:add(function()  -- the figure in the middle is larger than the others
    self.Ranks_Feat:featImages()[self.Ranks_Feat:GetCurMidIndex() + 1]:SetScale(1)
  end)
end

function Panel_Feat:Refresh(param) self.first = param and param.Page or 0 end

function Panel_Feat:Open()
  self.Tabs_Page.SelectItemChanged:add(function(_, page) self:Turn(Pages[page + 1]) end)
  self.Tabs_Page:SelectItem(self.first)
  self:EachSecond(function()  -- updates the remaining time of a law
    if self.page == "Laws" then self:Show() end
  end)
end

function Panel_Feat:Turn(page)
  self.page = page
  local lock = Locks[page] and native.UnlockFunctionHelper.LockText(Locks[page]) or ""
  self.Text_Locked.text = lock
  local isList = page == "Talents" or page == "Laws"
  self.Group_Rank:setActive(lock == "" and page == "Rank")
  self.Group_List:setActive(lock == "" and isList)
  self.Group_Question:setActive(lock == "" and page == "Question")
  self.Group_Figures:setActive(page == "Figures")
  if lock == "" then self["Show" .. page](self) end
end

function Panel_Feat:Show() self:Turn(self.page) end

-- Also called when points have recovered, and at midnight, because the player can use new laws each day. The page with
-- the figures has no prices.
function Panel_Feat:ShowPrices()
  if self.page and self.page ~= "Figures" then self:Show() end
end

function Panel_Feat:ShowRank()
  -- Updates the red dot of this page. Otherwise the main view does this, but it is closed in the hall.
  native.HintSystemManager.Instance():CheckFeatLevelUpHint()
  local rank = feats().rank()
  self.Image_Icon.sprite = rank.icon
  self.Text_Level.text = text(rank.tid ~= "" and "UI_Feat_Next" or "UI_Feat_Now", rank.name)
  self.Text_Context.text = rank.info
  self.ShowCosts(self, rank.costs)
  self:ShowState(rank.missing)
  local rewards = feats().rewards()
  self.Group_Choose:setActive(#rewards > 0)
  for i = 1, 4 do
    local parts, gain = native.Screens.Parts(self["Gain_" .. i]), rewards[i]
    self["Gain_" .. i]:setActive(gain ~= nil)
    if gain then
      parts.Image_Icon.sprite = gain.icon
      parts.Image_Frame.sprite = Offer.Frame(gain.quality)
      parts.Text_Name.text = gain.name
      parts.Text_Count.text = native.Texts.Number(gain.num)
    end
  end
end

function Panel_Feat:Take() feats().rise(function() self:Show() end) end

-- Asks first, because the player gets only one of the rewards.
function Panel_Feat:Choose(place)
  local gain = feats().rewards()[place]
  local info = native.DisplayItems.of(gain.group, gain.listID).info
  local question = text("UI_Feat_ChooseAsk", gain.name, native.Texts.Number(gain.num), info)
  native.Screens.Confirm(text("feat_reward_title"), question, function(yes)
    if yes then feats().chooseReward(place, function() self:Show() end) end
  end)
end

function Panel_Feat:ShowTalents()
  self.Text_Points.text = text("UI_Feat_Points", feats().points())
  self:ShowOffers(self.List_Offers, feats().talents(), text("UI_Feat_Learn"), function(offer)
    feats().learn(offer.tid)
    self:ShowTalents()
  end)
end

function Panel_Feat:ShowLaws()
  self.Text_Points.text = text("UI_Feat_LawNum", native.PlayerInfo.Pd():GetLawNum())
  self:ShowOffers(self.List_Offers, feats().laws(), text("UI_Feat_UseLaw"), function(offer)
    feats().useLaw(offer.tid)
    self:ShowLaws()
  end)
end

function Panel_Feat:ShowQuestion()
  local question, answers = feats().question(), feats().answers()
  self.Text_Question.text = question.name
  self.Text_Later.text = question.missing
  self.ShowCosts(native.Screens.Parts(self.Group_Price), question.costs)
  for i = 1, 2 do
    local parts, answer = native.Screens.Parts(self["Answer_" .. i]), answers[i]
    self["Answer_" .. i]:setActive(answer ~= nil)
    if answer then
      parts.Image_Icon.sprite = answer.icon
      parts.Text_Count.text = "+" .. native.Texts.Number(answer.num)
      parts.Text_Answer.text = answer.name
      parts.Button_Answer:SetButtonEnable(question.missing == "")
    end
  end
end

function Panel_Feat:Answer(place) feats().answer(place, function() self:Show() end) end

-- Shows the player's picture at an official rank.
local function showFigure(figure, rank, isGray)
  local isShowName, isShowNow, isMySelf = false, false, false
  figure:InitFeatImage(rank.Title, native.PlayerInfo.Pd():Head(), isShowName, isShowNow, isMySelf, isGray)
end

function Panel_Feat:ShowFigures()
  local player, ranks = native.PlayerInfo.Pd(), native.Tables.All("Feat_level")
  for i, figure in ipairs(self.Ranks_Feat:featImages()) do
    showFigure(figure, ranks[i], i > player:FeatLevel())
    figure.Text_FeatName.text = text(ranks[i].NameTextID)
    figure.Go_Now:component("Text").text = i == player:FeatLevel() and text("UI_Feat_Present") or ""
  end
  self.Ranks_Feat:SetShowMainIndex(player:FeatLevel() - 1)
end

-- The player's official rank, with its effects, and the effects and requirements of the next rank.
local Panel_Title = class("HotScript.GameModule.Feat.UI.Panel_CityBattleTitleMain", Offer)
local Powers = {
  {"UI_Rank_Heroes", "AttackHeroNum"}, {"UI_Rank_Talents", "TalentNum"}, {"UI_Rank_Laws", "LawDailyTimes"},
}

function Panel_Title:Open()
  self.Text_Title.text = text("UI_Feat_Rank")
  self.Text_OK.text = text("UI_Feat_Rise")
  self:Show()
end

function Panel_Title:Show()
  local level, rise = native.PlayerInfo.Pd():FeatLevel(), feats().rank()
  local rank = native.Tables.Get("Feat_level", tostring(level))
  local following = native.Tables.Find("Feat_level", tostring(level + 1))
  showFigure(self.Figure_Own, rank, false)
  self.Text_Level.text = text(rank.NameTextID)
  self.Text_Context.text = text(rank.InfoTextID)
  local ofLaws = native.Tables.Get("Feat_level", tostring(native.Tables.Get("Function_unlock", "Button_faling").Feat_level))
  local names, now, later = {}, {}, {}
  for i, power in ipairs(Powers) do
    names[i], now[i] = text(power[1], text(ofLaws.NameTextID)), rank[power[2]]
    later[i] = following and following[power[2]] > rank[power[2]] and "→ " .. following[power[2]] or ""
  end
  self.Text_Powers.text = table.concat(names, "\n")
  self.Text_Now.text = table.concat(now, "\n")
  self.Text_Later.text = table.concat(later, "\n")
  self.Text_Next.text = following and text("UI_Feat_Next", text(following.NameTextID)) or text("UI_Feat_LastRank")
  self.Text_Needs.text = following and rise.info:match("\n(.*)") or ""
  self.ShowCosts(self, rise.costs)
  self.Button_OK:object():setActive(following ~= nil)
end

function Panel_Title:Take()
  self:CloseThis()
  native.Screens.Show("Panel_Feat")
end
