#include "app/Input.h"
#include "core/GameConfigManager.h"
#include "ui/EventTriggerListener.h"
#include "ui/ScreenTest.h"
#include "ui/UIRootScript.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {
namespace {

using testing::ElementsAre;

class TouchTest : public ScreenTest {
protected:
  TouchTest() {
    const auto note = [this](const char* what) { return [this, what] { heard.push_back(what); }; };
    surface->onDragBegin += note("drag begins");
    surface->onDragEnd += note("drag ends");
    surface->onGestureBegin += note("gesture begins");
    surface->onGestureEnd += note("gesture ends");
    surface->onGesture += [this] { ++gestures; };
    surface->onLongpress += [this] { ++holds; };
    surface->onDrag += [this](vec2 delta) { dragged += delta; };
    surface->onPress += [this](bool down) { heard.push_back(down ? "down" : "up"); };
  }

  Ref<TouchEvent> surface = TouchEvent::Instance();
  std::vector<std::string> heard;
  int gestures = 0, holds = 0;
  vec2 dragged{0};
};

TEST_F(TouchTest, SurfaceReportsPressesAndDrags) {
  Finger finger;
  finger.click(vec2(300, 300));
  EXPECT_THAT(heard, ElementsAre("down", "up"));
  heard.clear();
  finger.drag(vec2(300, 300), vec2(400, 350));
  EXPECT_THAT(heard, ElementsAre("down", "drag begins", "drag ends", "up"));
  EXPECT_GT(dragged.x, 50);

  heard.clear();
  surface->SetCouldClickBuild(false);
  finger.drag(vec2(300, 300), vec2(400, 350));
  EXPECT_THAT(heard, ElementsAre("drag begins", "drag ends"));
}

TEST_F(TouchTest, SecondFingerStartsAGesture) {
  Finger first(0), second(1);
  first.press(vec2(300, 300));
  second.press(vec2(500, 300));
  second.moveBy(vec2(60, 0));
  second.moveBy(vec2(60, 0));
  EXPECT_GT(gestures, 0);
  EXPECT_EQ(dragged, vec2(0));
  second.release();
  first.release();
  EXPECT_THAT(heard, ElementsAre("down", "gesture begins", "gesture ends", "up"));
}

TEST_F(TouchTest, LongPressRepeats) {
  Finger finger;
  finger.press(vec2(300, 300));
  holds = 0;
  frames(6, 0.051);
  EXPECT_EQ(holds, 3);  // 6 frames last 0.3 s, and a long press raises an event every 0.1 s
  finger.release();
  frames(5);
  EXPECT_EQ(holds, 3);
}

// The bubble above a building lies behind the object that receives touches for the scene. A press reaches both.
TEST_F(TouchTest, PressOnTheSceneAlsoReachesTheBubbleAboveABuilding) {
  const Ref<Object> canvas = makeObject("Bubbles", manager().GetUIRootScript()->object());
  canvas->layer = 5;
  canvas->add<Canvas>()->sortingOrder = -200;
  const auto addBelow = [&](const char* name) {
    const Ref<Object> parent = makeObject(name, canvas);
    parent->add<RectTransform>();
    const char* bubble = R"({"name": "Bubble", "layer": 5, "components": [{"type": "Image"}, {"type": "GameButton",
        "PlaySoundNameIndex": 0}]})";
    return instantiate(*Template::read("bubble", parseJson(bubble, "bubble")), parent)->component<GameButton>();
  };
  addBelow("Decoration")->onEnableClick += [this] { heard.push_back("decoration"); };
  const Ref<GameButton> bubble = addBelow("BuildPaoPao(1)");
  bubble->onEnableClick += [this] { heard.push_back("bubble"); };
  addBelow("Decoration")->onEnableClick += [this] { heard.push_back("decoration"); };
  frames(1, 1);  // buttons don't react right after the start
  Finger().click(vec2(568, 320));
  frames(10);
  EXPECT_THAT(heard, testing::UnorderedElementsAre("down", "up", "bubble"));

  const vec3 size = bubble->transform().localScale();
  Finger first(0), second(1);
  first.press(vec2(568, 320));
  frames(10);
  EXPECT_NE(bubble->transform().localScale(), size);
  second.press(vec2(300, 300));
  second.release();
  first.release();
  frames(10);
  EXPECT_EQ(bubble->transform().localScale(), size) << "after a gesture, the bubble is released, too";
}

// The wait mask only catches new touches. Here, another finger has pressed the button before.
TEST_F(TouchTest, ButtonIsntClickedWhileThePlayerMustWait) {
  const Ref<Object> canvas = makeObject("Offers", manager().GetUIRootScript()->object());
  canvas->layer = 5;
  canvas->add<Canvas>()->sortingOrder = 1;  // in front of the surface
  const char* const pay = R"({"name": "Pay", "layer": 5, "components": [{"type": "Image"}, {"type": "GameButton",
      "PlaySoundNameIndex": 0}]})";
  instantiate(*Template::read("pay", parseJson(pay, "pay")), canvas)->component<GameButton>()->onEnableClick +=
      [this] { heard.push_back("paid"); };
  frames(1, 1);  // buttons don't react right after the start
  Finger second(1);
  second.press(vec2(568, 320));
  manager().SetWaitMaskActive(true);
  second.release();
  EXPECT_THAT(heard, testing::IsEmpty());
  manager().SetWaitMaskActive(false);
  Finger().click(vec2(568, 320));
  EXPECT_THAT(heard, ElementsAre("paid"));
}

class Clicked : public Component {
public:
  std::vector<std::string>* heard = nullptr;
  void Note() { heard->push_back("bound"); }
};
const MemberTable<Clicked> kClicked = Members<&Clicked::Note>{};

TEST_F(CanvasTest, CodeListenersRunBeforeTemplateBindings) {
  const Ref<Object> box = put(R"({"name": "Box", "components": [{"type": "Image"}, {"type": "Clicked"},
      {"type": "EventTriggerListener", "entries": [{"event": "Click", "callback": [{"target": ".", "method": "Note"}]}]}
      ]})");
  const Ref<EventTriggerListener> listener = EventTriggerListener::Get(box);
  EXPECT_EQ(EventTriggerListener::Get(box), listener);
  std::vector<std::string> heard;
  box->component<Clicked>()->heard = &heard;
  listener->onPress = [&](Ref<Object> go, bool down) { heard.push_back(go->name + (down ? " down" : " up")); };
  listener->onClick = [&](Ref<Object>) { heard.push_back("click"); };
  vec2 way(0);
  listener->onDrag = [&](Ref<Object>, vec2 delta) { way += delta; };
  Finger finger;
  finger.click("Box");
  EXPECT_THAT(heard, ElementsAre("Box down", "Box up", "click", "bound"));
  finger.drag("Box", vec2(100, 0));
  EXPECT_GT(way.x, 50);
}

}  // namespace
}  // namespace Ostra
