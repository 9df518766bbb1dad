local Offer = require "Offer"

-- The game for reviewers of app stores. It replaces the city's main screen if GameConfig contains this edition and the
-- server says that the client is under review. It has five battles, one after the other. Between the battles the player
-- can upgrade heroes.
local Panel_MajiaMain = class("HotScript.GameModule.Majia.UI.Panel_MajiaMain", Offer)
local Majia, Mode, MostHeroes = native["GameData::MajiaData::MajiaGameData"], native.BattleModeType.MajiaPve, 5
local function isInLine(hero)
  return native["GameData::LineupData"].Instance():IsInLineup(native.BattleLineupType.MajiaLine, hero.GUID)
end

-- The service doesn't store which heroes the player has taken out of the lineup, so this device does.
local Kind, Name = native["LocalData::LocalDataType"].EditModelState, "Majia"
local function resting() return native.DeviceRecords.Load(Kind, Name) or {} end
local function rest(hero, isResting)
  local all = resting()
  all[tostring(hero)] = isResting or nil
  native.DeviceRecords.Save(Kind, Name, all)
end

function Panel_MajiaMain:Created()
  for id in pairs(resting()) do Majia.Instance():RemoveLineHero(tonumber(id)) end
  self.Text_Title.text, self.Text_Hint.text = text("UI_Majia_Title"), text("UI_Majia_Heroes")
  self:Follow(native["GameData::PlayerHeroData"].Instance().OnUpdateByKey, "Show")
  self:Follow("Dialog_MajiaHeroData.handleOnUpdateHeroData", "Show")
end

function Panel_MajiaMain:Refresh() self:Show() end

function Panel_MajiaMain:Show()
  local offers, rows = native.StageViewModel, {}
  for i, stage in ipairs(offers.of(Mode)) do
    stage.time = offers.hasPassed(stage.tid) and text("UI_WorldMap_Done") or ""
    rows[i] = {offer = stage, word = text("UI_WorldMap_Fight"), take = function() self:Fight(stage) end}
  end
  self:ShowRows(self.List_Offers, rows)
  self:Fill(self.List_Heroes, native.HeroViewModel.heroes(), function(cell, hero)
    cell.Image_Icon.sprite = native.Icons.Get(native.IconType.HeroIcon, hero.Icon)
    cell.Image_Frame.sprite = Offer.Frame(hero.Quality)
    cell.Text_Name.text, cell.Text_Count.text = text(hero.NameTextID), "Lv" .. hero.Level
    cell.Image_Attack:object():setActive(isInLine(hero))
    cell.Text_Raise.text = text("UI_Majia_Raise")
    self.onTap(cell, cell.Button_Card, function() self:Exchange(hero) end)
    self.onTap(cell, cell.Button_Raise, function() native.Screens.Show("Dialog_MajiaHeroLevelupInfo", hero.GUID) end)
  end)
end

-- Adds the hero to the first free slot of the lineup. A hero that is already in the lineup is removed from it.
function Panel_MajiaMain:Exchange(hero)
  local game, taken = Majia.Instance(), {}
  for _, place in pairs(game:LineHero()) do taken[place] = true end
  if isInLine(hero) then
    game:RemoveLineHero(hero.GUID)
    rest(hero.GUID, true)
  else
    for place = 1, MostHeroes do
      if not taken[place] then
        game:AddLineHero(hero.GUID, place)
        rest(hero.GUID, false)
        break
      end
    end
  end
  self:Show()
end

function Panel_MajiaMain:Fight(stage)
  if next(Majia.Instance():LineHero()) then return native.StageViewModel.fight(Mode, stage.tid) end
  native.Screens.DriftAlert(text("UI_Majia_None"))
  self:Show()
end

-- The result of a battle in the game for reviewers.
local Panel_MajiaBattleOver = class("HotScript.GameModule.Majia.UI.Panel_MajiaBattleOver", Offer)

function Panel_MajiaBattleOver:Refresh()
  native.Screens.Close("Panel_MajiaPlayerGuide")
  if not native.PlayerInfo.Pd():IsLogin() then
    -- After the first battle of a new player, a film follows, and there is no city yet.
    return native.Screens.CloseByAnimType(self.adaptor, native.UIAnimationType.None)
  end
  local stage, isWin = native.Guide.Battle(), native.RaidViewModel.outcome().stars > 0
  local result = isWin and "UI_Majia_Won" or "UI_Majia_Lost"
  self.Text_Title.text, self.Text_Context.text = text(result), text(result .. "_Info")
  self.Text_OK.text = text("UI_Majia_Next")
  local game = Majia.Instance()
  -- PassCityDic[stage] is false until the reward has been shown. The server has already added the reward.
  local isNew = game.PassCityDic[stage] == false
  if isNew then game:GetPassCityRewards(stage) end
  self.ShowCosts(self, isNew and native.DisplayItems.gains(native.DisplayItems.ofReq(native.Tables.Get("Examine", stage).Reward)) or {})
end

function Panel_MajiaBattleOver:Take() native.CommonMessageHandle.Instance():SendOnC2S_Return_Home() end
