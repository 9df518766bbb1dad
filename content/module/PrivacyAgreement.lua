require "Screen"

-- The agreement that the player accepts before the game begins. It is a list of {title = ..., contents = ...}, as in
-- GameAssets/PrivacyAgreementJsonData/.
local Dialog_PrivacyAgreement = class("HotScript.GameModule.PrivacyAgreement.UI.Dialog_PrivacyAgreement", Screen)

function Dialog_PrivacyAgreement:Created()
  self.Text_Title.text = text("UI_Dialog_PrivacyAgreement_01")
  self.Text_OK.text = text("UI_Dialog_PrivacyAgreement_02")
  self.Button_OK.onEnableClick:add(function() self:CloseThis() end)
  self.Button_Cancel:object():setActive(false)
end

function Dialog_PrivacyAgreement:Refresh(sections)
  local texts = {}
  for _, section in ipairs(sections) do
    texts[#texts + 1] = "<b><color=#FAD180>" .. section.title .. "</color></b>\n" .. section.contents
  end
  self:Write(table.concat(texts, "\n\n"))
end
