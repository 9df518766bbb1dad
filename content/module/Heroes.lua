local Offer = require "Offer"

local Attack = native.BattleLineupType.Attack
local function stars(hero) return string.rep("★", hero.Star) .. string.rep("☆", hero.heroTableItem.AdvanceLimit - hero.Star) end
local function heroes() return native["GameData::PlayerHeroData"].Instance() end
-- Plays the voice of a new hero.
local function greet(hero)
  local sounds = native.TableQuestions.GetSoundByCodeName(hero.ListID)
  if sounds then native.SoundManager.Instance():PlayVoice(sounds.RecruitVoice) end
end
local function might(hero) return native.Texts.Number(native.HeroHelper.GetHeroBattleValue(hero, Attack)) end

local Signs = {Attack = Attack, Defence = native.BattleLineupType.Defend, Arena = native.BattleLineupType.Arena}

-- Shows a hero on a card. Icons show whether the hero is in the lineups for attack, defence and the arena.
local function showHero(cell, hero)
  cell.Image_Icon.sprite = native.Icons.Get(native.IconType.HeroIcon, hero.Icon)
  cell.Image_Frame.sprite = Offer.Frame(hero.Quality)
  cell.Image_Career.sprite = native.Icons.Get(native.IconType.Career, native.Tables.Get("Career", tostring(hero.HeroCareer)).Hero_Full_Career_Icon)
  cell.Image_Career:object():setActive(true)
  cell.Text_Name.text = text(hero.NameTextID)
  cell.Text_Count.text = "Lv" .. hero.Level
  cell.Text_Note.text = stars(hero)
  for sign, lineup in pairs(Signs) do
    cell["Image_" .. sign]:object():setActive(native.PlayerInfo.CheckHeroInList(lineup, hero))
  end
  cell.Image_Lock:object():setActive(hero.IsLocked)
  cell.Group_New:setActive(native.HeroDataHelper.IsNewGet(hero))
end

-- The list of the player's heroes. If `kind` is ForAttack or ForDrill, a tap chooses the hero for this lineup;
-- otherwise it shows the hero.
local Dialog_HeroListUI = class("HotScript.GameModule.Hero.UI.Dialog_HeroListUI", Offer)
local ForAttack, ForDrill = 1, 3

function Dialog_HeroListUI:Created()
  self:Follow(heroes().OnUpdateByKey, "Show")
  self:Follow("Panel_HeroListUI.RefreshHeroList", "Show")
end

-- `index` is the place in the lineup whose hero is replaced; nil: a free place.
function Dialog_HeroListUI:Refresh(kind, index)
  self.kind, self.index = kind, index or 0
  self:Show()
end

-- Returns the heroes for the list. If the player chooses a hero for a lineup, these are the heroes that can join it.
function Dialog_HeroListUI:Heroes()
  if self.kind == ForDrill then return native.PerformingHelper.Instance():heroesFor(self.index) end
  local all, free = native.HeroViewModel.heroes(), {}
  if self.kind ~= ForAttack then return all end
  for _, hero in ipairs(all) do
    if not native["GameData::LineupData"].Instance():IsInLineup(Attack, hero.GUID) then free[#free + 1] = hero end
  end
  return free
end

function Dialog_HeroListUI:Show()
  local all = self:Heroes()
  self.Text_Title.text = text("UI_Hero_List", #all)
  self.Text_Empty.text = #all == 0 and text("UI_Hero_NoneFree") or ""
  self:FitTo(self.List_Things, #all)
  self:Fill(self.List_Things, all, function(cell, hero, number)
    showHero(cell, hero)
    self.onTap(cell, cell.Button_Card, function() self:Choose(all, number) end)
  end)
end

function Dialog_HeroListUI:Choose(all, number)
  local hero = all[number]
  if self.kind ~= ForAttack and self.kind ~= ForDrill then
    return native.Screens.Show("Dialog_HeroDetailInfoUI", {HeroData = hero, sortedList = all, CurIndex = number - 1})
  end
  self:CloseThis()
  if self.kind == ForDrill then return native.News.Tell("PerformingHeroCtrl.OnSelectBattleCard", {hero.GUID}) end
  native.LineupHelper.UpdateTargetLineupAndOtherLineup(Attack, hero.GUID, self.index)
end

-- The details of one hero. For a new hero, the screen also plays the hero's voice. Only the player's own heroes can be
-- upgraded here.
local Dialog_HeroDetailInfoUI = class("HotScript.GameModule.Hero.UI.Dialog_HeroDetailInfoUI", Offer)
local Stats = {"MaxHP", "SecondAttack", "SecondCityAttack", "Defence", "Technique", "AttackSpeed"}
-- How the player changes a hero in each lineup. `change` opens the heroes that can replace it. `down` is the name of
-- the message that removes it from the lineup; nil: it can't be removed here.
local Lineups = {
  [Attack] = {
    change = function(place) native.Screens.Show("Dialog_HeroListUI", ForAttack, place) end,
    down = "InternalHeroCtrl.OnLineDownBattleCard",
  },
  [native.BattleLineupType.Arena] = {
    change = function() native.Screens.Show("Panel_Shop", {Page = 3}, 2) end,
    down = "ArenaHeroCtrl.OnRemoveBattleCard",
  },
  [native.BattleLineupType.Performing] = {
    change = function(place) native.Screens.Show("Dialog_HeroListUI", ForDrill, place) end,
  },
}
local Middle, Size, Turned = {x = 0, y = 0, z = 0}, {x = 118, y = 118, z = 118}, {x = 0, y = 160, z = 0}

-- Returns the rows of the hero's skills, and the level that the hero needs to awaken and get the last one; nil: the hero
-- has all these skills.
local function skillsOf(hero)
  local skills = {native.Tables.Get("SkillBasic", hero.ActiveSkills .. hero.ActiveSkillsLevel)}
  skills[#skills + 1] = native.Tables.Get("SkillBasic", hero.PassiveSkills .. hero.PassiveSkillsLevel)
  local kind = hero.heroTableItem
  if not kind.IsAwaken then return skills end
  local awakening = native.Tables.Get("HeroAwaken", "HeroAwaken_" .. kind.AwakenTypeNum .. "_" .. math.max(hero.AwakenCount, 1))
  skills[#skills + 1] = native.Tables.Get("SkillBasic", hero.ExtraSkills .. awakening.ExtraSkillsLevel)
  return skills, hero.AwakenCount == 0 and awakening.HeroLevel or nil
end

-- Returns true if recruited soldiers have arrived, but the player hasn't received them yet.
local function areSoldiersWaiting() return native.SoldierViewModel.arriving() > 0 and native.SoldierViewModel.secondsLeft() == 0 end

function Dialog_HeroDetailInfoUI:Created()
  self:Follow(heroes().OnUpdateByKey, "Show")
  local function opens(button, screen)
    button.onEnableClick:add(function() native.Screens.Show(screen, self.hero.GUID) end)
  end
  opens(self.Button_Level, "Dialog_HeroLevelupInfo")
  opens(self.Button_Star, "Dialog_HeroAdvance")
  opens(self.Button_Growth, "Dialog_HeroGrowth")
  self.Button_Fill.onEnableClick:add(function()
    if areSoldiersWaiting() then return native.SoldierViewModel.receive(function() self:Show() end) end
    native.SoldierViewModel.fill(self.hero.GUID)
  end)
  self.Button_Lock.onEnableClick:add(function() native.HeroViewModel.lock(self.hero, not self.hero.IsLocked) end)
  self.Text_Level.text = text("UI_Rise_Level")
  self.Text_Star.text = text("UI_Rise_Star")
  self.Text_Growth.text = text("UI_Hero_Growth")
  self.Button_Change.onEnableClick:add(function() self:ChangeInLineup() end)
  self.Button_Down.onEnableClick:add(function() self:TakeDown() end)
  self.Button_Before.onEnableClick:add(function() self:Turn(-1) end)
  self.Button_Next.onEnableClick:add(function() self:Turn(1) end)
  self.Button_Fates.onEnableClick:add(function()
    native.Screens.Show("Dialog_HeroFateInfo", {HeroData = self.hero, LineType = Attack})
  end)
  self.Text_Fates.text = text("UI_Hero_Fates")
  self.Text_Change.text = text("UI_Hero_Change")
  self.Text_Down.text = text("UI_Hero_Down")
end

-- Takes the hero out of the lineup. A hero of the attack lineup also leaves the lineups for defence and the arena. So the
-- player is asked first if the hero is in one of them.
function Dialog_HeroDetailInfoUI:TakeDown()
  local hero, down, Type, others = self.hero, Lineups[self.lineup].down, native.BattleLineupType, {}
  local function leave() native.News.Tell(down, {hero.GUID}) end
  for _, other in ipairs(self.lineup == Attack and {{Type.Defend, "UI_Hero_Defence"}, {Type.Arena, "UI_Arena_Title"}} or {}) do
    if native["GameData::LineupData"].Instance():IsInLineup(other[1], hero.GUID) then others[#others + 1] = text(other[2]) end
  end
  if #others == 0 then return leave() end
  local question = text("UI_Hero_DownAsk", text(hero.NameTextID), table.concat(others, "、"))
  native.Screens.Confirm(text("UI_Hero_Down"), question, function(yes) if yes then leave() end end)
end

-- Shows the previous or the next hero of the list from which the screen was opened.
function Dialog_HeroDetailInfoUI:Turn(by)
  local param = self.param
  param.CurIndex = (param.CurIndex + by) % #param.sortedList
  param.HeroData = param.sortedList[param.CurIndex + 1]
  self:Refresh(param)
end

-- Opens the heroes that can replace the shown hero in the lineup. The player may have turned to another hero than the
-- one that was tapped, so the slot is searched again.
function Dialog_HeroDetailInfoUI:ChangeInLineup()
  local place = native["GameData::LineupData"].Instance():GetLineupHeroByHeroID(self.lineup, self.hero.GUID).attackIndex
  native.News.Tell("InternalHeroCtrl.OnChangeClickPos", {place - 1})
  self:CloseThis()
  Lineups[self.lineup].change(place)
end

function Dialog_HeroDetailInfoUI:Refresh(param, isNew)
  self.hero = param.HeroData or heroes():GetDataByKey(param.HeroGUID)
  self.isNew = isNew
  if isNew then greet(self.hero) end
  self.isOwn = not param.isNotMyData and heroes():ContainsKey(self.hero.GUID)
  self.lineup = Lineups[param.LineType] and param.LineType or Attack
  self.canChange = param.ShowChangeBtn == true
  self.canLeave = param.ShowLinedownBtn == true or self.canChange and self.lineup == Attack
  if self.isOwn and native.HeroDataHelper.IsNewGet(self.hero) then
    native.HeroDataHelper.IsNewGet(self.hero, false)
    native.News.Tell("Panel_HeroListUI.RefreshHeroList", {})
  end
  for _, button in ipairs {self.Button_Before, self.Button_Next} do
    button:object():setActive(param.sortedList ~= nil and #param.sortedList > 1)
  end
  local canRotate, hidesEffect = true, false
  self.Model_Hero:InitInfo(native.AssetType.HeroModel, self.hero.Model, Middle, Size, Turned, canRotate, hidesEffect)
  self:Show()
end

function Dialog_HeroDetailInfoUI:Show()
  local hero = self.hero
  local isFirst = self.isNew and heroes():GetSameHeroCount(hero.ListID) == 1
  self.Text_Title.text = isFirst and text("UI_Hero_New", text(hero.NameTextID)) or text(hero.NameTextID)
  self.Text_Stars.text = stars(hero)
  self.Text_Kind.text = native.Texts.HeroCareer(hero.HeroCareer)
  self.Text_Rank.text = text("UI_Hero_Level", hero.Level)
  self.Text_Might.text = text("UI_Hero_Might", might(hero))
  self.Text_Context.text = text(hero.heroTableItem.InfoTextID)
  local skills, awakensAt = skillsOf(hero)
  self:Fill(self.List_Skills, skills, function(cell, skill, number)
    cell.RawImage_Picture.texture = native.Icons.Picture(native.AssetType.SkillTexture, skill.Icon)
    cell.Text_Name.text = text(skill.SkillName)
    cell.Text_Missing.text = awakensAt and number == #skills and text("UI_Hero_AwakenedSkill", awakensAt) or ""
    cell.Text_Context.text = text(skill.SkillDescription)
  end)
  self:ShowFates()
  local model = hero:GetBattleUnitModel(Attack)
  self:Fill(self.List_Stats, Stats, function(cell, stat)
    cell.Image_Icon.sprite = native.Icons.Get(native.IconType.Property, "property_" .. stat)
    cell.Text_Name.text = text("Property_" .. stat)
    local value = model[stat]
    cell.Text_Value.text = value < 10 and string.format("%.1f", value) or native.Texts.Number(math.floor(value + 0.5))
  end)
  self.Button_Change:object():setActive(self.canChange)
  self.Button_Down:object():setActive(self.canLeave)
  self:ShowPlaces(self.List_Gear, native.HeroSlot.ofEquipment(hero), self.TapGear)
  self:ShowPlaces(self.List_Soldiers, native.HeroSlot.ofSoldiers(hero), self.TapSoldier)
  local areWaiting = self.isOwn and areSoldiersWaiting()
  self.Text_Soldiers.text = areWaiting and text("UI_Draft_There", native.SoldierViewModel.arriving()) or text("UI_Hero_Soldiers")
  self.Text_Soldiers.color = areWaiting and Colours.gold or Colours.mist
  self.Text_Fill.text = text(areWaiting and "UI_Draft_Receive" or "UI_Hero_Fill")
  self.Image_Lock.sprite = native.Icons.Get(native.IconType.TipsIcon, hero.IsLocked and "HeroLocked" or "HeroUnlocked")
  for _, button in ipairs {self.Button_Level, self.Button_Star, self.Button_Growth, self.Button_Fill, self.Button_Lock} do
    button:object():setActive(self.isOwn)
  end
end

-- Shows the names of the hero's fates, the icon of the first one, and how many of them are active.
function Dialog_HeroDetailInfoUI:ShowFates()
  local fates, names, holding = native.HeroViewModel.fates(self.hero, Attack), {}, 0
  for i, fate in ipairs(fates) do
    names[i] = fate.name
    if fate.holds then holding = holding + 1 end
  end
  self.Text_Bound:object():parent():setActive(#fates > 0)
  if #fates == 0 then return end
  self.Image_Fate.sprite = fates[1].icon
  self.Text_Bound.text = table.concat(names, "、")
  self.Text_Holds.text = text("UI_Fate_Count", holding, #fates)
end

function Dialog_HeroDetailInfoUI:ShowPlaces(list, places, tap)
  self:Fill(list, places, function(cell, place, number)
    cell.Image_Icon.sprite = place.icon
    cell.Image_Icon.color = place.isFilled and Colours.bright or Colours.faint
    cell.Image_Frame.sprite = self.Frame(place.quality)
    cell.Image_Frame.color = cell.Image_Icon.color
    cell.Text_Count.text = place.isFilled and "Lv" .. place.level or place.isOpen and self.isOwn and "+" or ""
    cell.Text_Note.text = place.note
    self.onTap(cell, cell.Button_Card, function()
      if self.isOwn and place.isOpen then tap(self, number - 1, place.isFilled) end
    end)
  end)
end

function Dialog_HeroDetailInfoUI:TapGear(slot, isFilled)
  if not isFilled then return native.Screens.Show("Dialog_EquipmentListUI", self.hero.GUID, slot) end
  native.Screens.Show("Dialog_EquipmentInfoUI", 1, native.EquipmentViewModel.at(self.hero, slot))
end

function Dialog_HeroDetailInfoUI:TapSoldier(slot, isFilled)
  if not isFilled then return native.Screens.Show("Dialog_SoldierListUI", self.hero.GUID, slot) end
  native.Screens.Show("Dialog_SoldierInfoUI", 1, native.SoldierViewModel.at(self.hero, slot))
end

-- The hero's fates. Each is a bond with other heroes or with equipment. A fate makes the hero stronger while these
-- heroes are in the lineup and the hero wears this equipment.
local Dialog_HeroFateInfo = class("HotScript.GameModule.Hero.UI.Dialog_HeroFateInfo", Screen)
local Most = 5

function Dialog_HeroFateInfo:Refresh(param)
  local fates = native.HeroViewModel.fates(param.HeroData, param.LineType)
  self.Text_Title.text = text("UI_Fate_Title", text(param.HeroData.NameTextID))
  self.Text_Empty.text = #fates == 0 and text("UI_Fate_None") or ""
  self:FitTo(self.List_Fates, #fates)
  self:Fill(self.List_Fates, fates, function(cell, fate)
    cell.Image_Icon.sprite = fate.icon
    cell.Text_Name.text = fate.name
    cell.Text_State.text = fate.missing ~= "" and fate.missing or text(fate.holds and "UI_Fate_Holds" or "UI_Fate_Not")
    cell.Text_State.color = fate.holds and Colours.gain or Colours.mist
    cell.Text_Context.text = fate.info
    cell.Text_Effect.text = fate.effect
    for i = 1, Most do
      local partner, box = fate.partners[i], cell["Partner_" .. i]
      box:setActive(partner ~= nil)
      if partner then self.ShowPartner(native.Screens.Parts(box), partner) end
    end
  end)
end

-- Shows a partner of a fate. Its icon is faint if the hero isn't in the lineup, or the equipment isn't worn.
function Dialog_HeroFateInfo.ShowPartner(parts, partner)
  parts.Image_Icon.sprite = partner.icon
  parts.Image_Icon.color = partner.missing == "" and Colours.bright or Colours.faint
  parts.Image_Frame.sprite = Offer.Frame(partner.quality)
  parts.Text_Name.text = partner.name
end

-- Shows ten new heroes on cards, which turn over one after the other. The button turns over all remaining cards at
-- once.
local Dialog_NewHeroes = class("HotScript.GameModule.Hero.UI.Dialog_NewHeroes", Offer)

function Dialog_NewHeroes:Refresh(come)
  self.open = 0
  self.Text_Title.text = text("UI_Recruit_Come", #come)
  self.Text_OK.text = text("UI_Recruit_OpenAll")
  self.adaptor:start(function()
    coroutine.yield(0.5)
    while self.open < #come do
      self:TurnNext(come)
      coroutine.yield(0.35)
    end
  end)
end

function Dialog_NewHeroes:TurnNext(come)
  self.open = self.open + 1
  greet(come[self.open])
  self.Reveal_Heroes:ShowCardFast(self.open - 1, come[self.open].heroTableItem)
  if self.open == #come then self.Text_OK.text = text("UI_MessageUI_02") end
end

function Dialog_NewHeroes:Take()
  if self.open == #self.param then return self:CloseThis() end
  while self.open < #self.param do self:TurnNext(self.param) end
end
