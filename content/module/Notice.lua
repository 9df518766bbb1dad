require "Screen"

-- What the makers have to say, one notice after another.
local Dialog_Notice = class("HotScript.GameModule.Notice.UI.Dialog_Notice", Screen)

function Dialog_Notice:Created()
  self.Button_OK.onEnableClick:add(function() self:Show(self.page + 1) end)
  self.Button_Cancel.onEnableClick:add(function() self:Show(self.page - 1) end)
  self.Text_Cancel.text = native.Texts.Get("UI_Dialog_Notice_03")
end

function Dialog_Notice:Refresh(param)
  self.notices = native.Texts.Json(param.Json)
  self:Show(1)
end

function Dialog_Notice:Show(page)
  local notice = self.notices[page]
  if not notice then return self:CloseThis() end
  self.page = page
  self.Text_Title.text = notice.title
  self:Write(notice.contents)
  self.Text_OK.text = native.Texts.Get(page < #self.notices and "UI_Dialog_Notice_02" or "UI_MessageUI_02")
  self.Button_Cancel:object():setActive(page > 1)
end
