local Building = require "Building"

-- What lies on the city's altar for artefacts: a row of UserShenqi, whose buffs the client takes from here.
local Artefact = class("HotScript.GameModule.Shenqi.Data.ShenqiData")
Artefact.Instance = Artefact()
local artefact = Artefact.Instance
artefact.ShenqiID, artefact.OnUpdate = "", newEvent()

local function city() return native.PlayerInfo.Instance():MapRawData() end

function Artefact:Take(altar)
  local id = altar and altar.shenqiId or ""
  if id == self.ShenqiID then return end
  self.ShenqiID = id
  self.OnUpdate()
end

-- Once for each city that is read. Its altar may be built later, and given up while it is built.
function Artefact:Load(altar)
  self:Take(altar)
  local function look() self:Take(city():GetBuildingDataByBuildCodeName("Shenqi")) end
  city().BuildAddAndUpdateAction:add(look)
  city().ObstacleRemoveAction:add(look)
end

-- What it gives.
local Dialog_ShenqiInfo = class("HotScript.GameModule.Shenqi.UI.Dialog_ShenqiInfo", Building)

function Dialog_ShenqiInfo:Refresh()
  local row = native.Tables.Get("UserShenqi", artefact.ShenqiID)
  self.Text_Title.text = text(row.NameTextID)
  self.Text_Level.text = text("UI_Artefact_Grade", row.Grade, row.Level + 1)
  self.Text_Context.text = text("skill_info_Skill_shenqi")
  self.Text_Time.text = ""
  self.Image_Icon.sprite = native.Icons.Get(native.IconType.BuildingIcon, "icon_build_Shenqi")
  self:Fill(self.List_Facts, self.Gifts(row), function(cell, buff)
    cell.Text_Name.text = text(buff.NameTextID)
    cell.Text_Value.text = buff.ModifyType == "2" and string.format("+%d%%", math.floor(buff.ModifyValue * 100 + 0.5))
      or "+" .. math.floor(buff.ModifyValue)
  end)
  self:ShowMore({})
  self:FitHeight(self.Head)
  self.ShowCosts(self, {})
  self:ShowState("")
  self.Button_OK:object():setActive(false)
end

function Dialog_ShenqiInfo.Gifts(row)
  local buffs = {}
  for i = 1, row.BuffNum do buffs[i] = native.Tables.Get("Buff2", row["BuffID_" .. i]) end
  return buffs
end
