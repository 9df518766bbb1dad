#include "../../../tools/pack/ModuleText.h"
#include "../../../tools/pack/ScriptSigner.h"
#include "../PlayerTest.h"
#include "assets/VersionRecords.h"
#include "canvas/Text.h"
#include "core/GameConfigManager.h"
#include "core/Md5Util.h"
#include "hotscript/HotScriptManager.h"
#include "resources/Archive.h"
#include "ui/UIManager.h"
#include "world/Files.h"

namespace Ostra {
namespace {

using namespace GameVersion;

// A screen of the release after next, which the client never heard of. It uses each group of what the client offers,
// and writes down what came of it.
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
  native.Web.Get(native.ServerPath.GetNotice, {0}, function(answer) self:Say("notices", answer) end)
  native.Web.Post(native.ServerPath.ChatSend, {"hello & welcome"}, function(answer) self:Say("chat", answer) end)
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

class NewerModule : public PlayerTest {
protected:
  // What a release after the next would bring: the module with another screen, signed, and its template.
  void offer() {
    std::string module = moduleText("content/module") + kScreen;
    const std::string screens = "local Screens = {\n";
    module.insert(module.find(screens) + screens.size(),
        "  Panel_Newest = {LayerType = Layer.PopLayer, StyleType = Style.Dialog},\n");
    const std::pair<const char*, std::string> files[] = {
        {"gameassets/hotscript/hotscriptdll",
            Archive::write({{"HotScriptDLL.bytes", module}, {"signature", signer.sign("HotScriptDLL", module)}})},
        {"gameassets/gameui/panel_newest", Archive::write({{"Panel_Newest.template.json", kTemplate}})}};
    VersionManifest list;
    list.FilesData.emplace();
    for (const auto& [path, bytes] : files) {
      replaceFile(offered / path, bytes);
      list.FilesData->push_back({path, static_cast<int64_t>(bytes.size()), GenUtil::Util::Md5Util::Md5Sum(bytes)});
    }
    replaceFile(offered / "VersionManifest.txt", writeJson(Ops<VersionManifest>::write(list)));
    replaceFile(offered / "VersionData.txt", writeJson(Ops<VersionData>::write({"1.2.0", 99})));
    local().add(fmt::format(R"([
      {{"when": {{"path": "*/checkAllVersion"}}, "with": {{"versCode": "{{json:{0}/VersionData.txt}}"}}}},
      {{"when": {{"path": "/files/*"}}, "folder": "{0}"}},
      {{"when": {{"path": "*/sendChat"}}, "answer": "{{param0}}"}}
    ])",
        offered.string()));
  }

  std::string said() {
    const Ref<Object> screen = findObject("Panel_Newest");
    return screen ? screen->child("Box/Text_Context")->component<Text>()->text : "";
  }

  const std::filesystem::path offered = dataFolder() / "offered";
  ScriptSigner signer;
};

TEST_F(NewerModule, ComesAsAnUpdateAndReachesTheWholeClient) {
  offer();
  haveRole();
  start();
  // The client was made for this key: it is read with the configuration, at each start.
  waitUntil(
      [&] {
        GameConfigManager::Instance().ScriptKey = signer.publicKey();
        return sees("Dialog_MessageUI");
      },
      "the offer of the update");
  tap("Button_OK");
  waitUntil(
      [&] {
        GameConfigManager::Instance().ScriptKey = signer.publicKey();
        return isInReach("Panel_Login/Input_Name");
      },
      "the login");
  EXPECT_EQ(goOn(), kInTheGame);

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
