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

function Screen:Init(args)
  self.param = args[1]
  self:Refresh(table.unpack(args))
  self.adaptor:InitFinished()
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
-- place.
function Screen:Fill(list, entries, fill)
  self.cells = self.cells or {}
  list:Show(#entries, function(i, cell)
    local parts = self.cells[cell] or native.Screens.Parts(cell)
    self.cells[cell] = parts
    fill(parts, entries[i + 1], i + 1)
  end)
end

-- What a button of a cell does with the entry that the cell shows now: another one later.
function Screen.onTap(cell, button, act)
  if not cell.act then button.onEnableClick:add(function() cell.act() end) end
  cell.act = act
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
