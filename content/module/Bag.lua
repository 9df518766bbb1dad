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
  local held = {}
  for _, item in ipairs(native.Tables.All("Item")) do
    local num = native["GameData::PlayerItemData"].Instance():GetNum(item.ListID)
    if num > 0 then held[#held + 1] = {item = item, num = num} end
  end
  self:Fill(self.List_Items, held, function(cell, entry)
    cell.Image_Icon.sprite = native.Icons.Get(native.IconType.ItemIcon, entry.item.Icon)
    cell.Image_Frame.sprite = self.Frame(entry.item.Quality)
    cell.Text_Name.text = text(entry.item.NameTextID)
    cell.Text_Count.text = native.Texts.Number(entry.num)
    self.onTap(cell, cell.Button_Card, function() self:Choose(entry.item) end)
  end)
  local chosen = held[1] and held[1].item
  for _, entry in ipairs(held) do
    if self.item and entry.item.ListID == self.item.ListID then chosen = entry.item end
  end
  self:Choose(chosen)
end

function Dialog_Bag:Choose(item)
  self.item = item
  self.Text_Name.text = item and text(item.NameTextID) or text("UI_Bag_Empty")
  self.Text_Context.text = item and text(item.InfoTextID) or ""
  self.Button_OK:object():setActive(item ~= nil and item.BagButtonRule == CanBeUsed)
end

function Dialog_Bag:Take() native.CityOffers.useItem(self.item.ListID, function() self:Show() end) end
