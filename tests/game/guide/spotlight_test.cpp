#include "guide/Panel_SpotlightScript.h"

#include "app/Window.h"
#include "drawing/Texture.h"
#include "guide/GotoItem.h"
#include "guide/GuideTimingScript.h"
#include "guide/HollowOut.h"
#include "guide/Panel_MajiaPlayerGuideScript.h"
#include "hotscript/ScreenParams.h"
#include "module/ModuleTest.h"
#include "ui/IconSets.h"
#include "ui/UICtrl.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

class GuideWidgetsTest : public ContentModuleTest {
protected:
  GuideWidgetsTest() {
    haveIconSets(dataFolder(), {"ReviewRes"});
    UICtrlManager::Instance().Init();
  }
};

TEST_F(GuideWidgetsTest, SpotlightPassesTheTapOnAndCloses) {
  const Ref<Object> screen = make(R"({"name": "City", "Canvas": {}, "anchor": "Fill", "children": [
      {"name": "Button", "anchor": "LowerRight", "at": [-20, 30], "size": [120, 50], "Image": {}, "GameButton": {}}]})");
  const Ref<Object> button = screen->child("Button");
  int clicks = 0;
  button->component<GameButton>()->onEnableClick += [&] { ++clicks; };
  const struct {
    const char* name;
    vec2 beside;  // offset from the middle of the button
    int clicks;
  } kTaps[] = {{"beside the button", {-300, 200}, 0}, {"on the button", {0, 0}, 1}};
  for (const auto& tap : kTaps) {
    SCOPED_TRACE(tap.name);
    Panel_SpotlightScript::Show({.GameTrans = button, .BlackBK = 5});
    frames(30, 0.1);
    const auto spotlight = manager().Get<Panel_SpotlightScript>("Panel_Spotlight");
    ASSERT_TRUE(spotlight);
    EXPECT_EQ(spotlight->ImageCanvas->alpha, 0.6f);
    EXPECT_EQ(Finger::middleOf(spotlight->HollowOut->Rect_HollowOut->object()), Finger::middleOf(*button));
    Finger().click(Finger::middleOf(*button) + tap.beside);
    frames(10, 0.1);
    EXPECT_FALSE(manager().IsShow("Panel_Spotlight"));
    EXPECT_EQ(clicks, tap.clicks);
  }
  Panel_SpotlightScript::Show({});
  frames(30, 0.1);
  EXPECT_FALSE(manager().IsShow("Panel_Spotlight"));
}

TEST_F(GuideWidgetsTest, PointingHandIsShownAtItsPositionUntilATap) {
  manager().Show("Panel_MajiaPlayerGuide", 160, -145);
  frames(30, 0.1);
  const auto screen = manager().Get<Panel_MajiaPlayerGuideScript>("Panel_MajiaPlayerGuide");
  ASSERT_TRUE(screen);
  const vec2 hand = Finger::middleOf(*screen->ShowGuideHandObj);
  EXPECT_EQ(hand - Finger::middleOf(screen->object()), vec2(160, -145));
  Finger().click(hand);
  frames(10, 0.1);
  EXPECT_FALSE(manager().IsShow("Panel_MajiaPlayerGuide"));
}

TEST_F(GuideWidgetsTest, MaskStaysTransparentOverItsTarget) {
  const Ref<Object> screen = make(R"({"name": "City", "Canvas": {}, "anchor": "Fill", "children": [
      {"name": "Mask", "anchor": "Fill", "HollowOutMask": {"color": [1, 1, 1, 1]}}]})");
  screen->child("Mask")->component<HollowOutMask>()->SetTarget(vec3(-50, -50, 0), vec3(50, 50, 0));
  frames(3);
  const auto picture = Window("Ostra", 1136, 640, Window::Kind::Offscreen).picture();
  EXPECT_EQ(picture->pixel(400, 320), Color(1, 1, 1, 1));
  EXPECT_NE(picture->pixel(568, 320), Color(1, 1, 1, 1));
}

TEST_F(GuideWidgetsTest, IdlePlayerIsRemindedUntilAKeyPress) {
  const Ref<GuideTimingScript> idle = makeObject("Idle")->add<GuideTimingScript>();
  int reminders = 0, presses = 0;
  idle->OnGuidePlay += [&] { ++reminders; };
  idle->OnAnyKeyDown += [&] { ++presses; };
  const auto wait = [](int seconds) { return 10 * seconds; };
  frames(wait(9), 0.1);
  EXPECT_EQ(reminders, 0);
  frames(wait(2), 0.1);
  EXPECT_EQ(reminders, 1);
  frames(wait(10), 0.1);
  EXPECT_EQ(reminders, 3);
  press(Key::Return);
  EXPECT_EQ(presses, 1);
  frames(wait(9), 0.1);
  EXPECT_EQ(reminders, 3);
  frames(wait(2), 0.1);
  EXPECT_EQ(reminders, 4);
  // After a scene change, OnGuidePlay isn't raised again until the next key press.
  KvLib::UIManager::Instance().OnPlaySwitchSceneAnimEnd();
  frames(wait(20), 0.1);
  EXPECT_EQ(reminders, 4);
}

TEST_F(GuideWidgetsTest, ScreenParametersAreWrittenAndRead) {
  using HotScript::UI::Param::Panel_FeatParam;
  const std::string written = GotoItemHelper::ParamToString(std::make_shared<Panel_FeatParam>(Panel_FeatParam{3}));
  const Value read = GotoItemHelper::StringToParam("Panel_Spotlight", written);
  EXPECT_EQ(read.as<std::shared_ptr<Panel_FeatParam>>()->Page, 3);
  const Value page =
      GotoItemHelper::StringToParam("Panel_Shop", "HotScript.GameModule.Shop.UI.Panel_Shop.Panel_ShopParam#{'Page':2}");
  EXPECT_EQ(page.held<HotObject>().get("Page").as<int32_t>(), 2);
  for (const char* wrong : {"Panel_FeatParam", "A#{}#{}", "GameLoop#{}", "NobodyParam#{}", "Panel_FeatParam#{"})
    EXPECT_FALSE(GotoItemHelper::StringToParam("Panel_Spotlight", wrong)) << wrong;
  for (const char* said :
      {"参数格式错误:Panel_FeatParam", "参数格式错误:A#{}#{}", "GameLoop", "NobodyParam", "Panel_FeatParam"})
    EXPECT_TRUE(log.take(said)) << said;
}

TEST_F(GuideWidgetsTest, ObjectsAreFoundByPathAndIndex) {
  const Ref<Object> root = make(R"({"name": "Root", "children": [{"name": "List", "children": [
      {"name": "Row", "children": [{"name": "Take"}]}, {"name": "Row", "active": false, "children": [{"name": "Take"}]}]}]})");
  const Ref<Object> list = root->child("List");
  const struct {
    const char* path;
    Ref<Object> found;
  } kCases[] = {{"Root;0", root}, {"Root/List/Take;0", list->child(0)->child("Take")},
      {"Root/List/Take;1", list->child(1)->child("Take")}, {"Root/Take;7", list->child(1)->child("Take")},
      {"Root/Take;", nullptr}, {"Root/Take", nullptr}, {"Root/Nobody;0", nullptr}};
  for (const auto& [path, found] : kCases)
    EXPECT_EQ(FindGameObjectHelper::FindGameObject(FindGameObjectParam(path)), found) << path;
  EXPECT_TRUE(log.take("未找到游戏物体:Nobody"));
}

}  // namespace Ostra
