require "Screen"

-- A message with one button, or a question with two.
local Dialog_MessageUI = class("HotScript.GameModule.MessageUI.UI.Dialog_MessageUI", Screen)
local Confirm = native["HotScript::UI::Param::Dialog_MessageUIParam::DialogTypeEnum"].Confirm

function Dialog_MessageUI:Created()
  self.Button_OK.onEnableClick:add(function() self:Answer(true) end)
  self.Button_Cancel.onEnableClick:add(function() self:Answer(false) end)
  self.lockedOut = native.LoginHelper.Instance().OnBeAgainstCountDownStr
  self.sayHowLong = function(left) self.Text_Context.text = self.param.Context .. "\n" .. left end
end

-- Each press of the back key asks whether to quit. As long as the player can close a window or leave a view, the key
-- should do that instead: then this dialog closes before it is visible, and goes back. Returns true if it has closed.
local canGoBack = true
function Dialog_MessageUI:GoBack(param)
  local asksToQuit = param.DialogType == Confirm and param.Context == text("game_close_tips_01")
  if not asksToQuit or not canGoBack then return false end
  native.Screens.CloseByAnimType(self.adaptor, native.UIAnimationType.None)
  param.OnClickConfirm(false) -- a paused battle goes on
  canGoBack = native.Channel.stepBack()
  if not canGoBack then native.Channel.Quit() end -- asks again, and now the question is shown
  canGoBack = true
  return true
end

function Dialog_MessageUI:Refresh(param)
  if self:GoBack(param) then return end
  local asks = param.DialogType == Confirm
  self.answered = false
  self.Text_Title.text = self.textOr(param.Title, "game_close_tips_02")
  self:Write(param.Context)
  self.Text_Context.alignment = param.ContentTextAnchor
  self.Text_OK.text = self.textOr(param.ButtonTextOK, "UI_MessageUI_02")
  self.Text_Cancel.text = self.textOr(param.ButtonTextCancel, "UI_MessageUI_01")
  self.Button_Cancel:object():setActive(asks)
  self.raid = not asks and self.raidOf(param) or nil
  if self.raid then self:ShowRaid(self.raid) end
  self:Watch(param)
  self.lockedOut:remove(self.sayHowLong)
  if param.IsBeAgainst then self.lockedOut:add(self.sayHowLong) end
end

-- Returns the report of the raid that the message is about. nil: it is about something else, or the player isn't in the
-- raided city now.
function Dialog_MessageUI.raidOf(param)
  if not native.PlayerScene.Instance() or not native.PlayerInfo.Instance():IsMyCity() then return end
  if param.Title ~= text("ui_tips_01") then return end -- this text is missing while the client starts
  for _, report in ipairs(native.RaidViewModel.reports()) do
    if report.isSuffered then return report end
  end
end

-- The message about a raid also names the attacker, and its first button opens the list of reports.
function Dialog_MessageUI:ShowRaid(raid)
  self:Write(self.param.Context .. "\n" .. text("UI_Report_Attacker", raid.name))
  self.Text_OK.text = text(raid.canRevenge and "UI_Report_Revenge" or "UI_Report_Title")
  self.Text_Cancel.text = text("UI_MessageUI_02")
  self.Button_Cancel:object():setActive(true)
end

-- Some texts change while the dialog is open, for example a remaining time.
function Dialog_MessageUI:Watch(param)
  if param.SpaceSecond <= 0 then return end
  self.adaptor:start(function()
    while self.param == param do
      coroutine.yield(param.SpaceSecond)
      if self.param ~= param then return end
      param.OnRefreshByTime()
      self.Text_Context.text = param.Context
    end
  end)
end

-- Calls the callback for the player's answer. Closes the dialog first, because the callback may open another dialog.
function Dialog_MessageUI:Answer(yes)
  local param = self.param
  if self.answered or not param then return end -- the buttons still react while the dialog disappears
  self.answered = true
  self:CloseThis()
  if param.DialogType == Confirm then
    param.OnClickConfirm(yes)
  elseif yes and self.raid then
    native.Screens.Show("Panel_BattleReport")
  else
    param.OnClickOK()
  end
end

function Dialog_MessageUI:Close()
  local param = self.param
  self.param = nil
  self.lockedOut:remove(self.sayHowLong)
  if not self.answered and param.IsCloseOnClickConfirm then param.OnClickOK() end
end

-- A long text with one button.
local Dialog_MessageUI_01 = class("HotScript.GameModule.MessageUI.UI.Dialog_MessageUI_01", Screen)

function Dialog_MessageUI_01:Created()
  self.Button_OK.onEnableClick:add(function()
    local param = self.param
    if not param then return end
    self.param = nil
    self:CloseThis()
    param.OnClickOK()
  end)
  self.Button_Cancel:object():setActive(false)
end

function Dialog_MessageUI_01:Refresh(param)
  self.Text_Title.text = self.textOr(param.Title, "game_close_tips_02")
  self:Write(param.Context)
  self.Text_Context.alignment = param.ContentTextAnchor
  self.Text_OK.text = self.textOr(param.ButtonTextOK, "UI_MessageUI_02")
end
