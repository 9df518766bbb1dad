local Offer = require "Offer"

local function heroes() return native["GameData::PlayerHeroData"].Instance() end

-- The next level or the next star of a hero. The window stays open, so that the player can buy several upgrades.
local NextStep = class("HotScript.GameModule.Hero.UI.NextStep", Offer)

function NextStep:Refresh(id)
  self.hero = heroes():GetDataByKey(id)
  self:Show()
end

-- `isRaised`: true if the hero has just been upgraded.
function NextStep:Show(isRaised)
  local offer = native.HeroViewModel.step(self.hero, self.way)
  self.Text_Title.text = offer.name
  self.Text_OK.text = text("UI_Rise_" .. self.way)
  self.Text_Level.text = self:Stage(self.hero, offer.tid == "")
  self.Text_Context.text = offer.info
  self.Image_Icon.sprite = offer.icon
  self.ShowCosts(self, offer.costs)
  self:ShowState(offer.missing)
  if not isRaised then return end
  self.Group_Glory:setActive(false) -- restarts the animation
  self.Group_Glory:setActive(true)
end

function NextStep:Take()
  native.HeroViewModel.raise(self.hero.GUID, self.way, function() self:Show(true) end)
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

-- The base class of screens that list upgrades with their prices.
local Steps = class("HotScript.HotScriptUI.Steps", Offer)

function Steps:Created() end

function Steps:ShowSteps(rows)
  for _, row in ipairs(rows) do
    local take = row.take
    row.word = row.word or text("UI_Rise_Take")
    -- After the upgrade, the screen shows the new prices.
    row.take = function() take(function() self:Show() end) end
  end
  self:ShowRows(self.List_Offers, rows)
end

-- The base class of the screens for a soldier and for a piece of equipment. Such a thing can belong to a hero. The
-- derived classes define:
--   word      the id of the text on the button that removes the thing from its hero
--   leave     removes the thing from its hero
--   choices   the id of the screen on which the player chooses another thing for the hero
--   isOwn     returns true if the thing belongs to the player
--   ShowThing shows the thing and the name of its hero
--   Rows      returns the possible upgrades, as for ShowSteps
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
  local rows = isOwn and self:Rows(self.thing) or {}
  local canLeave = isOwn and hero ~= nil
  self:ShowThing(self.thing, hero and text(hero.NameTextID))
  self:FitTo(self.List_Offers, #rows, canLeave)
  self:ShowSteps(rows)
  self.Button_Change:object():setActive(canLeave)
  self.Button_Leave:object():setActive(canLeave)
end

-- All upgrades of a hero except levels and stars. The player can reset all of them except for awakenings, and then gets
-- a refund.
local Dialog_HeroGrowth = class("HotScript.GameModule.Hero.UI.Dialog_HeroGrowth", Steps)

function Dialog_HeroGrowth:Created() self:Follow(heroes().OnUpdateByKey, "Show") end

function Dialog_HeroGrowth:Refresh(id)
  self.hero = heroes():GetDataByKey(id)
  self:Show()
end

-- Returns the id of the text and the function of the button that opens the screen for this kind of upgrade. Only
-- masteries and potential have their own screens.
function Dialog_HeroGrowth:Opened(way)
  if way == "Potential" then
    return "UI_Potential_Draw", function() native.Screens.Show("Dialog_HeroPotential", self.hero.GUID) end
  elseif way:find("^Mastery_") then
    return "UI_Mastery_Open",
      function() native.Screens.Show("Dialog_MasteryUpgrade", {HeroID = self.hero.GUID, MasteryListID = way}) end
  end
end

function Dialog_HeroGrowth:Show()
  local hero, rows = self.hero, {}
  self.Text_Title.text = text("UI_Rise_Title", text(hero.NameTextID))
  for _, way in ipairs(native.HeroViewModel.ways(hero)) do
    local back, offer = native.HeroViewModel.rebirth(hero, way), native.HeroViewModel.step(hero, way)
    local word, open = self:Opened(way)
    rows[#rows + 1] = {
      offer = offer, word = word and text(word), opens = open ~= nil and offer.tid ~= "",
      take = open or function(done) native.HeroViewModel.raise(hero.GUID, way, done) end,
      extra = #back.gains > 0 and {word = text("UI_Rebirth"), act = function() self:AskAnew(way, back) end} or nil,
    }
  end
  self:ShowSteps(rows)
end

-- A reset of masteries concerns all masteries of the hero. It returns books, even if the player paid with gems or
-- experience.
function Dialog_HeroGrowth:AskAnew(way, back)
  local question = way:find("^Mastery_") and "UI_Rebirth_AskMasteries" or "UI_Rebirth_Ask"
  native.Screens.Show("Dialog_Return", {
    title = text("UI_Rebirth"), info = text(question), back = back,
    take = function() native.HeroViewModel.beginAnew(self.hero, way) end,
  })
end

-- A mastery of a hero. The player can pay for its next level in several ways.
local Dialog_MasteryUpgrade = class("HotScript.GameModule.Hero.UI.Dialog_MasteryUpgrade", Steps)

function Dialog_MasteryUpgrade:Refresh() self:Show() end

function Dialog_MasteryUpgrade:Show()
  local hero, rows = heroes():GetDataByKey(self.param.HeroID), {}
  for i, way in ipairs(native.HeroViewModel.payments(self.param.MasteryListID)) do
    local offer = native.HeroViewModel.step(hero, way)
    self.Text_Title.text = offer.name
    offer.name = text("UI_Mastery_Pay_" .. way:match("%d$"))
    rows[i] = {offer = offer, take = function(done) native.HeroViewModel.raise(hero.GUID, way, done) end}
  end
  self:ShowSteps(rows)
end

-- The distribution of a hero's free potential points. Each attempt proposes a random distribution, which the player
-- accepts or replaces by another attempt.
local Dialog_HeroPotential = class("HotScript.GameModule.Hero.UI.Dialog_HeroPotential", Offer)

function Dialog_HeroPotential:Created()
  Offer.Created(self)
  self.Text_Again.text = text("UI_Potential_Again")
  self.Button_Again.onEnableClick:add(function() self:Draw(function() self:ShowDrawn() end) end)
end

function Dialog_HeroPotential:Refresh(id)
  self.hero = heroes():GetDataByKey(id)
  self:Show()
end

function Dialog_HeroPotential:Show()
  local hero, stats = self.hero, native.HeroViewModel.potential(self.hero)
  local offer = native.HeroViewModel.step(hero, "Potential")
  self.isDrawn = false -- true: the player can accept the proposed distribution
  for _, stat in ipairs(stats) do self.isDrawn = self.isDrawn or stat.drawn > 0 end
  self.Text_Title.text = text("UI_Potential_Title", text(hero.NameTextID))
  self.Text_Context.text = offer.time .. "　" .. text(self.isDrawn and "UI_Potential_Choose" or "UI_Potential_Info")
  self.Text_OK.text = text(self.isDrawn and "UI_Potential_Use" or "UI_Potential_Draw")
  self.ShowCosts(self, offer.costs)
  self.Text_Missing.text = self.isDrawn and "" or offer.missing
  self.Button_OK:SetButtonEnable(not self.isUnseen and (self.isDrawn or offer.missing == ""))
  self.Button_Again:object():setActive(self.isDrawn)
  self.Button_Again:SetButtonEnable(not self.isUnseen and offer.missing == "")
  self:FitTo(self.List_Lines, #stats)
  self:Fill(self.List_Lines, stats, function(cell, stat)
    local function worth(points) return native.Texts.Number(math.floor(points * stat.each + 0.5)) end
    cell.Image_Icon.sprite = native.Icons.Get(native.IconType.Property, "property_" .. stat.stat)
    cell.Text_Name.text = text("Property_" .. stat.stat)
    cell.Text_Value.text = "+" .. worth(stat.held)
    cell.Text_Gain.text = stat.drawn > 0 and "+" .. worth(stat.drawn) or ""
    cell.Button_Lock:object():setActive(false)
  end)
end

function Dialog_HeroPotential:Draw(done) native.HeroViewModel.drawPotential(self.hero.GUID, done) end

function Dialog_HeroPotential:Take()
  if not self.isDrawn then return self:Draw(function() self:ShowDrawn() end) end
  native.HeroViewModel.acceptPotential(self.hero.GUID)
  self:Show()
end

-- Asks whether the player wants to reset an upgrade. Shows what the player gets back and what the reset costs.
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
