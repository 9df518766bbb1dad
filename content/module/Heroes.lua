local Offer = require "Offer"

local Attack = native.BattleLineupType.Attack
local function stars(hero) return string.rep("★", hero.Star) .. string.rep("☆", hero.heroTableItem.AdvanceLimit - hero.Star) end
local function heroes() return native["GameData::PlayerHeroData"].Instance() end
local function might(hero) return native.Texts.Number(native.HeroHelper.GetHeroBattleValue(hero, Attack)) end

local White, Faint = {r = 1, g = 1, b = 1, a = 1}, {r = 1, g = 1, b = 1, a = 0.25}
local Gold, Gray = {r = 0.98, g = 0.82, b = 0.5, a = 1}, {r = 0.45, g = 0.5, b = 0.58, a = 1}

-- On a card.
local function showHero(cell, hero)
  cell.Image_Icon.sprite = native.Icons.Get(native.IconType.HeroIcon, hero.Icon)
  cell.Image_Frame.sprite = Offer.Frame(hero.Quality)
  cell.Text_Name.text = text(hero.NameTextID)
  cell.Text_Count.text = "Lv" .. hero.Level
  cell.Text_Note.text = stars(hero)
end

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
  self:Fill(self.List_Things, all, function(cell, hero)
    showHero(cell, hero)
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
local Stats = {"MaxHP", "SecondAttack", "SecondCityAttack", "Defence", "Technique", "AttackSpeed"}
local Middle, Size, Turned = {x = 0, y = 0, z = 0}, {x = 165, y = 165, z = 165}, {x = 0, y = 160, z = 0}

local function skill(name, level)
  local row = native.Tables.Get("SkillBasic", name .. level)
  return row and string.format("<color=#FAD180>%s</color>  %s", text(row.SkillName), text(row.SkillDescription)) or ""
end

function Dialog_HeroDetailInfoUI:Created()
  heroes().OnUpdateByKey:add(bind(self, "Show"))
  local function opens(button, screen)
    button.onEnableClick:add(function() native.Screens.Show(screen, self.hero.GUID) end)
  end
  opens(self.Button_Level, "Dialog_HeroLevelupInfo")
  opens(self.Button_Star, "Dialog_HeroAdvance")
  opens(self.Button_Growth, "Dialog_HeroGrowth")
  self.Button_Fill.onEnableClick:add(function() native.SoldierOffers.fill(self.hero.GUID) end)
  self.Button_Lock.onEnableClick:add(function() native.HeroOffers.lock(self.hero, not self.hero.IsLocked) end)
  self.Image_Lock.sprite = native.Icons.Get(native.IconType.UnLockIcon, "UnLockIcon_0")
  self.Text_Level.text = text("UI_Rise_Level")
  self.Text_Star.text = text("UI_Rise_Star")
  self.Text_Growth.text = text("UI_Hero_Growth")
  self.Text_Fill.text = text("UI_Hero_Fill")
  self.Text_Soldiers.text = text("UI_Hero_Soldiers")
  self.Button_Change.onEnableClick:add(function() self:ChangeInLineup() end)
  self.Button_Down.onEnableClick:add(function() native.News.Tell("InternalHeroCtrl.OnLineDownBattleCard", {self.hero.GUID}) end)
  self.Text_Change.text = text("UI_Hero_Change")
  self.Text_Down.text = text("UI_Hero_Down")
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
  self.Model_Hero:InitInfo(native.AssetType.HeroModel, self.hero.Model, Middle, Size, Turned, true, false)
  self:Show()
end

function Dialog_HeroDetailInfoUI:Show()
  local hero = self.hero
  self.Text_Title.text = self.isNew and text("UI_Hero_New", text(hero.NameTextID)) or text(hero.NameTextID)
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
  self.Button_Change:object():setActive(self.stands)
  self.Button_Down:object():setActive(self.stands)
  self:ShowPlaces(self.List_Gear, native.HeroPlace.ofEquipment(hero), self.TapGear)
  self:ShowPlaces(self.List_Soldiers, native.HeroPlace.ofSoldiers(hero), self.TapSoldier)
  self.Image_Lock.color = hero.IsLocked and Gold or Gray
  for _, button in ipairs {self.Button_Level, self.Button_Star, self.Button_Growth, self.Button_Fill, self.Button_Lock} do
    button:object():setActive(self.isOwn)
  end
end

function Dialog_HeroDetailInfoUI:ShowPlaces(list, places, tap)
  self:Fill(list, places, function(cell, place, number)
    cell.Image_Icon.sprite = place.icon
    cell.Image_Icon.color = place.isFilled and White or Faint
    cell.Image_Frame.sprite = self.Frame(place.quality)
    cell.Text_Count.text = place.isFilled and "Lv" .. place.level or place.isOpen and self.isOwn and "+" or ""
    cell.Text_Note.text = place.note
    self.onTap(cell, cell.Button_Card, function()
      if self.isOwn and place.isOpen then tap(self, number - 1, place.isFilled) end
    end)
  end)
end

function Dialog_HeroDetailInfoUI:TapGear(slot, isFilled)
  if not isFilled then return native.Screens.Show("Dialog_EquipmentListUI", self.hero.GUID, slot) end
  native.Screens.Show("Dialog_EquipmentInfoUI", 1, native.EquipmentOffers.at(self.hero, slot))
end

function Dialog_HeroDetailInfoUI:TapSoldier(slot, isFilled)
  if not isFilled then return native.Screens.Show("Dialog_SoldierListUI", self.hero.GUID, slot) end
  native.Screens.Show("Dialog_SoldierInfoUI", 1, native.SoldierOffers.at(self.hero, slot))
end

-- Several who have come at once.
local Dialog_NewHeroes = class("HotScript.GameModule.Hero.UI.Dialog_NewHeroes", Offer)

function Dialog_NewHeroes:Refresh(come)
  self.Text_Title.text = text("UI_GetItem_00")
  self.Text_OK.text = text("UI_MessageUI_02")
  self:Fill(self.List_Things, come, showHero)
end

function Dialog_NewHeroes:Take() self:CloseThis() end
