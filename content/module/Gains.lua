local Offer = require "Offer"

-- Asks whether to clear an obstacle, and shows the price and the reward.
local Dialog_ObstaclesRemove = class("HotScript.GameModule.ObstaclesRemove.UI.Dialog_ObstaclesRemove", Offer)
local Refused = 2

function Dialog_ObstaclesRemove:Refresh(param)
  self.Text_Title.text = param.Title
  self.Text_Context.text = param.Context
  self.Text_OK.text = text("yichu")
  self:ShowExchange(native.DisplayItems.lines(param.CostList), native.DisplayItems.lines(param.HarvestList))
  self:ShowState(param.Missing)
end

function Dialog_ObstaclesRemove:Take() self.param.OnClickOK() end

-- A question that also shows a price, a gain, or both.
local Dialog_IconMessageUI = class("HotScript.GameModule.MessageUI.UI.Dialog_IconMessageUI", Offer)

function Dialog_IconMessageUI:Refresh(param)
  self.Text_Title.text = param.Title
  self.Text_Context.text = param.Context .. (param.ContextEX ~= "" and "\n" .. param.ContextEX or "")
  self.Text_OK.text = self.textOr(param.ButtonTextOK, "UI_MessageUI_02")
  local costs = native.DisplayItems.lines(param.CostInfoList)
  local gains, missing = native.DisplayItems.lines(param.IconInfoList), native.DisplayItems.missingIn(costs)
  -- If the first gain is the item that is also the price, only the price is shown.
  if costs[1] and gains[1] and costs[1].listID == gains[1].listID then gains = {} end
  self:ShowExchange(costs, gains)
  self:ShowState(missing)
  self.Button_OK:SetButtonEnable(missing == "" and param.ForceState ~= Refused)
  -- True: the question is shown again, for example because the player has got the missing goods.
  local isShownAgain = self.shown == param
  self.shown = nil -- cleared before the callback, because the callback may show this dialog again
  if isShownAgain then param.OnRefreshCallBack() end
  self.shown = param
end

function Dialog_IconMessageUI:Show() self:Refresh(self.param) end

function Dialog_IconMessageUI:Take()
  local taken = self.param.OnClickOK
  self:CloseThis()
  taken()
end

-- Shows the items that the player has received.
local Panel_GetItem = class("HotScript.GameModule.GetItem.UI.Panel_GetItem", Offer)
local Row, RowHeight, FrameHeight = 5, 144, 146

function Panel_GetItem:Init(args)
  local gains = native.DisplayItems.merged(args[3])
  self.Text_Title.text = text("UI_GetItem_00")
  self.Text_OK.text = text("UI_MessageUI_02")
  self:ShowThings(self.Group_Gains, gains)
  self:FitHeight(FrameHeight + RowHeight * math.ceil(#gains / Row))
  self:ComeToFront()
  self.adaptor:InitFinished()
end

-- The gains are in front of the dialogs that give them, although these are in a higher layer.
function Panel_GetItem:ComeToFront()
  local dialogs = native.Screens.GetLayer(native.UILayerType.PopLayer)
  if dialogs:UICount() == 0 then return end
  local order = dialogs:getCurMaxOrder() + 50
  self.adaptor:object():parent():component("Canvas").sortingOrder = order
  self.adaptor:SetLayerOrder(order)
end

function Panel_GetItem:Take() self:CloseThis() end

-- The player chooses one of several items that speed up a building. Each item has its effect, duration and price.
local Dialog_ChooseItem = class("HotScript.GameModule.Choose.UI.Dialog_ChooseItem", Offer)

function Dialog_ChooseItem:Created() end

function Dialog_ChooseItem:Refresh() self:Show() end

function Dialog_ChooseItem:Show()
  local param = self.param
  self.Text_Title.text = param.Title
  self.Text_Context.text = param.Context
  self:FitHeight(142 + 82 * math.min(#param.ItemList, 4))
  self:Fill(self.List_Items, param.ItemList, function(cell, item)
    local lines = native.DisplayItems.line(item.ItemInfo)
    cell.Image_Icon.sprite = native.Icons.Get(native.IconType.BuildOperatButton, "button_jiasushengchan")
    cell.Text_Name.text = item.Rate
    cell.Text_Time.text = native.DisplayItems.duration(item.Time)
    cell.Text_Use.text = param.ButtonTextOK
    cell.Button_Use:SetButtonEnable(lines[1].isEnough)
    self.onTap(cell, cell.Button_Use, function() self:Choose(item.ListID) end)
    self.ShowCosts(cell, lines)
  end)
end

function Dialog_ChooseItem:Choose(id)
  local param = self.param
  self:CloseThis()
  local building, now = param.SelectBuildInfo.data, native.PlayerInfo.Instance():NewServerTime()
  if building.Group == "Work" and not native.WorkShopModel.canShorten(now) then
    return native.Screens.DriftAlertName("info_BuildingBuffCtrl_NoJobs")
  end
  local function speedUp() param.OnClickOK(id, param.SelectBuildInfo) end
  -- A full mine produces nothing, but the time of its speed-up goes on.
  local isFull = building.ResourceMax > 0 and building:GetOutPutResource(now) >= building.ResourceMax
  if not isFull then return speedUp() end
  native.Screens.Confirm(param.Title, text("info_BuildingBuffCtrl_Full"), function(yes)
    if yes then speedUp() end
  end)
end
