local Offer = require "Offer"

-- The statistics of a player's battles.
local Dialog_PlayerMilitaryExploits = class("HotScript.GameModule.PlayerInfo.UI.Dialog_PlayerMilitaryExploits", Offer)
-- The fields of the battle record that the screen shows.
local kFacts = {"fightCount", "maxWinCount", "attackCount", "defenseCount", "killHero", "killEnemy", "destroyBuildCount",
  "goldGainsTotal", "oilGainsTotal", "maxGoldGains"}

function Dialog_PlayerMilitaryExploits:Created() end

function Dialog_PlayerMilitaryExploits:Refresh(record, kind, rank, name, vip, num, title, head)
  local worn = native.Tables.Find("title_icon", title)
  local feat = worn and native.Tables.Find("Feat_level", tostring(worn.TargetFeatLevel))
  self.Text_Title.text = text("UI_Exploits_Title")
  self.Text_Name.text = name
  self.Text_Level.text = feat and text(feat.NameTextID) or ""
  self.Image_Icon.sprite = Offer.Head(head)
  self:Fill(self.List_Facts, kFacts, function(cell, fact)
    cell.Text_Name.text = text("UI_Exploits_" .. fact)
    cell.Text_Value.text = native.Texts.Number(record[fact])
  end)
end
