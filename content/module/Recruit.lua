local Offer = require "Offer"

-- The kinds of recruiting in the tavern, each with its price.
local Panel_RecruitUI = class("HotScript.GameModule.Recruit.UI.Panel_RecruitUI", Offer)
local Glows = {
  {r = 0.33, g = 0.66, b = 0.92, a = 0.3}, {r = 0.96, g = 0.79, b = 0.27, a = 0.3}, {r = 0.93, g = 0.5, b = 0.66, a = 0.3},
  {r = 0.63, g = 0.42, b = 0.88, a = 0.3},
}

function Panel_RecruitUI:Created() end

function Panel_RecruitUI:Open()
  self.Text_Title.text = text("zhaomu")
  self:EachSecond(function() self:Show() end)
end

function Panel_RecruitUI:Show()
  self:Fill(self.List_Ways, native.HeroViewModel.recruits(), function(cell, offer, place)
    self:ShowFaces(cell, native.HeroViewModel.comers(offer.tid), place)
    cell.Image_Glow.color = Glows[place]
    cell.Text_Name.text = offer.name
    cell.Text_Context.text = offer.info
    cell.Text_Free.text = #offer.costs == 0 and text("UI_Recruit_Free") or ""
    -- A player who only lacks the price can wait for the free recruit.
    local canWait = offer.time ~= "" and (offer.missing == "" or offer.lacksOnlyCosts)
    cell.Text_Time.text = canWait and text("UI_Recruit_Time", offer.time) or offer.missing
    cell.Text_Time.color = canWait and Colours.mist or Colours.missing
    cell.Text_Take.text = text("zhaomu")
    cell.Button_Take:SetButtonEnable(offer.missing == "")
    self.ShowCosts(cell, offer.costs)
    local ten = native.HeroViewModel.tenRecruits(offer.tid)
    cell.Text_Ten.text = text("UI_Recruit_Ten")
    cell.Text_NoTen.text = ten.missing
    cell.Button_Ten:object():setActive(ten.tid ~= "")
    cell.Button_Ten:SetButtonEnable(ten.missing == "")
    if ten.tid ~= "" then
      cell.Image_Ten.sprite = ten.costs[1].icon
      cell.Text_TenPrice.text = native.Texts.Number(ten.costs[1].num)
    end
    local function take(isTen)
      native.HeroViewModel.recruit(offer.tid, isTen, function()
        native.RandomTaskData.Panel_RecruitUIScript_OnTaskProcess(isTen and 10 or 1)
        self:Show()
      end)
    end
    self.onTap(cell, cell.Button_Take, function() take(false) end)
    self.onTap(cell, cell.Button_Ten, function() take(true) end)
  end)
end

-- Shows three of the heroes that the player may get from this kind of recruiting. `way` is the position of this kind in
-- the list, so that kinds with the same heroes don't all show the same three.
function Panel_RecruitUI:ShowFaces(cell, heroes, way)
  for i = 1, 3 do
    local hero, face = heroes[(way + i) % math.max(#heroes, 1) + 1], native.Screens.Parts(cell["Face_" .. i])
    cell["Face_" .. i]:setActive(hero ~= nil)
    if hero then
      face.Image_Icon.sprite = hero.icon
      face.Image_Frame.sprite = self.Frame(hero.quality)
    end
  end
end
