#include "ModuleUpdateTest.h"
#include "canvas/Text.h"
#include "ui/UIManager.h"

namespace Ostra {
namespace {

// A screen of a later release, which the installed client doesn't know. It calls functions of each kind that the client
// offers, and shows the results.
constexpr const char* kTemplate = R"({
  "template": "Widgets/Window", "name": "Panel_Newest",
  "Scripts::HotScript::UI::Adaptor::HotScriptBaseWidgetAdaptor": {"targetClassFullName": "Newest.Panel_Newest"},
  "children": [
    {"name": "Box", "size": [600, 500]},
    {"template": "Widgets/Label", "name": "Box/Text_Context", "anchor": "Fill", "at": [0, 0], "size": [-20, -80]}
  ]
})";

constexpr const char* kScreen = R"(
--@ Newest
require "Screen"
local Panel_Newest = class("Newest.Panel_Newest", Screen)
local player, city = native.PlayerInfo.Pd(), native.PlayerInfo.Instance()

function Panel_Newest:Say(what, value)
  self.said = (self.said or "") .. what .. "=" .. tostring(value) .. "\n"
  self.Text_Context.text = self.said
end

function Panel_Newest:Refresh()
  self.Text_Title.text = "Newest"
  self:Messages()
  self:Services()
  self:Rules()
  self:Things()
  self:City()
end

function Panel_Newest:Messages()
  local function heard(answer) self:Say("heard", math.type(answer)) end
  native.Messages.Listen("C2S_PING", heard)
  native.Messages.Ask("C2S_PING", "", 0, {}, function(answer)
    native.Messages.StopListening("C2S_PING", heard)
    self:Say("answered", math.type(answer))
  end)
  native.WebRequests.Get(native.ServerPath.GetNotice, {0}, function(answer) self:Say("notices", answer) end)
  native.WebRequests.Post(
    native.ServerPath.ChatSend, {"hello & welcome"}, function(answer) self:Say("chat", answer) end)
end

function Panel_Newest:Services()
  self:Say("voice", native.SoundManager.Instance():PlayVoice("VOICE_yunque_recruit"))
  self:Say("register", native.GameConfigManager.Instance().ShowRegistrationButton)
  self:Say("review", native.GameConfigManager.IsReviewStatus)
  self:Say("android", native.RunPlatformHelper.IsAndroid())
  self:Say("finger", native.SceneTools.GetInputPos().x >= 0)
  self:Say("in the city", native.GameScenes.CurSceneType() == native["KvLib::GameSceneType"].PlayerScene)
  native.GameTimeManager.Instance().OnNextDay:add(function() self:Say("new day", true) end)
  native["KvLib::BaseWidget"].OnChangeStatus:add(function(id, status) self:Say(id, status) end)
  self.adaptor:SetUIStatus("ready")
end

function Panel_Newest:Rules()
  self:Say("gems", native.GameRules.Time2Gem(3600))
  self:Say("points", native.GameHelper.CheckAP(1))
  self:Say("next point", native.RecoverManager.Of("Pnt_AP"):RecoverSeconds())
  self:Say("raids", native.GameHelper.CheckPlunderTimes(function() end))
  self:Say("resonance", native.ExcelDataHelper.GetMasteryGongmingLevelByMasteryLevel(0))
  self:Say("shielded", native.Texts.ShieldText("管理员你好"))
  self:Say("privilege", native.VipJurisdictionManager.Instance():GetVipJurisdictionValue("vipBattleWaitTime") >= 0)
end

function Panel_Newest:Things()
  local box = native.ItemBoxScript.GetItemBox(self.adaptor:object():child("Box"))
  local hero = native["GameData::PlayerHeroData"].Instance():GetAllValues()[1]
  for what, thing in pairs {
    hero = hero, item = native.PropItemData.Of("Ite_AP_1", 3), cost = native.ReqOneInfo{sGroupType = "Tok", sType = "Tok_1", nNum = 5},
  } do
    box:Show(thing)
    self:Say(what, box:RefListID())
  end
end

function Panel_Newest:City()
  local hall = city:MapRawData():GetTownHall()
  self:Say("hall", hall.level)
  self:Say("stands", native.BuildingInfo.Of(hall):IsCanClick())
  self:Say("scene", native.GameSceneHelper.IsCityScene())
end
)";

class NewerModuleTest : public ModuleUpdateTest {
protected:
  std::string said() {
    const Ref<Object> screen = findObject("Panel_Newest");
    return screen ? screen->child("Box/Text_Context")->component<Text>()->text : "";
  }
};

TEST_F(NewerModuleTest, NewScreenCanCallEachGroupOfClientFunctions) {
  offer(kScreen, {{"Panel_Newest", kTemplate}});
  local().add(R"([{"when": {"path": "*/sendChat"}, "answer": "{param0}"}])");
  haveRole();
  update();

  KvLib::UIManager::Instance().Show("Panel_Newest");
  waitUntil([&] { return said().find("chat=") != std::string::npos && said().find("notices=") != std::string::npos; },
      "the answers");
  pass(std::chrono::hours(24));
  waitUntil([&] { return said().find("new day") != std::string::npos; }, "a new day");
  const std::string all = said();
  for (const char* line : {"heard=integer", "answered=integer", "notices=", "chat=hello & welcome", "voice=true",
           "register=true", "review=false", "android=false", "finger=true", "in the city=true", "Panel_Newest=ready",
           "gems=20", "points=true", "next point=0", "raids=true", "resonance=0", "shielded=**你好", "privilege=true",
           "hero=Her_", "item=Ite_AP_1", "cost=Tok_1", "hall=1", "stands=true", "scene=true"})
    EXPECT_NE(all.find(line), std::string::npos) << line << " is missing in:\n" << all;
}

}  // namespace
}  // namespace Ostra
