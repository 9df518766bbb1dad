local Offer = require "Offer"

-- The workshop, with its products and the current jobs.
local Panel_WorkShop = class("HotScript.GameModule.WorkShop.UI.Panel_WorkShop", Offer)

function Panel_WorkShop:Open()
  self.Text_Title.text = text("UI_Work_Title")
  self.Text_OK.text = text("UI_Work_Take")
  self:Show()
  self:EachSecond(function() self:ShowJobs() end)
end

function Panel_WorkShop:Show()
  self:ShowOffers(self.List_Offers, native.WorkshopViewModel.products(), text("zhizao"), function(offer)
    native.WorkshopViewModel.make(offer.tid) -- the list is updated when the server subtracts the price
    self:ShowJobs()
  end)
end

-- The first unfinished job is in progress, the others wait for it. Finished products stay here until the player takes
-- them.
function Panel_WorkShop:ShowJobs()
  local current, done, waiting = nil, 0, 0
  for _, job in ipairs(native.WorkshopViewModel.jobs()) do
    if job.left == 0 then done = done + 1
    elseif current then waiting = waiting + 1
    else current = job end
  end
  -- Finished products may be the reason why the workshop takes no more jobs.
  if done ~= self.done then
    self.done = done
    self:Show()
  end
  if current and waiting > 0 then current.name = text("UI_Work_Waiting", current.name, waiting) end
  self:ShowWork(current or native.Work{}, text(done > 0 and "UI_Work_Done" or "UI_Work_Idle"))
  self.Button_OK:object():setActive(done > 0)
end

function Panel_WorkShop:Take()
  native.WorkshopViewModel.takeProducts()
  self:Show()
  self:ShowJobs()
end

-- The player studies one tactic at a time. Above the list of tactics are the slots for the tactics of the attack. The
-- player taps a slot, then a button beside the tactic for it.
local Dialog_BattleSkillUI = class("HotScript.GameModule.BattleSkill.UI.Dialog_BattleSkillUI", Offer)
local Places = 4
local function tactics() return native.PlayerBattleSkillData.Instance() end
local function used() return native["GameData::LineupData"].Instance():GetSpells(native.BattleLineupType.Attack) end

-- `place` is the index of the slot for which the player chooses a tactic, from 0.
function Dialog_BattleSkillUI:Refresh(place)
  self.place = math.min(place or 0, #used()) -- used slots have no gaps between them
  self:Show()
end

function Dialog_BattleSkillUI:Open()
  self.Text_Title.text = text("UI_Study_Title")
  self.Text_OK.text = text("UI_Study_Finish")
  self.Text_Stop.text = text("UI_Study_Stop")
  self.Button_Stop.onEnableClick:add(function() self:Stop() end)
  self.Text_Places.text = text("UI_Study_Places")
  tactics().OnSkillUpdate = function() self:Show() end
  self:EachSecond(function() self:ShowStudy() end)
end

function Dialog_BattleSkillUI:Close() tactics().OnSkillUpdate = function() end end

function Dialog_BattleSkillUI:Show()
  local taken = used()
  for i = 1, Places do
    local place = self["Tactic_" .. i]
    place:InitInfo(i - 1, native.TableQuestions.GetSkillLockLevelByIndex(i - 1), taken[i] and tactics():GetDataByKey(taken[i]))
    place:ShowChosen(i - 1 == self.place)
  end
  local rows = {}
  for i, offer in ipairs(native.StudyViewModel.tactics()) do
    local isKnown, isThere = offer.level > 0, taken[self.place + 1] == offer.tid
    if isKnown then offer.name = string.format("%s  Lv%d", offer.name, offer.level) end
    rows[i] = {
      offer = offer, word = text("UI_Study_Start"),
      take = function()
        native.StudyViewModel.study(offer.tid)
        self:Show()
      end,
      extra = isKnown and {
        word = text(isThere and "UI_Study_Leave" or "UI_Study_Use"),
        act = function() self:Use(isThere and "" or offer.tid) end,
      } or nil,
    }
  end
  self:ShowRows(self.List_Offers, rows)
  self:ShowStudy()
end

function Dialog_BattleSkillUI:Use(tactic)
  native.LineupServerMessage.Instance():SendC2S_Hanger_Use_Spell(self.place, tactic)
  self:Show()
end

function Dialog_BattleSkillUI:ShowStudy()
  local studied = native.StudyViewModel.studied()
  local isBusy = studied.tid ~= ""
  if isBusy then studied.name = string.format("%s  Lv%d", studied.name, studied.level) end
  self:ShowWork(studied, text("UI_Study_Idle"))
  self.Button_OK:object():setActive(isBusy)
  self.Button_OK:SetButtonEnable(studied.missing == "")
  self.Button_Stop:object():setActive(isBusy)
end

function Dialog_BattleSkillUI:Take() tactics():StudyFinishNow() end

function Dialog_BattleSkillUI:Stop()
  local studied = native.StudyViewModel.studied()
  if studied.tid == "" then return end -- the study has just ended
  local refund = native.DisplayItems.costs(native.Tables.Get("Spell", studied.tid .. studied.level).ReturnReq)[1]
  native.Screens.Confirm(text("UI_Study_Stop"), text("UI_Study_StopInfo", native.Texts.Number(refund.num)), function(yes)
    if yes then tactics():StopStudy() end
  end)
end
