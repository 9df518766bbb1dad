local Offer = require "Offer"

-- The shop for real money. It is empty if the client can't pay on this platform.
local Panel_ReCharge = class("HotScript.GameModule.ReCharge.UI.Panel_ReCharge", Offer)

-- The tabs. `sections` are values of the column Action in the table pay.
local Tabs = {
  {name = "Gems", sections = {""}, hint = "UI_Pay_Double"},
  {name = "Cards", sections = {"MonthCard", "MonthCard2", "Tequan", "Growth"}, hint = "UI_Pay_CardsHint"},
  {name = "Gifts", sections = {"Gift"}, hint = "UI_Pay_GiftsHint"},
}

local function hasPaidFor(row)
  for _, id in ipairs(native.PlayerActivityData.Instance().Charged) do
    if id == row.ListID then return true end
  end
  return false
end

-- `owned`: the player has this product now. A subscription can be bought again when it has ended, a gift only once.
-- `offered`: the product is for sale. The growth fund is for sale only for some days.
local Is = {
  owned = function(row)
    if row.Action == "Gift" then return hasPaidFor(row) end
    return row.Action ~= "" and #native.ActivityViewModel.goals(row.Action) > 0
  end,
  offered = function(row) return row.OnSale and (row.Action ~= "Growth" or native.TimeCountHelper.IsUnlock("growth")) end,
}

function Panel_ReCharge:Created()
  self.Text_Title.text = text("UI_Pay_Shop")
  self:Follow(native.PlayerActivityData.Instance().UpdateUI, "Show")
  self.Tabs_Kind.SelectItemChanged:add(function(_, i)
    self.page = Tabs[i + 1]
    self:Show()
  end)
end

function Panel_ReCharge:Refresh(name)
  local chosen = 0
  for i, tab in ipairs(Tabs) do
    if tab.name == name then chosen = i - 1 end
  end
  self.Tabs_Kind:SelectItem(chosen)
end

function Panel_ReCharge:Rows()
  local rows = {}
  for _, section in ipairs(native.PayHelper.CanPay() and self.page.sections or {}) do
    for _, row in ipairs(native.PayHelper.GetPayTableItemsByAction(section)) do
      if Is.owned(row) or Is.offered(row) then rows[#rows + 1] = row end
    end
  end
  return rows
end

function Panel_ReCharge:Show()
  if not self.page then return end
  local rows, hasDouble = self:Rows(), false
  for _, row in ipairs(rows) do hasDouble = hasDouble or row.isFirstDouble and not hasPaidFor(row) end
  self.Text_Empty.text = #rows > 0 and "" or text(native.PayHelper.CanPay() and "UI_Pay_Nothing" or "UI_Pay_Closed")
  self.Text_Hint.text = #rows > 0 and (self.page ~= Tabs[1] or hasDouble) and text(self.page.hint) or ""
  self:Fill(self.List_Things, rows, function(cell, row)
    local isOwned = Is.owned(row)
    cell.Image_Icon.sprite = native.Icons.Get(native.IconType.RmbShop, row.Icon)
    cell.Text_Name.text, cell.Text_Context.text = text(row.NameTextID), text(row.InfoTextID)
    cell.Group_Mark:setActive(row.Hot and not isOwned)
    cell.Text_Mark.text = text("UI_Pay_Hot")
    cell.Image_Money:object():setActive(not isOwned)
    cell.Image_Money.sprite = native.PayHelper.GetMoneySprite(row.CostType)
    cell.Text_Price.text = isOwned and text("UI_Pay_Has") or string.format("%g", row.CostNumber / 100)
    cell.Button_Take:SetButtonEnable(not isOwned)
    self.onTap(cell, cell.Button_Take, function() native.PayHelper.Pay(row.ListID, "", "", "") end)
  end)
end

-- The player chooses a payment provider. The callback gets its index, from 0.
local Dialog_PayStyle = class("HotScript.GameModule.ReCharge.UI.Dialog_PayStyle", Offer)

function Dialog_PayStyle:Created()
  self.Text_Title.text = text("UI_Pay_Style")
  for style = 0, 1 do
    self["Text_Style" .. style].text = text("UI_Pay_Style_" .. style)
    self["Button_Style" .. style].onEnableClick:add(function()
      local choose = self.param
      self:CloseThis()
      choose(style)
    end)
  end
end
