local Offer = require "Offer"

-- The workshop: what can be made, and what is being made.
local Panel_WorkShop = class("HotScript.GameModule.WorkShop.UI.Panel_WorkShop", Offer)

-- What was made is there when the server says so, and something else can be made of it.
function Panel_WorkShop:Created()
  Offer.Created(self)
  self:Follow(native.PlayerInfo.Pd().OnTokenChange, "ShowProducts")
end

function Panel_WorkShop:Open()
  self.Text_Title.text = text("UI_Work_Title")
  self.Text_OK.text = text("UI_Work_Take")
  self:ShowProducts()
  self:EachSecond(function() self:ShowJobs() end)
end

function Panel_WorkShop:ShowProducts()
  self:ShowOffers(self.List_Offers, native.WorkOffers.products(), text("zhizao"), function(offer)
    native.WorkOffers.make(offer.tid)
    self:ShowProducts()
    self:ShowJobs()
  end)
end

-- The first that isn't done yet goes on. What is done waits to be taken.
function Panel_WorkShop:ShowJobs()
  local current, done, waiting = nil, 0, 0
  for _, job in ipairs(native.WorkOffers.jobs()) do
    if job.left == 0 then done = done + 1
    elseif current then waiting = waiting + 1
    else current = job end
  end
  if current and waiting > 0 then current.name = text("UI_Work_Waiting", current.name, waiting) end
  self:ShowWork(current or native.Work{}, text(done > 0 and "UI_Work_Done" or "UI_Work_Idle"))
  self.Button_OK:object():setActive(done > 0)
end

function Panel_WorkShop:Take()
  native.WorkOffers.takeProducts()
  self:ShowProducts()
  self:ShowJobs()
end

-- Tactics, of which one is studied at a time.
local Dialog_BattleSkillUI = class("HotScript.GameModule.BattleSkill.UI.Dialog_BattleSkillUI", Offer)
local function tactics() return native.PlayerBattleSkillData.Instance() end

function Dialog_BattleSkillUI:Open()
  self.Text_Title.text = text("UI_Study_Title")
  self.Text_OK.text = text("UI_Study_Finish")
  self.Text_Stop.text = text("UI_Study_Stop")
  self.Button_Stop.onEnableClick:add(function() self:Stop() end)
  tactics().OnSkillUpdate = function() self:ShowTactics() end
  self:ShowTactics()
  self:EachSecond(function() self:ShowStudy() end)
end

function Dialog_BattleSkillUI:Close() tactics().OnSkillUpdate = function() end end

function Dialog_BattleSkillUI:ShowTactics()
  local offers = native.StudyOffers.tactics()
  for _, offer in ipairs(offers) do
    offer.name = offer.level > 0 and string.format("%s  Lv%d", offer.name, offer.level) or offer.name
  end
  self:ShowOffers(self.List_Offers, offers, text("UI_Study_Start"), function(offer)
    native.StudyOffers.study(offer.tid)
    self:ShowTactics()
  end)
  self:ShowStudy()
end

function Dialog_BattleSkillUI:ShowStudy()
  local studied = native.StudyOffers.studied()
  local isBusy = studied.tid ~= ""
  if isBusy then studied.name = string.format("%s  Lv%d", studied.name, studied.level) end
  self:ShowWork(studied, text("UI_Study_Idle"))
  self.Button_OK:object():setActive(isBusy)
  self.Button_OK:SetButtonEnable(studied.missing == "")
  self.Button_Stop:object():setActive(isBusy)
end

function Dialog_BattleSkillUI:Take()
  self.Button_OK:SetButtonEnable(false)
  tactics():StudyFinishNow()
end

function Dialog_BattleSkillUI:Stop()
  native.Screens.Confirm(text("UI_Study_Stop"), text("UI_Study_StopInfo"), function(yes)
    if yes then tactics():StopStudy() end
  end)
end
