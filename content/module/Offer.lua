require "Screen"

-- The base class of screens with offers. An offer has a picture, a description, a price and the missing requirements.
--
-- Screens show their offers in Show. It runs again each time the player gains or spends something, because prices also
-- show what the player has.
Offer = class("HotScript.HotScriptUI.Offer", Screen)

function Offer:InitBehaviour(adaptor)
  Screen.InitBehaviour(self, adaptor)
  self:FollowHoldings("ShowPrices")
end

-- Screens whose Show has parameters override ShowPrices.
function Offer:ShowPrices() self:Show() end
function Offer:Show() end

-- Returns true if the hero can get this upgrade now, and the player can pay for it. `way` is the kind of upgrade, such
-- as "Level".
function Offer.canRise(hero, way)
  local offer = native.HeroViewModel.step(hero, way)
  if offer.tid == "" or offer.missing ~= "" then return false end
  for _, cost in ipairs(offer.costs) do
    if not cost.isEnough then return false end
  end
  return true
end

-- Shows the number of a price, a gain or a loss. A gain has a plus sign, a loss a minus sign. Below a price is the
-- number that the player has, so the price is drawn higher.
local function showNumber(cost, line)
  local isPrice, count = line.has >= 0, cost.Text_Count:object():component("RectTransform")
  local isLost = line.num < 0
  cost.Text_Count.text = (isPrice and "" or isLost and "-" or "+") .. native.Texts.Number(math.abs(line.num))
  cost.Text_Count.color = line.isEnough and not isLost and Colours.paper or Colours.missing
  cost.Text_Has.text = isPrice and text("UI_Offer_Has", native.Texts.Number(line.has)) or ""
  count.anchoredPosition = {x = count.anchoredPosition.x, y = isPrice and 7 or 0}
end

-- Shows costs or gains in the boxes of a screen or a cell. The name of a box is `kind` and its number, such as Cost_1.
local function showLines(parts, kind, lines)
  local i = 1
  while parts[kind .. i] do
    local line, box = lines[i], parts[kind .. i]
    box:setActive(line ~= nil)
    if line then
      local cost = native.Screens.Parts(box)
      if cost.Item_Cost then
        local isShowName, isShowLineOrLuck = false, false
        cost.Item_Cost:SetData(
          line.listID, line.group, line.num, isShowName, native.ItemBoxNumShowType.Hide, 0, 0, isShowLineOrLuck)
      else
        cost.Image_Icon.sprite = line.icon
        cost.Details_Cost:SetData(line.listID, line.group)
      end
      showNumber(cost, line)
    end
    i = i + 1
  end
end

function Offer.ShowCosts(parts, lines)
  showLines(parts, "Cost_", lines)
  if parts.Pay_Missing then parts:OfferGems(lines) end
end

-- Shows a random result that the next tap on the same button would accept or replace. So `isUnseen` is true for a
-- moment, in which the screen disables this button: another quick tap must not decide on a result that the player
-- hasn't seen.
local SecondsToSee = 0.5
function Offer:ShowDrawn()
  self.isUnseen = true
  self:Show()
  self.adaptor:start(function()
    coroutine.yield(SecondsToSee)
    self.isUnseen = false
    self:Show()
  end)
end

-- Shows costs and gains in a window that uses Widgets/Exchange. Either list may be empty.
function Offer:ShowExchange(costs, gains)
  self.ShowCosts(self, costs)
  showLines(self, "Gain_", native.DisplayItems.asGains(gains))
  self.Text_Arrow:object():setActive(#costs > 0 and #gains > 0)
end

-- Offers to pay gems for missing gold and food, or to upgrade the storage if the price exceeds its capacity.
function Offer:OfferGems(lines)
  local costs = {}
  self.unpaid = native.DisplayItems.missingIn(lines)
  for i, line in ipairs(lines) do
    costs[i] = native.CostModel{CostGroup = line.group, CostCodeName = line.listID, CostNum = line.num}
  end
  local isUnCheckRes, isForceUnable, isCheckDefined = false, false, false
  self.Pay_Missing:InitCommonBtnGroupUI(
    costs, text("UI_Offer_Gems"), nil, nil, isUnCheckRes, isForceUnable, isCheckDefined)
  self.Pay_Missing:object():setActive(self.Pay_Missing:OfferGems())
end

-- Shows costs or gains in a group with a layout. Each one gets a box with its icon and name.
function Offer:ShowThings(group, things)
  for _ = #group:children() + 1, #things do native.ItemBoxScript.GetItemBox(group) end
  for i, box in ipairs(group:children()) do
    box:setActive(i <= #things)
    if i <= #things then
      local isShowName, isShowLineOrLuck = true, false
      box:component("ItemBoxScript"):SetData(
        things[i], isShowName, native.ItemBoxNumShowType.ShowHasNum, isShowLineOrLuck)
    end
  end
end

-- Returns the frame for an icon. Its colour depends on the quality.
function Offer.Frame(quality) return native.Icons.Get(native.IconType.Quality, "frame_item_" .. quality) end

-- Returns the portrait of a player.
function Offer.Head(id)
  local head = native.Tables.Find("head_icon", id) or native.Tables.All("head_icon")[1]
  return native.Icons.Get(native.IconType.HeadIcon, head.Icon)
end

-- Shows the heroes of a player in a row of a list. If `name` is "Report_Hero_", the row's fields for the heroes are
-- Report_Hero_1, Report_Hero_2 and so on. Calls `show` with each field and its hero.
function Offer.ShowLed(row, name, heroes, show)
  local i = 1
  while row[name .. i] do
    local thing, hero = row[name .. i], heroes[i]
    thing:object():setActive(hero ~= nil)
    if hero then show(thing, hero) end
    i = i + 1
  end
end

function Offer:Created()
  if self.Take then self.Button_OK.onEnableClick:add(function() self:Take() end) end
end

-- Shows offers in a list that uses Widgets/Offers. The parameters:
--   word   the text of the buttons
--   take   called with the offer when the player taps the button
--   drag   called with the offer when the player drags the picture out of the list; may be nil
function Offer:ShowOffers(list, offers, word, take, drag)
  local rows = {}
  for i, offer in ipairs(offers) do rows[i] = {offer = offer, word = word, take = take, drag = drag} end
  self:ShowRows(list, rows)
end

-- Shows offers in a list that uses Widgets/Offers. Each row has these fields:
--   offer   the offer
--   word    the text of the button
--   take    called with the offer when the player taps the button
--   opens   true: the button only opens a screen, so it works even if requirements are missing
--   rests   true: the button is disabled for a moment, see ShowDrawn; may be nil
--   drag    called when the player drags the picture out of the list; may be nil
--   extra   a second button, such as {word = "Change", act = openList}; may be nil
function Offer:ShowRows(list, rows)
  self:Fill(list, rows, function(cell, row)
    local offer, extra = row.offer, row.extra
    local canTap = not row.rests and (offer.missing == "" or row.opens == true)
    cell.Image_Icon.sprite = offer.icon
    cell.Text_Name.text = offer.name
    cell.Text_Context.text = offer.info
    cell.Text_Time.text = offer.time
    cell.Text_Missing.text = canTap and "" or offer.missing
    cell.Text_Take.text = row.word
    cell.Button_Take:SetButtonEnable(canTap)
    self.ShowCosts(cell, offer.costs)
    self.onTap(cell, cell.Button_Take, function() row.take(offer) end)
    self.onDragOut(cell, cell.Image_Icon, canTap and row.drag and function() row.drag(offer) end or nil)
    cell.Button_Extra:object():setActive(extra ~= nil)
    cell.Text_Extra.text = extra and extra.word or ""
    if extra then self.onTap(cell, cell.Button_Extra, extra.act) end
  end)
end

-- Shows a badge on the card of a new soldier or a new piece of equipment, until the player taps the card.
function Offer:OnCard(cell, thing, tap)
  cell.Group_New:setActive(thing:IsNewGet())
  self.onTap(cell, cell.Button_Card, function()
    thing:IsNewGet(false)
    cell.Group_New:setActive(false)
    tap()
  end)
end

-- Shows the job that is in progress, in a part of the screen that uses Widgets/Work. If `work.tid` is empty, there is
-- no job, and the text `idle` is shown instead.
function Offer:ShowWork(work, idle)
  local strip, isBusy = native.Screens.Parts(self.Group_Work), work.tid ~= ""
  strip.Image_Work:object():setActive(isBusy and work.icon ~= nil)
  strip.Image_Progress:object():parent():setActive(isBusy)
  strip.Text_Idle.text = isBusy and "" or idle
  strip.Text_Work.text = isBusy and work.name or ""
  strip.Text_Left.text = isBusy and work.time or ""
  if isBusy then
    strip.Image_Work.sprite = work.icon
    strip.Image_Progress.fillAmount = 1 - work.left / work.total
  end
  self.ShowCosts(strip, work.costs)
end

-- Calls `show` now, and then each second while the screen is open.
function Offer:EachSecond(show)
  self.adaptor:start(function()
    while true do
      show()
      coroutine.yield(1)
    end
  end)
end

-- Sets the height of the window. For windows that are as high as their content.
function Offer:FitHeight(height)
  local frame = self.adaptor:object():child("Box"):component("RectTransform")
  frame.sizeDelta = {x = frame.sizeDelta.x, y = height}
end

-- Disables the button and shows the reason `missing`. If `missing` is empty, enables the button.
function Offer:ShowState(missing)
  self.Text_Missing.text = missing
  -- Gems don't help if anything else than the price is missing.
  if self.Pay_Missing and missing ~= self.unpaid then self.Pay_Missing:object():setActive(false) end
  self.Button_OK:SetButtonEnable(not self.isUnseen and missing == "")
end

return Offer
