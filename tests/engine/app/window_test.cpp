#include "app/Window.h"

#include <SDL.h>

#include "WorldTest.h"
#include "app/Input.h"
#include "canvas/Button.h"
#include "canvas/Image.h"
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
