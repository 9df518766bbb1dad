local Offer = require "Offer"

local function heroes() return native["GameData::PlayerHeroData"].Instance() end

-- What a hero needs for his next level, or his next star. It stays open for the one after.
local NextStep = class("HotScript.GameModule.Hero.UI.NextStep", Offer)

function NextStep:Refresh(id)
  self.hero = heroes():GetDataByKey(id)
  local offer = native.HeroOffers.step(self.hero, self.way)
  self.Text_Title.text = offer.name
  self.Text_OK.text = text("UI_Rise_" .. self.way)
  self.Text_Level.text = self:Stage(self.hero, offer.tid == "")
  self.Text_Context.text = offer.info
  self.Image_Icon.sprite = offer.icon
  self.ShowCosts(self, offer.costs)
  self:ShowState(offer.missing)
end

function NextStep:Take()
  self.Button_OK:SetButtonEnable(false)
  native.HeroOffers.raise(self.hero.GUID, self.way, function() self:Refresh(self.hero.GUID) end)
end

local Dialog_HeroLevelupInfo = class("HotScript.GameModule.Hero.UI.Dialog_HeroLevelupInfo", NextStep)
Dialog_HeroLevelupInfo.way = "Level"
function Dialog_HeroLevelupInfo:Stage(hero, isLast)
  return isLast and text("UI_Hero_Level", hero.Level) or text("UI_BuildingUpgrade_01", hero.Level, hero.Level + 1)
end

local Dialog_HeroAdvance = class("HotScript.GameModule.Hero.UI.Dialog_HeroAdvance", NextStep)
Dialog_HeroAdvance.way = "Star"
function Dialog_HeroAdvance:Stage(hero, isLast)
  return isLast and text("UI_Hero_LastStar") or text("UI_Hero_StarStep", hero.Star, hero.Star + 1)
end

-- Rows of what can rise, each with its price. A row is an offer, and `take`, which gets what to do when it is taken; maybe
-- other words for its button, and an `extra` button: {word = ..., act = ...}.
local Steps = class("HotScript.HotScriptUI.Steps", Offer)

function Steps:Created() end

function Steps:ShowSteps(rows)
  self:Fill(self.List_Steps, rows, function(cell, row)
    local offer = row.offer
    cell.Image_Icon.sprite = row.icon or offer.icon
    cell.Text_Name.text = row.name or offer.name
    cell.Text_Stage.text = row.stage or offer.time
    cell.Text_Context.text = row.info or offer.info
    cell.Text_Missing.text = offer.missing
    cell.Text_Take.text = row.word or text("UI_Rise_Take")
    cell.Button_Take:SetButtonEnable(offer.missing == "")
    self.ShowCosts(cell, offer.costs)
    self.onTap(cell, cell.Button_Take, function()
      cell.Button_Take:SetButtonEnable(false)
      row.take(function() self:Show() end)
    end)
    if not cell.extra then cell.Button_Extra.onEnableClick:add(function() cell.extra.act() end) end
    cell.extra = row.extra or {word = ""}
    cell.Text_Extra.text = cell.extra.word
    cell.Button_Extra:object():setActive(row.extra ~= nil)
  end)
end

-- One thing that may be with a hero, a soldier or a piece of equipment: itself on the left, its steps below. A class says
-- the `word` for taking it away, the screen of other `choices`, and how to `leave` and `isOwn`. Only the player's own can be
-- changed.
local Belonging = class("HotScript.HotScriptUI.Belonging", Steps)
Steps.Belonging = Belonging

function Belonging:Created()
  self.Text_Change.text = text("UI_Gear_Change")
  self.Text_Leave.text = text(self.word)
  local function closes(button, act)
    button.onEnableClick:add(function()
      local hero, slot = self.thing:BindingHeroData(), self.thing.BindingHeroIndex
      self:CloseThis()
      act(hero.GUID, slot)
    end)
  end
  closes(self.Button_Change, function(hero, slot) native.Screens.Show(self.choices, hero, slot) end)
  closes(self.Button_Leave, self.leave)
end

function Belonging:Refresh(_, thing)
  self.thing = thing
  self:Show()
end

function Belonging:Show()
  local hero, isOwn = self.thing:BindingHeroData(), self.isOwn(self.thing)
  self:ShowThing(self.thing, hero and text(hero.NameTextID))
  self:ShowSteps(isOwn and self:Rows(self.thing) or {})
  self.Button_Change:object():setActive(isOwn and hero ~= nil)
  self.Button_Leave:object():setActive(isOwn and hero ~= nil)
end

-- All other ways in which a hero gets stronger. Each can be gone anew: that gives back what it took.
local Dialog_HeroGrowth = class("HotScript.GameModule.Hero.UI.Dialog_HeroGrowth", Steps)

function Dialog_HeroGrowth:Created() heroes().OnUpdateByKey:add(bind(self, "Show")) end
function Dialog_HeroGrowth:DisposeBehaviour()
  heroes().OnUpdateByKey:remove(bind(self, "Show"))
  Screen.DisposeBehaviour(self)
end

function Dialog_HeroGrowth:Refresh(id)
  self.hero = heroes():GetDataByKey(id)
  self:Show()
end

function Dialog_HeroGrowth:Show()
  local hero, rows = self.hero, {}
  self.Text_Title.text = text("UI_Rise_Title", text(hero.NameTextID))
  for _, way in ipairs(native.HeroOffers.ways(hero)) do
    local back = native.HeroOffers.rebirth(hero, way)
    rows[#rows + 1] = {
      offer = native.HeroOffers.step(hero, way),
      take = function(done) native.HeroOffers.raise(hero.GUID, way, done) end,
      extra = #back.gains > 0 and {word = text("UI_Rebirth"), act = function() self:AskAnew(way, back) end} or nil,
    }
  end
  self:ShowSteps(rows)
end

function Dialog_HeroGrowth:AskAnew(way, back)
  native.Screens.Show("Dialog_Return", {
    title = text("UI_Rebirth"), info = text("UI_Rebirth_Ask"), back = back,
    take = function() native.HeroOffers.beginAnew(self.hero, way) end,
  })
end

-- What something gives back, what that costs, and whether the player wants it.
local Dialog_Return = class("HotScript.GameModule.Hero.UI.Dialog_Return", Offer)

function Dialog_Return:Refresh(asked)
  self.Text_Title.text = asked.title
  self.Text_Context.text = asked.info
  self.Text_OK.text = asked.title
  self.ShowCosts(native.Screens.Parts(self.Group_Gains), asked.back.gains)
  self.ShowCosts(native.Screens.Parts(self.Group_Price), asked.back.costs)
  self:ShowState(asked.back.missing)
end

function Dialog_Return:Take()
  local take = self.param.take
  self:CloseThis()
  take()
end

return Steps
