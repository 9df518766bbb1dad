local Steps = require "Growth"
local Offer = require "Offer"

-- Shows the icon, the frame and the level of a piece of equipment.
local function showPiece(parts, piece)
  parts.Image_Icon.sprite = native.Icons.Get(native.IconType.EquipmentIcon, piece.tableEquipment.Icon)
  parts.Image_Frame.sprite = Offer.Frame(piece.tableEquipment.Quality)
  parts.Text_Count.text = "Lv" .. piece.levels
end

local function stars(piece) return string.rep("★", piece.star) .. string.rep("☆", piece.tableEquipment.AdvanceLimit - piece.star) end

-- A piece of equipment, with its effects, its upgrades, and the hero that wears it.
local Dialog_EquipmentInfoUI = class("HotScript.GameModule.Equipment.UI.Dialog_EquipmentInfoUI", Steps.Belonging)
Dialog_EquipmentInfoUI.word, Dialog_EquipmentInfoUI.choices = "UI_Gear_TakeOff", "Dialog_EquipmentListUI"
function Dialog_EquipmentInfoUI.leave(...) return native.EquipmentViewModel.takeOff(...) end
function Dialog_EquipmentInfoUI.isOwn(piece) return native.EquipmentViewModel.isOwn(piece) end

function Dialog_EquipmentInfoUI:Created()
  Steps.Belonging.Created(self)
  -- Another screen may change the specialities.
  self:Follow(native["GameData::PlayerEquipmentData"].Instance().OnUpdateByKey, "Show")
end

function Dialog_EquipmentInfoUI:ShowThing(piece, wearer)
  showPiece(self, piece)
  self.Text_Title.text = text(piece.tableEquipment.NameTextID)
  self.Text_Stars.text = stars(piece)
  self.Text_Context.text = native.EquipmentViewModel.stats(piece) .. "\n" .. native.EquipmentViewModel.resonance(piece)
  self.Text_Wearer.text = wearer and text("UI_Gear_Wearer", wearer) or ""
end

function Dialog_EquipmentInfoUI:Rows(piece)
  local rows = {}
  for _, way in ipairs {"Level", "Star"} do
    local offer = native.EquipmentViewModel.step(piece, way)
    offer.name = text("UI_Gear_" .. way)
    rows[#rows + 1] = {
      offer = offer, word = offer.name, take = function(done) native.EquipmentViewModel.raise(piece, way, done) end,
    }
  end
  rows[#rows + 1] = {
    offer = native.EquipmentViewModel.step(piece, "Speciality"), word = text("UI_Gear_Refresh"), opens = true,
    take = function() native.Screens.Show("Dialog_EquipmentSpeciality", piece) end,
  }
  return rows
end

-- The specialities of a piece of equipment, which are random bonuses. The player can replace them by new random ones.
-- Locked specialities stay.
local Dialog_EquipmentSpeciality = class("HotScript.GameModule.Equipment.UI.Dialog_EquipmentSpeciality", Offer)

function Dialog_EquipmentSpeciality:Created()
  Offer.Created(self)
  self.Text_Context.text = text("UI_Gear_RefreshInfo")
  self.Text_OK.text = text("UI_Gear_Refresh")
  self.Button_Again:object():setActive(false)
end

function Dialog_EquipmentSpeciality:Refresh(piece) self:Show() end

function Dialog_EquipmentSpeciality:Show()
  local piece = self.param
  self.Text_Title.text = text("UI_Gear_Specialities", text(piece.tableEquipment.NameTextID))
  local offer = native.EquipmentViewModel.step(piece, "Speciality")
  self.ShowCosts(self, offer.costs)
  self:ShowState(offer.missing)
  local places = native.EquipmentViewModel.specialities(piece)
  self:FitTo(self.List_Lines, #places)
  self:Fill(self.List_Lines, places, function(cell, place)
    local isHeld = place.effect ~= ""
    cell.Image_Icon.sprite = native.Icons.Get(native.IconType.HeroFosterIcon, "icon_speciality")
    cell.Image_Icon.color = isHeld and Colours.bright or Colours.faint
    cell.Text_Name.text = text("UI_Gear_Place", place.id)
    cell.Text_Value.text = isHeld and place.effect or place.missing == "" and text("UI_Gear_Empty") or ""
    cell.Text_Gain.text = place.missing
    cell.Text_Gain.color = Colours.missing
    cell.Text_Lock.text = text(place.isLocked and "UI_Gear_Unlock" or "UI_Gear_Lock")
    cell.Button_Lock:object():setActive(isHeld)
    self.onTap(cell, cell.Button_Lock, function()
      native.EquipmentViewModel.lock(piece, place.id, not place.isLocked)
      self:Show()
    end)
  end)
end

function Dialog_EquipmentSpeciality:Take()
  native.EquipmentViewModel.refresh(self.param, function()
    native.RandomTaskData.OnDialog_EquipmentRefreshSpecialScript_TaksProcess()
    self:ShowDrawn()
  end)
end

-- The equipment that fits this slot of a hero. The player chooses a piece for the hero.
local Dialog_EquipmentListUI = class("HotScript.GameModule.Equipment.UI.Dialog_EquipmentListUI", Offer)

function Dialog_EquipmentListUI:Created() end

function Dialog_EquipmentListUI:Refresh(hero, slot)
  local fitting = native.EquipmentViewModel.fitting(slot)
  self.Text_Title.text = text("UI_Gear_Choose", text("equipmenttype_" .. slot + 1))
  self.Text_Empty.text = #fitting == 0 and text("UI_Gear_None") or ""
  self:FitTo(self.List_Things, #fitting)
  self:Fill(self.List_Things, fitting, function(cell, piece)
    local wearer = piece:BindingHeroData()
    showPiece(cell, piece)
    cell.Text_Name.text = text(piece.tableEquipment.NameTextID)
    cell.Text_Note.text = wearer and text(wearer.NameTextID) or stars(piece)
    cell.Text_Worth.text = native.EquipmentViewModel.stats(piece)
    self:OnCard(cell, piece, function()
      self:CloseThis()
      native.EquipmentViewModel.wear(hero, slot, piece)
    end)
  end)
end

-- Opens when a new piece of equipment completes a hero's set, and shows the bonus of the set.
local Dialog_EquipResonanceActive = class("HotScript.GameModule.Equipment.UI.Dialog_EquipResonanceActive", Offer)

function Dialog_EquipResonanceActive:Refresh(id)
  local set = native.Tables.Find("Equipment_resonate", id)
  if not set then return self:CloseThis() end
  self.Text_Title.text = text("UI_Gear_Resonance")
  self.Text_OK.text = text("UI_MessageUI_02")
  self.Text_Set.text = text(set.NameTextID)
  self.Text_Context.text = native.EquipmentViewModel.effect(set.EffectID)
  local pieces = {}
  for i = 1, 4 do
    local piece = native.Tables.Find("Equipment", set["Condition" .. i])
    if piece then pieces[#pieces + 1] = piece end
  end
  self:Fill(self.List_Things, pieces, function(cell, piece)
    cell.Image_Icon.sprite = native.Icons.Get(native.IconType.EquipmentIcon, piece.Icon)
    cell.Image_Frame.sprite = self.Frame(piece.Quality)
    cell.Text_Name.text = text(piece.NameTextID)
  end)
end

function Dialog_EquipResonanceActive:Take() self:CloseThis() end
