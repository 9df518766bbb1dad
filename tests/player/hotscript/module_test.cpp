#include "core/KvEventManager.h"
#include "core/RunTimer.h"
#include "core/Session.h"
#include "hotscript/HotComponents.h"
#include "hotscript/ManagerProxies.h"
#include "hotscript/proxies/IHotScriptClanData.h"
#include "hotscript/proxies/IHotScriptGiftData.h"
#include "module/ModuleTest.h"
#include "tables/ExcelData.h"
#include "tables/heroTableItem.h"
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
  EXPECT_TRUE(log.take("hero表未找到ListID:nobody"));
  EXPECT_EQ(call("Count"), Value(static_cast<int32_t>(ExcelData::GetheroDic().size())));
  EXPECT_EQ(call("Time"), Value("01:15"));
  call("Wait");
  frames(20);
  EXPECT_EQ(call("Rings"), Value(2));

  const Ref<ScrollNumberAnim> anim = makeObject()->add<ScrollNumberAnim>();
  call("Write", {Handle(anim)});
  EXPECT_EQ(anim->NumberModFn(500), "500 金");

  declare("Panel_Test", {.style = UIStyleType::Panel});
  manager().Screens = TemplateProvider::ofResources("");
  manager().Screens.get = [this](const std::string& id) { return Template::read(id, parseJson(screens[id], id)); };
  call("Open");
  EXPECT_EQ(manager().Get("Panel_Test")->args, ValueList(1, ValueList{1, 2, 3}));
}

}  // namespace

TEST_F(ModuleTest, LoadingFillsSingletonsAndStartsManagersInOrder) {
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

  // The objects of a module stay usable after it was disposed, until the next module is loaded.
  const auto clan = Mapping::ClanData.get();
  HotScriptManager::Instance().Dispose();
  EXPECT_TRUE(Mapping::ClanData->IsHaveClan());
  EXPECT_FALSE(Mapping::HotScript_Helper_ConfigDictionaryHelper_IsMustHave("Hero"));
  EXPECT_EQ(Mapping::HotScript_GameModule_UserHaojiao_Data_UserHaojiaoData_get_Star(), 0);
  ASSERT_TRUE(load(kManagers));
  EXPECT_NE(Mapping::ClanData.get(), clan);
}

TEST_F(ModuleTest, FailedModuleIsReportedAndAnotherCanBeLoaded) {
  std::string why;
  EXPECT_FALSE(load("--@ Managers\nlocal a = nil\na.b = 1"));
  EXPECT_TRUE(log.take("Managers:2: attempt to index"));
  EXPECT_FALSE(HotScriptManager::Instance().appdomain());
  AssetItemManager_HotScript::Instance().FixedRelease();
  EXPECT_TRUE(load(kManagers));
}

// The player needs the message box to repair a broken installation.
TEST_F(ModuleTest, MessageBoxWorksWithoutAModule) {
  loadTables();
  manager().Screens = TemplateProvider::ofResources("GameAssets/GameUI");
  pack("gameassets/sound/sound_operate_button_common", {{"SOUND_OPERATE_BUTTON_COMMON.wav", wav(0.1)}});
  std::vector<bool> answers;
  const auto click = [this](const std::string& button) {
    frames(20, 0.1);
    const Ref<Object> box = findObject("Dialog_MessageUI");
    EXPECT_EQ(box->child("Box/View/Text_Context")->component<Text>()->text, "修复？");
    Finger().click("Dialog_MessageUI/Box/Buttons/" + button);
    frames(20, 0.1);
    EXPECT_FALSE(manager().IsShow("Dialog_MessageUI"));
  };
  for (const char* const button : {"Button_OK", "Button_Cancel"}) {
    manager().Confirm("", "修复？", [&](bool yes) { answers.push_back(yes); });
    click(button);
  }
  manager().Alert("", "修复？", [&] { answers.clear(); });
  click("Button_OK");
  EXPECT_TRUE(answers.empty());
  log.clear();  // each message box has logged an error, because no script module is loaded
}

TEST_F(ModuleTest, ScriptComponentReceivesLifecycleCallbacks) {
  ASSERT_TRUE(load(std::string(kManagers) + R"(
    local Lamp = class("Lamp")
    heard = ""
    function Lamp:InitBehaviour(adaptor) heard = heard .. adaptor.nodeList:Item(0).Object:object():name() .. " " end
    for _, name in ipairs {"onCreated", "onEnabled", "onStart", "onFrame", "onDisabled", "onDestroyed", "DisposeBehaviour"} do
      Lamp[name] = function(self) heard = heard .. name .. " " end
    end
    function Lamp:onCreated(anything) heard = heard .. "onCreated " end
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

class ILantern : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectProperty<int32_t> Oil{this, "Oil"};
};

TEST_F(ModuleTest, ScriptObjectReturnsToTheModuleUnchanged) {
  ASSERT_TRUE(load(std::string(kManagers) + R"(
    local Loader = class("Loader")
    function Loader.IsSame(loader) return getmetatable(loader) == Loader end
  )"));
  auto& module = HotScriptManager::Instance();
  EXPECT_EQ(
      module.Invoke("Loader", "IsSame", {}, {module.InstantiateObject<IProgressItemBase>("Loader")}), Value(true));
}

TEST_F(ModuleTest, ModuleReceivesAllTableFiles) {
  ASSERT_TRUE(load(std::string(kManagers) + R"(
    local Config = single("HotScript.ConfigManager")
    Config.FileNames = {"Own"}
    function Config:LoadAllLocalData(files) self.read = files.hero .. files.Own end
    function Config.Read() return Config.Instance.read end
  )"));
  const auto file = [](const char* text) { return std::make_shared<const std::string>(text); };
  TableFiles files;
  files["hero"] = file("client's ");
  files["Own"] = file("module's");
  Mapping::ConfigManager->LoadAllLocalData(files);
  EXPECT_EQ(HotScriptManager::Instance().Invoke("HotScript.ConfigManager", "Read"), Value("client's module's"));
}

TEST_F(ModuleTest, NewModuleFreesThePreviousOne) {
  ASSERT_TRUE(load(std::string(kManagers) + R"(
    text = ("x"):rep(1 << 20)
    function ring() error("after the end") end
    native.Timers.Every(0.1, ring)
    native.News.Listen("Bell", ring)
  )"));
  const std::shared_ptr<ScriptDomain> last = HotScriptManager::Instance().appdomain();
  HotScriptManager::Instance().Dispose();
  ASSERT_TRUE(load(kManagers));
  EXPECT_EQ(last->memoryUsed(), 0u);
  frames(10);  // timers and listeners of the last module don't run any more
  KvEventManager::Inst().CallEvent("Bell", {});
}

TEST_F(ModuleTest, ScriptComponentsCanBeAddedAsChildren) {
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

TEST_F(ModuleTest, ScriptLoaderReportsProgressAndStatusToTheClient) {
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

TEST_F(ModuleTest, ScriptsCantCreateServices) {
  const auto domain = ScriptDomain::make();
  for (const char* service : {"GameVersion::GameVersionManager", "DownloadFileFromServer::DownloadCacheFileManager",
           "KvLib::UIManager", "UIIDAttributeManager", "GameData::PlayerData"}) {
    SCOPED_TRACE(service);
    EXPECT_THAT([&] { domain->run(fmt::format("native['{}']()", service), "test"); },
        testing::ThrowsMessage<Error>(HasSubstr("Scripts can't create a")));
  }
}

TEST_F(ModuleTest, ModuleStoresUserRecordsOnTheDevice) {
  constexpr const char* kDiary = R"(
    local Diary, type = class("Diary"), native["LocalData::LocalDataType"].ReadNotice
    function Diary.Write(page) native.DeviceRecords.Save(type, "Diary", {pages = {page}, open = true}) end
    function Diary.Read()
      local kept = native.DeviceRecords.Load(type, "Diary")
      return kept and kept.open and kept.pages[1]
    end
    function Diary.Escape() native.DeviceRecords.Save(type, "../../Diary", {}) end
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

}  // namespace Ostra
