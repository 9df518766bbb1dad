require "Screen"

-- The screen over the hall, where the heroes of the attack lineup stand. The player moves the heroes directly.
local Panel_InternalView = class("HotScript.GameModule.Main.UI.Panel_InternalView", Screen)
local Attack = native.BattleLineupType.Attack
local function lineups() return native["GameData::LineupData"].Instance() end

function Panel_InternalView:Created()
  self:Follow(lineups().OnUpdateByKey, "Show")
  self:Follow(native.PlayerInfo.Pd().OnFeatLevelUp, "Show")
  self:FollowStrengths("ShowStrengths")
  self.Text_Title.text = text("UI_Hall_Title")
  self.Text_Hint.text = text("UI_Hall_Hint")
  self:Round("Best", "UI_Hall_Best", function() native.C2S_AddUnitServerMessage.Instance():SendOneKeyArray() end)
  self:Round("Heroes", "UI_MainView_Heroes", function() native.Screens.Show("Dialog_HeroListUI", 0) end)
  self:Round("Back", "UI_Hall_Back", function() native.PlayerScene.Instance():ChangeToCity() end)
end

-- Sets up a round button that looks like the buttons of the city's main screen.
function Panel_InternalView:Round(name, word, act)
  local button = self["Button_" .. name]
  button:object():component("Image").sprite = native.Icons.Get(native.IconType.BuildOperatButton, "main_" .. name)
  self["Text_" .. name].text = text(word)
  button.onEnableClick:add(act)
end

function Panel_InternalView:Refresh() self:Show() end

-- Also updates the numbers above the heroes.
function Panel_InternalView:ShowStrengths()
  native.News.Tell("InternalHeroCtrl.RefreshHeroInfo", {})
  self:Show()
end

function Panel_InternalView:Show()
  local standing = #lineups():GetLineupHeroList(Attack)
  self.Text_Count.text = text("UI_Hall_Count", standing, math.max(standing, native.HeroPosHelper.GetUnlockPosCount()))
  self.Text_Might.text = text("UI_Hall_Might", native.Texts.Number(native.LineupHelper.GetLineupBattleValue(Attack)))
end
