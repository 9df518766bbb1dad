require "Screen"

-- What the player sees over his city.
local Panel_PlayerMainView = class("HotScript.GameModule.Main.UI.Panel_PlayerMainView", Screen)

function Panel_PlayerMainView:Created()
  self.player = native.PlayerInfo.Pd()
  self.player.OnLevelup:add(bind(self, "Show"))
  self.Text_Build.text = text("UI_MainView_Build")
  self.Text_Heroes.text = text("UI_MainView_Heroes")
  self.Text_Hall.text = text("UI_MainView_Hall")
  self.Text_Bag.text = text("UI_MainView_Bag")
  self.Text_Layout.text = text("UI_MainView_Layout")
  self.Text_Logout.text = text("UI_MainView_Logout")
  self.Button_Build.onEnableClick:add(function() native.Screens.Show("Panel_Shop") end)
  self.Button_Heroes.onEnableClick:add(function() native.Screens.Show("Dialog_HeroListUI", 0) end)
  self.Button_Hall.onEnableClick:add(function() native.PlayerScene.Instance():ChangeToInternal() end)
  self.Button_Bag.onEnableClick:add(function() native.Screens.Show("Dialog_Bag") end)
  self.Button_Layout.onEnableClick:add(function() native.PlayerScene.ChangeToBattleScene(native.BattleModeType.Edit) end)
  self.Button_Logout.onEnableClick:add(function() native.Channel.Logout(false) end)
end

function Panel_PlayerMainView:DisposeBehaviour()
  self.player.OnLevelup:remove(bind(self, "Show"))
  Screen.DisposeBehaviour(self)
end

function Panel_PlayerMainView:Refresh() self:Show() end

function Panel_PlayerMainView:Show()
  self.Text_Name.text = self.player:name()
  self.Text_Level.text = "Lv" .. self.player:level()
end
