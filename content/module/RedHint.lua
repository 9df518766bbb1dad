-- The red dot on a button or another object. It is visible if one of its rules finds something that the player can do.
-- RedHintTableID contains the ids of its rules. Ids without a rule are ignored.
local RedHint = class("HotScript.GameModule.RedHint.UI.RedHint")
local Changed = "Panel_Feat.ShowButtonHint"
function RedHint.LookAgain() native.News.Tell(Changed, {}) end

local Rules = {
  Notices = function() return require("Notice"):AreNew() end,
  Activities = function() return native.ActivityViewModel.hasReward("") end,
  Affairs = function() return native.StageViewModel.hasPrizes() or require("WorldMap").hasNewAffair() end,
  Ways = function() return #require("WorldMap").newWays() > 0 end,
  Camps = function() return #require("WorldMap").newCamps() > 0 end,
  Soldiers = function() return native.SoldierViewModel.arriving() > 0 and native.SoldierViewModel.secondsLeft() == 0 end,
  Tasks = function() return native.RandomTaskData.Instance():HasReward() end,
  -- The client's flag depends on the official rank, but not on the player's level, which unlocks the page.
  Feat_Event_Hint = function()
    return native.UnlockFunctionHelper.IsUnlock("Button_goverment") and native.HintSystemManager.Instance().Feat_Event_Hint
  end,
  Talents = function()
    for _, talent in ipairs(native.UnlockFunctionHelper.IsUnlock("Button_tianfu") and native.FeatViewModel.talents() or {}) do
      if talent.missing == "" then return true end
    end
  end,
}
for _, category in ipairs {"Resource", "Function", "Defense"} do
  Rules["New" .. category] = function() return require("Shop").hasNew(category) end
end
for _, flag in ipairs {"Feat_LevelUp_Hint", "Feat_SelectHero_Hint", "Feat_Law_Hint"} do
  Rules[flag] = function() return native.HintSystemManager.Instance()[flag] end
end

local function heroes() return native["GameData::PlayerHeroData"].Instance() end
local function holdings() return native["ServerDataSynchronize::ServerDataSynchronizeManager"].Instance() end

local function rises(way) return function(hero) return require("Offer").canRise(hero, way) end end

-- Returns true if one of the things (equipment or soldiers) suits the hero and doesn't belong to a hero yet.
local function hasFree(things, suits)
  for _, thing in ipairs(things) do
    if suits(thing) and not thing:BindingHeroData() then return true end
  end
end

-- Returns a rule that looks for unused equipment which is better than the equipment in one of the hero's slots. The
-- rule checks either the empty or the filled slots.
local function finds(isFilled)
  return function(hero)
    for slot, place in ipairs(native.HeroSlot.ofEquipment(hero)) do
      local function isBetter(equipment) return equipment.tableEquipment.Quality > place.quality end
      local isMeant = place.isOpen and place.isFilled == isFilled
      if isMeant and hasFree(native.EquipmentViewModel.fitting(slot - 1), isBetter) then return true end
    end
  end
end

local function wears(way)
  return function(hero)
    for slot, place in ipairs(native.HeroSlot.ofEquipment(hero)) do
      local offers = native.EquipmentViewModel
      if place.isFilled and offers.step(offers.at(hero, slot - 1), way).missing == "" then return true end
    end
  end
end

-- The rules for a red dot that belongs to one hero. The keys are the ids of the rules.
local OfHero = {
  ["67"] = rises "Level",
  ["103"] = rises "Star",
  ["107"] = rises "Breakthrough",
  ["108"] = rises "Awakening",
  ["109"] = rises "Foster",
  ["104"] = function(hero)
    for slot, place in ipairs(native.HeroSlot.ofSoldiers(hero)) do
      if place.isFilled and native.HeroHelper.CanHeroSoliderUplevel(native.SoldierViewModel.at(hero, slot - 1)) then return true end
    end
  end,
  ["102"] = function(hero)
    local function follows(soldier) return soldier.tableSoldier.RequireHeroLevel <= hero.Level end
    for _, place in ipairs(native.HeroSlot.ofSoldiers(hero)) do
      if not place.isFilled then return hasFree(native.SoldierViewModel.soldiers(), follows) end
    end
  end,
  ["51"] = finds(false),
  ["68"] = finds(true),
  ["55"] = wears "Level",
  ["70"] = wears "Star",
  -- Checks whether the player can pay for a mastery with books or experience. Gems aren't checked: the player nearly
  -- always has enough of them, so the red dot would never disappear.
  ["53"] = function(hero)
    for id in pairs(hero.masteryMap) do
      if rises(id)(hero) or rises(id .. ":3")(hero) then return true end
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
  holdings().OnChange:remove(bind(self, "InitTigger"))
end

-- The client calls this and InitTigger for a new target. That may happen before InitBehaviour.
function RedHint:InitTableList()
  if not self.dot then return end
  self.rules, self.heroRules = {}, {}
  for _, id in ipairs(self.dot.RedHintTableID) do
    self.rules[#self.rules + 1] = Rules[id]
    self.heroRules[#self.heroRules + 1] = OfHero[id]
  end
  if #self.heroRules == 0 or self.watchesHero then return end
  self.watchesHero = true
  heroes().OnUpdateByKey:add(bind(self, "InitTigger"))
  holdings().OnChange:add(bind(self, "InitTigger"))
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
  if not self.dot then return end
  local isActive = self:IsWanted()
  if isActive == self.dot.IsRedPointActive then return end
  self.dot.IsRedPointActive = isActive
  local view = self.dot:View()
  if view then view:ShowHintObj(isActive and native.RedHintTypeEnum.Point or native.RedHintTypeEnum.None) end
  self.dot.OnRedPointActiveChange(isActive)
end

return RedHint
