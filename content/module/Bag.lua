local Offer = require "Offer"

-- What the player has, and what one of it does.
local Dialog_Bag = class("HotScript.GameModule.Bag.UI.Dialog_Bag", Offer)
local CanBeUsed = 1

function Dialog_Bag:Refresh()
  self.Text_Title.text = text("UI_MainView_Bag")
  self.Text_OK.text = text("UI_Bag_Use")
  self:Show()
end

function Dialog_Bag:Show()
  local held, chosen = {}, nil
  for _, item in ipairs(native.Tables.All("Item")) do
    local num = native["GameData::PlayerItemData"].Instance():GetNum(item.ListID)
    if num > 0 then held[#held + 1] = {item = item, num = num} end
    if num > 0 and self.item and item.ListID == self.item.ListID then chosen = item end
  end
  self.item = chosen or held[1] and held[1].item
  self:Fill(self.List_Items, held, function(cell, entry)
    local isChosen = entry.item.ListID == self.item.ListID
    cell.Image_Icon.sprite = native.Icons.Get(native.IconType.ItemIcon, entry.item.Icon)
    cell.Image_Frame.sprite =
      isChosen and native.Icons.Get(native.IconType.Quality, "Frame_Select") or self.Frame(entry.item.Quality)
    cell.Text_Name.text = text(entry.item.NameTextID)
    cell.Text_Count.text = native.Texts.Number(entry.num)
    self.onTap(cell, cell.Button_Card, function()
      self.item = entry.item
      self.List_Items:RefreshList()
      self:ShowChosen()
    end)
  end)
  self:ShowChosen()
end

function Dialog_Bag:ShowChosen()
  local item = self.item
  self.Text_Chosen.text = item and text(item.NameTextID) or text("UI_Bag_Empty")
  self.Text_Context.text = item and text(item.InfoTextID) or ""
  self.Button_OK:object():setActive(item ~= nil and item.BagButtonRule == CanBeUsed)
end

function Dialog_Bag:Take() native.CityOffers.useItem(self.item.ListID, function() self:Show() end) end

-- What gives a player the points that he lacks.
local Dialog_MessageUse = class("HotScript.GameModule.MessageUI.UI.Dialog_MessageUse", Offer)

function Dialog_MessageUse:Refresh()
  self.Text_Title.text = text("token_name_" .. self.param.tokListId)
  self.Text_Context.text = text(self.param.tipsLanguage)
  self.Text_OK.text = text("UI_MessageUse_Shop")
  self:Show()
end

function Dialog_MessageUse:Show()
  local points, offers = native.Tables.Get("att_recover_auto", self.param.tokListId), {}
  for i = 1, 4 do
    local item = points and native.Tables.Get("Item", points["RecoverItem" .. i])
    if item then
      local num = native["GameData::PlayerItemData"].Instance():GetNum(item.ListID)
      offers[#offers + 1] = native.CityOffer{
        tid = item.ListID, name = text(item.NameTextID), info = text(item.InfoTextID), time = text("UI_Market_Held", num),
        icon = native.Icons.Get(native.IconType.ItemIcon, item.Icon), missing = num == 0 and text("UI_Market_None") or "",
      }
    end
  end
  self:ShowOffers(self.List_Offers, offers, text("UI_Bag_Use"), function(offer)
    native.CityOffers.useItem(offer.tid, function() self:Show() end)
  end)
end

function Dialog_MessageUse:Take()
  self:CloseThis()
  native.Screens.Show("Panel_NormalShop")
end
