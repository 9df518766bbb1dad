#include "Wav.h"
#include "app/Application.h"
#include "canvas/InputField.h"
#include "canvas/Text.h"
#include "core/KvEventManager.h"
#include "core/RunTimer.h"
#include "core/Session.h"
#include "hotscript/HotComponents.h"
#include "hotscript/ScreenParams.h"
#include "hotscript/ScriptAccess.h"
#include "module/ModuleTest.h"
#include "net/SendJsonDataToServerHelper.h"
#include "scenes/GameScenes.h"
#include "scenes/SceneHandOvers.h"
#include "tables/ContentTables.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "tables/heroTableItem.h"
#include "ui/DriftMessageItem.h"
#include "ui/widgets/ScrollNumberAnim.h"

namespace Ostra {

using Mapping = HotScriptClassMapping;
using testing::HasSubstr;

namespace {

constexpr const char* kManagers = R"(
--@ Base
function single(name) local made = class(name) made.Instance = made() return made end
function start(name) single(name).Init = function(self) order = (order or "") .. name:match("%.(%w+)$") .. " " end end
--@ Managers
start "HotScript.HotScriptUI.HotScriptUICtrlManager"
start "HotScript.ServerMessage.ServerMessageManager"
start "HotScript.HotScriptUI.HotScriptUIManager"
single("HotScript.GameModule.Clan.Data.ClanData").IsHaveClan = function(self) return true end
class("HotScript.GameModule.Gift.Data.GiftData")
class("Asked").Order = function() return order end
class("Marked").Attributes = {"HotScriptUICtrlAttribute"}
class("Derived", class("AlsoMarked")).Attributes = nil
)";

}  // namespace

TEST_F(ModuleTest, ALoadFillsTheSingletonsAndStartsTheManagersInTheirOrder) {
  ASSERT_TRUE(load(kManagers));
  EXPECT_EQ(HotScriptManager::Instance().Invoke<std::string>("Asked", "Order"),
      "ServerMessageManager HotScriptUIManager HotScriptUICtrlManager ");
  EXPECT_TRUE(Mapping::ClanData->IsHaveClan());
  EXPECT_FALSE(Mapping::GiftData);  // its class has no instance
  EXPECT_THROW(Mapping::GiftData->HasData(1), Error);
  const auto marked = HotScriptManager::Instance().GetTypesByAttribute("HotScriptUICtrlAttribute");
  ASSERT_EQ(marked.size(), 1u);
  EXPECT_EQ(marked[0].TypeFullName(), "Marked");
  EXPECT_FALSE(HotScriptManager::Instance().InstantiateObject<IUICtrl>("Missing"));

  // Its objects stay after it was dropped, until the next one is loaded.
  const auto clan = Mapping::ClanData.get();
  HotScriptManager::Instance().Dispose();
  EXPECT_TRUE(Mapping::ClanData->IsHaveClan());
  EXPECT_FALSE(Mapping::HotScript_Helper_ConfigDictionaryHelper_IsMustHave("Hero"));
  EXPECT_EQ(Mapping::HotScript_GameModule_UserHaojiao_Data_UserHaojiaoData_get_Star(), 0);
  ASSERT_TRUE(load(kManagers));
  EXPECT_NE(Mapping::ClanData.get(), clan);
}

TEST_F(ModuleTest, AModuleThatFailsIsReportedAndCanBeTriedAgain) {
  std::string why;
  EXPECT_FALSE(load("--@ Managers\nlocal a = nil\na.b = 1"));
  EXPECT_TRUE(log.take("Managers:2: attempt to index"));
  EXPECT_FALSE(HotScriptManager::Instance().appdomain());
  AssetItemManager_HotScript::Instance().FixedRelease();
  EXPECT_TRUE(load(kManagers));
}

TEST_F(ModuleTest, TheComponentOfAClassForwardsItsCallbacks) {
  ASSERT_TRUE(load(std::string(kManagers) + R"(
    local Lamp = class("Lamp")
    heard = ""
    function Lamp:InitBehaviour(adaptor) heard = heard .. adaptor.nodeList:Item(0).Object:object():name() .. " " end
    for _, name in ipairs {"onCreated", "onEnabled", "onStart", "onFrame", "onDisabled", "onDestroyed", "DisposeBehaviour"} do
      Lamp[name] = function(self) heard = heard .. name .. " " end
    end
    class("Heard").All = function() return heard end
  )"));
  const Ref<Object> lamp = make(R"({"name": "Lamp", "components": [
    {"type": "RectTransform"},
    {"type": "Scripts::HotScript::UI::Adaptor::HotScriptIntactBehaviourAdaptor", "targetClassFullName": "Lamp",
     "nodeList": {"ObjectNodeList": [{"Name": "Wick", "Type": "Component", "Object": "Wick:RectTransform"}]}}],
    "children": [{"name": "Wick", "components": [{"type": "RectTransform"}]}]})");
  frames(2);
  destroyNow(lamp);
  EXPECT_EQ(HotScriptManager::Instance().Invoke<std::string>("Heard", "All"),
      "Wick onCreated onEnabled onStart onFrame onFrame onDisabled onDestroyed DisposeBehaviour ");

  make(R"({"name": "Dark", "components": [
    {"type": "Scripts::HotScript::UI::Adaptor::HotScriptBehaviourAdaptor", "targetClassFullName": "Missing"}]})");
  EXPECT_TRUE(log.take("Missing创建失败!!"));
}

class ILantern : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<int32_t> Oil{this, "Oil"};
};

TEST_F(ModuleTest, ChildrenAreMadeForClassesOfTheModule) {
  ASSERT_TRUE(load(std::string(kManagers) + R"(class("Lantern").Oil = 5)"));
  const auto prefab = Template::read("Lantern", parseJson(R"({"name": "Lantern", "active": false, "components": [
    {"type": "Scripts::HotScript::UI::Adaptor::HotScriptBehaviourAdaptor", "targetClassFullName": "Lantern"}]})",
                                                    "Lantern"));
  const Ref<Object> street = makeObject("Street");
  EXPECT_EQ(WEFTHelper::AddHotChild<ILantern>(street, prefab, false)->Oil(), 5);
  EXPECT_FALSE(street->child(0)->active());
  EXPECT_TRUE(WEFTHelper::GetChildHotComponentAndAddChild<ILantern>(street, prefab, 1));
  EXPECT_FALSE(WEFTHelper::AddHotChild<ILantern>(street, nullptr));
  EXPECT_TRUE(log.take("未找到类型的脚本:ILantern"));
}

TEST_F(ModuleTest, ATaskOfTheModuleIsATaskOfTheClient) {
  ASSERT_TRUE(load(std::string(kManagers) + R"(
    local Loader = class("Loader")
    Loader.Progress, Loader.Status = 0, 0
    function Loader:__init() self.OnProgressChange, self.OnStatusChange = newEvent(), newEvent() end
    function Loader:Start(autoDispose)
      self.Progress = 0.5
      self.OnProgressChange(self)
      self.Status = autoDispose and 4 or 2
      self.OnStatusChange(self)
    end
  )"));
  const auto loader = HotScriptManager::Instance().InstantiateObject<IProgressItemBase>("Loader");
  ASSERT_TRUE(loader);
  float progress = 0;
  auto status = loader->Status();
  EXPECT_EQ(status, Progress::ProgressItemStatus::Init);
  loader->OnProgressChange += [&](IProgressItemBase& item) { progress = item.Progress(); };
  loader->OnStatusChange += [&](IProgressItemBase& item) { status = item.Status(); };
  loader->Start(false);
  EXPECT_EQ(progress, 0.5f);
  EXPECT_EQ(status, Progress::ProgressItemStatus::Finished);
}

TEST_F(ModuleTest, ScriptsMakeNoServicesOfTheirOwn) {
  const auto domain = Domain::make();
  for (const char* service : {"GameVersion::GameVersionManager", "DownloadFileFromServer::DownloadCacheFileManager",
           "KvLib::UIManager", "UIIDAttributeManager", "GameData::PlayerData"}) {
    SCOPED_TRACE(service);
    EXPECT_THAT([&] { domain->run(fmt::format("native['{}']()", service), "test"); },
        testing::ThrowsMessage<Error>(HasSubstr("can't be made by a script")));
  }
}

TEST_F(ModuleTest, TheModuleKeepsRecordsOfTheUserOnTheDevice) {
  constexpr const char* kDiary = R"(
    local Diary, type = class("Diary"), native["LocalData::LocalDataType"].ReadNotice
    function Diary.Write(page) native.Records.Save(type, "Diary", {pages = {page}, open = true}) end
    function Diary.Read() local kept = native.Records.Load(type, "Diary") return kept and kept.open and kept.pages[1] end
    function Diary.Escape() native.Records.Save(type, "../../Diary", {}) end
  )";
  const auto call = [](const char* method, const ValueList& arguments = {}) {
    return HotScriptManager::Instance().Invoke("Diary", method, {}, arguments);
  };
  session().setUserId(7);
  ASSERT_TRUE(loadWith(kDiary));
  EXPECT_FALSE(call("Read"));
  call("Write", {"今日无事。"});
  EXPECT_THROW(call("Escape"), Error);

  const std::filesystem::path folder = dataFolder();
  restart();
  service<Platform>().packageFolder = folder / "package";
  LoadAssetManager::Instance().LoadMode(LoadAssetMode::LocalAssetBundle);
  session().setUserId(7);
  ASSERT_TRUE(loadWith(kDiary));
  EXPECT_EQ(call("Read"), Value("今日无事。"));
  session().setUserId(8);
  EXPECT_FALSE(call("Read"));
}

// The module in content/

TEST_F(ContentModuleTest, StartUpTablesAndLoginFindWhatTheyNeed) {
  EXPECT_TRUE(SendJsonDataToServerHelper::Instance().CheckNeedWaitResponse("1"));
  EXPECT_TRUE(SendJsonDataToServerHelper::Instance().IsNotifyMessageType("C2S_Random_Push"));
  EXPECT_TRUE(Mapping::PlayerGuideManager->IsFinishedPlayerGuide("4"));
  EXPECT_EQ(Mapping::MilestoneData->MilestoneLevel(), "0");
  EXPECT_TRUE(Mapping::HotScript_GameModule_Mission_Helper_GetStageStatusType("Mission", "Stage"));
  EXPECT_GT(Mapping::Panel_SetNameCtrl->GetRandomName().size(), 6u);
  ASSERT_TRUE(*ExcelData::configManager);
  EXPECT_TRUE((*ExcelData::configManager)->FileNames().empty());

  bool isOver = false;
  EXPECT_TRUE(Mapping::GameDataManager->HasInitFromCityJson());
  RunTimer::Instance().start(
      Mapping::GameDataManager->InitFromCityJson(parseJson(R"({"buildings": []})", "a city"), [&] { isOver = true; }));
  EXPECT_TRUE(isOver);
}

TEST_F(ContentModuleTest, ScriptsReachTablesTimersAndTheInterface) {
  HotScriptManager::Instance().appdomain()->run(R"(
    local Probe = class "Probe"
    function Probe.Rows()
      local hero = native.Tables.Get("hero", "Her_shizhu")
      hero.Quality = hero.Quality + 1  -- a copy
      return native.Tables.Get("hero", "Her_shizhu").Quality, native.Tables.Get("hero", "nobody")
    end
    function Probe.Count() return #native.Tables.All("hero") end
    function Probe.Wait()
      local timer = native.Timers.Every(0.2, function() Probe.rings = (Probe.rings or 0) + 1 end)
      native.Timers.After(0.5, function() native.Timers.Stop(timer) end)
    end
    function Probe.Rings() return Probe.rings end
    function Probe.Time() return native.TimeHelper.ToTimeText2(75) end
    function Probe.Write(anim) anim.NumberModFn = function(number) return string.format("%d 金", number) end end
    function Probe.Open() native.Screens.Show("Panel_Test", {1, 2, 3}) end
  )",
      "Probe");
  const auto call = [](const char* method, const ValueList& arguments = {}) {
    return HotScriptManager::Instance().Invoke("Probe", method, {}, arguments);
  };
  EXPECT_EQ(call("Rows"), Value(ExcelData::GetheroTableItem("Her_shizhu")->Quality));
  EXPECT_EQ(call("Count"), Value(static_cast<int32_t>(ExcelData::GetheroDic().size())));
  EXPECT_EQ(call("Time"), Value("01:15"));
  call("Wait");
  frames(20);
  EXPECT_EQ(call("Rings"), Value(2));

  const Ref<ScrollNumberAnim> anim = makeObject()->add<ScrollNumberAnim>();
  call("Write", {Handle(anim)});
  EXPECT_EQ(anim->NumberModFn(500), "500 金");

  declare("Panel_Test", {UILayerType::WindowLayer, UIStyleType::Panel, false, false});
  manager().Screens = TemplateSource::ofResources("");
  manager().Screens.get = [this](const std::string& id) { return Template::read(id, parseJson(screens[id], id)); };
  call("Open");
  EXPECT_EQ(manager().Get("Panel_Test")->args, ValueList(1, ValueList{1, 2, 3}));
}

TEST_F(ContentModuleTest, AMessageIsShownAndItsButtonClosesIt) {
  int confirmed = 0;
  manager().Alert("", "城门已修好。", [&] { ++confirmed; });
  frames(10);
  EXPECT_EQ(textOf("Dialog_MessageUI", "View/Text_Context"), "城门已修好。");
  EXPECT_EQ(textOf("Dialog_MessageUI", "Buttons/Button_OK/Text"), "确定");
  Finger().click("Dialog_MessageUI/Box/Buttons/Button_OK");
  frames(10);
  EXPECT_EQ(confirmed, 1);
  EXPECT_FALSE(manager().IsShow("Dialog_MessageUI"));
}

TEST_F(ContentModuleTest, AQuestionIsAnsweredAndTheAnswerMayAskTheNext) {
  std::vector<bool> answers;
  manager().Confirm("", "退出战斗？", [&](bool yes) {
    answers.push_back(yes);
    manager().Confirm("", "真的？", [&](bool sure) { answers.push_back(sure); });
  });
  frames(10);
  Finger().click("Dialog_MessageUI/Box/Buttons/Button_Cancel");
  frames(10);
  EXPECT_EQ(textOf("Dialog_MessageUI", "View/Text_Context"), "真的？");
  Finger().click("Dialog_MessageUI/Box/Buttons/Button_OK");
  frames(10);
  EXPECT_EQ(answers, (std::vector<bool>{false, true}));
}

TEST_F(ContentModuleTest, MessagesFloatUpAndTheLastOneClosesTheirScreen) {
  for (const char* text : {"一", "二", "三", "四"}) {
    manager().DriftAlert(text);
    frames(3);
  }
  EXPECT_TRUE(manager().IsShow("Panel_DriftMessage"));
  frames(40);
  EXPECT_FALSE(manager().IsShow("Panel_DriftMessage"));
  EXPECT_FALSE(findComponent<DriftMessageItem>());
}

TEST_F(ContentModuleTest, NoticesAreReadOneAfterAnother) {
  const auto param = std::make_shared<HotScript::UI::Param::Dialog_NoticeParam>();
  param->Json = R"([{"title": "新版本", "contents": "新的城墙。"}, {"title": "活动", "contents": "双倍粮食。"}])";
  manager().Show("Dialog_Notice", param);
  frames(10);
  EXPECT_EQ(textOf("Dialog_Notice", "Title/Text_Title"), "新版本");
  Finger().click("Dialog_Notice/Box/Buttons/Button_OK");
  frames(5);
  EXPECT_EQ(textOf("Dialog_Notice", "View/Text_Context"), "双倍粮食。");
  Finger().click("Dialog_Notice/Box/Buttons/Button_OK");
  frames(10);
  EXPECT_FALSE(manager().IsShow("Dialog_Notice"));
}

TEST_F(ContentModuleTest, TheRoleIsNamedAndARefusedNameIsSaid) {
  std::string name;
  loginForScripts().SetName = [&](const std::string& nickName, const std::string&) { name = nickName; };
  UICtrlManager::Instance().Init({});
  log.take("未找到接口实现");  // the client has no controllers of its own yet
  manager().Show("Panel_SetName");
  frames(10);
  findObject("Input_Name")->component<InputField>()->setText("城主");
  Finger().click("Panel_SetName/Box/Buttons/Button_OK");
  frames(5);
  EXPECT_EQ(name, "城主");
  KvEventManager::Inst().CallEvent("SetNameUICtrl.RepetOperate");
  frames(3);
  EXPECT_TRUE(manager().IsShow("Panel_DriftMessage"));

  name.clear();
  findObject("Input_Name")->component<InputField>()->setText("我是管理员");  // a word of the table SetNameBan
  Finger().click("Panel_SetName/Box/Buttons/Button_OK");
  EXPECT_EQ(name, "");
}

TEST_F(ContentModuleTest, NamingHasAWayBackWhereTheEditionWantsOne) {
  int logins = 0;
  sceneHandOvers().firstScene = [&] {
    ++logins;
    return std::make_shared<ViewScene>("Showroom");
  };
  manager().Show("Panel_SetName");
  frames(10);
  Mapping::Panel_SetNameCtrl->SetLoginBack(false);
  EXPECT_FALSE(findObject("Panel_SetName")->child("Box/Button_Back")->active());
  Mapping::Panel_SetNameCtrl->SetLoginBack(true);
  Finger().click("Panel_SetName/Box/Button_Back");
  frames(40);
  EXPECT_EQ(logins, 1);
  EXPECT_FALSE(manager().IsShow("Panel_SetName"));
}

TEST_F(ContentModuleTest, ANewAccountIsFilledInAndLogsIn) {
  std::string account, answer;
  loginForScripts().UserFastReg = [&](const Callback<>& done) {
    Mapping::PlayerUserData->LoadFastRegResponse(answer);
    done();
  };
  loginForScripts().RegisterLogin = [&](const std::string& sign, const Callback<>& done) {
    account = sign;
    done();
  };
  manager().Show("Panel_Login");
  frames(10);
  for (const char* each : {"<html>", "[]", R"({"name": "player7", "password": "secret"})"}) {
    EXPECT_EQ(manager().IsShow("Panel_DriftMessage"), !answer.empty());
    answer = each;
    Finger().click("Panel_Login/Box/Buttons/Button_Cancel");
    frames(5);
  }
  Finger().click("Panel_Login/Box/Buttons/Button_OK");
  frames(10);
  EXPECT_EQ(account, "player7:secret");
  EXPECT_FALSE(manager().IsShow("Panel_Login"));
}

TEST_F(ContentModuleTest, OnlyWhoChangesTheAccountMayStayWithTheOldOne) {
  manager().Show("Panel_Login");
  frames(10);
  EXPECT_FALSE(findObject("Panel_Login")->child("Box/Button_Close")->active());
  manager().Close("Panel_Login");
  frames(10);
  manager().Show("Panel_Login", true);
  frames(10);
  Finger().click("Panel_Login/Box/Button_Close");
  frames(10);
  EXPECT_FALSE(manager().IsShow("Panel_Login"));
}

TEST_F(ContentModuleTest, ThePrivacyAgreementOfTheContentCanBeRead) {
  const std::string file = "content/GameAssets/PrivacyAgreementJsonData/PrivacyAgreement.json";
  const Json agreement = parseJson(readFile(file).value(), file);
  manager().Show("Dialog_PrivacyAgreement", std::make_shared<Json>(agreement.at("datas")));
  frames(10);
  const Ref<Object> text = findObject("Dialog_PrivacyAgreement")->child("Box/View/Text_Context");
  EXPECT_THAT(text->component<Text>()->text, HasSubstr(jsonText(agreement.at("datas").at(6).at("contents"))));
  const float before = text->transform.localPosition().y;
  Finger().drag("Dialog_PrivacyAgreement/Box/View", {0, 200});
  EXPECT_GT(text->transform.localPosition().y, before + 100);
  Finger().click("Dialog_PrivacyAgreement/Box/Buttons/Button_OK");
  frames(10);
  EXPECT_FALSE(manager().IsShow("Dialog_PrivacyAgreement"));
}

class PreludeTest : public ContentModuleTest {
protected:
  void play(const std::string& film, bool begins = true) {
    const auto param = std::make_shared<HotScript::UI::Param::Panel_PreludeScriptParam>();
    param->ShowType = 1;
    param->Mp4Name = film;
    manager().Show(
        "Panel_Prelude", param, Callback<>([this] { isOpenAtItsEnd.push_back(manager().IsShow("Panel_Prelude")); }));
    findObject("Film")->setActive(begins);
    frames(10);
  }
  std::vector<bool> isOpenAtItsEnd;  // one entry each time that the end is told
};

TEST_F(PreludeTest, EndsWithTheFilmOrWithoutOne) {
  play("001.mp4");
  EXPECT_EQ(findObject("Text_Story")->component<Text>()->text, "天下大乱，群雄并起。");
  frames(200);
  EXPECT_EQ(isOpenAtItsEnd, std::vector{false});
  play("none.mp4");
  EXPECT_TRUE(log.take("No VideoClip 'Videos/none'"));
  EXPECT_EQ(isOpenAtItsEnd.size(), 2u);
  play("001.mp4", false);
  frames(40);
  EXPECT_EQ(isOpenAtItsEnd.size(), 3u);
}

TEST_F(PreludeTest, IsSkippedWhenThePlayerSaysSo) {
  play("001.mp4");
  for (const char* answer : {"Button_Cancel", "Button_OK"}) {
    EXPECT_TRUE(manager().IsShow("Panel_Prelude"));
    Finger().click("Panel_Prelude/Button_Skip");
    frames(10);
    EXPECT_EQ(textOf("Dialog_MessageUI", "View/Text_Context"), "要跳过这段影片吗？");
    Finger().click(std::string("Dialog_MessageUI/Box/Buttons/") + answer);
    frames(10);
  }
  frames(200);
  EXPECT_EQ(isOpenAtItsEnd, std::vector{false});
}

TEST_F(PreludeTest, ItsEndAnswersAnOpenQuestionAndALogoutTellsNobody) {
  play("002.mp4");
  Finger().click("Panel_Prelude/Button_Skip");
  frames(200);
  EXPECT_EQ(isOpenAtItsEnd, std::vector{false});
  EXPECT_FALSE(manager().IsShow("Dialog_MessageUI"));

  play("002.mp4");
  manager().CloseAll();
  frames(200);
  EXPECT_EQ(isOpenAtItsEnd, std::vector{false});
  EXPECT_EQ(service<Application>().targetFrameRate, 30);
}

}  // namespace Ostra
