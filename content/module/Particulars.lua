local Offer = require "Offer"

-- Describes an item, a hero or another thing, and shows how many of them the player has.
local Dialog_ItemParticulars = class("HotScript.GameModule.Particulars.UI.Dialog_ItemParticulars", Offer)

function Dialog_ItemParticulars:Refresh(kind, id)
  local thing = native.Particulars.of(kind, id)
  self.Text_Title.text = thing.name
  self.Text_Context.text = thing.info .. "\n" .. thing.source
  self.Text_Held.text = thing.held >= 0 and text("UI_Particulars_Held", native.Texts.Number(thing.held)) or ""
  self.Text_OK.text = text("UI_MessageUI_02")
  self.Image_Icon.sprite = thing.icon
  self.Image_Frame.sprite = self.Frame(thing.quality)
end

function Dialog_ItemParticulars:Take() self:CloseThis() end
