local Offer = require "Offer"

-- An obstacle that is to be cleared: what that costs, and what lies below it.
local Dialog_ObstaclesRemove = class("HotScript.GameModule.ObstaclesRemove.UI.Dialog_ObstaclesRemove", Offer)
local Refused = 2

function Dialog_ObstaclesRemove:Refresh(param)
  self.Text_Title.text = param.Title
  self.Text_Context.text = param.Context
  self.Text_OK.text = text("yichu")
  self.Image_Icon.sprite = native.Icons.Get(native.IconType.BuildOperatButton, "button_yichu")
  self.ShowCosts(self, native.CityOffers.lines(param.CostList))
  self:ShowState("")
  self.Button_OK:SetButtonEnable(param.ForceState ~= Refused)
end

function Dialog_ObstaclesRemove:Take() self.param.OnClickOK() end

-- A question with what it brings or costs.
local Dialog_IconMessageUI = class("HotScript.GameModule.MessageUI.UI.Dialog_IconMessageUI", Offer)

function Dialog_IconMessageUI:Refresh(param)
  self.Text_Title.text = param.Title
  self.Text_Context.text = param.Context
  self.Text_OK.text = self.textOr(param.ButtonTextOK, "UI_MessageUI_02")
  local costs = native.CityOffers.lines(param.CostInfoList)
  local gains = native.CityOffers.lines(param.IconInfoList)
  local shown, canPay = gains[1] or costs[1], true
  for _, line in ipairs(costs) do canPay = canPay and line.isEnough end
  for _, line in ipairs(gains) do line.isEnough = true end
  self.Image_Icon.sprite = shown and shown.icon or native.Icons.Get(native.IconType.BuildOperatButton, "button_xiangqing")
  self.ShowCosts(self, #costs > 0 and costs or gains)
  self:ShowState(canPay and "" or text("UI_CityOffer_Cost"))
  self.Button_OK:SetButtonEnable(canPay and param.ForceState ~= Refused)
end

-- What only gives something lacks nothing.
function Dialog_IconMessageUI:OfferGems(lines)
  Offer.OfferGems(self, #self.param.CostInfoList > 0 and lines or {})
end

function Dialog_IconMessageUI:Take()
  local taken = self.param.OnClickOK
  self:CloseThis()
  taken()
end

-- What the player got.
local Panel_GetItem = class("HotScript.GameModule.GetItem.UI.Panel_GetItem", Offer)
local Row, RowHeight, FrameHeight = 5, 144, 146

function Panel_GetItem:Init(args)
  local gains = args[3]
  self.Text_Title.text = text("UI_GetItem_00")
  self.Text_OK.text = text("UI_MessageUI_02")
  self:ShowThings(self.Group_Gains, gains)
  local height = FrameHeight + RowHeight * math.ceil(#gains / Row)
  self.adaptor:object():child("Box"):component("RectTransform").sizeDelta = {x = 640, y = height}
  self.adaptor:InitFinished()
end

function Panel_GetItem:Take() self:CloseThis() end

-- The player's level has risen.
local Dialog_LevelUpInfo = class("HotScript.GameModule.PlayerInfo.UI.Dialog_LevelUpInfo", Offer)

function Dialog_LevelUpInfo:Refresh()
  local player = native.PlayerInfo.Pd()
  self.Text_Title.text = text("UI_LevelUp_Title")
  self.Text_OK.text = text("UI_MessageUI_02")
  self.Text_Level.text = text("UI_BuildingUpgrade_01", player.BeginLevel, player.EndLevel)
  self.Text_Context.text = text("UI_LevelUp_Info", player:GetTokMax("Pnt_AP"))
  self.Image_Icon.sprite = Offer.Head(player:Head())
  self.ShowCosts(self, {})
  self:ShowState("")
end

function Dialog_LevelUpInfo:Take() self:CloseThis() end

-- One of several items for a building, each with what it does, for how long, and its price.
local Dialog_ChooseItem = class("HotScript.GameModule.Choose.UI.Dialog_ChooseItem", Offer)

function Dialog_ChooseItem:Created() end

function Dialog_ChooseItem:Refresh(param)
  self.Text_Title.text = param.Title
  self.Text_Context.text = param.Context
  self:Fill(self.List_Items, param.ItemList, function(cell, item)
    local lines = native.CityOffers.line(item.ItemInfo)
    cell.Text_Name.text = item.Rate
    cell.Text_Time.text = native.TimeHelper.ToTimeText(item.Time)
    cell.Text_Use.text = param.ButtonTextOK
    cell.Button_Use:SetButtonEnable(lines[1].isEnough)
    if not cell.item then cell.Button_Use.onEnableClick:add(function() self:Choose(cell.item.ListID) end) end
    cell.item = item
    self.ShowCosts(cell, lines)
  end)
end

function Dialog_ChooseItem:Choose(id)
  local param = self.param
  self:CloseThis()
  param.OnClickOK(id, param.SelectBuildInfo)
end
