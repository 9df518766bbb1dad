local Steps = require "Growth"
local Offer = require "Offer"
local Artefact = require "Artefact"

-- The player's armour. The pieces that the player wears make all of the player's heroes stronger. A slot for armour has
-- a level and stars, which multiply the stats of the piece in it.
local PlayerArmorData = class("HotScript.GameModule.UserArmor.Data.PlayerArmorData")
PlayerArmorData.Instance = PlayerArmorData()
local Keys, Stats = {"1", "2", "3", "4"}, {"MaxHP", "SecondAttack", "SecondCityAttack", "Defence", "Technique"}

PlayerArmorData.places, PlayerArmorData.pieces, PlayerArmorData.OnChange = {}, {}, newEvent()

function PlayerArmorData:Load(kept)
  self.places, self.pieces = {}, {}
  for _, key in ipairs(Keys) do
    local place = kept and kept.places[key] or {level = 1, stars = 0, piece = 0}
    self.places[key] = {key = key, level = place.level, stars = place.stars, piece = place.piece}
  end
  for _, piece in ipairs(kept and kept.pieces or {}) do self.pieces[piece.instanceId] = piece.codeName end
  native["GameData::PlayerHeroData"].Instance():SetNeedUpdateAllHeroBattleProperty()
end

-- The client calls this when the player gets a piece of armour. The last four arguments are always 0.
function PlayerArmorData:AddArmorModel(id, codeName, _, _, _, _)
  self.pieces[id] = codeName
  self:Tell()
end

function PlayerArmorData:RemoveArmorModel(id)
  self.pieces[id] = nil
  self:Tell()
end

function PlayerArmorData:CountPieces()
  local count = 0
  for _ in pairs(self.pieces) do count = count + 1 end
  return count
end

function PlayerArmorData:Tell()
  native["GameData::PlayerHeroData"].Instance():SetNeedUpdateAllHeroBattleProperty()
  self.OnChange()
end

-- Returns the table row of the piece in this slot; nil: the slot is empty.
function PlayerArmorData:Worn(place) return self.pieces[place.piece] and native.Tables.Get("UserArmor", self.pieces[place.piece]) end

function PlayerArmorData:Gives(place, stat, level, stars)
  local row = self:Worn(place)
  return row and row[stat] * native.HeroPropertyHelper.armourFactor(level or place.level, stars or place.stars) or 0
end

-- Adds the bonuses of the armour and of the artefact to the stats of one of the player's own heroes. Other heroes stay
-- unchanged. The client calls this function.
local Helper = class("HotScript.GameModule.HeroProperty.HotScriptHeroPropertyHelper")
local OwnHero = 1

function Helper.FillHeroProperty(from, id, hero, enemy, base, add, after)
  if from ~= OwnHero then return end
  for _, place in pairs(PlayerArmorData.Instance.places) do
    if place.piece ~= 0 then
      for _, stat in ipairs(Stats) do add:Add(stat, PlayerArmorData.Instance:Gives(place, stat), 0) end
    end
  end
  local artefact = Artefact:Row()
  for _, stat in ipairs(artefact and Stats or {}) do add:Add(stat, artefact[stat], 0) end
end

local function send(message, fields)
  local hall = native.BuildingAddress.townHall()
  native.Messages.Send(message, "TownHall", hall.id, fields)
end

local function icon(name) return native.Icons.Get(native.IconType.UserArmor, name) end

-- The screen with the player's four slots for armour. It shows the pieces in the slots, and the price of the next level
-- or star of each slot.
local Panel_UserArmor = class("HotScript.GameModule.UserArmor.UI.Panel_UserArmor", Steps)
local data = PlayerArmorData.Instance

function Panel_UserArmor:Created() self:Follow(data.OnChange, "Show") end
function Panel_UserArmor:Refresh() self:Show() end

-- Returns true if an upgrade needs nothing but its price.
local function needsOnlyPrice(offer) return offer.missing == native.DisplayItems.missingIn(offer.costs) end

function Panel_UserArmor:Show()
  self.Text_Title.text = text("UI_Armour_Title")
  local rows = {}
  for _, key in ipairs(Keys) do
    local place = data.places[key]
    local level = native.EquipmentViewModel.armourStep(place.level, place.stars, "Level")
    local star = native.EquipmentViewModel.armourStep(place.level, place.stars, "Star")
    local canStar = star.missing == "" or needsOnlyPrice(star) and not needsOnlyPrice(level)
    local needsStar = star.tid ~= "" and level.missing ~= "" and canStar
    local offer, row = needsStar and star or level, data:Worn(place)
    offer.icon = icon(row and row.Icon or "icon_armtype_" .. key)
    offer.name = row and text(row.NameTextID) or text("UI_Armour_" .. key)
    offer.time = text("UI_Step_Stage", place.level) .. "  " .. string.rep("★", place.stars)
    offer.info = self:Gains(place, row, offer.tid ~= "" and 1 or 0, needsStar)
    rows[#rows + 1] = {
      offer = offer,
      word = text(needsStar and "UI_Gear_Star" or "UI_Gear_Level"),
      take = function() self:Raise(place, needsStar) end,
      extra = {word = text(row and "UI_Gear_Change" or "UI_Armour_Wear"),
        act = function() native.Screens.Show("Dialog_UserArmorList", key) end},
    }
  end
  self:ShowSteps(rows)
end

-- Returns a text with the stats that the piece in a slot gives now and, in green, after `steps` more levels or stars.
-- For an empty slot, the text shows by how many percent the slot would raise the stats of a piece.
function Panel_UserArmor:Gains(place, row, steps, areStars)
  local level, stars = place.level + (areStars and 0 or steps), place.stars + (areStars and steps or 0)
  local function gain(now, next, unit)
    local function shown(value) return "+" .. math.floor(value + 0.5) .. unit end
    return shown(now) .. (next > now and " → <color=#87FF7E>" .. shown(next) .. "</color>" or "")
  end
  if not row then
    local function percent(...) return (native.HeroPropertyHelper.armourFactor(...) - 1) * 100 end
    return text("UI_Armour_Empty", gain(percent(place.level, place.stars), percent(level, stars), "%"))
  end
  local gains = {}
  for _, stat in ipairs(Stats) do
    local now, next = data:Gives(place, stat), data:Gives(place, stat, level, stars)
    if now > 0 then gains[#gains + 1] = text("Property_" .. stat) .. " " .. gain(now, next, "") end
  end
  return text("UI_Armour_Gives", table.concat(gains, "　"))
end

-- Upgrades a slot for armour by one level or star. The heroes' stats and the screen are updated when the server has
-- subtracted the price.
function Panel_UserArmor:Raise(place, isStar)
  if isStar then
    place.stars = place.stars + 1
    send("C2S_UserEquipment_Part_Advance_Up", {key = place.key, advanceCount = place.stars})
  else
    place.level = place.level + 1
    send("C2S_UserEquipment_Part_Level_Up", {key = place.key, level = place.level})
  end
  local paid = Steps.OnHoldingsChange()
  local function tell()
    paid:remove(tell)
    data:Tell()
  end
  paid:add(tell)
end

-- The pieces for a slot: first those that the player owns, then those that can be made from fragments.
local Dialog_UserArmorList = class("HotScript.GameModule.UserArmor.UI.Dialog_UserArmorList", Offer)

function Dialog_UserArmorList:Created()
  Offer.Created(self)
  self:Follow(data.OnChange, "Show")
end

function Dialog_UserArmorList:Refresh(key)
  self.place = assert(data.places[key], "Unknown armour slot")
  self.Text_Title.text = text("UI_Armour_" .. key)
  self:Show()
end

local function isBetter(row, other)
  if row.Quality > other.Quality then return true end
  for _, stat in ipairs(Stats) do
    if row[stat] > other[stat] then return true end
  end
  return false
end

-- Returns the pieces that the player can spare: those that aren't better than the worn piece. If the player wears none,
-- compares them with the best piece.
local function spareOf(entries)
  local kept, spare = entries[1], {}
  for _, entry in ipairs(entries) do
    if entry.isWorn then kept = entry end
  end
  for _, entry in ipairs(entries) do
    if entry ~= kept and not isBetter(entry.row, kept.row) then spare[#spare + 1] = entry end
  end
  return spare
end

function Dialog_UserArmorList:Show()
  local place, entries = self.place, {}
  for id, codeName in pairs(data.pieces) do
    local row = native.Tables.Get("UserArmor", codeName)
    if row.Part == place.key then entries[#entries + 1] = {id = id, row = row, isWorn = id == place.piece} end
  end
  table.sort(entries, function(a, b) return a.row.Quality > b.row.Quality or a.row.Quality == b.row.Quality and a.id < b.id end)
  local spare = spareOf(entries)
  for _, row in ipairs(native.Tables.All("UserArmor")) do
    if row.Part == place.key then entries[#entries + 1] = {row = row, fragments = native.Tables.Get("Fragment", row.DecomposeReturn)} end
  end
  self.spare = spare
  self.Text_OK.text = text("UI_Armour_Break")
  self.Button_OK:object():setActive(#spare > 0)
  self:FitTo(self.List_Things, #entries, #spare > 0)
  self:Fill(self.List_Things, entries, function(cell, entry)
    cell.Image_Frame.sprite = self.Frame(entry.row.Quality)
    cell.Text_Name.text = text(entry.row.NameTextID)
    cell.Text_Count:object():parent():setActive(not entry.id)
    if entry.id then
      cell.Image_Icon.sprite = icon(entry.row.Icon)
      local worth = self.Worth(place, entry.row)
      cell.Text_Note.text = entry.isWorn and text("UI_Armour_Worn") .. (worth:match(" %+.*") or "") or worth
      self.onTap(cell, cell.Button_Card, function() self:Wear(place, entry) end)
    else
      local held = native.FragmentViewModel.num(entry.fragments.ListID)
      cell.Image_Icon.sprite = native.Particulars.of(native.ShowItemType.Fragment, entry.fragments.ListID).icon
      cell.Text_Count.text = held .. "/" .. entry.fragments.Num
      cell.Text_Note.text = held >= entry.fragments.Num and text("UI_Fragment_Make") or text("UI_Fragment_Some")
      self.onTap(cell, cell.Button_Card, function()
        if held >= entry.fragments.Num then
          return native.FragmentViewModel.make(entry.fragments.ListID, function() self:Show() end)
        end
        -- The details say where the player gets more fragments.
        native.Screens.Show("Dialog_ItemParticulars", native.ShowItemType.Fragment, entry.fragments.ListID, -1)
      end)
    end
  end)
end

-- Returns the effect that a piece has in this slot, such as "生命 +132".
function Dialog_UserArmorList.Worth(place, row)
  local gains, factor = {}, native.HeroPropertyHelper.armourFactor(place.level, place.stars)
  for _, stat in ipairs(Stats) do
    if row[stat] > 0 then gains[#gains + 1] = text("Property_" .. stat) .. " +" .. math.floor(row[stat] * factor + 0.5) end
  end
  return table.concat(gains, " ")
end

function Dialog_UserArmorList:Wear(place, entry)
  if entry.isWorn then
    send("C2S_UserEquipment_Armor_Remove", {key = place.key, guid = entry.id})
    place.piece = 0
  elseif place.piece ~= 0 then
    send("C2S_UserEquipment_Armor_Update", {key = place.key, guid = place.piece, newGuid = entry.id})
    place.piece = entry.id
  else
    send("C2S_UserEquipment_Armor_Add", {key = place.key, guid = entry.id})
    place.piece = entry.id
  end
  data:Tell()
end

function Dialog_UserArmorList:Take()
  local ids, pieces, gains = {}, {}, {}
  for i, entry in ipairs(self.spare) do
    local fragments = native.Tables.Get("Fragment", entry.row.DecomposeReturn)
    ids[i], pieces[i] = entry.id, text(entry.row.NameTextID)
    gains[i] = text(fragments.NameTextID) .. " +" .. native.HeroPropertyHelper.armourFragments(fragments.Num)
  end
  local question = text("UI_Armour_BreakAsk", table.concat(pieces, "、"), table.concat(gains, "\n"))
  native.Screens.Confirm(text("UI_Armour_Break"), question, function(yes)
    if not yes then return end
    native.UserArmorServerMessage.Instance():SendC2S_UserEquipment_Armor_Decompose(ids)
  end)
end

return PlayerArmorData
