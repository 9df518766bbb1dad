-- The red dot on its object, as long as something that it watches wants the player. Its RedHintTableID names flags of the
-- client's HintSystemManager; entries that nobody has given a rule yet stay quiet.
local RedHint = class("HotScript.GameModule.RedHint.UI.RedHint")
local Flags = {Feat_LevelUp_Hint = true, Feat_SelectHero_Hint = true, Feat_Event_Hint = true, Feat_Law_Hint = true}
local Changed = "Panel_Feat.ShowButtonHint"

-- Those about one hero, whom the dot's target names.
local function heroes() return native["GameData::PlayerHeroData"].Instance() end
local function isInReach(hero, way)
  local offer = native.HeroOffers.step(hero, way)
  if offer.tid == "" or offer.missing ~= "" then return false end
  for _, cost in ipairs(offer.costs) do
    if not cost.isEnough then return false end
  end
  return true
end

local OfHero = {
  ["67"] = function(hero) return isInReach(hero, "Level") end,
  ["103"] = function(hero) return isInReach(hero, "Star") end,
  ["104"] = function(hero)
    for slot, place in ipairs(native.HeroPlace.ofSoldiers(hero)) do
      if place.isFilled and native.HeroHelper.CanHeroSoliderUplevel(native.SoldierOffers.at(hero, slot - 1)) then return true end
    end
  end,
  ["53"] = function(hero)
    for id in pairs(hero.masteryMap) do
      if native.HeroHelper.CanHeroMasteryUplevel(hero, id) then return true end
    end
  end,
}

function RedHint:InitBehaviour(dot)
  self.dot = dot
  self:InitTableList()
  native.News.Listen(Changed, bind(self, "InitTigger"))
end

function RedHint:onStart() self:InitTigger() end

function RedHint:onDestroyed()
  native.News.StopListening(Changed, bind(self, "InitTigger"))
  if not self.watchesHero then return end
  heroes().OnUpdateByKey:remove(bind(self, "InitTigger"))
  native.PlayerInfo.Pd().OnTokenChange:remove(bind(self, "InitTigger"))
end

function RedHint:InitTableList()
  self.flags, self.rules = {}, {}
  for _, id in ipairs(self.dot.RedHintTableID) do
    if Flags[id] then self.flags[#self.flags + 1] = id end
    if OfHero[id] then self.rules[#self.rules + 1] = OfHero[id] end
  end
  if #self.rules == 0 or self.watchesHero then return end
  self.watchesHero = true
  heroes().OnUpdateByKey:add(bind(self, "InitTigger"))
  native.PlayerInfo.Pd().OnTokenChange:add(bind(self, "InitTigger"))
end

function RedHint:IsWanted()
  local hints = native.HintSystemManager.Instance()
  for _, flag in ipairs(self.flags) do
    if hints[flag] then return true end
  end
  local hero = #self.rules > 0 and heroes():IsInit() and heroes():GetDataByKey(tonumber(self.dot:TargetParams()) or 0)
  for _, rule in ipairs(hero and self.rules or {}) do
    if rule(hero) then return true end
  end
  return false
end

function RedHint:InitTigger()
  local isActive = self:IsWanted()
  if isActive == self.dot.IsRedPointActive then return end
  self.dot.IsRedPointActive = isActive
  self.dot:View():ShowHintObj(isActive and native.RedHintTypeEnum.Point or native.RedHintTypeEnum.None)
  self.dot.OnRedPointActiveChange(isActive)
end
