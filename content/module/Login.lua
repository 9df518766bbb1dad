require "Screen"
require "Data"

-- The account, where no publisher brings one: type it, or get a new one.
local Panel_Login = class("HotScript.GameModule.Login.UI.Panel_Login", Screen)

function Panel_Login:Created()
  self.Text_Title.text = native.Texts.Get("UI_Panel_Login_01")
  self.Text_OK.text = native.Texts.Get("UI_Panel_Login_02")
  self.Text_Cancel.text = native.Texts.Get("UI_Panel_Login_03")
  self.Button_OK.onEnableClick:add(function() self:Enter() end)
  self.Button_Cancel.onEnableClick:add(function()
    native.Login.UserFastReg(function() self:Fill(PlayerUserData.account) end)
  end)
end

function Panel_Login:Fill(account)
  self.Input_Name.text = account.name
  self.Input_Password.text = account.password
end

function Panel_Login:Enter()
  local name, password = self.Input_Name.text, self.Input_Password.text
  if name == "" or password == "" then
    return native.Screens.DriftAlert(native.Texts.Get("UI_Panel_Login_06"))
  end
  native.Login.RegisterLogin(name .. ":" .. password, function() self:CloseThis() end)
end
