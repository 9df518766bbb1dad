local Offer = require "Offer"

-- Dismisses heroes that the player doesn't need. The player gets a reward for each.
local Panel_Altar = class("HotScript.GameModule.Altar.UI.Panel_Altar", Offer)

function Panel_Altar:Created()
  Offer.Created(self)
  self:Follow(native["GameData::PlayerHeroData"].Instance().OnRemove, "Show")
  self:Follow("Panel_AltarScript.OnSeletOne", "OnSelect")
end

function Panel_Altar:OnSelect(news) self:Choose(news[1]) end

function Panel_Altar:Refresh()
  self.Text_Title.text = text("UI_Altar_Title")
  self.Text_OK.text = text("UI_Altar_Take")
  self:Show()
end

function Panel_Altar:Show()
  local all = native.HeroViewModel.dismissible()
  local chosen
  for _, hero in ipairs(all) do
    if self.chosen and hero.GUID == self.chosen.GUID then chosen = hero end
  end
  self.chosen = chosen or all[1]
  self.Text_Empty.text = #all == 0 and text("UI_Altar_None") or ""
  self:FitTo(self.List_Things, #all, #all > 0)
  self:Fill(self.List_Things, all, function(cell, hero)
    local isChosen = hero.GUID == self.chosen.GUID
    cell.Image_Icon.sprite = native.Icons.Get(native.IconType.HeroIcon, hero.Icon)
    cell.Image_Frame.sprite =
      isChosen and native.Icons.Get(native.IconType.Quality, "Frame_Select") or self.Frame(hero.Quality)
    cell.Text_Name.text = text(hero.NameTextID)
    cell.Text_Count.text = "Lv" .. hero.Level
    cell.Text_Note.text = native.Texts.HeroCareer(hero.HeroCareer)
    self.onTap(cell, cell.Button_Card, function() self:Choose(hero) end)
  end)
  self.ShowCosts(self, self.chosen and native.HeroViewModel.dismissal(self.chosen).gains or {})
  self.Text_Context.text = self.chosen and text("UI_Altar_Info") or ""
  self.Button_OK:object():setActive(self.chosen ~= nil)
end

function Panel_Altar:Choose(hero)
  self.chosen = hero
  self:Show()
end

function Panel_Altar:Take()
  local hero = self.chosen
  native.Screens.Confirm(text("UI_Altar_Title"), text("UI_Altar_Ask", text(hero.NameTextID)), function(yes)
    if not yes then return end
    native.HeroViewModel.dismiss(hero)
    native.RandomTaskData.Panel_AltarScript_OnTaskProcess(1)
  end)
end
