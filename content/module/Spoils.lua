local Offer = require "Offer"

-- The player's chests. The player opens them on the altar, a building that opens one chest at a time.
local Spoils = class("HotScript.GameModule.Spoil.Data.TempSpoilData")
Spoils.Instance = Spoils()
local spoils = Spoils.Instance
spoils.list, spoils.IsInit = {}, false
local function now() return native.PlayerInfo.Instance():NewServerTime() end

-- `endTime` is the time at which the chest opens; 0: the player hasn't started to open the chest.
function Spoils:Load(city)
  self.list, self.IsInit = {}, true
  for _, spoil in ipairs(city.spoils or {}) do
    self.list[#self.list + 1] = {id = spoil.instanceId, type = spoil.codeName, endTime = spoil.endTime}
  end
end

function Spoils:AddSpoilData(id, type, _, _, _) self.list[#self.list + 1] = {id = id, type = type, endTime = 0} end

function Spoils:RemoveSpoilData(id, _)
  for i, spoil in ipairs(self.list) do
    if spoil.id == id then return table.remove(self.list, i) end
  end
end

-- Called when the player has used an item that makes chests open sooner.
function Spoils:RefreshTimeByBuff(speedUp)
  local offered = self:Offered()
  if offered and offered.endTime > now() then
    offered.endTime = native.SpoilViewModel.sooner(offered.endTime, speedUp)
  end
end

function Spoils:get_Length() return #self.list end

function Spoils:Offered()
  for _, spoil in ipairs(self.list) do
    if spoil.endTime > 0 then return spoil end
  end
end

-- Returns the state of the bubble above the altar: 2 if the chest on the altar is open, 0 if it is still closed. If the
-- altar is empty, returns `state`.
function Spoils:SetPanelState(state)
  local offered = self:Offered()
  if not offered then return state end
  return offered.endTime <= now() and 2 or 0
end

-- Returns the seconds until the chest on the altar opens, but at least `seconds`. If the altar is empty, returns
-- `seconds`.
function Spoils:SetSum(seconds)
  local offered = self:Offered()
  return offered and math.max(seconds, (offered.endTime - now()) // 1000) or seconds
end

local Panel_Spoil = class("HotScript.GameModule.Spoil.UI.Panel_Spoil", Offer)

function Panel_Spoil:Open()
  self.Text_Title.text = text("zhanlipin")
  self.Text_OK.text = text("UI_Work_Take")
  self:Show()
  self:EachSecond(function() self:ShowOffered() end)
end

function Panel_Spoil:Show()
  local offers, offered = {}, spoils:Offered()
  for _, spoil in ipairs(spoils.list) do
    if spoil ~= offered then
      local offer = native.SpoilViewModel.spoil(spoil.type, offered ~= nil)
      offer.tid = tostring(spoil.id)
      offers[#offers + 1] = offer
    end
  end
  self.Text_Empty.text = #offers == 0 and text(offered and "UI_Spoil_NoMore" or "UI_Spoil_None") or ""
  self.Group_Work:setActive(#spoils.list > 0)
  self:FitTo(self.List_Offers, #offers, #spoils.list > 0)
  self:ShowOffers(self.List_Offers, offers, text("xianji"), function(offer)
    local id = tonumber(offer.tid)
    for _, spoil in ipairs(spoils.list) do
      if spoil.id == id then spoil.endTime = native.SpoilViewModel.open(id, spoil.type) end
    end
    self:Show()
  end)
  self:ShowOffered()
end

function Panel_Spoil:ShowOffered()
  local offered = spoils:Offered()
  local isOpen = offered ~= nil and offered.endTime <= now()
  self:ShowWork(offered and native.SpoilViewModel.opening(offered.type, offered.endTime) or native.Work{},
    text("UI_Spoil_Idle"))
  self.Button_OK:object():setActive(isOpen)
  self.Button_OK:SetButtonEnable(not self.isTaking)
end

-- The chest first opens with an animation. It stays visible until the gains are shown.
function Panel_Spoil:Take()
  local offered = spoils:Offered()
  native.GameRules.CheckResIsFullByReq("req_" .. offered.type, function(yes)
    if yes and not self.isTaking then self:Break(offered) end
  end)
end

function Panel_Spoil:Break(offered)
  self.isTaking = true
  self.Button_OK:SetButtonEnable(false)
  self.Group_Opens:setActive(true)
  self.Chest_Spoil:Init("Spoils/" .. offered.type, function()
    native.SpoilViewModel.take(offered.id, function()
      self.isTaking = false
      self.Group_Opens:setActive(false)
      spoils:RemoveSpoilData(offered.id)
      native.RandomTaskData.OnPanel_SpoilOpenTaskProcress()
      self:Show()
    end)
  end)
end

return Spoils
