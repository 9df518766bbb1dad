#include "Finger.h"
#include "ModuleUpdateTest.h"
#include "camera/CameraMove.h"
#include "canvas/Text.h"
#include "scenes/GameSceneManager.h"
#include "town/BuildingBuilder.h"
#include "ui/UIManager.h"

namespace Ostra {
namespace {

// Scripts of a later release, with screens and a scene that the installed client doesn't know.
constexpr const char* kScripts = R"lua(
--@ Later
local Offer = require "Offer"
local ClanScene = require "Clan"

-- Rewards for each day of a month. `Plan` has the format in which the server sends them.
local Panel_MonthSign = class("Later.Panel_MonthSign", Offer)
local Plan = [[{
  "activityId": 7, "codename": "MonthSign", "noticeInfo": "UI_Shop_00", "repairCount": 0, "repairCostType": "Gem",
  "repairCostBaseNum": 10, "repairCostUpdateNum": 5, "contents": [], "days": {
    "2": {"vip": 1, "vipMultiple": 2, "reqs": [{"catalog": "Tok", "type": "Tok_1", "num": 20, "extend": "", "extend2": "", "extendinfo": []}]},
    "1": {"vip": 0, "vipMultiple": 1, "reqs": [{"catalog": "Ite", "type": "Ite_AP_1", "num": 1, "extend": "", "extend2": "", "extendinfo": []}]}
  }
}]]

function Panel_MonthSign:Created() end

function Panel_MonthSign:Open()
  local activity = native.ClientActivityData.Of(native.Texts.Json(Plan))
  self.Text_Title.text = text(activity.NoticeInfo)
  self.Activity = self.adaptor:object():child("Box/Activity"):component("Panel_PlayerActivityItem")
  self.Activity:Inite(native.BaseACTData{
    ID = activity.ActivityId, info = activity.NoticeInfo, CodeName = activity.Type,
    OnClickFacade = function(entry) self.Text_Signed.text = entry.CodeName end,
  })
  local gains = {}
  for i, day in ipairs(activity.Days) do gains[i] = day[2].Rewards[1] end
  self:ShowThings(self.Group_Days, gains)
end

-- Heroes to choose from. The next tap on the ground places the chosen hero there.
local Panel_Tray = class("Later.Panel_Tray", Offer)

function Panel_Tray:Created() end

function Panel_Tray:Open()
  self.Text_Title.text = text("UI_Shop_00")
  self:ShowOffers(self.List_Offers, native.DefenderViewModel.heroes(0), text("UI_Shop_00"), function(offer)
    local hero = native["GameData::PlayerHeroData"].Instance():GetDataByKey(tonumber(offer.tid))
    native.BuildingBuilder.Instance().SelectBuilderItem = native.BuilderItem{heroData = hero}
    self:CloseThis()
  end)
end

-- Sells tactics. The server doesn't know the message of this screen yet and refuses it.
local Panel_TacticShop = class("Later.Panel_TacticShop", Offer)
local player = native.PlayerInfo.Instance()

function Panel_TacticShop:Created()
  self.refused = function(message, reason) self.Text_Said.text = message .. " " .. reason end
  native.Messages.ListenToRefusals(self.refused)
end

function Panel_TacticShop:Open()
  self.Text_Title.text = text("UI_Study_Title")
  for _, row in ipairs(native.Tables.All("Spell")) do self.row = self.row or row.Level == 1 and row end
  local box = native.ItemBoxScript.GetItemBox(self.Group_Box)
  box:SetItemBoxView{
    Image_1 = {IconType = native.IconType.Quality, IconName = "frame_item_3"},
    Image_2 = {IconType = native.IconType.SpellIcon, IconName = self.row.Icon},
    Text_Bottom = {Text = text(self.row.NameTextID)},
    BoxData = {ListID = self.row.ListID},
  }
  self.Button_Take.onEnableClick = function() self:Buy() end
  self.Text_Take.text = text("UI_Shop_00")
end

function Panel_TacticShop:Buy()
  player:AddPlayerBattleSkill(native.BattleSkillData.Of(self.row.ClientCodename, 1))
  native.Messages.Ask("C2S_Tactic_Buy", "", 0, {}, function() self.Text_Said.text = "bought" end)
end

function Panel_TacticShop:Close() native.Messages.StopListeningToRefusals(self.refused) end

-- The scene of a clan whose buildings have higher levels.
local Land = class("Later.Land", ClanScene)
function Land:LevelOf(building) return building == "ClanHall" and 3 or 2 end
)lua";

std::string windowOf(const std::string& id, const std::string& things) {
  return fmt::format(R"({{
    "template": "Widgets/Window", "name": "{0}",
    "Scripts::HotScript::UI::Adaptor::HotScriptBaseWidgetAdaptor": {{"targetClassFullName": "Later.{0}"}},
    "children": [{{"name": "Box", "size": [800, 540]}}, {1}]
  }})",
      id, things);
}

constexpr const char* kDays = R"(
  {"template": "Widgets/Activity", "name": "Box/Activity", "at": [0, 120]},
  {"template": "Widgets/Label", "name": "Box/Text_Signed", "at": [0, -200], "size": [400, 40]},
  {"name": "Box/Group_Days", "at": [0, -40], "size": [700, 140], "HorizontalLayout": {"spacing": 12, "childAlignment": "MiddleCenter"}}
)";
constexpr const char* kTray =
    R"({"template": "Widgets/Offers", "name": "Box/List_Offers", "anchor": "Fill", "size": [-48, -144]})";
constexpr const char* kTactics = R"(
  {"name": "Box/Group_Box", "at": [0, 80], "size": [140, 140], "HorizontalLayout": {"childAlignment": "MiddleCenter"}},
  {"template": "Widgets/Label", "name": "Box/Text_Said", "at": [0, -60], "size": [600, 40]},
  {"template": "Widgets/Button", "name": "Box/Button_Take", "at": [0, -160]}
)";

class LaterModuleTest : public ModuleUpdateTest {
protected:
  static void show(const std::string& id) { KvLib::UIManager::Instance().Show(id); }
  static Ref<BuildingInfo> selected() { return BuildingBuilder::Instance()->GetSelectBuilding(); }
};

TEST_F(LaterModuleTest, UpdatedModuleAddsScreensAndAScene) {
  offer(
      kScripts, {{"Panel_MonthSign", windowOf("Panel_MonthSign", kDays)}, {"Panel_Tray", windowOf("Panel_Tray", kTray)},
                    {"Panel_TacticShop", windowOf("Panel_TacticShop", kTactics)}});
  haveRole();
  update();

  show("Panel_MonthSign");
  tap("Panel_MonthSign/Button_Enter");
  EXPECT_EQ(read("Panel_MonthSign/Text_Signed"), "MonthSign");
  EXPECT_EQ(findObject("Panel_MonthSign")->child("Box/Group_Days")->childCount(), 2u);
  close("Panel_MonthSign");

  show("Panel_TacticShop");
  tap("Panel_TacticShop/Button_Take");
  waitUntil([&] { return read("Panel_TacticShop/Text_Said") == "C2S_Tactic_Buy unknown"; }, "the refusal");
  close("Panel_TacticShop");

  show("Panel_Tray");
  tapFirst("Panel_Tray/Box/List_Offers", "Button_Take");
  waitUntil([&] { return !sees("Panel_Tray"); }, "the tray to close");
  EXPECT_FALSE(selected());
  Finger().click(vec2(500, 300));
  ASSERT_TRUE(selected());
  EXPECT_TRUE(selected()->data->IsCreate);
  BuildingBuilder::Instance()->CancelBuild();

  KvLib::GameSceneManager::Instance().LoadHotScene("Later.Land");
  waitFor("Panel_Clan/Button_Back");
  EXPECT_EQ(KvLib::GameSceneManager::Instance().CurSceneType(), KvLib::GameSceneType::ClanScene);
  EXPECT_EQ(ground().BuildingList.size(), 3u);
  EXPECT_EQ((*ground().BuildingList.begin()).second->level, 3);
  tap("Panel_Clan/Button_Back");
  waitUntil([&] { return isInTheGame(); }, "the player's city");
}

}  // namespace
}  // namespace Ostra
