local Offer = require "Offer"

-- The main screen over the player's city.
local Panel_PlayerMainView = class("HotScript.GameModule.Main.UI.Panel_PlayerMainView", Screen)

local function opens(...)
  local screen = {...}
  return function() native.Screens.Show(table.unpack(screen)) end
end

-- The round buttons. The key `Build` stands for Button_Build, its text UI_MainView_Build and its icon main_Build.
local kButtons = {
  Activity = opens("Panel_PlayerActivity"),
  Notices = function() require("Notice"):Show() end,
  Settings = opens("Dialog_Settings"),
  Layout = function() native.PlayerScene.ChangeToBattleScene(native.BattleModeType.Edit) end,
  Hall = function() native.PlayerScene.Instance():ChangeToInternal() end,
  Feat = opens("Panel_Feat"),
  Bag = opens("Dialog_Bag"),
  Heroes = opens("Dialog_HeroListUI", 0),
  Build = opens("Panel_Shop"),
  Attack = require("Raids").search,
  Map = opens("Panel_WorldMap"),
  Reports = opens("Panel_BattleReport"),
  Ranks = opens("Panel_Rank"),
  Duel = function() native.Duels.attack() end,
  Tasks = opens("Panel_RandomTask"),
  Home = function() native.CommonMessageHandle.Instance():SendOnC2S_Return_Home() end,
}

local function isOpen(row) return function() return native.UnlockFunctionHelper.IsUnlock(row) end end
-- The buttons that are hidden from a new player. Most of them appear when their row of the table Function_unlock is
-- unlocked. The button for battle reports appears with the first report.
local kComeLater = {
  Attack = isOpen("Button_lueduo"), Reports = function() return native.RaidViewModel.hasReports() end,
  Ranks = isOpen("Button_paihang"), Tasks = isOpen("Button_xuanshang"), Feat = isOpen("Button_gongxun"),
  Bag = isOpen("Button_beibao"),
}

function Panel_PlayerMainView:Created()
  local player, city = native.PlayerInfo.Pd(), native.PlayerInfo.Instance()
  self.player = player
  local raids = native["GameData::MyCityStatusData"].Instance()
  for _, event in ipairs {
    player.OnLevelup, player.OnTitleChange, player.OnTokenChange, city.OnBuildAddAndUpdateAction, raids.OnStatusChange,
  } do
    self:Follow(event, "Show")
  end
  local tasks, affairs = native.RandomTaskData.Instance(), native["GameData::EventData"].Instance()
  for _, event in ipairs {
    player.OnLevelup, native.RandomTaskVO.OnTaskStateChange, tasks.OnUpdateTaskActiveStatus, affairs.OnInitEventList,
    native.PlayerActivityData.Instance().UpdateRedHint, native.FeatTalentData.Instance().OnUpdate,
  } do
    self:Follow(event, "LookAgain")
  end
  self:FollowDays("LookAgain")
  self:Follow(native.TouchEvent.Instance().onPressEx, "NameBlockers")
  self.Button_Player.onEnableClick:add(function() self:ShowExploits() end)
  self.Button_AP.onEnableClick:add(function()
    native.Screens.Show("Dialog_MessageUse", {tipsLanguage = "UI_MessageUse_Info", tokListId = "Pnt_AP"})
  end)
  self.Button_Next.onEnableClick:add(function()
    local ways = native.GotoManager.Instance()
    if not ways:IsGotoing() then ways:Goto("Goto_WorldMap", nil) end  -- ignores a second tap
  end)
  for name, act in pairs(kButtons) do
    local button = self["Button_" .. name]
    button:object():component("Image").sprite = native.Icons.Get(native.IconType.BuildOperatButton, "main_" .. name)
    self["Text_" .. name].text = text("UI_MainView_" .. name)
    button.onEnableClick:add(act)
  end
end

-- Names the obstacles that must be cleared first, if the player taps an obstacle that they block.
function Panel_PlayerMainView:NameBlockers(isDown, touch)
  local builder = native.BuildingBuilder.Instance()
  local isTap = not isDown and not touch.dragging and native.TouchEvent.Instance():IsTap()
  if not isTap or not builder or builder:GetSelectBuilding() or not native.PlayerInfo.Instance():IsMyCity() then return end
  local building = builder:GetPressBuilding()
  if building and building.data.Group == "Obstacle" and not builder.HasNoRemoveBaseRequirement(building.data) then
    builder.StartRemoveBuild(building)
  end
end

-- Updates the red dots, for example after a new level or a change of the tasks.
function Panel_PlayerMainView:LookAgain() require("RedHint").LookAgain() end

function Panel_PlayerMainView:Refresh()
  local isMine = native.PlayerInfo.Instance():IsMyCity()
  self.Group_Buttons:setActive(isMine)
  self.Group_Corner:setActive(isMine)
  self.Cost_Gold:parent():setActive(isMine)
  self.Cost_AP:parent():setActive(isMine)
  self.Group_War:setActive(isMine)
  self.Button_Home:object():setActive(not isMine) -- a visitor can only look around, attack or go home
  self.Button_Duel:object():setActive(native.Duels.canAttack())
  self:Show()
end

function Panel_PlayerMainView:Show()
  for name, isThere in pairs(kComeLater) do self["Button_" .. name]:object():setActive(isThere()) end
  local player = self.player
  local feat = native.Tables.Find("Feat_level", tostring(player:FeatLevel()))
  local title = native.Tables.Find("title_icon", player:Title())
  self.Text_Name.text = player:name()
  self.Text_Level.text = "Lv" .. player:level() .. (feat and "  " .. text(feat.NameTextID) or "")
  self.Slider_Experience:SetValue(player:GetExp() / math.max(player:GetMaxExp(), 1))
  self.Image_Head.sprite = Offer.Head(player:Head())
  self.Image_Title:object():setActive(title ~= nil)
  if title then self.Image_Title.sprite = native.Icons.Get(native.IconType.TitleIcon, title.HeadIcon) end
  local points = native.Screens.Parts(self.Cost_AP)
  points.Image_Icon.sprite = native.Icons.Get(native.IconType.TokenIcon, "icon_Pnt_AP")
  points.Text_Count.text = player:GetTok("Pnt_AP") .. "/" .. player:GetTokMax("Pnt_AP")
  local hints = native.HintSystemManager.Instance()
  hints:CheckFeatLevelUpHint()
  hints:CheckFeatEventHint()
  hints:CheckFeatLawHint()
  self:ShowNextStage()
end

-- Shows the next stage of the campaign, and what the player still needs for it.
function Panel_PlayerMainView:ShowNextStage()
  local next, plate = native.StageViewModel.next(), self.Button_Next:object():parent()
  plate:setActive(next.tid ~= "" and native.PlayerInfo.Instance():IsMyCity())
  local lacks = next.missing ~= "" and "　" .. next.missing or ""
  self.Text_Next.text = text("UI_MainView_Next", next.name) .. lacks
  local size = plate:component("RectTransform")
  -- The bar is only as wide as its text.
  size.sizeDelta = {x = 28 + 17 * utf8.len(self.Text_Next.text), y = size.sizeDelta.y}
end

function Panel_PlayerMainView:ShowExploits()
  local player = self.player
  local id = native.PlayerInfo.Instance():IsMyCity() and player:UserLongId() or native.Duels.host()
  native.CommonMessageHandle.Instance():RequestVisitRecord(
    id, 0, 0, player:name(), player:privilege(), 0, player:Title(), player:Head())
end
