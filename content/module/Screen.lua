-- The base class of the module's screens. The named objects of a screen's template are its fields. For example,
-- self.Text_Title is the text of the object with this name, self.Button_OK its GameButton, and self.Group_Costs the
-- object itself.
--
-- A screen shows its content in Refresh. Refresh gets the parameters with which the screen was opened. If a parameter
-- changes later, Refresh is called again with the new one. The first parameter is also self.param.
Screen = class("HotScript.HotScriptUI.Screen")

-- The colours are described in src/base/ui/README.md. `bright`, `dark` and `faint` are the brightness of icons.
Colours = {
  steel = {r = 0.27, g = 0.35, b = 0.47, a = 1}, red = {r = 0.75, g = 0.28, b = 0.2, a = 1},
  gold = {r = 0.98, g = 0.82, b = 0.5, a = 1}, paper = {r = 0.97, g = 0.94, b = 0.86, a = 1},
  mist = {r = 0.72, g = 0.74, b = 0.76, a = 1}, gain = {r = 0.53, g = 1, b = 0.49, a = 1},
  missing = {r = 1, g = 0.38, b = 0.38, a = 1},
  bright = {r = 1, g = 1, b = 1, a = 1}, dark = {r = 0.3, g = 0.32, b = 0.38, a = 1}, faint = {r = 1, g = 1, b = 1, a = 0.25},
}

function Screen:InitBehaviour(adaptor)
  self.adaptor = adaptor
  for name, part in pairs(native.Screens.Parts(adaptor:object())) do self[name] = part end
  for _, node in ipairs(adaptor.nodeList.ObjectNodeList) do self[node.Name] = node.Object end
  self:Created()
end

-- If a window can't show its content, for example because a table row is missing, it closes instead of staying empty.
-- Screens without a close button stay open. The client also calls this function if `Open` fails.
function Screen:GiveUp()
  if not self.Button_Close then return end
  self:CloseThis()
  native.Screens.DriftAlert(text("UI_Screen_Fault"))
end

function Screen:ShowWith(finished, ...)
  self.param = ...
  if self.fits then self.fits.height = nil end -- FitTo may lower the window for the new parameters
  -- With pcall, the log would not name the script that called the failing function.
  local done <close> = setmetatable({}, {__close = function(_, fault)
    self.adaptor[finished](self.adaptor)
    if fault then self:GiveUp() end
  end})
  self:Refresh(...)
end

function Screen:Init(args) self:ShowWith("InitFinished", table.unpack(args)) end
function Screen:SetParam(param) self:ShowWith("SetParamFinsihed", param) end

function Screen:Created() end
function Screen:Refresh(param) end

-- Calls a method of the screen each time the event is raised, until the screen closes. The event can also be the name
-- of a message, as in native.News.Tell.
function Screen:Follow(event, method)
  local listener = bind(self, method)
  self.followed = self.followed or {}
  self.followed[#self.followed + 1] = {event, listener}
  if type(event) == "string" then native.News.Listen(event, listener) else event:add(listener) end
end

-- Returns the event that is raised when the player has gained or spent something, such as gold, items or fragments. The
-- screen must then update prices and counts.
function Screen.OnHoldingsChange()
  return native["ServerDataSynchronize::ServerDataSynchronizeManager"].Instance().OnChange
end
function Screen:FollowHoldings(method) self:Follow(Screen.OnHoldingsChange(), method) end

-- Calls a method of the screen when the strength of a hero may have changed, for example by a level or a weapon.
function Screen:FollowStrengths(method)
  self:Follow(native["GameData::PlayerHeroData"].Instance().OnUpdateByKey, method)
  self:Follow(native.PlayerInfo.Instance().OnNeedRefreshHeroProperty, method)
  self:Follow(require("Armour").OnChange, method)
end

-- Calls a method of the screen at each midnight, when the daily limits are reset.
function Screen:FollowDays(method) self:Follow(native.GameTimeManager.Instance().OnNextDay, method) end

-- Replaces the functions that update a closed screen, because an answer of the server may still arrive.
local function showNothing() end
function Screen:DisposeBehaviour()
  for _, each in ipairs(self.followed or {}) do
    local event, listener = table.unpack(each)
    if type(event) == "string" then native.News.StopListening(event, listener) else event:remove(listener) end
  end
  self.followed, self.Show, self.ShowDrawn, self.Refresh = nil, showNothing, showNothing, showNothing
end

-- Shows the entries in a list. `fill` gets a cell, an entry and its index. The named objects of a cell are its fields,
-- as in a screen. The list keeps its scroll position until self.page changes.
function Screen:Fill(list, entries, fill)
  self.cells = self.cells or {}
  local stays = self.filledPage == self.page
  self.filledPage = self.page
  list:Fill(#entries, function(i, cell)
    local parts = self.cells[cell] or native.Screens.Parts(cell)
    self.cells[cell] = parts
    fill(parts, entries[i + 1], i + 1)
  end, stays)
end

-- Makes the window as high as its list needs, up to the height in the template. If `below` is false, there are no
-- buttons below the list, so the list also gets their space. If the list gets shorter while the window is open, the
-- window keeps its height, so that the player's next tap still hits the same button.
local Edge = 24
function Screen:FitTo(list, count, below)
  local box, frame = self.adaptor:object():child("Box"):component("RectTransform"), list:object():component("RectTransform")
  self.fits = self.fits or {most = box.sizeDelta.y, around = -frame.sizeDelta.y, up = frame.anchoredPosition.y}
  local fits = self.fits
  local spare = below == false and fits.around / 2 + fits.up - Edge or 0
  local rows = math.max(self.Text_Empty and 1 or 0, math.ceil(count / math.max(1, list.GroupSize)))
  local height = math.min(fits.most, fits.around - spare + rows * (list.ChildSize.y + list.Spacing))
  fits.height = math.max(height, fits.height or 0)
  frame.sizeDelta = {x = frame.sizeDelta.x, y = spare - fits.around}
  frame.anchoredPosition = {x = frame.anchoredPosition.x, y = fits.up - spare / 2}
  box.sizeDelta = {x = box.sizeDelta.x, y = fits.height}
end

-- Sets the function that a tap on a button of a cell calls. It replaces the previous function, because the cell may now
-- show another entry.
function Screen.onTap(cell, button, act)
  cell.acts = cell.acts or {}
  if not cell.acts[button] then button.onEnableClick:add(function() cell.acts[button]() end) end
  cell.acts[button] = act
end

-- Sets the function that is called when the player drags the icon of a cell out of its list. nil: dragging only scrolls
-- the list.
function Screen.onDragOut(cell, picture, act)
  if act and not cell.drag then
    picture.raycastTarget = true
    cell.drag = picture:object():add("DragOut")
    cell.drag.OnOut:add(function() if cell.dragged then cell.dragged() end end)
  end
  cell.dragged = act
end

-- Shows a text that may be longer than its box. Scrolls to its beginning.
function Screen:Write(text)
  self.Text_Context.text = text
  self.Bar:SetValue(1)
end

function Screen:CloseThis() native.Screens.Close(self.adaptor) end

-- Returns `text`. If it is empty, returns the text with this id from the language table.
function Screen.textOr(text, id)
  if text ~= "" then return text end
  return native.Texts.Get(id)
end

-- Returns the text with this id from the language table. The other arguments replace {0}, {1} and so on.
function text(id, ...) return native.Texts.Get(id, {...}) end
