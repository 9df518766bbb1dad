require "Screen"

-- The buildings, heroes and other things that can be placed in the stage editor, and the stages that can be opened.
local Panel_PVESelectUnit = class("HotScript.GameModule.PVEEditor.UI.Panel_PVESelectUnit", Screen)
local Kinds, Stages = {"Buildings", "Heroes", "Obstacles", "Decorations", "Stages"}, "Stages"

function Panel_PVESelectUnit:Created()
  self.Text_Title.text = text("UI_StageEditor_Title")
  self.Text_Save.text = text("UI_StageEditor_Save")
  self.Text_Remove.text = text("UI_StageEditor_Remove")
  self.Button_Save.onEnableClick:add(function() native.StagePalette.save(self.Input_Name.text) end)
  self.Button_Remove.onEnableClick:add(function() native.StagePalette.remove() end)
end

function Panel_PVESelectUnit:Open()
  self.Input_Name:SetText(native.StagePalette.name())
  self.Tabs_Kind.SelectItemChanged:add(function(_, kind) self:Show(kind) end)
  self.Tabs_Kind:SelectItem(0)
end

function Panel_PVESelectUnit:Show(page)
  self.page = page
  local kind = Kinds[page + 1]
  self:Fill(self.List_Things, native.StagePalette.of(kind), function(cell, thing)
    cell.Image_Icon.sprite = thing.icon
    cell.Image_Icon:object():setActive(thing.icon ~= nil)
    cell.Text_Name.text = thing.level > 0 and thing.name .. "  Lv" .. thing.level or thing.name
    cell.Text_Take.text = text(kind == Stages and "UI_StageEditor_Open" or "UI_StageEditor_Place")
    cell.Button_Take:SetButtonEnable(thing.missing == "")
    self.onTap(cell, cell.Button_Take, function() native.StagePalette.take(kind, thing.tid) end)
  end)
end
