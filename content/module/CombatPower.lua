require "Screen"

-- Shows how the combat power of a hero or a lineup has changed. The number counts up or down to the new value, then the
-- screen closes by itself.
local Dialog_CombatPowerChange = class("HotScript.GameModule.CombatPowerChange.UI.Dialog_CombatPowerChange", Screen)
local SecondsToCount, SecondsToRead = 0.6, 1.2

function Dialog_CombatPowerChange:Refresh(param)
  local gain = param.NewCombatPower - param.OldCombatPower
  self.Image_Icon.sprite = native.Icons.Get(native.IconType.TokenIcon, "icon_BattleValue")
  self.Text_Change.text = (gain > 0 and "▲ " or "▼ ") .. native.Texts.Number(math.abs(gain))
  self.Text_Change.color = gain > 0 and Colours.gain or Colours.missing
  self.adaptor:start(function() self:Count(param.OldCombatPower, gain) end)
end

function Dialog_CombatPowerChange:Count(from, gain)
  local Steps = 15
  for step = 0, Steps do
    self.Text_Might.text = text("UI_Hall_Might", native.Texts.Number(from + gain * step // Steps))
    coroutine.yield(SecondsToCount / Steps)
  end
  coroutine.yield(SecondsToRead)
  self:CloseThis()
end
