require "Screen"

-- Short messages at the upper edge of the screen, one after the other. The last message stays long enough to be read. A
-- message is replaced sooner if others are waiting.
local Panel_DriftMessage = class("HotScript.GameModule.MessageUI.UI.Panel_DriftMessage", Screen)

local SecondsBeforeNext, SecondsToSee, SecondsForLetter, SecondsToLeave = 0.6, 1, 0.08, 0.3
local Letter, Side, Narrowest, Widest, Height = 22, 28, 200, 640, 46
local InBattle, InCity = {x = 0, y = -250}, {x = 0, y = -182}

function Panel_DriftMessage:Created() self.waiting = {} end

function Panel_DriftMessage:Refresh(param)
  self.waiting[#self.waiting + 1] = param.Context
  if self.isTelling then return end
  self.isTelling = true
  self.adaptor:start(function() self:Tell() end)
end

function Panel_DriftMessage:Tell()
  while #self.waiting > 0 do
    local words = table.remove(self.waiting, 1)
    local line = self:Show(words)
    coroutine.yield(SecondsBeforeNext)
    if #self.waiting == 0 then
      coroutine.yield(SecondsToSee + SecondsForLetter * utf8.len(words) - SecondsBeforeNext)
    end
    line:MoveToEnd()
    coroutine.yield(SecondsToLeave)
  end
  self:CloseThis()
end

function Panel_DriftMessage:Show(words)
  local object = self.Line:object():copy(self.Line:object():parent())
  object:setActive(true)
  local line, place = object:component("DriftMessageItem"), object:component("RectTransform")
  -- In a battle, and while no window is open, the message is lower, so that the clock, the news of the battle and the
  -- bars stay visible.
  if native.Screens.IsShow("Panel_BattleMainView") then
    place.anchoredPosition = InBattle
  elseif not native.Screens.HasWindow() then
    place.anchoredPosition = InCity
  end
  line:InitInfo(words)
  local width = math.min(Widest, Letter * utf8.len(words) + 2 * Side)
  place.sizeDelta = {x = math.max(width, Narrowest), y = Height}
  return line
end

-- In a battle, tells the player that reinforcements for the defender have arrived.
native.News.Listen("StageScene.HelpersCome", function()
  native.Screens.DriftAlertName("Panel_BattleTip_Enemy_Help")
  native.SoundManager.Instance():PlaySound("SOUND_EFFECT_BATTLE_PROMPT_NEGATIVE")
end)
