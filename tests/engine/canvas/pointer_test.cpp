#include "CanvasTest.h"
#include "app/Input.h"
#include "canvas/CanvasGroup.h"
#include "canvas/EventSystem.h"
#include "canvas/EventTrigger.h"
#include "canvas/Image.h"
#include "canvas/ScrollView.h"
#include "world/Global.h"

namespace Ostra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct EventLines {
  std::vector<std::string> lines;
};

// Records the events that it receives.
class PointerEventRecorder : public EventTrigger {
public:
  static std::vector<std::string> take() { return std::exchange(service<EventLines>().lines, {}); }
  void note(const std::string& what) const { service<EventLines>().lines.push_back(object().name + " " + what); }

  void OnPointerEnter(const PointerEvent&) override { note("enter"); }
  void OnPointerExit(const PointerEvent&) override { note("exit"); }
  void OnPointerDown(const PointerEvent&) override { note("down"); }
  void OnPointerUp(const PointerEvent& event) override { note(event.dragging ? "up after a drag" : "up"); }
  void OnPointerClick(const PointerEvent&) override { note("click"); }
  void OnBeginDrag(const PointerEvent&) override { note("begin drag"); }
  void OnDrag(const PointerEvent& event) override { note(fmt::format("drag {}", event.delta.x)); }
  void OnEndDrag(const PointerEvent&) override { note("end drag"); }
  void OnScroll(const PointerEvent& event) override { note(fmt::format("scroll {}", event.scroll.y)); }
};

class Pointers : public CanvasTest {
protected:
  Ref<Object> image(const char* name, Ref<Object> parent, vec2 position, vec2 size) {
    const Ref<Object> made = makeObject(name, parent);
    RectTransform& rect = RectTransform::of(*made);
    rect.setSizeDelta(size);
    rect.setAnchoredPosition(position);
    made->add<Image>();
    return made;
  }
  std::vector<std::string> under(vec2 pixel) {
    std::vector<std::string> names;
    for (const Ref<Graphic>& graphic : service<EventSystem>().under(pixel)) names.push_back(graphic->object().name);
    return names;
  }
  Finger finger;
};

TEST_F(Pointers, ClickRaisesAllPointerEventsOnEveryScreenSize) {
  for (const ivec2 screen : {ivec2(1136, 640), ivec2(2340, 1080), ivec2(1024, 1024)}) {
    SCOPED_TRACE(fmt::format("{} x {}", screen.x, screen.y));
    makeCanvas(screen.x, screen.y, screen.x > screen.y ? 1 : 0);
    const Ref<Object> panel = image("Panel", canvas, {300, 200}, {200, 100});
    image("Label", panel, {0, 0}, {50, 50});
    panel->add<PointerEventRecorder>();
    const float unit = canvas->component<Canvas>()->scaleFactor();
    const vec2 middle = vec2(screen) / 2.0f + vec2(300, 200) * unit;
    EXPECT_THAT(under(middle), ElementsAre("Label", "Panel"));
    EXPECT_THAT(under(middle + vec2(99, 49) * unit), ElementsAre("Panel"));
    EXPECT_THAT(under(middle + vec2(101, 0) * unit), IsEmpty());

    finger.click(middle);  // hits the label; the events go to the nearest ancestor that handles them
    EXPECT_THAT(PointerEventRecorder::take(),
        ElementsAre("Panel enter", "Panel down", "Panel up", "Panel click", "Panel exit"));
  }
}

TEST_F(Pointers, DragIsntAClickAndIsSentToTheObjectWhereItStarted) {
  makeCanvas();
  image("Knob", canvas, {0, 0}, {100, 100})->add<PointerEventRecorder>();
  image("Other", canvas, {200, 0}, {100, 100})->add<PointerEventRecorder>();
  finger.press("Knob");
  finger.moveBy({4, 0});  // a small movement doesn't start a drag
  finger.moveBy({196, 0});
  finger.moveBy({-200, 0});
  finger.release();
  EXPECT_THAT(PointerEventRecorder::take(),
      ElementsAre("Knob enter", "Knob down", "Knob exit", "Other enter", "Knob begin drag", "Knob drag 196",
          "Other exit", "Knob enter", "Knob drag -200", "Knob up after a drag", "Knob end drag", "Knob exit"));
}

TEST_F(Pointers, FingersAreIndependentAndALostFingerDoesntClick) {
  makeCanvas();
  image("A", canvas, {-100, 0}, {100, 100})->add<PointerEventRecorder>();
  image("B", canvas, {100, 0}, {100, 100})->add<PointerEventRecorder>();
  Finger other(1);
  finger.press("A");
  other.press("B");
  finger.release();
  EXPECT_THAT(
      PointerEventRecorder::take(), ElementsAre("A enter", "A down", "B enter", "B down", "A up", "A click", "A exit"));
  service<Input>().touches.clear();
  frames();
  EXPECT_THAT(PointerEventRecorder::take(), ElementsAre("B up", "B exit"));
}

TEST_F(Pointers, HandlersGetThePositionOfTheirOwnFinger) {
  class Marker : public Component, public DragHandler {
  public:
    void OnDrag(const PointerEvent&) override { place = service<Input>().pointer(); }
    vec2 place{0};
  };
  makeCanvas();
  const Ref<Marker> marker = image("Map", canvas, {0, 0}, {400, 400})->add<Marker>();
  Finger resting(0), drawing(1);
  resting.press({500, 300});
  drawing.press({600, 300});
  drawing.moveTo({650, 350});
  EXPECT_EQ(marker->place, vec2(650, 350));
  EXPECT_EQ(service<Input>().pointer(), vec2(500, 300)) << "between events, the first finger counts";
}

TEST_F(Pointers, CoveredMaskedDisabledOrDistantGraphicsDontReceiveClicks) {
  makeCanvas();
  const Ref<Object> back = image("Back", canvas, {0, 0}, {400, 400});
  const Ref<Object> front = image("Front", canvas, {0, 0}, {100, 100});
  back->add<PointerEventRecorder>();
  const Ref<PointerEventRecorder> listener = front->add<PointerEventRecorder>();
  const auto reached = [&] {
    finger.click("Front");
    const std::vector<std::string> heard = PointerEventRecorder::take();
    return heard.empty() ? "nobody" : heard.front().substr(0, heard.front().find(' '));
  };
  EXPECT_EQ(reached(), "Front");
  const Ref<Image> picture = front->component<Image>();
  picture->color.a = 0;
  EXPECT_EQ(reached(), "Front");  // invisible graphics still receive clicks
  picture->raycastTarget = false;
  EXPECT_EQ(reached(), "Back");
  picture->raycastTarget = true;
  listener->setEnabled(false);
  EXPECT_EQ(reached(), "nobody");  // "Front" handles no events, but still covers "Back"
  listener->setEnabled(true);

  const Ref<CanvasGroup> group = front->add<CanvasGroup>();
  group->blocksRaycasts = false;
  EXPECT_EQ(reached(), "Back");
  group->blocksRaycasts = true;

  const Ref<Object> window = image("Window", canvas, {300, 0}, {100, 400});
  window->add<Mask>();
  front->setParent(window);
  EXPECT_EQ(reached(), "Back");  // the front graphic is outside of its parent's mask
  front->setParent(canvas);
  EXPECT_EQ(reached(), "Front");

  // A canvas with a higher order lies in front, wherever it is in the tree.
  const Ref<Canvas> raised = back->add<Canvas>();
  raised->overrideSorting = true;
  raised->sortingOrder = 5;
  EXPECT_EQ(reached(), "Back");
  RectTransform::of(*front).setAnchoredPosition({0, 10'000});
  EXPECT_EQ(reached(), "nobody");  // nothing outside the screen receives clicks
  front->setActive(false);
  EXPECT_THROW(finger.click("Front"), Error);
}

TEST_F(Pointers, HitTestUsesTheCurrentScaleAndRotation) {
  makeCanvas();
  const Ref<Object> button = image("Button", canvas, {0, 0}, {100, 100});
  button->transform.setLocalScale(vec3(0.5f));
  const vec2 edge = Finger::middleOf("Button") + vec2(40, 0);
  EXPECT_THAT(under(edge), IsEmpty());
  button->transform.setLocalScale(vec3(1));
  EXPECT_THAT(under(edge), ElementsAre("Button"));
  button->transform.setLocalAngles({0, 0, 45});
  EXPECT_THAT(under(edge + vec2(25, 0)), ElementsAre("Button"));  // the rotated corner is here
}

TEST_F(Pointers, MouseHoversScrollsAndHasThreeButtons) {
  makeCanvas();
  image("Panel", canvas, {0, 0}, {100, 100})->add<PointerEventRecorder>();
  Input& input = service<Input>();
  const auto frame = [&] {
    frames();
    input.endFrame();
  };
  input.mouse = {568, 320};
  frame();
  EXPECT_THAT(PointerEventRecorder::take(), IsEmpty());  // no events before the mouse is used
  input.mouseDelta = {1, 0};
  frame();
  input.scroll = {0, -2};
  frame();
  input.mousePressed[1] = input.mouseReleased[1] = true;
  frame();
  input.mouse = {0, 0};
  frame();
  EXPECT_THAT(PointerEventRecorder::take(),
      ElementsAre("Panel enter", "Panel scroll -2", "Panel down", "Panel up", "Panel click", "Panel exit"));
}

TEST_F(Pointers, MouseButtonReleasedDuringATouchDoesntStayPressed) {
  makeCanvas();
  image("Panel", canvas, {0, 0}, {100, 100})->add<PointerEventRecorder>();
  Input& input = service<Input>();
  input.mouse = {568, 320};
  input.mouseHeld[0] = input.mousePressed[0] = true;
  frames();
  input.endFrame();
  input.mouseHeld[0] = false;
  input.mouseReleased[0] = true;
  finger.click(vec2(5, 5));  // the mouse button is released in the frame in which the finger touches the screen
  frames();
  EXPECT_THAT(PointerEventRecorder::take(), ElementsAre("Panel enter", "Panel down", "Panel up"));
}

TEST_F(Pointers, FailingHandlerIsLoggedAndDestroyedObjectEndsTheGesture) {
  class Failing : public Component, public PointerDownHandler, public PointerUpHandler {
  public:
    void OnPointerDown(const PointerEvent&) override { throw Error("no luck"); }
    void OnPointerUp(const PointerEvent&) override { destroyNow(object()); }
  };
  makeCanvas();
  const Ref<Object> panel = image("Panel", canvas, {0, 0}, {100, 100});
  panel->add<Failing>();
  panel->add<PointerEventRecorder>();
  finger.click("Panel");
  EXPECT_THAT(PointerEventRecorder::take(), ElementsAre("Panel enter", "Panel down"));
  EXPECT_TRUE(log.take("Failing): no luck"));
}

}  // namespace
}  // namespace Ostra
