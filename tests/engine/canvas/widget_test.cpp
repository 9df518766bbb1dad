#include "CanvasTest.h"
#include "app/Input.h"
#include "app/OperatingSystem.h"
#include "canvas/Button.h"
#include "canvas/EventTrigger.h"
#include "canvas/Image.h"
#include "canvas/InputField.h"
#include "canvas/ScrollView.h"
#include "canvas/Toggle.h"
#include "world/Files.h"
#include "world/Global.h"

namespace Ostra {

// Records the calls of its methods. Templates bind events to them.
class Notebook : public Component {
public:
  std::vector<std::string> lines;
  void Write(std::string line) { lines.push_back(std::move(line)); }
  void WriteTwo(std::string line, int32_t number) { lines.push_back(fmt::format("{} {}", line, number)); }
  void WriteNumber(float number) { lines.push_back(numberText(number)); }
  void WriteState(bool on) { lines.push_back(on ? "on" : "off"); }
  void Ring() { lines.push_back("ring"); }
};
const MemberTable<Notebook> kNotebook =
    Members<&Notebook::Write, &Notebook::WriteTwo, &Notebook::WriteNumber, &Notebook::WriteState, &Notebook::Ring>{};

class GreetingScript : public Component {
public:
  std::vector<bool> closed;
  void Close(bool byPlayer) { closed.push_back(byPlayer); }
};
const MemberTable<GreetingScript> kGreetingScript = Members<&GreetingScript::Close>{};

namespace {

using testing::ElementsAre;

class Widgets : public CanvasTest {
protected:
  Finger finger;
};

TEST_F(Widgets, TemplateBindsEventsToMethodsWithArguments) {
  const Ref<Object> panel = put(R"({"name": "Panel", "components": [{"type": "Notebook"}], "children": [
      {"name": "Button", "components": [{"type": "RectTransform"}, {"type": "Image"}, {"type": "Button", "onClick": [
          {"target": ".", "method": "Write", "arguments": ["opened"]},
          {"target": ".", "method": "WriteTwo", "arguments": ["page", 3]},
          {"target": ".", "method": "Missing"}]}]},
      {"name": "Toggle", "components": [
          {"type": "RectTransform", "anchoredPosition": [200, 0]}, {"type": "Image"},
          {"type": "Toggle", "onValueChanged": [{"target": ".", "method": "WriteState"}, {"target": ".", "method": "Ring"}]},
          {"type": "EventTrigger", "entries": [{"event": "Down", "callback": [{"target": ".", "method": "Ring"}]}]}]}]})");
  finger.click("Panel/Button");
  EXPECT_TRUE(log.take("Canvas/Panel has no method 'Missing'"));
  finger.click("Panel/Toggle");
  EXPECT_THAT(panel->component<Notebook>()->lines, ElementsAre("opened", "page 3", "ring", "on", "ring"));
}

TEST_F(Widgets, CopyKeepsTemplateBindingsButNoCodeListeners) {
  const Ref<Object> panel = put(R"({"name": "Panel", "components": [{"type": "Notebook"}], "children": [
      {"name": "Button", "components": [{"type": "RectTransform"}, {"type": "Image"},
          {"type": "Button", "onClick": [{"target": ".", "method": "Ring"}]}]}]})");
  int heard = 0;
  panel->child("Button")->component<Button>()->onClick += [&] { ++heard; };
  const Ref<Object> copy = instantiate(*panel->child("Button"), canvas);
  copy->name = "Copy";
  finger.click("Copy");
  EXPECT_THAT(panel->component<Notebook>()->lines, ElementsAre("ring"));
  EXPECT_EQ(heard, 0);
}

TEST_F(Widgets, ExactlyOneToggleOfAGroupIsOn) {
  const Ref<Object> tabs = put(R"({"name": "Tabs", "components": [{"type": "ToggleGroup"}], "children": [
      {"name": "A", "components": [{"type": "RectTransform"}, {"type": "Image"},
          {"type": "Toggle", "isOn": true, "group": ".", "graphic": "A/Mark"}],
       "children": [{"name": "Mark", "components": [{"type": "RectTransform"}, {"type": "Image"}]}]},
      {"name": "B", "components": [{"type": "RectTransform", "anchoredPosition": [200, 0]}, {"type": "Image"},
          {"type": "Toggle", "group": ".", "graphic": "B/Mark"}],
       "children": [{"name": "Mark", "components": [{"type": "RectTransform"}, {"type": "Image"}]}]}]})");
  const Ref<Toggle> a = tabs->child("A")->component<Toggle>(), b = tabs->child("B")->component<Toggle>();
  EXPECT_TRUE(a->graphic->enabled());
  EXPECT_FALSE(b->graphic->enabled());
  finger.click("Tabs/B");
  EXPECT_FALSE(a->isOn());
  EXPECT_TRUE(b->isOn());
  finger.click("Tabs/B");  // the active toggle can't be switched off
  EXPECT_TRUE(b->isOn());
  EXPECT_FALSE(a->graphic->enabled());
}

TEST_F(Widgets, SlidersAndScrollbarsFollowTheFinger) {
  const Ref<Object> panel = put(R"({"name": "Panel", "components": [{"type": "Notebook"}], "children": [
      {"name": "Slider", "components": [{"type": "RectTransform", "sizeDelta": [200, 20]}, {"type": "Image"},
          {"type": "Slider", "maxValue": 10, "wholeNumbers": true, "handleRect": "Slider/Handle", "fillRect": "Slider/Fill",
           "onValueChanged": [{"target": ".", "method": "WriteNumber"}]}],
       "children": [
          {"name": "Fill", "components": [{"type": "RectTransform", "sizeDelta": [0, 0], "anchorMin": [0, 0], "anchorMax": [1, 1]}]},
          {"name": "Handle", "components": [{"type": "RectTransform", "sizeDelta": [20, 20]}, {"type": "Image"}]}]},
      {"name": "Bar", "components": [{"type": "RectTransform", "sizeDelta": [20, 200], "anchoredPosition": [200, 0]},
          {"type": "Image"}, {"type": "ScrollBar", "direction": "BottomToTop", "handleRect": "Bar/Handle", "size": 0.5}],
       "children": [{"name": "Handle", "components": [
          {"type": "RectTransform", "sizeDelta": [0, 0], "anchorMin": [0, 0], "anchorMax": [1, 1]}, {"type": "Image"}]}]}]})");
  const Ref<Slider> slider = panel->child("Slider")->component<Slider>();
  finger.click(Finger::middleOf("Slider") + vec2(42, 0));
  EXPECT_EQ(slider->value(), 7);
  EXPECT_NEAR(slider->fillRect->size().x, 140, 1e-3f);
  finger.drag("Slider/Handle", {-500, 0});
  EXPECT_EQ(slider->value(), 0);
  EXPECT_EQ(panel->component<Notebook>()->lines.front(), "7");
  EXPECT_EQ(panel->component<Notebook>()->lines.back(), "0");

  const Ref<ScrollBar> bar = panel->child("Bar")->component<ScrollBar>();
  finger.drag("Bar/Handle", {0, 50});
  EXPECT_NEAR(bar->value(), 0.5f, 1e-3f);
  std::vector<float> heard;
  const Subscription listening = bar->onValueChanged.add([&](float value) { heard.push_back(value); });
  bar->setValue(1.1f);  // like a list that is dragged past its end: the handle stops at the end, the value doesn't
  bar->setValue(1.1f);
  EXPECT_THAT(heard, ElementsAre(1.1f));
  EXPECT_NEAR(bar->handleRect->anchorMax().y, 1, 1e-5f);
  bar->hidesWhenFull = true;
  for (const float size : {1.0f, 0.4f}) {
    bar->setSize(size);
    EXPECT_EQ(bar->object().active(), size < 1);
  }
}

TEST_F(Widgets, SelectedInputFieldReceivesText) {
  const Ref<Object> form = put(R"({"name": "Form", "components": [{"type": "Notebook"}], "children": [
      {"name": "Field", "components": [{"type": "RectTransform", "sizeDelta": [200, 40]}, {"type": "Image"},
          {"type": "InputField", "textComponent": "Field/Text", "placeholder": "Field/Hint", "characterLimit": 4,
           "onEndEdit": [{"target": ".", "method": "Write"}]}],
       "children": [
          {"name": "Text", "components": [{"type": "RectTransform", "sizeDelta": [180, 40]}, {"type": "Text"}]},
          {"name": "Hint", "components": [{"type": "RectTransform"}, {"type": "Text", "text": "名字"}]}]}]})");
  const Ref<InputField> field = form->child("Field")->component<InputField>();
  type("ignored");
  EXPECT_EQ(field->text(), "");
  EXPECT_TRUE(field->placeholder->enabled());
  finger.click("Form/Field");
  type("城主ab");
  type("c");  // exceeds the character limit
  EXPECT_EQ(field->text(), "城主ab");
  EXPECT_FALSE(field->placeholder->enabled());
  service<Input>().pressed = {Key::Home};
  type("");
  service<Input>().pressed = {Key::Delete};
  type("");
  EXPECT_EQ(field->text(), "主ab");  // Delete removes a whole character
  type("😀大");                      // the font has no emoji
  EXPECT_EQ(field->textComponent->text, "大主ab");
  service<Input>().composing = "ni hao";  // text that an input method is still composing
  type("");
  EXPECT_EQ(field->textComponent->text, "大ni hao主ab");
  EXPECT_EQ(field->text(), "大主ab");
  const Rect place = service<Input>().writing;
  EXPECT_TRUE(place.contains(Finger::middleOf("Form/Field")));
  EXPECT_NEAR(place.width, 200, 0.1f);
  service<Input>().composing.clear();
  type("");
  EXPECT_EQ(field->textComponent->text, "大主ab");
  finger.click(vec2(5, 5));
  EXPECT_FALSE(field->isSelected());
  EXPECT_THAT(form->component<Notebook>()->lines, ElementsAre("大主ab"));
}

TEST_F(Widgets, LongTextScrollsWithTheCursor) {
  const Ref<Object> object = put(R"({"name": "Field", "components": [
      {"type": "RectTransform", "sizeDelta": [100, 20]}, {"type": "Text", "fontSize": 20}, {"type": "InputField", "textComponent": "."}]})");
  const Ref<InputField> field = object->component<InputField>();
  field->setText("一二三四五六七八");
  EXPECT_EQ(field->textComponent->text, "一二三四五");
  finger.click("Field");
  service<Input>().pressed = {Key::End};
  type("");
  EXPECT_EQ(field->textComponent->text, "四五六七八");
  service<Input>().pressed = {Key::Backspace, Key::Backspace};  // two presses in one frame
  type("");
  EXPECT_EQ(field->textComponent->text, "二三四五六") << "the free place is used";
  type("七八");
  service<Input>().pressed = {Key::Home};
  type("");
  EXPECT_EQ(field->textComponent->text, "一二三四五");
}

TEST_F(Widgets, TextIsSelectedCopiedAndPastedAndTabSelectsTheNextField) {
  const Ref<Object> form = put(R"({"name": "Form", "size": [400, 100], "Notebook": {}, "children": [
      {"name": "Name", "at": [0, 30], "size": [200, 20], "Image": {}, "InputField": {"textComponent": "Name/Text"},
       "children": [{"name": "Text", "anchor": "Fill", "Text": {"fontSize": 20}}]},
      {"name": "Word", "at": [0, -30], "size": [200, 20], "Image": {},
       "InputField": {"textComponent": "Word/Text", "hidden": true, "onSubmit": [{"target": ".", "method": "Write"}]},
       "children": [{"name": "Text", "anchor": "Fill", "Text": {"fontSize": 20}}]}]})");
  const Ref<InputField> name = form->child("Name")->component<InputField>(),
                        word = form->child("Word")->component<InputField>();
  const auto press = [&](std::multiset<Key> pressed, std::set<Key> held = {}) {
    service<Input>().pressed = std::move(pressed);
    service<Input>().held = std::move(held);
    type("");
    service<Input>().held.clear();
  };
  name->setText("一二三四");
  finger.click(Finger::middleOf(*form->child("Name")) - vec2(58, 0));  // behind the second character
  type("，");
  EXPECT_EQ(name->text(), "一二，三四");
  press({Key::End}, {Key::LeftShift});
  press({keyOf('x')}, {Key::LeftControl});
  EXPECT_EQ(name->text(), "一二，");
  press({keyOf('v')}, {Key::LeftControl});
  press({keyOf('v')}, {Key::LeftControl});
  EXPECT_EQ(name->text(), "一二，三四三四");
  press({keyOf('a')}, {Key::LeftControl});
  type("五");
  EXPECT_EQ(name->text(), "五");

  press({Key::Tab});
  EXPECT_TRUE(word->isSelected());
  type("geheim");
  press({keyOf('a')}, {Key::LeftControl});
  press({keyOf('c')}, {Key::LeftControl});
  EXPECT_EQ(service<OperatingSystem>().clipboard(), "三四");  // a password can't be copied
  press({Key::Return});
  EXPECT_FALSE(word->isSelected());
  EXPECT_THAT(form->component<Notebook>()->lines, ElementsAre("geheim"));
}

// The template in src/engine/canvas/README.md.
TEST_F(Widgets, ReadmeExampleClosesWhenClicked) {
  const std::string book = readFile("src/engine/canvas/README.md").value();
  const size_t begin = book.find("```json") + 7;
  const Ref<Object> greeting = put(book.substr(begin, book.find("```", begin) - begin));
  finger.click("Greeting/Close");
  EXPECT_THAT(greeting->component<GreetingScript>()->closed, ElementsAre(true));
}

class ScrollViews : public Widgets {
protected:
  // A list of 200 x 200 with ten rows, each 50 high.
  void SetUp() override {
    const Ref<Object> list = put(R"({"name": "List", "components": [
        {"type": "RectTransform", "sizeDelta": [200, 200]}, {"type": "Image"}, {"type": "Mask"},
        {"type": "ScrollView", "content": "Content", "horizontal": false, "movementType": "Clamped", "inertia": false}],
        "children": [{"name": "Content", "components": [
            {"type": "RectTransform", "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "sizeDelta": [0, 0]},
            {"type": "VerticalLayout", "fitHeight": true}]}]})");
    view = list->component<ScrollView>();
    for (int i = 0; i < 10; ++i) {
      const Ref<Object> row = makeObject(fmt::format("Row{}", i), view->content->object());
      RectTransform::of(*row).setSizeDelta({200, 50});
      row->add<Image>();
      row->add<Button>()->onClick += [this, i] { clicked = i; };
    }
    listening = view->onValueChanged.add([this](vec2 position) { heard.push_back(position.y); });
    frames();
  }

  Ref<ScrollView> view;
  std::vector<float> heard;
  Subscription listening;
  int clicked = -1;
};

TEST_F(ScrollViews, PressingStopsAScrollingList) {
  view->inertia = true;
  view->velocity = {0, 300};
  frames(2, 0.02);
  const float before = view->content->anchoredPosition().y;
  EXPECT_GT(before, 5);
  finger.press("Row3");
  frames(5, 0.02);
  EXPECT_LE(view->content->anchoredPosition().y - before, 7);
  finger.release();
  EXPECT_EQ(clicked, -1);
  finger.click("Row3");
  EXPECT_EQ(clicked, 3);
}

TEST_F(ScrollViews, ContentFollowsTheFingerAndHiddenRowsArentClicked) {
  EXPECT_EQ(view->content->size().y, 500);
  EXPECT_EQ(view->normalizedPosition().y, 1);
  finger.click("Row1");
  EXPECT_EQ(clicked, 1);
  clicked = -1;
  finger.click("Row6");
  EXPECT_EQ(clicked, -1);

  heard.clear();
  finger.press("Row3");
  finger.moveBy({0, 20});  // the drag begins here
  finger.moveBy({0, 150});
  EXPECT_NEAR(view->content->anchoredPosition().y, 150, 0.01f);
  EXPECT_THAT(heard, ElementsAre(testing::FloatNear(0.5f, 1e-4f)));
  finger.moveBy({0, 500});
  finger.release();
  EXPECT_EQ(clicked, -1);
  EXPECT_NEAR(view->content->anchoredPosition().y, 300, 0.01f);
  finger.click("Row6");
  EXPECT_EQ(clicked, 6);
}

TEST_F(ScrollViews, ListenerThatMovesTheContentIsCalledOnce) {
  // The listener moves the content, like a list that reuses its rows.
  int calls = 0;
  const Subscription recycling = view->onValueChanged.add([&](vec2) {
    ++calls;
    view->content->setAnchoredPosition(view->content->anchoredPosition() - vec2(0, 50));
  });
  view->content->setAnchoredPosition({0, 80});
  frames();
  frames();
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(view->content->anchoredPosition().y, 30);
}

TEST_F(ScrollViews, ListOfScaleZeroCanBeScrolled) {
  view->transform().setLocalScale(vec3(0));
  view->setNormalizedPosition(Axis::Vertical, 0.5f);
  frames();
  view->transform().setLocalScale(vec3(1));
  EXPECT_NEAR(view->content->anchoredPosition().y, 150, 0.01f);
}

TEST_F(ScrollViews, ListenerMayDestroyTheList) {
  const Subscription closing = view->onValueChanged.add([&](vec2) { destroyNow(view->object()); });
  view->content->setAnchoredPosition({0, 80});
  frames(2);
  EXPECT_FALSE(view);
}

TEST_F(ScrollViews, ElasticListSpringsBackEvenWhilePaused) {
  view->movementType = ScrollView::MovementType::Elastic;
  World::current().clock.setTimeScale(0);
  finger.press("Row0");
  finger.moveBy({0, -20});
  finger.moveBy({0, -100});
  const float pulled = view->content->anchoredPosition().y;
  EXPECT_LT(pulled, -10);
  EXPECT_GT(pulled, -100);  // beyond the end of the list, the content moves less than the finger
  finger.release();
  for (int i = 0; i < 60; ++i) frames(1, 0.02);
  EXPECT_NEAR(view->content->anchoredPosition().y, 0, 0.01f);
}

TEST_F(ScrollViews, ScrollbarMovesTheContentUntilItIsRemoved) {
  const Ref<ScrollBar> bar = makeObject("Bar", canvas)->add<ScrollBar>();
  view->verticalScrollbar = bar;
  view->setNormalizedPosition(Axis::Vertical, 0.25f);
  frames();
  EXPECT_NEAR(bar->value(), 0.25f, 1e-5f);
  EXPECT_NEAR(bar->size(), 0.4f, 1e-5f);
  bar->setValue(1);
  frames();
  EXPECT_NEAR(view->content->anchoredPosition().y, 0, 0.01f);
  view->verticalScrollbar = nullptr;
  bar->setValue(0);
  frames();
  EXPECT_NEAR(view->content->anchoredPosition().y, 0, 0.01f);
}

}  // namespace
}  // namespace Ostra
