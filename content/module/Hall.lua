require "Screen"

-- Over the hall, where the heroes stand that attack. They are moved on their places themselves.
local Panel_InternalView = class("HotScript.GameModule.Main.UI.Panel_InternalView", Screen)
local Attack = native.BattleLineupType.Attack
local function lineups() return native["GameData::LineupData"].Instance() end

function Panel_InternalView:Created()
  lineups().OnUpdateByKey:add(bind(self, "Show"))
  self.Text_Title.text = text("UI_Hall_Title")
  self.Text_Hint.text = text("UI_Hall_Hint")
  self.Text_Best.text = text("UI_Hall_Best")
  self.Text_Heroes.text = text("UI_MainView_Heroes")
  self.Text_Back.text = text("UI_Hall_Back")
  self.Button_Best.onEnableClick:add(function() native.C2S_AddUnitServerMessage.Instance():SendOneKeyArray() end)
  self.Button_Heroes.onEnableClick:add(function() native.Screens.Show("Dialog_HeroListUI", 0) end)
  self.Button_Back.onEnableClick:add(function() native.PlayerScene.Instance():ChangeToCity() end)
end

function Panel_InternalView:DisposeBehaviour() lineups().OnUpdateByKey:remove(bind(self, "Show")) end

function Panel_InternalView:Refresh() self:Show() end

function Panel_InternalView:Show()
  local standing = #lineups():GetLineupHeroList(Attack)
  self.Text_Count.text = text("UI_Hall_Count", standing, math.max(standing, native.HeroPosHelper.GetUnlockPosCount()))
  self.Text_Might.text = text("UI_Hall_Might", native.Texts.Number(native.LineupHelper.GetLineupBattleValue(Attack)))
end
