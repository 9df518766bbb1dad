-- What every screen of the module derives from. The things in its template are its fields: self.Text_Title is the text of
-- the object of that name, self.Button_OK the GameButton, self.Group_Costs the object itself.
--
-- A screen says in Refresh what it shows. It gets what the screen was opened with, or a parameter that came since;
-- the first is also self.param.
Screen = class("HotScript.HotScriptUI.Screen")

function Screen:InitBehaviour(adaptor)
  self.adaptor = adaptor
  for name, part in pairs(native.Screens.Parts(adaptor:object())) do self[name] = part end
  for _, node in ipairs(adaptor.nodeList.ObjectNodeList) do self[node.Name] = node.Object end
  self:Created()
end

-- A window that can't be filled, because a row is missing say, doesn't stay as an empty box.
function Screen:Init(args)
  self.param = args[1]
  local isFilled, fault = pcall(self.Refresh, self, table.unpack(args))
  self.adaptor:InitFinished()
  if isFilled then return end
  if self.Button_Close then
    self:CloseThis()
    native.Screens.DriftAlert(text("UI_Screen_Fault"))
  end
  error(fault, 0)
end

function Screen:SetParam(param)
  self.param = param
  self:Refresh(param)
  self.adaptor:SetParamFinsihed()
end

function Screen:Created() end
function Screen:Refresh(param) end

-- What was asked may be answered after the screen has closed: there is nothing to show it on any more.
local function showNothing() end
function Screen:DisposeBehaviour() self.Show, self.Refresh = showNothing, showNothing end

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

-- Makes the window as high as the things in its list need, but no higher than its template says.
function Screen:FitTo(list, count)
  local box = self.adaptor:object():child("Box"):component("RectTransform")
  local around = -list:object():component("RectTransform").sizeDelta.y
  local rows = math.max(self.Text_Empty and 1 or 0, math.ceil(count / math.max(1, list.GroupSize)))
  self.mostHeight = self.mostHeight or box.sizeDelta.y
  local height = around + rows * (list.ChildSize.y + list.Spacing)
  box.sizeDelta = {x = box.sizeDelta.x, y = math.min(self.mostHeight, height)}
end

-- What a button of a cell does with the entry that the cell shows now: another one later.
function Screen.onTap(cell, button, act)
  cell.acts = cell.acts or {}
  if not cell.acts[button] then button.onEnableClick:add(function() cell.acts[button]() end) end
  cell.acts[button] = act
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
