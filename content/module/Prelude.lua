require "Screen"

-- A film before or after the first battle of a new player, with its story below, line by line. The player can skip the
-- film. The caller's callback runs when the film has ended or was skipped.
local Panel_Prelude = class("HotScript.GameModule.Prelude.UI.Panel_Prelude", Screen)

local Stories = {["001.mp4"] = "UI_Panel_Prelude_02", ["002.mp4"] = "UI_Panel_Prelude_03"}
local SecondsToBegin, SecondsForLine = 3, 4

function Panel_Prelude:Created()
  self.Text_Skip.text = text("UI_Panel_Prelude_01")
  self.Button_Skip.onEnableClick:add(function() self:AskToSkip() end)
end

function Panel_Prelude:Refresh(param, onFinished)
  self.onFinished = onFinished
  self.film = native.VideoPlayerManager()
  self.film.OnEnd = function() self:Finish() end
  self.film:Play(self.Image_Film, param.Mp4Name, false)
  self.adaptor:start(function() self:Tell(param) end)
  self.adaptor:start(function()
    coroutine.yield(SecondsToBegin)
    -- Ends the film if it can't be played.
    if not self.isOver and self.Image_Film.color.a == 0 then self.film:PlayStop() end
  end)
end

function Panel_Prelude:Tell(param)
  local story = param.PreludeText
  if story == "" and Stories[param.Mp4Name] then story = text(Stories[param.Mp4Name]) end
  for line in story:gmatch("[^\n]+") do
    self.Text_Story.text = line
    self.Fade:Play(true)
    coroutine.yield(SecondsForLine)
  end
  self.Text_Story.text = ""
end

function Panel_Prelude:AskToSkip()
  self.isAsking = true
  native.Screens.Confirm(text("SkipMovieTitle"), text("SkipMovieContext"), function(yes)
    self.isAsking = false
    if yes and not self.isOver then self.film:PlayStop() end
  end)
end

function Panel_Prelude:Finish()
  if self.isOver then return end
  self.isOver = true
  if self.isAsking then native.Screens.Close("Dialog_MessageUI") end
  self:CloseThis()
  self.onFinished()
end

-- Called when the screen closes. If it closes before the film has ended, the caller's callback doesn't run.
function Panel_Prelude:Close()
  if self.isOver then return end
  self.isOver = true
  self.film:PlayStop()
end
