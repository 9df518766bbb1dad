require "Screen"

-- Guides a new player through the first lessons: see Lessons.lua.
local Lessons = require "Lessons"
local Attack = native.BattleLineupType.Attack

local PlayerGuideManager = class("HotScript.GameModule.PlayerGuide.PlayerGuideManager")
PlayerGuideManager.Instance = PlayerGuideManager()
local guide = PlayerGuideManager.Instance
guide.OnPlayerGuideFinished = newEvent()
guide.finished, guide.fought = {}, {}

-- The lesson in the first battle of a new player. The hand points at each ready skill until the player casts it.
local FirstBattle = {id = "1", things = {{"Panel_BattleMainView/m_skillReadyEffect", "guide_skill"}}}

-- The conditions that Lessons.lua can use in `after` and `over`.
local Is = {
  passed = function(stage) return native.StageViewModel.hasPassed(stage) end,
  -- The player has passed the stage, or has fought in it since the login and left the battle. "raid" means any raid.
  fought = function(stage) return guide.fought[stage] and native.Guide.Battle() == "" or native.StageViewModel.hasPassed(stage) end,
  lineup = function(count) return #native["GameData::LineupData"].Instance():GetLineupHeroList(Attack) >= count end,
  heroes = function(count) return native["GameData::PlayerHeroData"].Instance():Length() >= count end,
  level = function(building) return native.Guide.Level(building[1]) >= building[2] end,
}

local function holds(conditions)
  for kind, what in pairs(conditions or {}) do
    if not Is[kind](what) then return false end
  end
  return true
end

-- --- Functions that the client calls.

-- Called at each login, and whenever the player comes home.
function PlayerGuideManager:InitPlayerGuide(finished, _)
  if native.Guide.IsOff() then return end
  self.finished, self.led = {}, nil
  for _, id in ipairs(finished) do self.finished[id] = true end
  if not self.timer then native.News.Listen("BattleScene.BattleOver", bind(self, "NoteBattle")) end
  self:Begin()
end

-- Returns true if the player has finished the lesson, or needn't do it. A build can leave out the lessons 6_1 to 6_5.
-- During a new player's first battle, always returns false, also in builds without lessons. Otherwise, the battle would
-- show the button that leads home, but the player has no city yet.
function PlayerGuideManager:IsFinishedPlayerGuide(id)
  if native.GameScenes.CurSceneType() == native["KvLib::GameSceneType"].GuideBattleScene then return false end
  local isPassedOver = id:match("^6_") and native.GameConfigManager.Instance().JumpOverGuide2
  return native.Guide.IsOff() or isPassedOver or self.finished[id] == true
end
function PlayerGuideManager:get_IsRunGuide() return self.lesson ~= nil and not self.lesson.quiet end

-- Returns the table row of the building that the player should build in this lesson; nil: none.
function PlayerGuideManager:Wanted()
  return self.lesson and self.lesson.wants and native.Tables.Get("buildings", self.lesson.wants)
end

-- Called when the first skill is ready in the first battle of a new player. At the end of the battle, the client calls
-- Dispose.
function PlayerGuideManager:StartGuide(id)
  if id ~= FirstBattle.id or native.Guide.IsOff() then return end
  self.lesson = FirstBattle
  self:Begin()
end

function PlayerGuideManager:AddGuideByID(id)
  self.finished[id] = nil
  self:Begin()
end

-- Called when the player skips the guide.
function PlayerGuideManager:SkipAll()
  for _, lesson in ipairs(Lessons) do
    if not lesson.quiet and not self.finished[lesson.id] then self:Finish(lesson) end
  end
end

function PlayerGuideManager:Dispose()
  native.News.StopListening("BattleScene.BattleOver", bind(self, "NoteBattle"))
  if self.timer then native.Timers.Stop(self.timer) end
  self.timer, self.lesson, self.finished, self.fought = nil, nil, {}, {}
  native.Screens.Close("Panel_PlayerGuide")
end

-- --- The current lesson.

function PlayerGuideManager:Begin()
  self.timer = self.timer or native.Timers.Every(0.2, function() self:Look() end)
end

function PlayerGuideManager:NoteBattle()
  local battle = native.Guide.Battle()
  self.fought[battle] = true
end

function PlayerGuideManager:Look()
  if self.lesson ~= FirstBattle then self:Choose() end
  -- The player is already being led, by the guide or by a "go to" button. So Lead() doesn't lead the player again in
  -- this lesson until the player has done nothing for a while or comes home.
  if native.GotoManager.Instance():IsGotoing() then self.led = self.lesson end
  local isShown = native.Screens.IsShow("Panel_PlayerGuide")
  if not self.lesson then return isShown and native.Screens.Close("Panel_PlayerGuide") end
  if not isShown then return native.Screens.Show("Panel_PlayerGuide") end
  local screen = native.Screens.Get("Panel_PlayerGuide")
  if screen.Teach then screen:Teach(self.lesson) end
end

function PlayerGuideManager:Choose()
  self.lesson = nil
  -- During a visit, the lessons would be compared with the visited player's data. This data is there from the moment
  -- when IsMyCity is false until IsMyCityReal is true again.
  local player = native.PlayerInfo.Instance()
  if not player:IsMyCity() or not player:IsMyCityReal() then return end
  for _, lesson in ipairs(Lessons) do
    if not self:IsFinishedPlayerGuide(lesson.id) and holds(lesson.after) then
      if lesson.over and holds(lesson.over) then
        self:Finish(lesson)
        if lesson.shows then self:Admire(lesson.shows) end
      else
        self.lesson = lesson
        return
      end
    end
  end
end

-- Shows the building from its left side, then turns the camera around it. Does nothing if the city isn't open, or if a
-- window covers it.
function PlayerGuideManager:Admire(building)
  local record = native.PlayerInfo.Instance():MapRawData():GetBuildingDataByBuildCodeName(building)
  local object = record and native.BuildingInfo.Of(record)
  if not object or not native.GuidePointer.IsInReach("Panel_PlayerMainView/Button_Build") then return end
  local View = native["CameraFeatureAnim::FeatureType"]
  native.CameraShots.Instance():PlayFeature({{type = View.Left, time = 1}, {type = View.Rotate, time = 2}}, object:object(), nil)
end

-- Saves on the server that the lesson is finished. Quiet lessons aren't saved, because the player's progress decides
-- whether they are finished.
function PlayerGuideManager:Finish(lesson)
  self.finished[lesson.id] = true
  if lesson.quiet then return end
  local hall = native.BuildingAddress.townHall()
  native.Messages.Send("C2S_Guide_Receive", "TownHall", hall.id, {guide = lesson.id, step = ""})
  self.OnPlayerGuideFinished(lesson.id)
end

-- --- The hand.

local Panel_PlayerGuide = class("HotScript.GameModule.PlayerGuide.UI.Panel_PlayerGuide", Screen)
local WayOut = -1
-- Sizes for the background of the text, in canvas units: width of a letter, margins, maximum width.
local Letter, Beside, Widest = 18, 112, 400

function Panel_PlayerGuide:Created()
  self.touched, self.isAwake = {}, false
  self.Text_Skip.text = text("guide_skip")
  self.Button_Skip.onEnableClick:add(function() self:AskToSkip() end)
  self.Pointer.OnTap:add(function() self:Touch() end)
  local idle = native.GuideTimingScript.Instance()
  if not idle then return end
  self:Follow(idle.OnGuidePlay, "Wake")
  self:Follow(idle.OnAnyKeyDown, "Rest")
  self:Follow("BattleScene.EnterBattle", "Rest")
end

-- Called when the player has done nothing for a while. Until the next touch, key press or start of a battle, the guide
-- also shows quiet lessons, and darkens the screen around the current control.
function Panel_PlayerGuide:Wake()
  self.hasWoken, self.isAwake = not self.isAwake, true
  guide.led = nil
end
function Panel_PlayerGuide:Rest() self.isAwake = false end

function Panel_PlayerGuide:Teach(lesson)
  local names, things = {}, {}
  for _, thing in ipairs(lesson.things) do
    if not self.touched[thing] then
      names[#names + 1], things[#things + 1] = thing[1], thing
    end
  end
  local isInReach, battle = native.GuidePointer.IsInReach, native.Screens.Get("Panel_BattleMainView")
  -- True: the player is choosing the target of a skill, and the screen already explains how.
  local isAiming = battle and battle.Rect_MSoldierSelectBar.Rect_SkillTips:active()
  -- True: the player has put a new building where it doesn't fit, and must move it.
  local isMisplaced = isInReach "Panel_BuildMessage/Button_Cancel" and not isInReach "Panel_BuildMessage/Button_OK"
  if isAiming or isMisplaced or lesson.quiet and not self.isAwake then names = {} end
  local number = self.Pointer:Show(names)
  if number == 0 and lesson.go then number = self:Lead(lesson.go) end
  -- The player may be reading the window, so the hand doesn't point at the button that closes it.
  local isReading = lesson.quiet or not self.isAwake
  if isReading and number == WayOut then number = self.Pointer:Show{} end
  local thing = things[number]
  self.thing = thing
  self.Pointer.AreWordsAbove = thing ~= nil and thing.isAbove == true
  self.Button_Skip:object():setActive(lesson ~= FirstBattle) -- the guide can't be skipped during the first battle
  self.Text_Words.text = thing and text(thing[2]) or number == WayOut and text("guide_close") or ""
  self:FitWords()
  if self.hasWoken then self.hasWoken, self.alone = false, thing end
  self.Mask:object():setActive(thing ~= nil and self.isAwake and self.alone == thing)
end

-- Makes the background as wide as its text, so that it covers less of the screen.
function Panel_PlayerGuide:FitWords()
  local plate = self.Text_Words:object():parent():component("RectTransform")
  plate.sizeDelta = {x = math.min(Letter * utf8.len(self.Text_Words.text) + Beside, Widest), y = plate.sizeDelta.y}
end

-- Leads the player from the city to the destination `row`, a row of the table Goto. If a window covers the city,
-- returns WayOut, because the player must close it first.
function Panel_PlayerGuide:Lead(row)
  if self.Pointer:Show{"Panel_PlayerMainView/Button_Build"} == WayOut then return WayOut end
  local ways = native.GotoManager.Instance()
  local isFree = guide.led ~= guide.lesson and not ways:IsGotoing()
  if isFree and native.GuidePointer.IsInReach("Panel_PlayerMainView/Button_Build") then
    guide.led = guide.lesson
    ways:Goto(row, nil)
  end
  return self.Pointer:Show{}
end

function Panel_PlayerGuide:Touch()
  local thing = self.thing
  if not thing or not thing.once then return end
  self.touched[thing] = true
  local lesson = guide.lesson
  if not lesson or lesson.over then return end
  for _, each in ipairs(lesson.things) do
    if each.once and not self.touched[each] then return end
  end
  guide:Finish(lesson)
end

function Panel_PlayerGuide:AskToSkip()
  native.Screens.Confirm(text("guide_skip"), text("guide_skip_ask"), function(yes)
    if yes then guide:SkipAll() end
  end)
end

return PlayerGuideManager
