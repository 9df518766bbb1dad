#include "app/Window.h"

#include <SDL.h>

#include <cctype>
#include <ranges>
#include <sstream>

#include "WorldTest.h"
#include "app/Input.h"
#include "canvas/Button.h"
#include "canvas/EventSystem.h"
#include "canvas/Image.h"
#include "canvas/InputField.h"
#include "objects/Camera.h"

namespace Ostra {
namespace {

class WindowTest : public WorldTest {
protected:
  static void mouse(uint32_t type, int x, int y) {
    SDL_Event event{};
    event.type = type;
    if (type == SDL_MOUSEMOTION) {
      event.motion.x = x;
      event.motion.y = y;
    } else {
      event.button.button = SDL_BUTTON_LEFT;
      event.button.x = x;
      event.button.y = y;
    }
    SDL_PushEvent(&event);
  }
  static void click(int x, int y) {
    mouse(SDL_MOUSEMOTION, x, y);
    mouse(SDL_MOUSEBUTTONDOWN, x, y);
    mouse(SDL_MOUSEBUTTONUP, x, y);
  }
  static void finger(uint32_t type, float x, float y) {
    SDL_Event event{};
    event.type = type;
    event.tfinger.fingerId = 77;
    event.tfinger.x = x;
    event.tfinger.y = y;
    SDL_PushEvent(&event);
  }
  static void key(uint32_t type, SDL_Keycode code) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym.sym = code;
    SDL_PushEvent(&event);
  }
  // Presses keys that are held together, such as "Left Shift+Tab", and releases them.
  static void press(const std::string& keys) {
    std::vector<SDL_Keycode> codes;
    std::istringstream names(keys);
    for (std::string name; std::getline(names, name, '+');) codes.push_back(SDL_GetKeyFromName(name.c_str()));
    for (const SDL_Keycode code : codes) key(SDL_KEYDOWN, code);
    for (const SDL_Keycode code : codes | std::views::reverse) key(SDL_KEYUP, code);
  }
  static void write(char letter) {
    const bool isCapital = letter >= 'A' && letter <= 'Z';
    if (isCapital) key(SDL_KEYDOWN, SDLK_LSHIFT);
    key(SDL_KEYDOWN, std::tolower(letter));
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    event.text.text[0] = letter;
    SDL_PushEvent(&event);
    key(SDL_KEYUP, std::tolower(letter));
    if (isCapital) key(SDL_KEYUP, SDLK_LSHIFT);
  }

  Window window{"test", 200, 100, Window::Kind::Offscreen};
};

TEST_F(WindowTest, WindowSetsTheScreenSize) {
  EXPECT_EQ(service<ScreenSize>().width, 200);
  EXPECT_EQ(service<ScreenSize>().height, 100);
}

TEST_F(WindowTest, KeyThatTheGameDoesntUseStillCountsAsAnyKey) {
  const Input& input = service<Input>();
  std::vector<std::pair<bool, bool>> seen;  // whether the key S is pressed, and whether any key or finger is
  World::current().at(Stage::Contacts) +=
      [&] { seen.emplace_back(input.pressed.contains(keyOf('s')), input.anyPressed()); };
  for (const SDL_Keycode code : {SDLK_s, SDLK_F5, SDLK_UNKNOWN}) {
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    event.key.keysym.sym = code;
    if (code != SDLK_UNKNOWN) SDL_PushEvent(&event);
    frames();
  }
  finger(SDL_FINGERDOWN, 0.5f, 0.5f);
  frames();
  EXPECT_THAT(seen, testing::ElementsAre(testing::Pair(true, true), testing::Pair(false, true),
                        testing::Pair(false, false), testing::Pair(false, true)));
}

TEST_F(WindowTest, KeyCombinationWithinALongFrameIsDetected) {
  const Input& input = service<Input>();
  std::vector<bool> seen;
  World::current().at(Stage::Contacts) +=
      [&] { seen.push_back(input.pressed.contains(keyOf('a')) && input.held.contains(Key::LeftControl)); };
  for (const auto& [type, code] :
      {std::pair{SDL_KEYDOWN, SDLK_RCTRL}, {SDL_KEYDOWN, SDLK_a}, {SDL_KEYUP, SDLK_a}, {SDL_KEYUP, SDLK_RCTRL}}) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym.sym = code;
    SDL_PushEvent(&event);
  }
  frames();
  EXPECT_TRUE(input.held.empty());
  EXPECT_THAT(seen, testing::ElementsAre(true));
}

TEST_F(WindowTest, ClicksWithinALongFrameAreAllHandled) {
  const Ref<Object> canvas = makeObject("Canvas");
  canvas->add<Canvas>();
  int left = 0, right = 0;
  const auto addButton = [&](float x, int& clicks) {
    const Ref<Object> object = makeObject("Button", canvas);
    object->add<Image>();
    RectTransform::of(*object).setSizeDelta({40, 40});
    RectTransform::of(*object).setAnchoredPosition({x, 20});  // in the upper half of the screen
    object->add<Button>()->onClick += [&clicks] { ++clicks; };
  };
  addButton(-50, left);
  addButton(50, right);
  frames();

  click(50, 30);
  click(150, 30);
  click(150, 30);
  finger(SDL_FINGERDOWN, 0.25f, 0.3f);
  finger(SDL_FINGERUP, 0.25f, 0.3f);
  frames(12);
  EXPECT_EQ(left, 2);
  EXPECT_EQ(right, 2);
}

// Three text fields beside each other. The first one is selected.
class TextFieldsTest : public WindowTest {
protected:
  static constexpr int kWidth = 60, kMiddle = 50;  // distance between the fields, height of their middle

  void SetUp() override {
    const Ref<Object> canvas = makeObject("Canvas");
    canvas->add<Canvas>();
    for (const int x : {-kWidth, 0, kWidth}) {
      const Ref<Object> object = makeObject("Field", canvas);
      object->add<Image>();
      RectTransform::of(*object).setSizeDelta({kWidth, 40});
      RectTransform::of(*object).setAnchoredPosition({x, 0});
      fields.push_back(object->add<InputField>());
    }
    begin();
  }
  void begin() {
    for (const Ref<InputField>& field : fields) field->setText("");
    service<EventSystem>().select(fields[0]->object());
    frames();
  }
  // Enters text. Names in brackets are keys, and <1> to <3> are clicks on a field.
  static void enter(const std::string& input) {
    for (size_t i = 0; i < input.size(); ++i) {
      if (input[i] != '<') {
        write(input[i]);
        continue;
      }
      const size_t end = input.find('>', i);
      const std::string name = input.substr(i + 1, end - i - 1);
      if (std::isdigit(name[0]))
        click(100 + kWidth * (name[0] - '2'), kMiddle);
      else
        press(name);
      i = end;
    }
  }
  std::vector<std::string> texts() const {
    std::vector<std::string> all;
    for (const Ref<InputField>& field : fields) all.push_back(field->text());
    return all;
  }

  std::vector<Ref<InputField>> fields;
};

// On a slow computer, all this happens within a single frame.
TEST_F(TextFieldsTest, KeysTextAndClicksOfALongFrameAreHandledInTheirOrder) {
  const struct {
    std::string input;
    std::vector<std::string> texts;
  } cases[] = {
      {"name<Tab>word", {"name", "word", ""}},
      {"name<Tab>PassWord<Tab>c", {"name", "PassWord", "c"}},
      {"ab<Backspace>c<Backspace><Backspace>d", {"d", "", ""}},
      {"ab<Tab>cd<Left Shift+Tab><Backspace><Tab>e", {"", "e", ""}},  // Tab selects the whole text of the field
      {"ab<Backspace><Tab><Tab>c", {"a", "", "c"}},
      {"ab<Left Shift+Tab>c<Tab>d", {"d", "", "c"}},
      {"abc<Left><Left>d<End>e<Home>f", {"fadbce", "", ""}},
      {"abc<Left><End>d<Home><Delete>", {"bcd", "", ""}},
      {"abcd<Left Shift+Left><Left Shift+Left><Left>E<Right>f", {"abEcfd", "", ""}},
      {"aB<Left Ctrl+A><Left Ctrl+C><Left Ctrl+V><Left Ctrl+V>c", {"aBaBc", "", ""}},
      {"ab<Left Ctrl+A><Left Ctrl+X>v<Left Ctrl+V>", {"vab", "", ""}},
      {"ab<2>cd<3>ef<Tab>g", {"g", "cd", "ef"}},
      {"ab<Return>c<2>d<Return>", {"ab", "d", ""}},
  };
  for (const auto& [input, expected] : cases) {
    SCOPED_TRACE(input);
    begin();
    enter(input);
    frames(30);
    EXPECT_EQ(texts(), expected);
  }
}

// The player sees the text that an input method is still composing, and doesn't expect to lose it.
TEST_F(TextFieldsTest, ComposedTextStaysInItsFieldWhenThePlayerLeavesIt) {
  const std::string composed = "a text that is too long for one of SDL's small events";
  for (const char* const next : {"<2>a", "<Tab>a", "<Return>"}) {
    SCOPED_TRACE(next);
    begin();
    SDL_Event event{};
    event.type = SDL_TEXTEDITING_EXT;
    event.editExt.text = SDL_strdup(composed.c_str());
    SDL_PushEvent(&event);
    frames();
    EXPECT_EQ(texts()[0], "");
    enter(next);
    frames(10);
    EXPECT_EQ(texts(), (std::vector<std::string>{composed, next == std::string("<Return>") ? "" : "a", ""}));
  }
}

// Keys that the player types without a text field, and passwords, must not reach the input method.
TEST_F(TextFieldsTest, InputMethodIsOnOnlyWhileAFieldWithVisibleTextIsSelected) {
  const auto isOn = [] { return service<Input>().writing != Rect(); };
  fields[1]->hidden = true;
  EXPECT_TRUE(isOn());
  for (const auto& [key, expected] : {std::pair("<Tab>", false), {"<Tab>", true}, {"<Return>", false}}) {
    enter(key);
    frames(5);
    EXPECT_EQ(isOn(), expected);
  }
}

// Otherwise the field would lose more letters after the player has released the key.
TEST_F(TextFieldsTest, HeldKeyDoesntRepeatAfterItsRelease) {
  fields[0]->setText("0123456789");
  for (int i = 0; i < 7; ++i) key(SDL_KEYDOWN, SDLK_BACKSPACE);
  key(SDL_KEYUP, SDLK_BACKSPACE);
  frames();
  EXPECT_EQ(fields[0]->text(), "012");
  frames(10);
  EXPECT_EQ(fields[0]->text(), "012");
}

// If the player switches to another program during a drag, that program receives the release of the mouse button or the
// finger.
TEST_F(WindowTest, DragEndsWhenTheWindowLosesTheFocus) {
  const Input& input = service<Input>();
  mouse(SDL_MOUSEBUTTONDOWN, 50, 30);
  frames();
  finger(SDL_FINGERDOWN, 0.5f, 0.5f);
  frames();
  EXPECT_TRUE(input.mouseHeld[0]);
  EXPECT_EQ(input.touches.size(), 1);
  SDL_Event event{};
  event.type = SDL_WINDOWEVENT;
  event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  SDL_PushEvent(&event);
  frames();
  EXPECT_FALSE(input.mouseHeld[0]);
  finger(SDL_FINGERMOTION, 0.6f, 0.5f);
  frames();
  EXPECT_TRUE(input.touches.empty());
  finger(SDL_FINGERDOWN, 0.5f, 0.5f);
  frames();
  EXPECT_EQ(input.touches.size(), 1);
}

TEST_F(WindowTest, SoftwareRenderingDrawsFewerPicturesWithoutInput) {
  const auto drawn = [&] {
    int pictures = 0;
    for (int frame = 0; frame < 10; ++frame) {
      frames(1, 1. / 30);
      pictures += window.drawIfDue();
    }
    return pictures;
  };
  EXPECT_EQ(drawn(), 10);
  frames(100, 0.1);
  EXPECT_EQ(drawn(), window.hasGraphicsCard() ? 10 : 5);
  mouse(SDL_MOUSEMOTION, 50, 30);
  EXPECT_EQ(drawn(), 10);
}

}  // namespace
}  // namespace Ostra
