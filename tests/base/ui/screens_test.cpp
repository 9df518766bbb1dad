#include "../assets/AssetTest.h"
#include "assets/AssetItemManagers.h"
#include "core/Hooks.h"
#include "ui/ScreenTest.h"
#include "ui/UICtrl.h"
#include "ui/UIRootScript.h"
#include "ui/WeftUtil.h"

namespace Ostra {
namespace {

using KvLib::BaseWidget;
using enum UILayerType;
using enum UIStyleType;
using testing::ElementsAre;

constexpr double kFrame = 0.05;

const TestScreenOptions kPanel{.style = Panel, .isClickMaskClose = true};
const TestScreenOptions kDialog{.isClickMaskClose = true};
const TestScreenOptions kLateDialog{.isAsync = true, .isClickMaskClose = true};

TEST_F(ScreenTest, PanelOpensAfterTwoFramesWithItsParameters) {
  declare("Panel_Test", kPanel);
  const Ref<TestScreen> screen = show("Panel_Test", {2, "soldier", nullptr, true});
  EXPECT_THAT(screen->heard, ElementsAre("init"));
  EXPECT_THAT(events, ElementsAre("before Panel_Test"));
  EXPECT_EQ(screen->args, (ValueList{2, "soldier", nullptr, true}));
  EXPECT_EQ(manager().Get("Panel_Test"), screen);

  frames(2, kFrame);
  EXPECT_THAT(screen->heard, ElementsAre("init", "Open", "open"));
  EXPECT_THAT(events, ElementsAre("before Panel_Test", "finished Panel_Test"));
  EXPECT_EQ(screen->component<RectTransform>()->size(), vec2(1136, 640));
  EXPECT_FALSE(screen->UICanvasScript()->BlackMask->active());

  EXPECT_EQ(show("Panel_Test", {3}), screen);  // an open screen isn't changed
  EXPECT_EQ(screen->args.size(), 4u);

  manager().Close(screen);
  EXPECT_EQ(events.back(), "closed Panel_Test");
  EXPECT_FALSE(manager().IsShow("Panel_Test"));
  frames(1);
  EXPECT_FALSE(screen);
}

TEST_F(ScreenTest, DialogGrowsAndClosesWithATapOnItsMask) {
  declare("Dialog_Test", kDialog);
  const Ref<TestScreen> screen = show("Dialog_Test");
  const Ref<Object> mask = screen->UICanvasScript()->BlackMask;
  Finger finger;
  const vec2 besideTheDialog(5, 5);
  service<ScreenSize>() = {2000, 640};

  frames(4, kFrame);
  EXPECT_TRUE(mask->active());
  const float growing = screen->transform().localScale().x;
  EXPECT_GT(growing, 0.001f);
  EXPECT_LT(growing, 1);
  finger.click(besideTheDialog);
  EXPECT_TRUE(manager().IsShow("Dialog_Test"));  // the tap has no effect, because the dialog is still opening

  frames(8, kFrame);
  EXPECT_EQ(screen->heard.back(), "open");
  EXPECT_EQ(screen->transform().localScale(), vec3(1));
  EXPECT_FLOAT_EQ(mask->component<Image>()->color.a, 0.7f);

  finger.click(besideTheDialog);
  EXPECT_FALSE(manager().IsShow("Dialog_Test"));
  EXPECT_TRUE(screen);  // the dialog still exists, because it is shrinking
  frames(8, kFrame);
  EXPECT_FALSE(screen);
}

TEST_F(ScreenTest, DialogOpensAndClosesWhileTheGameIsPaused) {
  declare("Dialog_Test", kDialog);
  World::current().clock.setTimeScale(0);
  const Ref<TestScreen> screen = show("Dialog_Test");
  frames(10, kFrame);
  EXPECT_EQ(screen->heard.back(), "open");
  EXPECT_FLOAT_EQ(screen->UICanvasScript()->BlackMask->component<Image>()->color.a, 0.7f);
  manager().Close(screen);
  frames(10, kFrame);
  EXPECT_FALSE(screen);
}

TEST_F(ScreenTest, ScreensAreStackedWithinTheirLayer) {
  for (const char* id : {"A", "B", "C", "D"}) declare(id, kPanel);
  const Ref<TestScreen> a = show("A"), b = show("B"), c = show("C");
  const auto place = [](const Ref<TestScreen>& screen) {
    return std::tuple(screen->Z, screen->LayerOrder, screen->UICanvasScript()->Canvas->planeDistance());
  };
  EXPECT_EQ(place(a), std::tuple(0, 2000, 100.0f - 20000));
  EXPECT_EQ(place(b), std::tuple(-1000, 2100, 100.0f - 21000));
  EXPECT_EQ(place(c), std::tuple(-2000, 2200, 100.0f - 22000));
  EXPECT_EQ(manager().GetLowLayerMaxOrderByID(3), 2200);
  EXPECT_EQ(manager().GetLowLayerMaxOrderByID(0), 0);

  manager().Close("B");
  EXPECT_EQ(show("D")->LayerOrder, 2300);
  manager().Close("D");
  EXPECT_EQ(show("D")->LayerOrder, 2300);
  manager().CloseAllOtherUI({"C"});
  EXPECT_THAT(events, testing::Contains("closed D"));
  EXPECT_EQ(events.back(), "closed A");  // the front screen closes first
  EXPECT_TRUE(manager().IsShow("C"));
}

// A closed screen never finishes opening, whatever the frame in which it was closed.
TEST_F(ScreenTest, ClosingAScreenCancelsItsOpening) {
  declare("Dialog_Test", kDialog);
  for (int age = 0; age < 6; ++age) {
    SCOPED_TRACE(age);
    const Ref<TestScreen> screen = show("Dialog_Test");
    frames(age, kFrame);
    manager().Close(screen);
    const std::vector<std::string> heard = screen->heard;
    EXPECT_EQ(heard.back(), "Close");
    frames(4, kFrame);
    ASSERT_TRUE(screen);
    EXPECT_EQ(screen->heard, heard);
    frames(6, kFrame);
    EXPECT_FALSE(screen);
    EXPECT_THAT(events, ElementsAre("before Dialog_Test", "closed Dialog_Test"));
    events.clear();
  }
}

class Hasty : public KvLib::BaseWidget {
protected:
  void init() override {
    CloseThis();
    initFinished();
  }
};
const MemberTable<Hasty, KvLib::BaseWidget> kHasty = {};

TEST_F(ScreenTest, ScreenThatClosesDuringInitNeverOpens) {
  declare("Hasty", kDialog);
  declare("LateHasty", kLateDialog);
  for (const char* id : {"Hasty", "LateHasty"}) {
    screens[id] = R"({"size": [10, 10], "Hasty": {}})";
    EXPECT_FALSE(manager().Show(id));
    frames(10, kFrame);
    EXPECT_EQ(events, std::vector{std::string("closed ") + id});
    EXPECT_FALSE(manager().GetUIRootScript()->WaitMask->IsShow());
    events.clear();
  }
}

TEST_F(ScreenTest, CloseAllCancelsLoadingScreens) {
  declare("Dialog_Late", kLateDialog);
  std::function<void()> loaded;
  manager().Screens.has = [](const std::string&) { return false; };
  manager().Screens.load = [&](const std::string&, std::function<void()> whenDone) { loaded = std::move(whenDone); };
  manager().Show("Dialog_Late");
  manager().CloseAll();
  loaded();
  frames(10, kFrame);
  EXPECT_FALSE(manager().IsShow("Dialog_Late"));
  manager().Show("Dialog_Late");  // this request is cancelled after its template was loaded
  loaded();
  manager().CloseAll();
  frames(10, kFrame);
  EXPECT_THAT(events, testing::IsEmpty());
  EXPECT_FALSE(manager().GetUIRootScript()->WaitMask->IsShow());
}

TEST_F(ScreenTest, WindowsOpenedInTurnStayInTheirLayer) {
  for (const char* id : {"A", "B", "C"}) declare(id, kPanel);
  const Ref<TestScreen> below = show("C");
  std::string open = "A";
  show(open);
  for (int i = 0; i < 30; ++i) {
    const std::string next = open == "A" ? "B" : "A";
    const Ref<TestScreen> screen = show(next);
    manager().Close(open);
    EXPECT_LT(screen->LayerOrder, 3000);
    EXPECT_GT(screen->LayerOrder, below->LayerOrder);
    EXPECT_EQ(screen->UICanvasScript()->Canvas->planeDistance(), 100.0f - 20000 + static_cast<float>(screen->Z));
    open = next;
  }
}

TEST_F(ScreenTest, AsynchronousScreenOpensWhenItIsReady) {
  declare("Dialog_Late", kLateDialog, R"(, "initLater": true)");
  std::function<void()> loaded;
  manager().Screens.has = [](const std::string&) { return false; };
  manager().Screens.load = [&](const std::string&, std::function<void()> whenDone) { loaded = std::move(whenDone); };
  const Ref<WaitMaskScript> mask = manager().GetUIRootScript()->WaitMask;

  EXPECT_FALSE(manager().Show("Dialog_Late"));
  EXPECT_FALSE(manager().Show("Dialog_Late"));  // the screen is already loading
  EXPECT_TRUE(mask->IsShow());
  std::exchange(loaded, nullptr)();
  frames(1, kFrame);
  const Ref<TestScreen> screen = manager().Get<TestScreen>("Dialog_Late");
  ASSERT_TRUE(screen);
  frames(5, kFrame);
  EXPECT_THAT(screen->heard, ElementsAre("init"));
  EXPECT_TRUE(mask->IsShow());

  screen->becomeReady();
  EXPECT_FALSE(mask->IsShow());
  frames(10, kFrame);
  EXPECT_THAT(events, ElementsAre("before Dialog_Late", "finished Dialog_Late"));
}

TEST_F(ScreenTest, FailedScreensReleaseTheWaitMask) {
  const Ref<WaitMaskScript> mask = manager().GetUIRootScript()->WaitMask;
  declare("Missing", kLateDialog);
  declare("Strange", kLateDialog);
  declare("Broken", kLateDialog, R"(, "throwsIn": "init")");
  declare("Slow", kLateDialog, R"(, "initLater": true)");
  screens.erase("Missing");
  screens["Strange"] = R"({"name": "Strange"})";
  for (const char* id : {"Missing", "Strange", "Broken", "Slow"}) manager().Show(id);
  frames(2, kFrame);
  EXPECT_TRUE(log.take("Load UI Missing failed."));
  EXPECT_TRUE(log.take("UI Strange missing BaseWidget component."));
  EXPECT_TRUE(log.take("init is broken"));
  EXPECT_TRUE(mask->IsShow());
  manager().CloseAll();
  EXPECT_FALSE(mask->IsShow());
  manager().SetWaitMaskActive(true);
  EXPECT_TRUE(mask->IsShow());  // would be false if a screen had hidden the mask twice
}

TEST_F(ScreenTest, ExceptionInAScreenDoesntKeepItOpen) {
  service<ScreenSize>() = {2000, 640};  // leaves room beside a dialog
  for (const char* hook : {"Open", "open", "Close"}) {
    declare(hook, kDialog, fmt::format(R"(, "throwsIn": "{}")", hook));
    const Ref<TestScreen> screen = show(hook);
    frames(10, kFrame);
    Finger().click(vec2(5, 5));
    frames(10, kFrame);
    EXPECT_FALSE(screen) << hook;
    EXPECT_TRUE(log.take(fmt::format("{} is broken", hook)));
  }
}

TEST_F(ScreenTest, UnknownScreensAreReported) {
  EXPECT_FALSE(manager().Show("Nobody"));
  EXPECT_TRUE(log.take("Nobody"));
  EXPECT_TRUE(log.take("Load UI Nobody failed."));
  log.clear();
  declare("Outside", {.layer = static_cast<UILayerType>(9), .style = Panel});
  EXPECT_FALSE(manager().Show("Outside"));
  EXPECT_TRUE(log.take("Outside的UI层9不存在"));
  declare("Panel_Test", kPanel);
  manager().Show("Panel_Test");
  EXPECT_THROW(manager().Get<KvLib::BaseWidgetSingleton<TestScreen>>("Panel_Test"), std::exception);
}

TEST_F(ScreenTest, OnlyOpenScreensCountAsCoveringTheScene) {
  declare("Full_A", {.layer = MainViewLayer, .style = FullMaskPanel});
  declare("Full_B", {.layer = MainViewLayer, .style = FullMaskPanel});
  std::vector<bool> told;
  manager().OnFullMaskChange += [&](bool covered) { told.push_back(covered); };
  show("Full_A");
  manager().Close("Full_A");  // closes the screen before it has opened
  frames(3);
  EXPECT_THAT(told, ElementsAre());
  show("Full_A");
  show("Full_B");
  frames(3);
  EXPECT_TRUE(manager().IsFullMask());
  manager().Close("Full_A");
  manager().Close("Full_B");
  EXPECT_THAT(told, ElementsAre(true, true, true, false));
}

TEST_F(ScreenTest, ScreensFollowTheWindowSize) {
  declare("Panel_Test", kPanel);
  declare("Dialog_Test", kDialog);
  const Ref<TestScreen> panel = show("Panel_Test"), dialog = show("Dialog_Test");
  frames(3);
  service<ScreenSize>() = {2048, 1536};
  frames(2);
  EXPECT_EQ(panel->component<RectTransform>()->size(), vec2(1136, 852));
  EXPECT_EQ(dialog->component<RectTransform>()->size(), vec2(1136, 640));
  EXPECT_EQ(dialog->UICanvasScript()->CanvasScaler->matchWidthOrHeight(), 0);
}

TEST_F(ScreenTest, BackgroundsGrowWithTheScreen) {
  service<ScreenSize>() = {2340, 1080};
  frames(1);
  const auto add = [&](const char* component) {
    const std::string json = fmt::format(R"({{"name": "Back", "scale": [2, 2, 2], "components": [
        {{"type": "RectTransform"}}, {}]}})",
        component);
    return instantiate(*Template::read("back", parseJson(json, "back")), manager().GetUIRootScript()->object());
  };
  const Ref<Object> whole = add(R"({"type": "FullResolutionScript"})");
  const Ref<Object> wide = add(R"({"type": "BackgroundEnlargeMultipleScript", "EnlType": "Width"})");
  const Ref<Object> high = add(R"({"type": "BackgroundEnlargeMultipleScript", "EnlType": "Height"})");
  EXPECT_NEAR(whole->component<RectTransform>()->size().x, 1386.67f, 0.01f);
  EXPECT_NEAR(wide->transform.localScale().x, 2 * 1.22066f, 1e-4);
  EXPECT_EQ(wide->transform.localScale().y, 2);
  EXPECT_EQ(high->transform.localScale(), vec3(2));

  service<ScreenSize>() = {2048, 1536};
  frames(1);
  EXPECT_EQ(whole->component<RectTransform>()->size(), vec2(1136, 852));
  EXPECT_EQ(wide->transform.localScale(), vec3(2));
  EXPECT_FLOAT_EQ(high->transform.localScale().y, 2 * 1.33125f);
}

TEST_F(ScreenTest, WorldPositionsConvertToCanvasPositions) {
  declare("Panel_Test", kPanel);
  const Ref<RectTransform> panel = show("Panel_Test")->component<RectTransform>();
  frames(3);
  const Ref<Camera> scene = makeObject("Scene")->add<Camera>();
  const vec3 seen = scene->screenToWorld({668, 420, 10});  // 100 pixels right of and above the middle
  EXPECT_LT(glm::distance(WEFTHelper::World3DToWEFTCanvasPosition(*scene, *panel, seen), vec3(100, 100, 0)), 0.01f);
  const Camera* camera = manager().UICamera().get();
  const vec3 there = WeftUtil::ScreenToWorldInRect(*panel, {668, 420}, camera);
  EXPECT_LT(glm::distance(WeftUtil::WorldToLocalInRect(*panel, there, camera), vec2(100)), 0.01f);

  panel->transform().setLocalAngles({0, 90, 0});
  EXPECT_EQ(WeftUtil::ScreenToLocalInRect(*panel, {668, 420}, camera), vec2(0));
  EXPECT_TRUE(log.take("ScreenToLocalInRect failed!"));
}

TEST(AspectRatio, InterfaceKeepsTheWidthOrTheHeightOfTheDesign) {
  struct Case {
    vec2 pixels, interface;
    float multiple;
    vec2 screen;
    float screenMultiple;
  };
  for (const Case& each : {Case{{1136, 640}, {1136, 640}, 1, {1136, 640}, 1},
           {{1920, 1080}, {1137.78f, 640}, 1.00156f, {1137.78f, 640}, 1.00156f},
           {{2340, 1080}, {1235.2f, 640}, 1.08732f, {1386.67f, 640}, 1.22066f},
           {{2048, 1536}, {1136, 852}, 1.33125f, {1136, 852}, 1.33125f},
           {{1024, 1024}, {1136, 852}, 1.33125f, {1136, 1136}, 1.775f}}) {
    SCOPED_TRACE(each.pixels.x);
    AspectRatioInfo interface({1.93f, 1}, {4, 3}, {1136, 640}), screen({10, 1}, {1, 10}, {1136, 640});
    interface.CalculationNowResolution(each.pixels);
    screen.CalculationNowResolution(each.pixels);
    EXPECT_LT(glm::distance(interface.NowResolution, each.interface), 0.01f);
    EXPECT_NEAR(interface.EnlargeMultiple, each.multiple, 1e-5);
    EXPECT_LT(glm::distance(screen.NowResolution, each.screen), 0.01f);
    EXPECT_NEAR(screen.EnlargeMultiple, each.screenMultiple, 1e-5);
    EXPECT_EQ(interface.IsEnlargeWidth, each.pixels.x / each.pixels.y >= 1.775f);
  }
}

// --- Widgets.

TEST_F(ScreenTest, SetParamReachesAnOpenScreenAndCallsBack) {
  declare("Panel_Test", kPanel);
  const Ref<TestScreen> screen = show("Panel_Test");
  std::vector<std::string> heard;
  *BaseWidget::OnChangeStatus +=
      ([&](const std::string& id, const std::string& status) { heard.push_back(id + " shows '" + status + "'"); });
  manager().SetParam("Panel_Test", 1, [&](const std::string& id) { heard.push_back(id); });
  manager().SetParam("Panel_Test", 2);
  manager().SetParam("Nobody", 3, [&](const std::string& id) { heard.push_back(id); });
  screen->SetUIStatus("Honor");
  manager().Close(screen);
  EXPECT_THAT(heard, ElementsAre("Panel_Test", "Panel_Test shows 'Honor'", "Panel_Test shows ''"));
  EXPECT_EQ(screen->params, (std::vector<Value>{1, 2}));
  EXPECT_TRUE(screen->args.empty());
}

class Panel_Single : public KvLib::BaseWidgetSingleton<Panel_Single> {};
const MemberTable<Panel_Single, BaseWidget> kPanel_Single = {};

TEST_F(ScreenTest, SingletonScreenIsFoundByItsClass) {
  declare("Panel_Single", kPanel);
  screens["Panel_Single"] = R"({"components": [{"type": "Panel_Single"}]})";
  EXPECT_FALSE(Panel_Single::Instance());
  const Ref<Panel_Single> screen = manager().Show<Panel_Single>("Panel_Single");
  EXPECT_EQ(Panel_Single::Instance(), screen);
  manager().Close(screen);
  EXPECT_FALSE(Panel_Single::Instance());
}

// --- Dialogs and the wait mask.

TEST_F(ScreenTest, OpenMessageBoxReceivesTheNextMessage) {
  declare("Dialog_MessageUI", kDialog);
  using Param = HotScript::UI::Param::Dialog_MessageUIParam;
  bool answered = false;
  manager().Alert("标题", "一");
  hooks().confirm({.title = "", .content = "二", .onAnswer = [&](bool yes) { answered = yes; }});
  const Ref<TestScreen> box = manager().Get<TestScreen>("Dialog_MessageUI");
  EXPECT_EQ(box->args[0].as<std::shared_ptr<Param>>()->Context, "一");
  ASSERT_EQ(box->params.size(), 1u);
  const auto second = box->params[0].as<std::shared_ptr<Param>>();
  EXPECT_EQ(second->Context, "二");
  EXPECT_EQ(second->DialogType, Param::DialogTypeEnum::Confirm);
  EXPECT_EQ(second->ContentTextAnchor, Alignment::MiddleCenter);
  second->OnClickConfirm(true);
  EXPECT_TRUE(answered);
}

TEST_F(ScreenTest, CombatPowerScreenReopensOnEachChange) {
  declare("Dialog_CombatPowerChange", kPanel);
  manager().ShowCombatPowerChange(1, 500, 500);
  EXPECT_FALSE(manager().IsShow("Dialog_CombatPowerChange"));
  manager().ShowCombatPowerChange(1, 500, 620);
  const Ref<KvLib::BaseWidget> first = manager().Get("Dialog_CombatPowerChange");
  manager().ShowCombatPowerChange(1, 620, 700);
  EXPECT_NE(manager().Get("Dialog_CombatPowerChange"), first);
}

TEST_F(ScreenTest, WaitMaskCountsRequestsAndDarkensAfterASecond) {
  const Ref<WaitMaskScript> mask = manager().GetUIRootScript()->WaitMask;
  manager().SetWaitMaskActive(true, "请稍候");
  frames(5);
  manager().SetWaitMaskActive(true);
  EXPECT_FALSE(mask->Image_Black->active());
  frames(7);
  EXPECT_TRUE(mask->Image_Black->active());
  EXPECT_EQ(mask->Text_Info->text, "请稍候");
  EXPECT_TRUE(mask->Image_Black->child("Loading_small")->component<Animation>()->isPlaying());
  manager().SetWaitMaskActive(false);
  EXPECT_TRUE(mask->IsShow());
  manager().SetWaitMaskActive(false);
  EXPECT_FALSE(mask->IsShow());

  manager().SetWaitMaskActive(false);
  EXPECT_TRUE(log.take("等待蒙蔽状态错误,某些地方多调用关闭了"));
  manager().SetWaitMaskActive(true);
  EXPECT_FALSE(mask->IsShow());  // the mask was hidden once too often, so it must be shown twice
  manager().SetWaitMaskActive(true);
  EXPECT_TRUE(mask->IsShow());
}

TEST_F(ScreenTest, TimeOutFollowsTheGameClock) {
  int calls = 0;
  manager().SetTimeOut(2, [&] { ++calls; });
  World::current().clock.setTimeScale(0);
  frames(30);
  EXPECT_EQ(calls, 0);
  World::current().clock.setTimeScale(1);
  frames(30);
  EXPECT_EQ(calls, 1);
}

// --- Screens in packed files.

class PackedScreenTest : public AssetTest {
protected:
  PackedScreenTest() {
    service<Resources>().add(std::make_unique<FolderSource>("content/resources"));
    KvLib::UIManager::Instance().Init();
    UIIDAttributeManager::Instance().Fill({{"Dialog_Late", kLateDialog}, {"Missing", kLateDialog}});
  }
};

// Services are destroyed in reverse order of creation. So a service that was created before the interface may still
// call the interface when that is gone.
struct OldService {
  ~OldService() { hooks().setWaitMaskActive(false); }
};

TEST_F(WorldTest, WaitMaskCallDuringShutdownIsIgnored) {
  service<OldService>();
  service<Resources>().add(std::make_unique<FolderSource>("content/resources"));
  KvLib::UIManager::Instance().Init();
  restart();
}

TEST_F(PackedScreenTest, AsynchronousScreenLoadsUnderTheWaitMask) {
  packTemplate("gameui", "Dialog_Late", R"({"components": [{"type": "TestScreen"}]})");
  packTemplate("sceneprefab", "Loading_small", R"({"name": "Loading_small", "components": [{"type": "Animation"}]})");
  KvLib::UIManager& manager = KvLib::UIManager::Instance();
  const Ref<WaitMaskScript> mask = manager.GetUIRootScript()->WaitMask;
  manager.Show("Missing");
  manager.Show("Dialog_Late");
  EXPECT_TRUE(mask->IsShow());
  framesUntil([&] { return manager.IsShow("Dialog_Late") && !mask->IsShow(); });
  EXPECT_TRUE(log.take("Load UI Missing failed."));
  log.clear();

  framesUntil([&] { return mask->Image_Black->child("Loading_small") != nullptr; });
  AssetItemManager_ScenePrefab::Instance().RemoveAssetItem("Loading_small");
  frames();
  EXPECT_FALSE(mask->Image_Black->child("Loading_small"));
  manager.SetWaitMaskActive(true);  // loads the animation again
  framesUntil([&] { return mask->Image_Black->child("Loading_small") != nullptr; });
}

// --- Controllers.

class TestCtrl : public UICtrl<TestScreen>, public Singleton<TestCtrl> {
public:
  std::string TargetUIID() const override { return "Panel_Test"; }
  Ref<TestScreen> target() const { return targetWidget; }
  std::vector<std::string> heard;

protected:
  void addEvents() override { heard.push_back("add"); }
  void removeEvents() override { heard.push_back("remove"); }
};

TEST_F(ScreenTest, ControllerRefersToItsScreenOnlyWhileTheScreenIsOpen) {
  declare("Panel_Test", kPanel);
  std::vector<UICtrlClass> classes = {UICtrlClass::of<TestCtrl>(), UICtrlClass::of<TestCtrl>()};
  UICtrlManager::Instance().Init(classes);
  EXPECT_TRUE(log.take("UICtrl子类有相同指向UIID!!"));

  const Ref<TestScreen> screen = show("Panel_Test");
  TestCtrl& ctrl = TestCtrl::Instance();
  EXPECT_EQ(ctrl.target(), screen);
  manager().Close("Panel_Test");
  EXPECT_FALSE(ctrl.target());
  EXPECT_THAT(ctrl.heard, ElementsAre("add", "remove"));

  const auto hot = std::make_shared<TestCtrl>();
  UICtrlManager::Instance().Fill({{"Panel_Test", hot}});
  show("Panel_Test");
  EXPECT_THAT(hot->heard, ElementsAre("add"));
  EXPECT_EQ(ctrl.heard.size(), 2u);
}

// --- Attributes of screens.

TEST_F(WorldTest, ScriptModuleCantChangeScreensOfTheClient) {
  UIIDAttributeManager& ids = UIIDAttributeManager::Instance();
  EXPECT_EQ(ids.GetUILayerType(UIID::Panle_MapGridEdit), MainViewLayer);
  constexpr bool kAtOnce = false, kMaskStays = false;
  ids.Fill({{UIID::Panel_BattleMainView, TestScreenOptions{.layer = TipLayer, .isAsync = true}},
      {"Dialog_TrainOver", UIIDAttribute(PopLayer, Dialog, "gems", kAtOnce, kMaskStays)}, {"Bare", std::nullopt}});
  EXPECT_TRUE(log.take("未找到Bare的UIIDAttribute"));
  EXPECT_FALSE(ids.IsHotUI(UIID::Panel_BattleMainView));
  EXPECT_EQ(ids.GetUILayerType(UIID::Panel_BattleMainView), MainViewLayer);
  EXPECT_TRUE(ids.IsHotUI("Dialog_TrainOver"));
  EXPECT_EQ(ids.GetShowTokenInfo("Dialog_TrainOver"), "gems");
  EXPECT_TRUE(ids.IsHotUI("Bare"));
  EXPECT_EQ(ids.GetUIStyleType("Bare"), Dialog);
  EXPECT_TRUE(log.take("Bare"));

  ids.Fill({{"Dialog_TrainOver", UIIDAttribute(PopLayer, Dialog, "food", kAtOnce, kMaskStays)}});  // after an update
  EXPECT_TRUE(ids.IsHotUI("Dialog_TrainOver"));
  EXPECT_EQ(ids.GetShowTokenInfo("Dialog_TrainOver"), "food");
  ids.Fill({});
  EXPECT_FALSE(ids.IsHotUI("Dialog_TrainOver"));
  EXPECT_EQ(ids.GetUILayerType("Dialog_TrainOver"), PopLayer);
}

}  // namespace
}  // namespace Ostra
