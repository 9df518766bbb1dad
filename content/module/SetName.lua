require "Screen"

-- A new player chooses a name and a portrait here, usually after the first battle.
local Panel_SetNameCtrl = class("HotScript.GameModule.SetName.UI.Panel_SetNameCtrl")
Panel_SetNameCtrl.TargetUIID, Panel_SetNameCtrl.Attributes = "Panel_SetName", {"HotScriptUICtrlAttribute"}

local Families = {"叶", "钱", "孙", "李", "周", "吴", "郑", "王", "沈", "韩", "杨", "秦"}
local Names = {"子衡", "云飞", "长风", "明远", "破军", "望舒", "青锋", "怀瑾", "天行", "若水"}

function Panel_SetNameCtrl:GetRandomName()
  local name = Families[math.random(#Families)] .. Names[math.random(#Names)]
  return self.wasRefused and name .. math.random(100, 999) or name
end

-- Called when the server has refused the name, or when the name contains a forbidden word.
local function sayRefused()
  Panel_SetNameCtrl.Instance.wasRefused = true
  native.Screens.DriftAlert(text("UI_Panel_SetName_04"))
end

function Panel_SetNameCtrl:OnBaseWidgetShowBefore() native.News.Listen("SetNameUICtrl.RepetOperate", sayRefused) end

function Panel_SetNameCtrl:OnBaseWidgetHideAfter()
  native.News.StopListening("SetNameUICtrl.RepetOperate", sayRefused)
  self.screen = nil
end

-- The edition of the client decides whether there is a button back to the login.
function Panel_SetNameCtrl:SetLoginBack(isShow)
  if self.screen then self.screen.Button_Back:object():setActive(isShow) end
end

Panel_SetNameCtrl.Instance = Panel_SetNameCtrl()

local Panel_SetName = class("HotScript.GameModule.SetName.UI.Panel_SetName", Screen)

function Panel_SetName:Created()
  self.Text_Title.text = text("UI_Panel_SetName_01")
  self.Text_Back.text = text("UI_Panel_SetName_02")
  self.Text_Cancel.text = text("UI_Panel_SetName_03")
  self.Text_OK.text = text("UI_MessageUI_02")
  self.Button_Back.onEnableClick:add(function() native.Channel.Logout(false) end)
  self.Button_Cancel.onEnableClick:add(function() self:Suggest() end)
  self.Button_OK.onEnableClick:add(function() self:Choose(self.Input_Name.text) end)
  self.Input_Name.onSubmit:add(function(name) self:Choose(name) end)
  self:Suggest()
  self:ShowHeads()

  Panel_SetNameCtrl.Instance.screen = self
  native.Channel.InitSetNameBackage()
end

function Panel_SetName:ShowHeads()
  self.heads = {}
  for _, row in ipairs(native.Tables.All("head_icon")) do
    local box = row.IsShowInLogin and self["Head_" .. #self.heads + 1]
    if box then
      local head = native.Screens.Parts(box)
      head.id = row.ListID
      head.Image_Head.sprite = native.Icons.Get(native.IconType.HeadIcon, row.Icon)
      head.Button_Head.onEnableClick:add(function() self:ChooseHead(row.ListID) end)
      self.heads[#self.heads + 1] = head
    end
  end
  self:ChooseHead(self.heads[1].id)
end

function Panel_SetName:ChooseHead(id)
  self.head = id
  for _, head in ipairs(self.heads) do head.Image_Chosen:object():setActive(head.id == id) end
  local isShowName, isShowNow, isMySelf, isGray = false, false, false, false
  self.Figure_Lord:SetNameInitFeatImage(id, isShowName, isShowNow, isMySelf, isGray)
end

function Panel_SetName:Suggest() self.Input_Name.text = Panel_SetNameCtrl.Instance:GetRandomName() end

function Panel_SetName:Choose(name)
  name = name:match("^%s*(.-)%s*$")
  if name == "" then return native.Screens.DriftAlert(text("UI_Panel_SetName_05")) end
  if native.Texts.HasBanChar(name) then return sayRefused() end
  native.Login.SetName(name, self.head)
end

return Panel_SetNameCtrl
