local Offer = require "Offer"

-- Gems for money, where somebody takes it.
local Panel_ReCharge = class("HotScript.GameModule.ReCharge.UI.Panel_ReCharge", Offer)

function Panel_ReCharge:Created() end

function Panel_ReCharge:Refresh()
  local rows, hasDouble = {}, false
  for _, row in ipairs(native.PayHelper.CanPay() and native.PayHelper.GetPayTableItemsByAction("") or {}) do
    if row.OnSale then
      table.insert(rows, row)
      hasDouble = hasDouble or row.isFirstDouble
    end
  end
  self.Text_Title.text = text("UI_Pay_Title")
  self.Text_Empty.text = #rows == 0 and text("UI_Pay_Closed") or ""
  self:FitTo(self.List_Things, #rows)
  self.Text_Hint.text = hasDouble and text("UI_Pay_Double") or ""
  self:Fill(self.List_Things, rows, function(cell, row)
    cell.Image_Icon.sprite = native.Icons.Get(native.IconType.RmbShop, row.Icon)
    cell.Text_Name.text, cell.Text_Context.text = text(row.NameTextID), text(row.InfoTextID)
    cell.Group_Mark:setActive(row.Hot)
    cell.Text_Mark.text = text("UI_Pay_Hot")
    cell.Image_Money.sprite = native.PayHelper.GetMoneySprite(row.CostType)
    cell.Text_Price.text = string.format("%g", row.CostNumber / 100)
    self.onTap(cell, cell.Button_Take, function() native.PayHelper.Pay(row.ListID, "", "", "") end)
  end)
end

-- By whom the money goes: `choose` gets the number of the way.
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
