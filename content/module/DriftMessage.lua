require "Screen"

-- Lines that appear in the middle, move up with each one that follows, and fade.
local Panel_DriftMessage = class("HotScript.GameModule.MessageUI.UI.Panel_DriftMessage", Screen)

local MostLines, SecondsToRead = 3, 1.5

function Panel_DriftMessage:Created() self.lines = {} end

function Panel_DriftMessage:Refresh(param)
  if #self.lines == MostLines then table.remove(self.lines, 1):MoveToEnd() end
  for _, line in ipairs(self.lines) do line:MoveToNextLine() end

  local object = self.Line:object():copy(self.Line:object():parent())
  object:setActive(true)
  local line = object:component("DriftMessageItem")
  line:InitInfo(param.Context)
  self.lines[#self.lines + 1] = line
  self.adaptor:start(function()
    coroutine.yield(SecondsToRead)
    self:End(line)
  end)
end

function Panel_DriftMessage:End(line)
  if self.lines[1] ~= line then return end  -- it had to make room already
  table.remove(self.lines, 1):MoveToEnd()
  if #self.lines > 0 then return end
  coroutine.yield(0.5)
  if #self.lines == 0 then self:CloseThis() end
end
