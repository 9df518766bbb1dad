local Offer = require "Offer"

-- Screens that celebrate a success. Their templates use Widgets/Moment. They close after a while or with a tap.

-- Celebrates a new level of the player.
local Dialog_LevelUpInfo = class("HotScript.GameModule.PlayerInfo.UI.Dialog_LevelUpInfo", Screen)

function Dialog_LevelUpInfo:Refresh()
  local player = native.PlayerInfo.Pd()
  self.Text_Title.text = text("UI_LevelUp_Title")
  self.Text_Level.text = text("UI_BuildingUpgrade_01", player.BeginLevel, player.EndLevel)
  local news = {}
  for _, line in ipairs{self.Risen(player.BeginLevel, player.EndLevel), self.Opened(player.BeginLevel, player.EndLevel)} do
    if line ~= "" then news[#news + 1] = line end
  end
  self.Text_Context.text = table.concat(news, "\n")
  self.Image_Icon.sprite = Offer.Head(player:Head())
end

-- Returns a text with the new maximum level of heroes and the new maximum of action points, if they have changed.
function Dialog_LevelUpInfo.Risen(from, to)
  local risen, before, now = {}, 0, 0
  for _, row in ipairs(native.Tables.All("hero_levels")) do
    if row.CityLevel <= from then before = math.max(before, row.ID) end
    if row.CityLevel <= to then now = math.max(now, row.ID) end
  end
  if now > before then risen[1] = text("UI_LevelUp_Heroes", now) end
  local points = native.Tables.Get("att_recover_auto", "Pnt_AP")
  if points.CityLevels > 0 and to // points.CityLevels > from // points.CityLevels then
    risen[#risen + 1] = text("UI_LevelUp_Info", native.PlayerInfo.Pd():GetTokMax("Pnt_AP"))
  end
  return table.concat(risen)
end

-- Returns a text with the functions that are unlocked between the player's levels `from` and `to`.
function Dialog_LevelUpInfo.Opened(from, to)
  local names = {}
  for _, row in ipairs(native.Tables.All("Function_unlock")) do
    local isNew = row.City_level > from and row.City_level <= to and native.UnlockFunctionHelper.IsUnlock(row.ListID)
    if isNew and row.NameTextID ~= "" then names[#names + 1] = text(row.NameTextID) end
  end
  return #names > 0 and text("UI_LevelUp_Opened", table.concat(names, "、")) or ""
end

-- Celebrates a new level of the town hall. It opens when the new model is visible, unless another window is open.
local Panel_HallRisen = class("HotScript.GameModule.Main.UI.Panel_HallRisen", Screen)
local UntilItStands = 1.2

local function celebrate(group)
  if group ~= "TownHall" then return end
  native.Timers.After(UntilItStands, function()
    if native.PlayerScene.Instance() and not native.Screens.HasWindow() then
      native.Screens.Show("Panel_HallRisen", native.PlayerInfo.Instance():MapRawData():GetTownHall().level)
    end
  end)
end
local work = native.BuildServerMessage.Instance()
work.OnResponse_C2S_Building_Complete:add(celebrate)
work.OnResponse_C2S_Building_Complete_Gem:add(celebrate)

function Panel_HallRisen:Refresh(level)
  local hall = native.Tables.Get("buildings", "TownHall" .. level)
  self.Text_Title.text = text("UI_HallRisen_Title")
  self.Text_Level.text = text("UI_BuildingUpgrade_01", level - 1, level)
  local more = {}
  for i, fact in ipairs(native.BuildingFact.broughtBy(level)) do more[i] = fact.name .. " " .. fact.now end
  self.Text_Context.text = #more > 0 and text("UI_HallRisen_More", table.concat(more, "、")) or text("UI_HallRisen_Info")
  self.Image_Icon.sprite = native.Icons.Get(native.IconType.BuildingIcon, hall.HudIcon)
end

-- Shows a new hero. The colour of the light depends on the hero's quality.
local Panel_HeroComes = class("HotScript.GameModule.Recruit.UI.Panel_HeroComes", Screen)
local Lights = {
  {r = 0.62, g = 0.78, b = 0.66, a = 1}, {r = 0.4, g = 0.72, b = 1, a = 1}, {r = 0.76, g = 0.5, b = 1, a = 1},
  {r = 1, g = 0.74, b = 0.32, a = 1}, {r = 1, g = 0.5, b = 0.28, a = 1},
}
local Middle, Size, Turned = {x = 0, y = 0, z = 0}, {x = 148, y = 148, z = 148}, {x = 0, y = 155, z = 0}

function Panel_HeroComes:Refresh(hero)
  self.Text_Title.text = text("UI_Hero_New", text(hero.NameTextID))
  self.Text_Level.text = native.Tables.Get("Quality", string.format("%d", hero.Quality)).Name
  self.Text_Context.text = text(hero.heroTableItem.InfoTextID)
  self.RawImage_Rays.color = Lights[math.min(math.max(hero.Quality, 1), #Lights)]
  local canRotate, hidesEffect = false, false
  self.Model_Hero:InitInfo(native.AssetType.HeroModel, hero.Model, Middle, Size, Turned, canRotate, hidesEffect)
  self.Model_Hero:Cheer()
end
