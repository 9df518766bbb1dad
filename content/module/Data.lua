-- The script module's data about the player. The client updates these classes and calls their functions. If a function
-- is missing, the client uses 0, false or an empty result instead.

local function single(name, members)
  local made = class(name)
  for key, value in pairs(members or {}) do made[key] = value end
  made.Instance = made()
  return made
end

-- The module doesn't have its own tables yet.
single("HotScript.ConfigManager", {FileNames = {}, LoadCount = 0})

local Clan, Titles, SceptreGems  -- defined below

-- Reads the module's part of a city's data. The client calls this for each city that it loads: at the login, after each
-- return home, and for a visit.
local GameDataManager = single("HotScript.GameData.GameDataManager")

-- Called at each login. Another player may have been logged in before.
function GameDataManager:Init() require("WorldMap").forgetList() end

function GameDataManager:InitFromCityJson(city, finished)
  return function()
    require("Spoils").Instance:Load(city)
    require("Armour").Instance:Load(city.userArmour)
    Clan.Instance:Load(city.clan)
    require("Notice").IsInit = false
    Titles.Instance.ends, SceptreGems.Instance.counts = {}, {}
    finished()
  end
end

-- `mine` is the clan of the player whose city is loaded: {name = ...}. nil: the player has no clan.
Clan = single("HotScript.GameModule.Clan.Data.ClanData", {HasMyClan = false, IsClanLogin = false})
function Clan:Load(clan)
  self.mine, self.HasMyClan = clan, clan ~= nil
  native.PlayerInfo.Pd():SetLegion(clan and clan.name or "") -- replays show the clan's name beside the player's name
end
function Clan:IsHaveClan() return self.HasMyClan end
ClanData = Clan.Instance

single("HotScript.GameModule.Milestone.Data.MilestoneData", {MilestoneLevel = "0"})

local Feats = single("HotScript.GameModule.Feat.Data.PlayerFeatData")
function Feats:IsAllReady(rank) return native.FeatViewModel.isReady(rank.ListID) end

-- The titles that the player has received since the city was loaded, each with the time at which it ends.
Titles = single("HotScript.GameModule.PlayerInfo.Data.PlayerTitleData", {ends = {}})
function Titles:ContainsKey(id) return self.ends[id] ~= nil end
function Titles:Add(id, time) self.ends[id] = time end
Titles.UpdateData = Titles.Add

SceptreGems = single("HotScript.GameModule.Scepter.Data.PlayerScepterGemData", {counts = {}})
function SceptreGems:AddModel(id, count) self.counts[id] = (self.counts[id] or 0) + count end
function SceptreGems:RemoveModel(id, count) self:AddModel(id, -count) end

-- `account` is the account that was created last: {name = ..., password = ...}. nil: the server didn't return an
-- account.
local User = single("HotScript.GameModule.Login.Data.PlayerUserData", {UserID = 0, IsBand = false})
function User:LoadFastRegResponse(answer)
  local isRead, account = pcall(native.Texts.Json, answer)
  self.account = isRead and type(account) == "table" and account.name and account.password and account or nil
end
PlayerUserData = User.Instance

single("HotScript.GameModule.TotalRechargePay.Data.TempData",
  {CurRechargeValue = 0, CurRechargeValueEvery = 0, CurRechargeValueDays = 0, CurPayValue = 0})
single("HotScript.GameModule.ZivozideThreeArmy.Data.ZivozideThreeArmyData", {BattleFailCount = 0})
single("HotScript.GameModule.UserHaojiao.Data.UserHaojiaoData", {Star = 0})

for _, name in ipairs {
  "HotScript.GameModule.Gift.Data.GiftData",
  "HotScript.GameModule.Recruit.Data.HeroDrinkData",
} do single(name) end

-- Monthly cards. Each card is also an activity with the card's name.
local Cards = single("HotScript.GameModule.MonthCard.Data.HotMonthCardModel")
function Cards:IsMonthCardContains(id) return #native.ActivityViewModel.goals(id) > 0 end
function Cards:MonthCardLength()
  local count = 0
  for _, id in ipairs {"MonthCard", "MonthCard2"} do
    if self:IsMonthCardContains(id) then count = count + 1 end
  end
  return count
end

-- A higher level of the town hall may unlock a new camp and new buildings. The client marks these buildings after this
-- call, so the red dots are updated in the next frame.
local Camps = single("HotScript.GameModule.Explorer.Data.PlayerExploreData")
function Camps:CheckExploreNewStage(building, level)
  if building == "TownHall" then native.Timers.After(0, require("RedHint").LookAgain) end
end

local Explorer = single("HotScript.GameModule.Explorer.ServerMessage.ExploreMessageHandle")
function Explorer:SendOnC2S_Explore_Event_Start(uuid, event)
  local hall = native.BuildingAddress.townHall()
  native.Messages.Send("C2S_Explore_Event_Start", "TownHall", hall.id, {uuid = uuid, event = event})
end

-- Functions that the client calls.

local Mission = class("HotScript.GameModule.Mission.Helper")
local Open, Passed = 2, 3
function Mission.GetStageStatusType(mission, stage) return native.StageViewModel.hasPassed(stage) and Passed or Open end
function Mission.IsOccupiedByListID(id) return false end

local Configuration = class("HotScript.Helper.ConfigDictionaryHelper")
function Configuration.Clear() end
function Configuration.IsMustHave(hero) return false end
-- Returns the table row of a privilege at this VIP level. nil: the client uses its own table.
function Configuration.GetVipJurisdictionListID(privilege, level) return nil end
