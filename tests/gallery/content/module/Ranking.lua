require "Screen"

local Panel_HotRanking = class("Gallery.Panel_HotRanking", Screen)

function Panel_HotRanking:Open()
  self.Tabs_Kind.SelectItemChanged:add(function(_, kind) self:Show(kind) end)
  self.Tabs_Kind:SelectItem(0)
end

function Panel_HotRanking:Show(kind)
  self:Fill(self.List_Ranks, native.GalleryData.Ranking(kind), function(cell, rank)
    cell.Image_Head.sprite = native.Icons.Get(native.IconType.HeadIcon, rank.head)
    cell.Text_Name.text = rank.name
    cell.Text_Value.text = native.Texts.Number(rank.value)
  end)
end
