-- The managers that the client initialises after loading the module.

local ServerMessageManager = class("HotScript.ServerMessage.ServerMessageManager")

-- The client already knows which requests block the screen until the reply arrives, and which messages the server sends
-- by itself. A version of the module with other messages replaces both lists here, with
-- native.Messages.Expect(waited, pushed).
function ServerMessageManager:Init()
  native.Messages.ListenToRefusals(function(message, reason)
    if message == "C2S_Collect_Resource" and reason == "-10001" then
      native.Screens.DriftAlertName("CollectResourceServerError_01")
    end
  end)
  native.Messages.Listen("C2S_Search_opponents", function(opponent)
    -- In a raid, the dialog would cover the last opponent, which the player can still attack.
    if not opponent and native.PlayerScene.Instance() then native.Screens.Show("Dialog_MatchTipUI", true) end
  end)
end
ServerMessageManager.Instance = ServerMessageManager()

-- Computers have no default drawing quality.
local quality, Quality = native.GameQualitySetting.Instance(), native.GameQualityType
if quality:QualityType() == Quality.None then quality:SetQualityType(Quality.Hight) end

local HotScriptUIManager = class("HotScript.HotScriptUI.HotScriptUIManager")
local Layer, Style = native.UILayerType, native.UIStyleType

local Screens = {
  Dialog_MessageUI = {LayerType = Layer.TipLayer, StyleType = Style.Dialog},
  Dialog_MessageUI_01 = {LayerType = Layer.TipLayer, StyleType = Style.Dialog},
  -- "Go to" buttons close the screens of the lower layers, but the message may explain where they lead.
  Panel_DriftMessage = {LayerType = Layer.RootLayer, StyleType = Style.Panel},
  Dialog_Notice = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_PrivacyAgreement = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Panel_Prelude = {LayerType = Layer.WindowLayer, StyleType = Style.Panel},
  Panel_Login = {LayerType = Layer.WindowLayer, StyleType = Style.Panel},
  Panel_SetName = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_PlayerMainView = {LayerType = Layer.MainViewLayer, StyleType = Style.Panel},
  Dialog_CombatPowerChange = {LayerType = Layer.TipLayer, StyleType = Style.Panel},
  Panel_InternalView = {LayerType = Layer.MainViewLayer, StyleType = Style.Panel},
  Panel_Clan = {LayerType = Layer.MainViewLayer, StyleType = Style.Panel},
  Dialog_Kingdom = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Panel_Feat = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_CityBattleTitleMain = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_WorkShop = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Dialog_BattleSkillUI = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_Spoil = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_NormalShop = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_SpecialShop = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Dialog_Settings = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Panel_Shop = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Dialog_BuildingInfoUI = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_BuildingUpgrade = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_BuildingTransform = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_GateRepair = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_ShenqiInfo = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_MessageUse = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_PlayerMilitaryExploits = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_LevelUpInfo = {LayerType = Layer.TipLayer, StyleType = Style.Panel}, -- in front of the reward that raised the level
  Panel_HallRisen = {LayerType = Layer.PopLayer, StyleType = Style.Panel},
  Panel_HeroComes = {LayerType = Layer.PopLayer, StyleType = Style.Panel},
  Dialog_IconMessageUI = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_ChooseItem = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Panel_RecruitUI = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Dialog_HeroListUI = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Dialog_HeroDetailInfoUI = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_HeroLevelupInfo = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_HeroAdvance = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_MajiaHeroLevelupInfo = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_HeroGrowth = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_MasteryUpgrade = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_HeroPotential = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_HeroFateInfo = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_EquipmentSpeciality = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_Return = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_NewHeroes = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_EquipmentInfoUI = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_EquipmentListUI = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_EquipResonanceActive = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_SoldierInfoUI = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_ItemParticulars = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Panel_UserArmor = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Dialog_UserArmorList = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Panel_Altar = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_SoldierEvolution = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_Draft = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Dialog_SoldierListUI = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_Bag = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_BattleResultUI = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Panel_RecordResultUI = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Panel_SneakView = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_SneakItemChoose = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_MatchTipUI = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Panel_BattleReport = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_PVESelectUnit = {LayerType = Layer.WindowLayer, StyleType = Style.Panel},
  Panel_Arena = {LayerType = Layer.WindowLayer, StyleType = Style.Panel},
  Panel_Performing = {LayerType = Layer.WindowLayer, StyleType = Style.Panel},
  Panel_PlayerGuide = {LayerType = Layer.RootLayer, StyleType = Style.Panel},
  Panel_WorldMap = {LayerType = Layer.WindowLayer, StyleType = Style.FullMaskPanel},
  Dialog_ExplorerUI = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Dialog_Expedition = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Dialog_BuildingBattle = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Dialog_SearchEnemy = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Panel_Conversation = {LayerType = Layer.PopLayer, StyleType = Style.Panel},
  Panel_UserHaojiaoBattle = {LayerType = Layer.TipLayer, StyleType = Style.Panel},
  Panel_Rank = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_Duel = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_RandomTask = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_ReCharge = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Dialog_PayStyle = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
  Panel_PlayerActivity = {LayerType = Layer.WindowLayer, StyleType = Style.Dialog},
  Panel_MajiaMain = {LayerType = Layer.MainViewLayer, StyleType = Style.Panel},
  Panel_MajiaBattleOver = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},
}

-- A tap outside of these screens doesn't close them. It closes all other dialogs.
local WantsAnAnswer = {
  Dialog_MessageUI = true, Dialog_MessageUI_01 = true, Panel_Login = true, Panel_SetName = true, Panel_Prelude = true,
  Panel_BattleResultUI = true, Panel_RecordResultUI = true, Panel_SneakView = true,
  Panel_Arena = true, Panel_Performing = true, Panel_Conversation = true,
  Dialog_MatchTipUI = true, Panel_MajiaBattleOver = true,
}

function HotScriptUIManager:Init()
  local declarations = {}
  for id, attribute in pairs(Screens) do
    attribute.IsClickMaskClose = not WantsAnAnswer[id]
    declarations[#declarations + 1] = {id = id, attribute = attribute}
  end
  native.Screens.Declare(declarations)
end
HotScriptUIManager.Instance = HotScriptUIManager()

local HotScriptUICtrlManager = class("HotScript.HotScriptUI.HotScriptUICtrlManager")

-- Registers all classes that have the attribute HotScriptUICtrlAttribute.
function HotScriptUICtrlManager:Init()
  local controllers = {}
  for _, class in ipairs(native.HotScriptManager.Instance():GetTypesByAttribute("HotScriptUICtrlAttribute")) do
    controllers[class.TargetUIID] = class.Instance
  end
  native.Screens.Control(controllers)
end
HotScriptUICtrlManager.Instance = HotScriptUICtrlManager()
