-- What every screen of the module derives from. The things in its template are its fields: self.Text_Title is the text of
-- the object of that name, self.Button_OK the GameButton, self.Group_Costs the object itself.
--
-- A screen says in Refresh what it shows. It gets what the screen was opened with, or a parameter that came since;
-- the first is also self.param.
Screen = class("HotScript.HotScriptUI.Screen")

-- Those of src/base/ui/README.md, and how bright a picture is.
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

-- A window that can't be filled, because a row is missing say, doesn't stay as an empty box. The client asks for that, too,
-- when `Open` fails.
function Screen:GiveUp()
  if not self.Button_Close then return end
  self:CloseThis()
  native.Screens.DriftAlert(text("UI_Screen_Fault"))
end

function Screen:ShowWith(finished, ...)
  self.param = ...
  local isFilled, fault = pcall(self.Refresh, self, ...)
  self.adaptor[finished](self.adaptor)
  if isFilled then return end
  self:GiveUp()
  error(fault, 0)
end

function Screen:Init(args) self:ShowWith("InitFinished", table.unpack(args)) end
function Screen:SetParam(param) self:ShowWith("SetParamFinsihed", param) end

function Screen:Created() end
function Screen:Refresh(param) end

-- Calls a method of the screen whenever an event is raised, or there is news of that name, until the screen closes.
function Screen:Follow(event, method)
  local listener = bind(self, method)
  self.followed = self.followed or {}
  self.followed[#self.followed + 1] = {event, listener}
  if type(event) == "string" then native.News.Listen(event, listener) else event:add(listener) end
end

-- Raised when the player has gained or spent anything: numbers, items or fragments. Prices and counts are out of date then.
function Screen.OnHoldingsChange()
  return native["ServerDataSynchronize::ServerDataSynchronizeManager"].Instance().OnChange
end
function Screen:FollowHoldings(method) self:Follow(Screen.OnHoldingsChange(), method) end

-- And at each midnight: what counts for a day begins anew.
function Screen:FollowDays(method) self:Follow(native.GameTimeManager.Instance().OnNextDay, method) end

-- What was asked may be answered after the screen has closed: there is nothing to show it on any more.
local function showNothing() end
function Screen:DisposeBehaviour()
  for _, each in ipairs(self.followed or {}) do
    local event, listener = table.unpack(each)
    if type(event) == "string" then native.News.StopListening(event, listener) else event:remove(listener) end
  end
  self.followed, self.Show, self.Refresh = nil, showNothing, showNothing
end

-- Shows the entries in a list. `fill` gets a cell, whose things are its fields like those of a screen, an entry and its
-- place. The list stays where the player pulled it, until he opens another `page` of the screen.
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

-- Makes the window as high as the things in its list need, but no higher than its template says. Where no buttons stand
-- `below` them now, these get no room.
local Edge = 24
function Screen:FitTo(list, count, below)
  local box, frame = self.adaptor:object():child("Box"):component("RectTransform"), list:object():component("RectTransform")
  self.fits = self.fits or {most = box.sizeDelta.y, around = -frame.sizeDelta.y, up = frame.anchoredPosition.y}
  local fits = self.fits
  local spare = below == false and fits.around / 2 + fits.up - Edge or 0
  local rows = math.max(self.Text_Empty and 1 or 0, math.ceil(count / math.max(1, list.GroupSize)))
  local height = fits.around - spare + rows * (list.ChildSize.y + list.Spacing)
  frame.sizeDelta = {x = frame.sizeDelta.x, y = spare - fits.around}
  frame.anchoredPosition = {x = frame.anchoredPosition.x, y = fits.up - spare / 2}
  box.sizeDelta = {x = box.sizeDelta.x, y = math.min(fits.most, height)}
end

-- What a button of a cell does with the entry that the cell shows now: another one later.
function Screen.onTap(cell, button, act)
  cell.acts = cell.acts or {}
  if not cell.acts[button] then button.onEnableClick:add(function() cell.acts[button]() end) end
  cell.acts[button] = act
end

-- What happens when a finger drags the picture of a cell out of its list; nil: it only scrolls the list.
function Screen.onDragOut(cell, picture, act)
  if act and not cell.drag then
    picture.raycastTarget = true
    cell.drag = picture:object():add("DragOut")
    cell.drag.OnOut:add(function() if cell.dragged then cell.dragged() end end)
  end
  cell.dragged = act
end

-- For boxes whose text may be longer than they are: it is read from its beginning.
function Screen:Write(text)
  self.Text_Context.text = text
  self.Bar:SetValue(1)
end

function Screen:CloseThis() native.Screens.Close(self.adaptor) end

-- `text`, or the one of the language table when it is empty.
function Screen.textOr(text, id)
  if text ~= "" then return text end
  return native.Texts.Get(id)
end

-- The text of the language table, with what stands in it for {0}, {1} and so on.
function text(id, ...) return native.Texts.Get(id, {...}) end
