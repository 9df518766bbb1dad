require "Screen"

-- The operator's notices. The device saves which notices each player has read.
local Notices = class("HotScript.GameModule.Notice.Data.NoticeData")
Notices.Instance = Notices()
local notices = Notices.Instance
notices.IsInit, notices.json, notices.early = false, "[]", {}

local function known() return native["GameData::ReadNoticeItemData"].Instance() end

function Notices:LoadNoticeList(json)
  self.json, self.IsInit = json, true
  for id in pairs(self.early) do known():AddId(id) end
  self.early = {}
  require("RedHint").LookAgain()
end

function Notices:AreNew()
  for _, notice in ipairs(native.Texts.Json(self.json)) do
    if notice.id and not known():IsRead(notice.id) then return true end
  end
  return false
end

function Notices:Read(notice)
  if not notice.id then return end
  if not native.PlayerInfo.Pd():IsLogin() then
    self.early[notice.id] = true
    return
  end
  known():AddId(notice.id)
  require("RedHint").LookAgain()
end

function Notices:Show()
  if #native.Texts.Json(self.json) == 0 then return native.Screens.DriftAlert(text("UI_Dialog_Notice_01")) end
  native.Screens.Show("Dialog_Notice", {Json = self.json})
end

-- Shows the notices one after the other.
local Dialog_Notice = class("HotScript.GameModule.Notice.UI.Dialog_Notice", Screen)

function Dialog_Notice:Created()
  self.Button_OK.onEnableClick:add(function() self:Show(self.page + 1) end)
  self.Button_Cancel.onEnableClick:add(function() self:Show(self.page - 1) end)
  self.Text_Cancel.text = text("UI_Dialog_Notice_03")
end

function Dialog_Notice:Refresh(param)
  self.notices = native.Texts.Json(param.Json)
  self:Show(1)
end

function Dialog_Notice:Show(page)
  local notice = self.notices[page]
  if not notice then return self:CloseThis() end
  notices:Read(notice)
  self.page = page
  self.Text_Title.text = notice.title
  self:Write(notice.contents)
  self.Text_OK.text = text(page < #self.notices and "UI_Dialog_Notice_02" or "UI_MessageUI_02")
  self.Button_Cancel:object():setActive(page > 1)
end

return notices
