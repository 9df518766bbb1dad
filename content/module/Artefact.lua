local Building = require "Building"

-- The artefact that lies on an altar in the loaded city. `ShenqiID` is the id of its row in the table UserShenqi, or
-- empty if there is none. The client reads this id to find the artefact's effects on the city.
local Artefact = class("HotScript.GameModule.Shenqi.Data.ShenqiData")
Artefact.Instance = Artefact()
local artefact = Artefact.Instance
artefact.ShenqiID, artefact.OnUpdate = "", newEvent()

local function city() return native.PlayerInfo.Instance():MapRawData() end

function Artefact:Take(altar)
  local id = altar and altar.shenqiId or ""
  if id == self.ShenqiID then return end
  self.ShenqiID = id
  native["GameData::PlayerHeroData"].Instance():SetNeedUpdateAllHeroBattleProperty()
  self.OnUpdate()
end

function Artefact:Row() return native.Tables.Find("UserShenqi", self.ShenqiID) end

-- Reads the artefact of a city that was just loaded. `altar` is the building on which it lies; nil: the city has none.
-- The artefact is read again whenever a building of the city is added, changed or removed.
function Artefact:Load(altar)
  self:Take(altar)
  local function look() self:Take(city():GetBuildingDataByBuildCodeName("Shenqi")) end
  city().BuildAddAndUpdateAction:add(look)
  city().ObstacleRemoveAction:add(look)
end

-- The effects of the artefact now and after the next upgrade. An upgrade can fail, but its price is paid anyway.
local Dialog_ShenqiInfo = class("HotScript.GameModule.Shenqi.UI.Dialog_ShenqiInfo", Building)
local Worked, Costs = 1, 136
local Stats = {"MaxHP", "SecondAttack", "SecondCityAttack", "Defence", "Technique"}

function Dialog_ShenqiInfo:Refresh() self:Show() end

function Dialog_ShenqiInfo:Show()
  local row = artefact:Row()
  local next = native.Tables.Find("UserShenqi", string.format("%d", row.UpGradeTo))
  self.Text_Title.text = text(row.NameTextID)
  self.Text_Level.text = text("UI_Artefact_Grade", row.Grade, row.Level + 1)
  self.Text_Context.text = text("skill_info_Skill_shenqi")
  self.Text_OK.text = text("UI_Rise_Take")
  self.Image_Icon.sprite = native.Icons.Get(native.IconType.BuildingIcon, "icon_" .. row.ShowModelLow)
  self:Fill(self.List_Facts, self.Gifts(row, next), function(cell, gift)
    cell.Text_Name.text = gift.name
    cell.Text_Value.text = gift.now .. (gift.next ~= gift.now and " → <color=#87FF7E>" .. gift.next .. "</color>" or "")
  end)
  self:ShowMore({})
  self:FitHeight(next and Building.Head + Costs or Building.Head)
  self:ShowStep(next and row)
end

function Dialog_ShenqiInfo:ShowStep(row)
  local costs = row and native.DisplayItems.lines({
    native.CostModel{CostGroup = "Tok", CostCodeName = row.CostCodename, CostNum = row.CostNum},
  }) or {}
  local chance = row and math.floor(row.ShowUpGradeRate * 100 + 0.5) or 100
  self.Text_Time.text = chance < 100 and text("UI_Step_Chance", chance) or ""
  self.ShowCosts(self, costs)
  self:ShowState(native.DisplayItems.missingIn(costs))
  self.Button_OK:object():setActive(row ~= nil)
end

-- Returns the bonuses for all heroes, then the effects on the city, each with its present value and its value after the
-- next upgrade.
function Dialog_ShenqiInfo.Gifts(row, next)
  local gifts = {}
  local function add(name, now, after) gifts[#gifts + 1] = {name = name, now = now, next = after} end
  for _, stat in ipairs(Stats) do
    add(text("Property_" .. stat), "+" .. math.floor(row[stat]), "+" .. math.floor((next or row)[stat]))
  end
  local function worth(buff)
    return buff.ModifyType == "2" and string.format("+%d%%", math.floor(buff.ModifyValue * 100 + 0.5))
      or "+" .. math.floor(buff.ModifyValue)
  end
  for i = 1, (next or row).BuffNum do
    local after = native.Tables.Get("Buff2", (next or row)["BuffID_" .. i])
    add(text(after.NameTextID), i <= row.BuffNum and worth(native.Tables.Get("Buff2", row["BuffID_" .. i])) or "", worth(after))
  end
  return gifts
end

function Dialog_ShenqiInfo:Take()
  local altar = city():GetBuildingDataByBuildCodeName("Shenqi")
  native.Messages.Ask("C2S_Shenqi_Upgrade", "Shenqi", altar.Guid, {}, function(attempt)
    if attempt.state == Worked then
      altar.shenqiId = string.format("%d", artefact:Row().UpGradeTo)
      artefact:Take(altar)
    else
      native.Screens.DriftAlert(text("UI_Step_Failed"))
    end
    self:Show()
  end)
end

return artefact
