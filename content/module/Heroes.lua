local Offer = require "Offer"

local Attack = native.BattleLineupType.Attack
local function stars(hero) return string.rep("★", hero.Star) .. string.rep("☆", hero.heroTableItem.AdvanceLimit - hero.Star) end
local function heroes() return native["GameData::PlayerHeroData"].Instance() end
local function might(hero) return native.Texts.Number(native.HeroHelper.GetHeroBattleValue(hero, Attack)) end

-- The player's heroes. What a tap does with one says the kind of list: to look at it, or to choose it for a lineup.
local Dialog_HeroListUI = class("HotScript.GameModule.Hero.UI.Dialog_HeroListUI", Offer)
local ForAttack, ForDrill = 1, 3

function Dialog_HeroListUI:Created()
  heroes().OnUpdateByKey:add(bind(self, "Show"))
  native.News.Listen("Panel_HeroListUI.RefreshHeroList", bind(self, "Show"))
end

function Dialog_HeroListUI:DisposeBehaviour()
  heroes().OnUpdateByKey:remove(bind(self, "Show"))
  native.News.StopListening("Panel_HeroListUI.RefreshHeroList", bind(self, "Show"))
  Screen.DisposeBehaviour(self)
end

function Dialog_HeroListUI:Refresh(kind, index)
  self.kind, self.index = kind, index
  self:Show()
end

-- Only who is free can be chosen for a place.
function Dialog_HeroListUI:Heroes()
  local all, free = native.HeroOffers.heroes(), {}
  if self.kind ~= ForAttack then return all end
  for _, hero in ipairs(all) do
    if not native["GameData::LineupData"].Instance():IsInLineup(Attack, hero.GUID) then free[#free + 1] = hero end
  end
  return free
end

function Dialog_HeroListUI:Show()
  local all = self:Heroes()
  self.Text_Title.text = text("UI_Hero_List", #all)
  self:Fill(self.List_Heroes, all, function(cell, hero)
    cell.Image_Icon.sprite = native.Icons.Get(native.IconType.HeroIcon, hero.Icon)
    cell.Image_Frame.sprite = self.Frame(hero.Quality)
    cell.Text_Name.text = text(hero.NameTextID)
    cell.Text_Count.text = "Lv" .. hero.Level
    cell.Text_Note.text = stars(hero)
    self.onTap(cell, cell.Button_Card, function() self:Choose(hero) end)
  end)
end

function Dialog_HeroListUI:Choose(hero)
  if self.kind ~= ForAttack and self.kind ~= ForDrill then
    return native.Screens.Show("Dialog_HeroDetailInfoUI", {HeroData = hero})
  end
  self:CloseThis()
  if self.kind == ForDrill then return native.News.Tell("PerformingHeroCtrl.OnSelectBattleCard", {hero.GUID}) end
  native.LineupHelper.UpdateTargetLineupAndOtherLineup(Attack, hero.GUID, self.index)
end

-- All about one hero, or one that has just come. Only the player's own can be made stronger.
local Dialog_HeroDetailInfoUI = class("HotScript.GameModule.Hero.UI.Dialog_HeroDetailInfoUI", Offer)
local Stats = {"MaxHP", "SecondAttack", "Defence", "Technique", "AttackSpeed", "MoveSpeed"}
local Middle, Size, Turned = {x = 0, y = 0, z = 0}, {x = 165, y = 165, z = 165}, {x = 0, y = 160, z = 0}

local function skill(name, level)
  local row = native.Tables.Get("SkillBasic", name .. level)
  return row and string.format("<color=#FAD180>%s</color>  %s", text(row.SkillName), text(row.SkillDescription)) or ""
end

function Dialog_HeroDetailInfoUI:Created()
  heroes().OnUpdateByKey:add(bind(self, "Show"))
  self.Button_Level.onEnableClick:add(function() native.Screens.Show("Dialog_HeroLevelupInfo", self.hero.GUID) end)
  self.Button_Star.onEnableClick:add(function() native.Screens.Show("Dialog_HeroAdvance", self.hero.GUID) end)
  self.Button_Change.onEnableClick:add(function() self:ChangeInLineup() end)
  self.Button_Down.onEnableClick:add(function() native.News.Tell("InternalHeroCtrl.OnLineDownBattleCard", {self.hero.GUID}) end)
end

-- Another hero takes his place in the hall.
function Dialog_HeroDetailInfoUI:ChangeInLineup()
  local place = native["GameData::LineupData"].Instance():GetLineupHeroByHeroID(Attack, self.hero.GUID).attackIndex
  self:CloseThis()
  native.Screens.Show("Dialog_HeroListUI", ForAttack, place)
end

function Dialog_HeroDetailInfoUI:DisposeBehaviour()
  heroes().OnUpdateByKey:remove(bind(self, "Show"))
  Screen.DisposeBehaviour(self)
end

function Dialog_HeroDetailInfoUI:Refresh(param, isNew)
  self.hero = param.HeroData or heroes():GetDataByKey(param.HeroGUID)
  self.isNew = isNew
  self.isOwn = not param.isNotMyData and heroes():ContainsKey(self.hero.GUID)
  self.stands = param.ShowChangeBtn == true and param.LineType == Attack
  self:Show()
end

function Dialog_HeroDetailInfoUI:Show()
  local hero = self.hero
  self.Text_Title.text = self.isNew and text("UI_Hero_New", text(hero.NameTextID)) or text(hero.NameTextID)
  self.Model_Hero:InitInfo(native.AssetType.HeroModel, hero.Model, Middle, Size, Turned, true, false)
  self.Text_Stars.text = stars(hero)
  self.Text_Kind.text = native.Texts.HeroCareer(hero.HeroCareer)
  self.Text_Rank.text = text("UI_Hero_Level", hero.Level)
  self.Text_Might.text = text("UI_Hero_Might", might(hero))
  self.Text_Context.text = table.concat({text(hero.heroTableItem.InfoTextID),
    skill(hero.ActiveSkills, hero.ActiveSkillsLevel), skill(hero.PassiveSkills, hero.PassiveSkillsLevel)}, "\n")
  local model = hero:GetBattleUnitModel(Attack)
  self:Fill(self.List_Stats, Stats, function(cell, stat)
    cell.Text_Name.text = text("Property_" .. stat)
    local value = model[stat]
    cell.Text_Value.text = value < 10 and string.format("%.1f", value) or native.Texts.Number(math.floor(value + 0.5))
  end)
  self.Text_Level.text = text("UI_BuildingUpgrade_00")
  self.Text_Star.text = text("UI_Hero_Star")
  self.Text_Change.text = text("UI_Hero_Change")
  self.Text_Down.text = text("UI_Hero_Down")
  self.Button_Change:object():setActive(self.stands)
  self.Button_Down:object():setActive(self.stands)
  self.Button_Level:object():setActive(self.isOwn)
  self.Button_Star:object():setActive(self.isOwn)
end

-- What a hero needs to grow. It stays open for the step after.
local Growth = class("HotScript.GameModule.Hero.UI.Growth", Offer)

function Growth:Refresh(id)
  self.hero = heroes():GetDataByKey(id)
  local offer = self.offers(self.hero)
  self.Text_Title.text = offer.name
  self.Text_Level.text = self:Step(self.hero, offer.tid == "")
  self.Text_Context.text = offer.info
  self.Image_Icon.sprite = offer.icon
  self.ShowCosts(self, offer.costs)
  self:ShowState(offer.missing)
end

function Growth:Take()
  self.Button_OK:SetButtonEnable(false)
  self.raise(self.hero.GUID, function() self:Refresh(self.hero.GUID) end)
end

local Dialog_HeroLevelupInfo = class("HotScript.GameModule.Hero.UI.Dialog_HeroLevelupInfo", Growth)
function Dialog_HeroLevelupInfo.offers(...) return native.HeroOffers.level(...) end
function Dialog_HeroLevelupInfo.raise(...) return native.HeroOffers.raiseLevel(...) end

function Dialog_HeroLevelupInfo:Step(hero, isLast)
  self.Text_OK.text = text("UI_BuildingUpgrade_00")
  return isLast and text("UI_Hero_Level", hero.Level) or text("UI_BuildingUpgrade_01", hero.Level, hero.Level + 1)
end

local Dialog_HeroAdvance = class("HotScript.GameModule.Hero.UI.Dialog_HeroAdvance", Growth)
function Dialog_HeroAdvance.offers(...) return native.HeroOffers.star(...) end
function Dialog_HeroAdvance.raise(...) return native.HeroOffers.raiseStar(...) end

function Dialog_HeroAdvance:Step(hero, isLast)
  self.Text_OK.text = text("UI_Hero_Star")
  return isLast and stars(hero) or text("UI_Hero_StarStep", hero.Star, hero.Star + 1)
end
