local Offer = require "Offer"

-- The scene of the player's clan. The client opens it if `ClanData` says that the player belongs to a clan.
local ClanScene = class("HotScript.GameScene.Clan.ClanScene")
ClanScene.SceneType = native["KvLib::GameSceneType"].ClanScene
ClanScene.MusicName = "MUSIC_BASE"
ClanScene.CameraAnimType = native["KvLib::GameSceneAfterAnimEndCameraAnimType"].None
ClanScene.IsLoad = false

function ClanScene:__init() self.OnLoadFinished = newEvent() end

-- The positions of the clan's buildings are in the table ClanBuild. The scene ignores its parameter.
function ClanScene:Init(_)
  local map = native.MapRawDataSceneLoader.OfCity()
  map.contents = native.MapRawData.EmptyData()
  for _, row in ipairs(native.Tables.All("ClanBuild")) do
    if row.Level == self:LevelOf(row.BuildingCodename) then
      local building = native.BuildingData{Guid = #map.contents:GetBuildingDatas() + 1}
      building:UpClanBuildingData(row)
      map.contents:AddBuildingData(building)
    end
  end
  self.SceneLoader = native.MapRawDataSceneLoader.Of(map)
end

function ClanScene:LevelOf(building) return 1 end

function ClanScene:LoadScene() end

function ClanScene:Load()
  self.IsLoad = true
  native.CameraMove.Instance():UpdateBattleStage()
  native.GameSceneHelper.BuildRootTrans():add("BuildingBuilder"):EnableAction(true)
  native.Screens.Show("Panel_Clan")
  self.OnLoadFinished(self)
end

function ClanScene:Exit()
  self.IsLoad = false
  if native.GameMapManager.Instance():IsLoad() then native.GameMapManager.Instance():Dispose() end
end

-- The screen over the clan's scene.
local Panel_Clan = class("HotScript.GameModule.Clan.UI.Panel_Clan", Screen)

function Panel_Clan:Created()
  self.Text_Title.text = ClanData.mine and ClanData.mine.name or text("name_ClanHall")
  self.Text_Back.text = text("UI_Hall_Back")
  self.Button_Back:object():component("Image").sprite = native.Icons.Get(native.IconType.BuildOperatButton, "main_Back")
  self.Button_Back.onEnableClick:add(function() native.PlayerScene.Enter{} end)
end

-- The player can found a clan here. Then the scene of the clan opens.
local Dialog_Kingdom = class("HotScript.GameModule.Clan.UI.Dialog_Kingdom", Offer)

function Dialog_Kingdom:Refresh() self:Show() end

function Dialog_Kingdom:Show()
  local price = native.DisplayItems.costs("req_clan_found")
  self.Text_Title.text = text("name_ClanBld")
  self.Text_Context.text = text("UI_Clan_Info")
  self.Text_OK.text = text("UI_Clan_Found")
  self.ShowCosts(self, price)
  self:ShowState(native.DisplayItems.missingIn(price))
end

function Dialog_Kingdom:Take()
  local name = self.Input_Name.text:match("^%s*(.-)%s*$")
  local isName = native.Texts.IsPlayerName(name) and not native.Texts.HasBanChar(name)
  if not isName then return native.Screens.DriftAlert(text("UI_Clan_NoName")) end
  local hall = native.BuildingAddress.townHall()
  native.Messages.Ask("C2S_Clan_Found", hall.group, hall.id, {name = name}, function()
    ClanData:Load{name = name}
    native.GameScenes.LoadHotScene("HotScript.GameScene.Clan.ClanScene", nil)
  end)
end

return ClanScene
