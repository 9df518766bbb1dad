-- The red dot on its object, as long as something that it watches wants the player. Its RedHintTableID names flags of the
-- client's HintSystemManager; entries that nobody has given a rule yet stay quiet.
local RedHint = class("HotScript.GameModule.RedHint.UI.RedHint")
local Flags = {Feat_LevelUp_Hint = true, Feat_SelectHero_Hint = true, Feat_Event_Hint = true, Feat_Law_Hint = true}
local Changed = "Panel_Feat.ShowButtonHint"

function RedHint:InitBehaviour(dot)
  self.dot = dot
  self:InitTableList()
  native.News.Listen(Changed, bind(self, "InitTigger"))
end

function RedHint:onStart() self:InitTigger() end
function RedHint:onDestroyed() native.News.StopListening(Changed, bind(self, "InitTigger")) end

function RedHint:InitTableList()
  self.flags = {}
  for _, id in ipairs(self.dot.RedHintTableID) do
    if Flags[id] then self.flags[#self.flags + 1] = id end
  end
end

function RedHint:InitTigger()
  local hints, isActive = native.HintSystemManager.Instance(), false
  for _, flag in ipairs(self.flags) do isActive = isActive or hints[flag] end
  if isActive == self.dot.IsRedPointActive then return end
  self.dot.IsRedPointActive = isActive
  self.dot:View():ShowHintObj(isActive and native.RedHintTypeEnum.Point or native.RedHintTypeEnum.None)
  self.dot.OnRedPointActiveChange(isActive)
end
