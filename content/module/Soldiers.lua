local Steps = require "Growth"
local Offer = require "Offer"

-- The player drafts soldiers here. They arrive after a while. Then a button appears with which the player receives
-- them.
local Panel_Draft = class("HotScript.GameModule.Draft.UI.Panel_Draft", Offer)

function Panel_Draft:Open()
  self.Text_Title.text = text("zhengbing")
  self.Text_OK.text = text("UI_Draft_Receive")
  self:FollowDays("ShowDrafts")
  self:ShowDrafts()
  self:EachSecond(function() self:ShowComing() end)
end

function Panel_Draft:ShowDrafts()
  self:ShowOffers(self.List_Offers, native.SoldierViewModel.drafts(), text("zhengbing"), function(offer)
    native.SoldierViewModel.draft(offer.tid, function()
      native.RandomTaskData.DraftItemUIScript_OnTaskProcess()
      self:Show()
    end)
  end)
end

function Panel_Draft:ShowComing()
  local coming = native.SoldierViewModel.coming()
  local areThere = coming.tid ~= "" and coming.left == 0
  if areThere then coming.name = text("UI_Draft_There", native.SoldierViewModel.arriving()) end
  self:ShowWork(coming, text("UI_Draft_Idle"))
  self.Button_OK:object():setActive(areThere)
  if areThere ~= self.areThere then self.areThere = areThere; self:ShowDrafts() end
end

function Panel_Draft:Show()
  self:ShowDrafts()
  self:ShowComing()
end

function Panel_Draft:Take() native.SoldierViewModel.receive(function() self:Show() end) end

local function showSoldier(parts, soldier)
  parts.Image_Icon.sprite = native.Icons.Get(native.IconType.SoldierIcon, soldier.tableSoldier.Icon)
  parts.Image_Frame.sprite = Offer.Frame(soldier.tableSoldier.Quality)
  parts.Text_Count.text = "Lv" .. soldier.levels
end

-- The player's soldiers. If the screen was opened for a hero, a tap chooses the soldier for this hero; otherwise it
-- shows the soldier.
local Dialog_SoldierListUI = class("HotScript.GameModule.Soldier.UI.Dialog_SoldierListUI", Offer)

function Dialog_SoldierListUI:Created() end

function Dialog_SoldierListUI:Refresh(hero, slot)
  local all = native.SoldierViewModel.soldiers()
  self.Text_Title.text = hero and text("UI_Soldier_Choose") or text("UI_Soldier_List", #all)
  self.Text_Empty.text = #all == 0 and text("UI_Soldier_None") or ""
  self:FitTo(self.List_Things, #all)
  self:Fill(self.List_Things, all, function(cell, soldier)
    local leader = soldier:BindingHeroData()
    showSoldier(cell, soldier)
    cell.Text_Name.text = text(soldier.tableSoldier.TIDName)
    cell.Text_Note.text = leader and text(leader.NameTextID) or ""
    self:OnCard(cell, soldier, function()
      if not hero then return native.Screens.Show("Dialog_SoldierInfoUI", 1, soldier) end
      self:CloseThis()
      native.SoldierViewModel.lead(hero, slot, soldier)
    end)
  end)
end

-- A soldier, with the stats that it gives to its hero. If it is the player's own soldier, the player can raise its
-- level and replace its specialities.
local Dialog_SoldierInfoUI = class("HotScript.GameModule.Soldier.UI.Dialog_SoldierInfoUI", Steps.Belonging)
Dialog_SoldierInfoUI.word, Dialog_SoldierInfoUI.choices = "UI_Soldier_Leave", "Dialog_SoldierListUI"
function Dialog_SoldierInfoUI.leave(...) return native.SoldierViewModel.leave(...) end
function Dialog_SoldierInfoUI.isOwn(soldier) return native.SoldierViewModel.isOwn(soldier) end

function Dialog_SoldierInfoUI:ShowThing(soldier, leader)
  showSoldier(self, soldier)
  self.Text_Title.text = text(soldier.tableSoldier.TIDName)
  self.Text_Stars.text = native.Texts.HeroCareer(soldier.tableSoldier.Career)
  self.Text_Context.text = table.concat(
    {text(soldier.tableSoldier.TIDInfo), text("UI_Soldier_Gives"), (native.SoldierViewModel.stats(soldier):gsub("\n", "　"))}, "\n")
  self.Text_Wearer.text = leader and text("UI_Soldier_Leader", leader) or ""
end

function Dialog_SoldierInfoUI:Rows(soldier)
  local level = native.SoldierViewModel.level(soldier)
  level.name = text("UI_Rise_Level")
  return {
    {
      offer = level, word = level.name, take = function(done)
        native.SoldierViewModel.raise(soldier, function()
          native.RandomTaskData.OnDialog_SoldierPracticeScript_TaskProcess()
          done()
        end)
      end,
    },
    {
      offer = native.SoldierViewModel.speciality(soldier), word = text("UI_Soldier_Refresh"), rests = self.isUnseen,
      take = function() native.SoldierViewModel.refresh(soldier, function() self:ShowDrawn() end) end,
    },
  }
end

-- The player combines three soldiers of the same quality into one soldier of the next quality.
local Panel_SoldierEvolution = class("HotScript.GameModule.Soldier.UI.Panel_SoldierEvolution", Offer)
local Needed = 3

function Panel_SoldierEvolution:Refresh()
  self.chosen = {}
  self.Text_Title.text = text("UI_Evolve_Title")
  self.Text_Context.text = text("UI_Evolve_Info")
  self.Text_OK.text = text("UI_Evolve_Take")
  self:Show()
end

function Panel_SoldierEvolution:Show()
  local quality = self.chosen[1] and self.chosen[1].tableSoldier.Quality or 0
  local all = native.SoldierViewModel.evolvable(quality)
  self.Text_Empty.text = #all == 0 and text("UI_Evolve_None") or ""
  local areTooFew = #self.chosen > 0 and #all < Needed
  self.Text_Missing.text = #all == 0 and "" or areTooFew and text("UI_Evolve_TooFew", #all) or text("UI_Evolve_Chosen", #self.chosen, Needed)
  self.Button_OK:object():setActive(#all > 0)
  self.Button_OK:SetButtonEnable(#self.chosen == Needed)
  self:FitTo(self.List_Things, #all, #all > 0)
  self:Fill(self.List_Things, all, function(cell, soldier)
    showSoldier(cell, soldier)
    if self:Place(soldier) then cell.Image_Frame.sprite = native.Icons.Get(native.IconType.Quality, "Frame_Select") end
    cell.Text_Name.text = text(soldier.tableSoldier.TIDName)
    cell.Text_Note.text = native.Texts.HeroCareer(soldier.tableSoldier.Career)
    self.onTap(cell, cell.Button_Card, function() self:Choose(soldier) end)
  end)
end

function Panel_SoldierEvolution:Place(soldier)
  for i, each in ipairs(self.chosen) do
    if each.GUID == soldier.GUID then return i end
  end
end

function Panel_SoldierEvolution:Choose(soldier)
  local place = self:Place(soldier)
  if place then
    table.remove(self.chosen, place)
  elseif #self.chosen < Needed then
    self.chosen[#self.chosen + 1] = soldier
  end
  self:Show()
end

function Panel_SoldierEvolution:Take()
  local ids = {}
  for _, each in ipairs(self.chosen) do ids[#ids + 1] = each.GUID end
  local function evolve()
    self.chosen = {}
    native.SoldierViewModel.evolve(ids, function() self:Show() end)
  end
  local lost = native.SoldierViewModel.lostByEvolving(ids)
  if lost == "" then return evolve() end
  native.Screens.Confirm(text("UI_Evolve_Title"), text("UI_Evolve_Ask", lost), function(yes) if yes then evolve() end end)
end
