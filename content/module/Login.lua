require "Screen"
require "Data"

-- The login with an account of the game. The player types an account, or gets a new one.
local Panel_Login = class("HotScript.GameModule.Login.UI.Panel_Login", Screen)

function Panel_Login:Created()
  self.Text_Hint.text = text("UI_Panel_Login_05")
  self.Text_OK.text = text("UI_Panel_Login_02")
  self.Text_Cancel.text = text("UI_Panel_Login_03")
  self.Button_OK.onEnableClick:add(function() self:Enter() end)
  self.Input_Password.onSubmit:add(function() self:Enter() end)
  self.Button_Cancel.onEnableClick:add(function() self:Register() end)
  self.Button_Cancel:object():setActive(native.GameConfigManager.Instance().ShowRegistrationButton)
  self.Button_Close.onEnableClick:add(function() self:CloseThis() end)
  self:Follow(native.LoginHelper.Instance().OnLoginServerInfo, "AgreeAgain")
end

-- A player with a city has already accepted the privacy agreement. A new player hasn't, even if another player has just
-- used this device.
function Panel_Login:AgreeAgain(account)
  local window = native.Screens.Get("Panel_LoginWindow")
  if window then window.Toggle_PrivacyAgreement:SetIsOn(#account.userServers > 0) end
end

-- `kind` is nil for the normal login, and true if the player wants to change the account. It is "publisher" if this
-- screen replaces the login of a publisher.
function Panel_Login:Refresh(kind)
  local isChange = kind == true
  self.Text_Title.text = text(isChange and "UI_Panel_Login_04" or "UI_Panel_Login_01")
  self.Button_Close:object():setActive(kind ~= nil)
  local kept = native.Login.KeptAccount()
  local name = kept.typedName ~= "" and kept.typedName or kept.name
  local isKept = name ~= nil and name == kept.name
  if name and self.Input_Name.text == "" then
    self.Input_Name.text, self.Input_Password.text = name, isKept and kept.password or ""
  end
  if kept.isDamaged then self.Text_Hint.text = text("UI_Panel_Login_11")
  elseif isKept and not isChange then self.Text_Hint.text = text("UI_Panel_Login_10") end
end

-- This device remembers a single account. Asks before the account `name` replaces it; nil: a new account. If the game
-- created the old password, the question shows the password, because the player may not know it yet.
local function askToReplace(name, go)
  local kept = native.Login.KeptAccount()
  if not kept.name or kept.name == name then return go() end
  -- Names the new account, too: the game creates an account for each unknown name, so a typing error could go unnoticed.
  local new = name and text("UI_Panel_Login_13", name) or text("UI_Panel_Login_14")
  local question = kept.isAssigned and text("UI_Panel_Login_12", kept.name, kept.password, new)
    or text("UI_Panel_Login_09", kept.name, new)
  native.Screens.Confirm(text("UI_Panel_Login_04"), question, function(yes)
    if yes then go() end
  end)
end

function Panel_Login:Register()
  askToReplace(nil, function()
    native.Login.UserFastReg(function() self:ShowNew(PlayerUserData.account) end)
  end)
end

-- The player needs the new password after using another account, so it is visible this once.
function Panel_Login:ShowNew(account)
  if not account then return native.Screens.DriftAlert(text("UI_Panel_Login_08")) end
  self.Input_Password.hidden = false
  self.Input_Name.text = account.name
  self.Input_Password.text = account.password
  self.Text_Hint.text = "<color=#FAD180>" .. text("UI_Panel_Login_07") .. "</color>"
end

function Panel_Login:Enter()
  local name, password = self.Input_Name.text, self.Input_Password.text
  if name == "" or password == "" then
    return native.Screens.DriftAlert(text("UI_Panel_Login_06"))
  end
  askToReplace(name, function()
    native.Login.RegisterLogin(name .. ":" .. password, function() self:CloseThis() end)
  end)
end
