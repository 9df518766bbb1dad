local Offer = require "Offer"

-- The player's items, equipment and fragments. The player can use or improve them here.
local Dialog_Bag = class("HotScript.GameModule.Bag.UI.Dialog_Bag", Offer)
local CanBeUsed = 1

-- The pages of the bag. Each function returns the items on its page, and a text for an empty page. The fields of an
-- item are the data for its card. `info` describes the item when it is chosen. `word` is the text of the button below
-- the description, and `take` is called when the button is tapped. Without `word` there is no button.
local Kinds = {}

Kinds[1] = function(bag)
  local held = {}
  for _, item in ipairs(native.Tables.All("Item")) do
    local num = native["GameData::PlayerItemData"].Instance():GetNum(item.ListID)
    if num > 0 then
      held[#held + 1] = {
        id = item.ListID, icon = native.Icons.Get(native.IconType.ItemIcon, item.Icon), quality = item.Quality,
        name = text(item.NameTextID), count = native.Texts.Number(num), info = text(item.InfoTextID),
        word = item.BagButtonRule == CanBeUsed and text("UI_Bag_Use") or nil,
        take = function() native.DisplayItems.useItem(item.ListID, function() bag:Show() end) end,
      }
    end
  end
  return held, text("UI_Bag_Empty")
end

Kinds[2] = function()
  local held = {}
  for slot = 0, 3 do
    for _, piece in ipairs(native.EquipmentViewModel.fitting(slot)) do
      local row, wearer = piece.tableEquipment, piece:BindingHeroData()
      held[#held + 1] = {
        id = piece.GUID, icon = native.Icons.Get(native.IconType.EquipmentIcon, row.Icon), quality = row.Quality,
        name = text(row.NameTextID), count = "Lv" .. piece.levels,
        info = wearer and text("UI_Gear_Wearer", text(wearer.NameTextID)) or text(row.InfoTextID),
        word = text("UI_Gear_Level"), take = function() native.Screens.Show("Dialog_EquipmentInfoUI", 1, piece) end,
      }
    end
  end
  return held, text("UI_Bag_NoEquipment")
end

Kinds[3] = function(bag)
  local held = {}
  for _, fragments in ipairs(native.FragmentViewModel.held()) do
    held[#held + 1] = {
      id = fragments.tid, icon = fragments.icon, quality = fragments.level, name = fragments.name,
      count = fragments.held .. "/" .. fragments.most, info = fragments.info,
      word = fragments.missing == "" and text("UI_Fragment_Take") or nil,
      take = function() native.FragmentViewModel.make(fragments.tid, function() bag:Show() end) end,
    }
  end
  return held, text("UI_Bag_NoFragments")
end

function Dialog_Bag:Created()
  Offer.Created(self)
  self.page = 1
  self.Text_Armour.text = text("UI_Armour_Title")
  self.Button_Armour.onEnableClick:add(function() native.Screens.Show("Panel_UserArmor") end)
end

function Dialog_Bag:Open()
  self.Text_Title.text = text("UI_MainView_Bag")
  self.Tabs_Kind.SelectItemChanged:add(function(_, kind)
    self.page, self.chosen = kind + 1, nil
    self:Show()
  end)
  self.Tabs_Kind:SelectItem(0)
end

function Dialog_Bag:Show()
  local held, nothing = Kinds[self.page](self)
  local chosen = not self.chosen and held[1] or nil
  for _, thing in ipairs(held) do
    if self.chosen and thing.id == self.chosen.id then chosen = thing end
  end
  -- When the chosen item is used up, no other item is chosen: another quick tap would use that, too.
  self.chosen = chosen or {}
  self:Fill(self.List_Items, held, function(cell, thing)
    local isChosen = thing.id == self.chosen.id
    cell.Image_Icon.sprite = thing.icon
    cell.Image_Frame.sprite =
      isChosen and native.Icons.Get(native.IconType.Quality, "Frame_Select") or self.Frame(thing.quality)
    cell.Text_Name.text = thing.name
    cell.Text_Count.text = thing.count
    self.onTap(cell, cell.Button_Card, function()
      self.chosen = thing
      self:Show()
    end)
  end)
  self.Text_Empty.text = #held > 0 and "" or nothing
  self.Group_Chosen:setActive(chosen ~= nil)
  self.Text_Chosen.text = chosen and chosen.name or ""
  self.Text_Context.text = chosen and chosen.info or ""
  self.Text_OK.text = chosen and chosen.word or ""
  self.Button_OK:object():setActive(chosen ~= nil and chosen.word ~= nil)
end

function Dialog_Bag:Take() self.chosen.take() end

-- A list of items that restore points, such as action points.
local Dialog_MessageUse = class("HotScript.GameModule.MessageUI.UI.Dialog_MessageUse", Offer)

function Dialog_MessageUse:Refresh()
  self.Text_Title.text = text("token_name_" .. self.param.tokListId)
  self.Text_Context.text = text(self.param.tipsLanguage)
  self.Text_OK.text = text("UI_MessageUse_Shop")
  self:Show()
end

function Dialog_MessageUse:Show()
  local points, offers = native.Tables.Find("att_recover_auto", self.param.tokListId), {}
  for i = 1, 4 do
    local item = points and native.Tables.Find("Item", points["RecoverItem" .. i])
    if item then
      local num = native["GameData::PlayerItemData"].Instance():GetNum(item.ListID)
      offers[#offers + 1] = native.Offer{
        tid = item.ListID, name = text(item.NameTextID), info = text(item.InfoTextID), time = text("UI_Market_Held", num),
        icon = native.Icons.Get(native.IconType.ItemIcon, item.Icon), missing = num == 0 and text("UI_Market_None") or "",
      }
    end
  end
  local hasMarket = native.Guide.Level("Market") > 0
  self.Button_OK:object():setActive(hasMarket)
  self:FitTo(self.List_Offers, #offers, hasMarket)
  self:ShowOffers(self.List_Offers, offers, text("UI_Bag_Use"), function(offer)
    native.DisplayItems.useItem(offer.tid, function() self:Show() end)
  end)
end

function Dialog_MessageUse:Take()
  self:CloseThis()
  native.Screens.Show("Panel_NormalShop")
end
