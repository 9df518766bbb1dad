local Offer = require "Offer"

-- Soldiers are called, come after a while, and are received.
local Panel_Draft = class("HotScript.GameModule.Draft.UI.Panel_Draft", Offer)

function Panel_Draft:Open()
  self.Text_Title.text = text("zhengbing")
  self.Text_OK.text = text("UI_Draft_Receive")
  self.adaptor:start(function()
    while true do
      self:Show()
      coroutine.yield(1)
    end
  end)
end

function Panel_Draft:Show()
  local arriving, left = native.SoldierOffers.arriving(), native.SoldierOffers.secondsLeft()
  local state = ""
  if arriving > 0 then
    state = left > 0 and text("UI_Draft_Coming", arriving, native.TimeHelper.ToTimeText(left)) or text("UI_Draft_There", arriving)
  end
  self.Text_State.text = state
  self.Button_OK:object():setActive(arriving > 0 and left == 0)
  self:Fill(self.List_Drafts, native.SoldierOffers.drafts(), function(cell, offer)
    cell.Image_Icon.sprite = offer.icon
    cell.Text_Name.text = offer.name
    cell.Text_Context.text = offer.info
    cell.Text_Time.text = text("UI_BuildingUpgrade_02", offer.time)
    cell.Text_Missing.text = offer.missing
    cell.Text_Take.text = text("zhengbing")
    cell.Button_Take:SetButtonEnable(offer.missing == "")
    self.ShowCosts(cell, offer.costs)
    self.onTap(cell, cell.Button_Take, function() native.SoldierOffers.draft(offer.tid, function() self:Show() end) end)
  end)
end

function Panel_Draft:Take() native.SoldierOffers.receive(function() self:Show() end) end

-- The player's soldiers.
local Dialog_SoldierListUI = class("HotScript.GameModule.Soldier.UI.Dialog_SoldierListUI", Offer)

function Dialog_SoldierListUI:Created() end

function Dialog_SoldierListUI:Refresh()
  local all = native["GameData::PlayerSoldierData"].Instance():GetAllValues()
  self.Text_Title.text = text("UI_Soldier_List", #all)
  self.Text_Empty.text = #all == 0 and text("UI_Soldier_None") or ""
  self:Fill(self.List_Soldiers, all, function(cell, soldier)
    local row, leader = soldier.tableSoldier, soldier:BindingHeroData()
    cell.Image_Icon.sprite = native.Icons.Get(native.IconType.SoldierIcon, row.Icon)
    cell.Image_Frame.sprite = self.Frame(row.Quality)
    cell.Text_Name.text = text(row.TIDName)
    cell.Text_Count.text = "Lv" .. soldier.levels
    cell.Text_Note.text = leader and text(leader.NameTextID) or ""
  end)
end
