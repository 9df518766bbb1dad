-- The name of the player's role.
local Panel_SetNameCtrl = class("HotScript.GameModule.SetName.UI.Panel_SetNameCtrl")
Panel_SetNameCtrl.TargetUIID = "Panel_SetName"

local Families = {"赵", "钱", "孙", "李", "周", "吴", "郑", "王", "沈", "韩", "杨", "秦"}
local Names = {"子龙", "云飞", "长风", "明远", "破军", "望舒", "青锋", "怀瑾", "天行", "若水"}

function Panel_SetNameCtrl:GetRandomName()
  return Families[math.random(#Families)] .. Names[math.random(#Names)] .. math.random(100, 999)
end

Panel_SetNameCtrl.Instance = Panel_SetNameCtrl()
return Panel_SetNameCtrl
