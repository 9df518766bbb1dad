require "Screen"

-- The settings for sound and graphics on this device. The player can also log out here.
local Dialog_Settings = class("HotScript.GameModule.Settings.UI.Dialog_Settings", Screen)
local Low, High = native.GameQualityType.Low, native.GameQualityType.Hight
local function settings() return native["GameData::ClientData"].Instance() end
local function quality() return native.GameQualitySetting.Instance() end

function Dialog_Settings:Created()
  self.Text_Title.text = text("UI_Settings_Title")
  self.Text_Quality.text = text("UI_Settings_Quality")
  self.Text_Logout.text = text("UI_Settings_Logout")
  for _, kind in ipairs {"Music", "Sound"} do
    local toggle, slider = self["Toggle_" .. kind], self["Slider_" .. kind]
    self["Text_" .. kind].text = text("UI_Settings_" .. kind)
    toggle:SetIsOn(not settings()[kind .. "IsMute"](settings()))
    slider:SetValue(settings()[kind .. "Volume"](settings()))
    toggle.onValueChanged:add(function(isOn) settings()["Set" .. kind .. "Mute"](settings(), not isOn) end)
    slider.onValueChanged:add(function(volume) settings()["Set" .. kind .. "Volume"](settings(), volume) end)
  end
  self.Text_Personal.text = text("UI_Settings_Personal")
  self.Button_Personal:object():setActive(native.Channel.HasPersonal())
  self.Button_Personal.onEnableClick:add(function() native.Channel.Personal() end)
  self.Button_Logout.onEnableClick:add(function()
    native.Screens.Confirm(text("UI_Settings_Logout"), text("UI_Settings_LogoutAsk"), function(yes)
      if yes then native.Channel.Logout(false) end
    end)
  end)
end

function Dialog_Settings:Open()
  self.Tabs_Quality:SelectItem(quality():QualityType() == Low and 0 or 1)
  self.Tabs_Quality.SelectItemChanged:add(function(_, i) quality():SetQualityType(i == 0 and Low or High) end)
end
