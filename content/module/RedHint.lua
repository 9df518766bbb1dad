-- The red dot on its object, as long as something that it watches wants the player. Its RedHintTableID names rules;
-- entries that nobody has given a rule yet stay quiet.
local RedHint = class("HotScript.GameModule.RedHint.UI.RedHint")
local Changed = "Panel_Feat.ShowButtonHint"
function RedHint.LookAgain() native.News.Tell(Changed, {}) end

local Rules = {
  Notices = function() return require("Notice"):AreNew() end,
  Activities = function() return native.ActivityOffers.hasReward("") end,
  Affairs = function() return native.StageOffers.hasPrizes() end,
  Ways = function() return #require("WorldMap").newWays() > 0 end,
  Tasks = function() return native.RandomTaskData.Instance():HasReward() end,
}
for _, flag in ipairs {"Feat_LevelUp_Hint", "Feat_SelectHero_Hint", "Feat_Event_Hint", "Feat_Law_Hint"} do
  Rules[flag] = function() return native.HintSystemManager.Instance()[flag] end
end

-- Those about one hero, whom the dot's target names.
local function heroes() return native["GameData::PlayerHeroData"].Instance() end

local OfHero = {
  ["67"] = function(hero) return require("Offer").canRise(hero, "Level") end,
  ["103"] = function(hero) return require("Offer").canRise(hero, "Star") end,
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
  self.rules, self.heroRules = {}, {}
  for _, id in ipairs(self.dot.RedHintTableID) do
    self.rules[#self.rules + 1] = Rules[id]
    self.heroRules[#self.heroRules + 1] = OfHero[id]
  end
  if #self.heroRules == 0 or self.watchesHero then return end
  self.watchesHero = true
  heroes().OnUpdateByKey:add(bind(self, "InitTigger"))
  native.PlayerInfo.Pd().OnTokenChange:add(bind(self, "InitTigger"))
end

function RedHint:IsWanted()
  for _, rule in ipairs(self.rules) do
    if rule() then return true end
  end
  local hero = #self.heroRules > 0 and heroes():IsInit() and heroes():GetDataByKey(tonumber(self.dot:TargetParams()) or 0)
  for _, rule in ipairs(hero and self.heroRules or {}) do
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

return RedHint
