local Offer = require "Offer"
local Conversations = require "Conversations"

-- A conversation, line by line. The first tap shows the rest of the current line at once, the next tap shows the next
-- line. The battle waits until the end.
local Panel_Conversation = class("HotScript.GameModule.PlayerGuide.UI.Panel_Conversation", Screen)
local SecondsForLetter = 0.03

function Panel_Conversation:Created()
  self.writer = native.TypeWriter()
  self.Text_Skip.text = text("UI_Talk_Skip")
  self.Button_Skip.onEnableClick:add(function() self:CloseThis() end)
  self.Button_Next.onEnableClick:add(function()
    if self.writer:IsTyping() then self.writer:SetIsFastTyper(true) else self:Say(self.line + 1) end
  end)
end

function Panel_Conversation:Refresh(param)
  self.lines, self.onFinished = Conversations[param.GroupID] or {}, param.OnFinished
  self:Say(1)
end

function Panel_Conversation:Say(line)
  self.line = line
  if line > #self.lines then return self:CloseThis() end
  local speaker, words = table.unpack(self.lines[line])
  local hero, player = native.Tables.Find("hero", speaker), native.PlayerInfo.Pd()
  self.Text_Name.text = hero and text(hero.NameTextID) or player:name()
  self.Image_Speaker.sprite = hero and native.Icons.Get(native.IconType.HeroIcon, hero.Icon) or Offer.Head(player:Head())
  self.writer:Write(self.Text_Context, text(words), SecondsForLetter)
end

-- Called when the screen closes. Runs the caller's callback even if the player has skipped the conversation.
function Panel_Conversation:DisposeBehaviour()
  if self.onFinished then self.onFinished() end
  Screen.DisposeBehaviour(self)
end

-- Each player may own a war horn with a number of stars. This screen shows the stars of both horns for a moment: when
-- the battle before the gate begins, and when the attackers enter the city. It closes at once if nobody has a horn.
local Panel_UserHaojiaoBattle = class("HotScript.GameModule.UserHaojiao.UI.Panel_UserHaojiaoBattle", Screen)
local SecondsToSee = 2

function Panel_UserHaojiaoBattle:Refresh(own, opponent)
  if own == 0 and opponent == 0 then return self:CloseThis() end
  self.Text_Own.text, self.Text_His.text = text("UI_Horn_Own", own), text("UI_Horn_His", opponent)
  self.adaptor:start(function()
    coroutine.yield(SecondsToSee)
    self:CloseThis()
  end)
end
