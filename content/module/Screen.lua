-- What every screen of the module derives from. The things that its template names are its fields: self.Text_Title.
--
-- A screen says in Refresh what it shows. `param` is what it was opened with, or got since.
Screen = class("HotScript.HotScriptUI.Screen")

function Screen:InitBehaviour(adaptor)
  self.adaptor = adaptor
  for _, node in ipairs(adaptor.nodeList.ObjectNodeList) do self[node.Name] = node.Object end
  self:Created()
end

function Screen:Init(args)
  self.param = args[1]
  self:Refresh(self.param)
  self.adaptor:InitFinished()
end

function Screen:SetParam(param)
  self.param = param
  self:Refresh(param)
  self.adaptor:SetParamFinsihed()
end

function Screen:Created() end
function Screen:Refresh(param) end

function Screen:CloseThis() native.Screens.Close(self.adaptor) end

-- `text`, or the one of the language table when it is empty.
function Screen.textOr(text, id)
  if text ~= "" then return text end
  return native.Texts.Get(id)
end
