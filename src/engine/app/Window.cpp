#include "app/Window.h"

#include <malloc.h>

#include <SDL.h>

#include <algorithm>

#include "app/HardwareInfo.h"
#include "app/Input.h"
#include "app/InputMethod.h"
#include "app/OperatingSystem.h"
#include "app/Platform.h"
#include "drawing/Drawing.h"
#include "objects/Camera.h"
#include "values/Error.h"
#include "world/Global.h"

namespace Ostra {

namespace {

struct KeyMapping {
  SDL_Keycode code;
  Key key;
};

constexpr KeyMapping kKeys[] = {
    {SDLK_ESCAPE, Key::Escape},
    {SDLK_AC_BACK, Key::Escape},
    {SDLK_RETURN, Key::Return},
    {SDLK_KP_ENTER, Key::KeypadEnter},
    {SDLK_SPACE, Key::Space},
    {SDLK_BACKSPACE, Key::Backspace},
    {SDLK_DELETE, Key::Delete},
    {SDLK_LEFT, Key::Left},
    {SDLK_RIGHT, Key::Right},
    {SDLK_UP, Key::Up},
    {SDLK_DOWN, Key::Down},
    {SDLK_HOME, Key::Home},
    {SDLK_END, Key::End},
    {SDLK_TAB, Key::Tab},
    {SDLK_LSHIFT, Key::LeftShift},
    {SDLK_RSHIFT, Key::LeftShift},
    {SDLK_LCTRL, Key::LeftControl},
    {SDLK_RCTRL, Key::LeftControl},
    {SDLK_KP_PERIOD, Key::KeypadPeriod},
    {SDLK_KP_0, Key::Keypad0},
    {SDLK_KP_1, Key::Keypad1},
    {SDLK_KP_2, Key::Keypad2},
    {SDLK_KP_3, Key::Keypad3},
    {SDLK_KP_4, Key::Keypad4},
    {SDLK_KP_5, Key::Keypad5},
    {SDLK_KP_6, Key::Keypad6},
    {SDLK_KP_7, Key::Keypad7},
    {SDLK_KP_8, Key::Keypad8},
    {SDLK_KP_9, Key::Keypad9},
};

constexpr int kSmallestWidth = 852, kSmallestHeight = 480;  // smaller windows are unreadable

constexpr int kTitleBar = 40;  // height of the window's title bar on most desktops

constexpr int kButtons[] = {SDL_BUTTON_LEFT, SDL_BUTTON_RIGHT, SDL_BUTTON_MIDDLE};

Key keyFor(SDL_Keycode code) {
  if (code >= SDLK_a && code <= SDLK_z) return keyOf(static_cast<char>(code));
  for (const KeyMapping& row : kKeys)
    if (row.code == code) return row.key;
  return Key::Other;
}

template <class T>
T* need(T* made, const char* what) {
  if (!made) throw Error("{}: {}", what, SDL_GetError());
  return made;
}

}  // namespace

struct Window::Impl {
  Impl(const std::string& title, int width, int height, Kind kind) : kind(kind) {
    // All threads share one malloc arena, so that memory that one thread frees is available to the others. Set this
    // before the calls below, because they start threads of SDL and the graphics driver.
    mallopt(M_ARENA_MAX, 1);
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // keeps touch and mouse events separate
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // else long texts that are composed arrive in pieces
    SDL_InitSubSystem(SDL_INIT_EVENTS);  // from now on, an interrupt signal counts as closing the window
    if (SDL_VideoInit(kind == Kind::Offscreen ? "offscreen" : nullptr) != 0)
      throw Error("Starting the display: {}", SDL_GetError());
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);  // the filter needs these events
    SDL_SetEventFilter(&filterKeysForInputMethod, nullptr);
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (kind == Kind::Shown && (driver == "offscreen" || driver == "dummy")) {
      SDL_VideoQuit();
      throw Error("There is no display to open a window on: try --offscreen");
    }
    const bool isResizable = !service<Platform>().isPhone();
    uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | (isResizable ? SDL_WINDOW_RESIZABLE : 0);
    if (SDL_Rect room; kind == Kind::Shown && SDL_GetDisplayUsableBounds(0, &room) == 0) {
      // A portrait screen is high enough for the window. Maximised, the window would show so much above and below the
      // city that the player couldn't drag it up or down.
      const bool isLarger = width > room.w || height + kTitleBar > room.h;
      if (isResizable && isLarger && room.w > room.h) flags |= SDL_WINDOW_MAXIMIZED;
      width = std::min(width, room.w);
      height = std::min(height, isResizable ? room.h : room.h - kTitleBar);
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    try {
      window =
          need(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags),
              "Opening a window");
      if (kind == Kind::Shown && isResizable) SDL_SetWindowMinimumSize(window, kSmallestWidth, kSmallestHeight);
      context = need(SDL_GL_CreateContext(window), "Starting OpenGL ES 3");
      SDL_GL_SetSwapInterval(kind == Kind::Shown ? 1 : 0);
      drawing = std::make_unique<Drawing>();
    } catch (...) {
      close();
      throw;
    }
  }
  ~Impl() { close(); }

  void close() {
    drawing.reset();
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    SDL_VideoQuit();
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
  }

  // Converts a position in the window, relative to its top left corner, to a pixel of the screen.
  vec2 toPixel(vec2 point) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    return toPixelFromFraction(point / vec2(std::max(width, 1), std::max(height, 1)));
  }
  static vec2 toPixelFromFraction(vec2 fraction) {
    const ScreenSize& screen = service<ScreenSize>();
    return {fraction.x * static_cast<float>(screen.width), (1 - fraction.y) * static_cast<float>(screen.height)};
  }

  bool isDue();
  bool next(SDL_Event& event);
  bool fits(const SDL_Event& event) const;
  bool fitsKey(Key key) const;
  void handle(const SDL_Event& event);
  void handleFinger(const SDL_TouchFingerEvent& event);
  void handleKey(const SDL_KeyboardEvent& event);
  void endFrame();
  void updateInputMethod();

  Kind kind;
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  std::unique_ptr<Drawing> drawing;
  std::set<Key> released;             // keys released in this frame
  std::vector<SDL_FingerID> fingers;  // Fingers on the screen. The index is the finger's id in the game. -1: lifted.
  std::optional<SDL_Event> waiting;   // an event that must wait for the next frame, see fits()
  bool keepsScreenOn = false;
  // When the window was last drawn, and when it last received input, by the unscaled clock.
  double drawnAt = -1, touchedAt = 0;
  Rect writing;
  Subscription input, draws, ends;
};

Window::Window(const std::string& title, int width, int height, Kind kind)
    : impl_(std::make_unique<Impl>(title, width, height, kind)) {
  updateScreenSize();
  service<HardwareInfo>().graphics = GraphicsCard::name();
  impl_->input = World::current().at(Stage::Input).add([this] { readInput(); });
  if (kind == Kind::Shown) impl_->draws = World::current().at(Stage::Drawing).add([this] { drawIfDue(); });
  impl_->ends = World::current().at(Stage::End).add([this] { impl_->endFrame(); });
}

Window::~Window() = default;

std::shared_ptr<Texture> Window::picture() const { return impl_->drawing->picture(); }

void Window::updateScreenSize() {
  ScreenSize& screen = service<ScreenSize>();
  SDL_GL_GetDrawableSize(impl_->window, &screen.width, &screen.height);
}

void Window::draw() {
  impl_->drawing->draw();
  if (impl_->kind == Kind::Offscreen) return impl_->drawing->card().finish();
  impl_->drawing->card().show();
  SDL_GL_SwapWindow(impl_->window);
}

void Window::readInput() {
  SDL_Event event;
  while (impl_->next(event)) {
    if (!impl_->fits(event)) {
      impl_->waiting = event;
      break;
    }
    if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) updateScreenSize();
    impl_->handle(event);
  }
  const bool keepsOn = service<OperatingSystem>().keepsScreenOn;
  if (std::exchange(impl_->keepsScreenOn, keepsOn) != keepsOn) {
    if (keepsOn)
      SDL_DisableScreenSaver();
    else
      SDL_EnableScreenSaver();
  }
}

bool Window::drawIfDue() {
  const bool isDue = impl_->isDue();
  if (isDue) draw();
  return isDue;
}

bool Window::hasGraphicsCard() const { return !impl_->drawing->card().isSoftware(); }

// Returns whether to draw the window in this frame. To save processor time, a minimised window isn't drawn, and a
// window that the player doesn't use can be drawn less often.
bool Window::Impl::isDue() {
  constexpr double kPauseInBackground = 0.1, kPauseWhenIdle = 0.06, kUntilIdle = 5;  // seconds
  const uint32_t flags = kind == Kind::Shown ? SDL_GetWindowFlags(window) : uint32_t{SDL_WINDOW_INPUT_FOCUS};
  if (flags & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) return false;
  const double now = World::current().clock.exactUnscaledTime();
  const bool isIdle =
      !World::current().clock.hasConstantDelta() && drawing->card().isSoftware() && now - touchedAt > kUntilIdle;
  const double pause = !(flags & SDL_WINDOW_INPUT_FOCUS) ? kPauseInBackground : isIdle ? kPauseWhenIdle : 0;
  if (now - drawnAt < pause) return false;
  drawnAt = now;
  return true;
}

bool Window::Impl::next(SDL_Event& event) {
  if (!waiting) return SDL_PollEvent(&event) == 1;
  event = *std::exchange(waiting, std::nullopt);
  return true;
}

// Returns false if the event must wait for the next frame. The first event of a frame never waits. The press and the
// release of a click must be in different frames: otherwise a short click in a long frame would be lost.
bool Window::Impl::fits(const SDL_Event& event) const {
  const Input& input = service<Input>();
  const auto any = [](const bool(&buttons)[3]) { return buttons[0] || buttons[1] || buttons[2]; };
  const bool mouseClicks = any(input.mousePressed) || any(input.mouseReleased);
  // A press can select another text field. It must not receive the text that was typed before.
  const bool presses = event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN;
  if (presses && !(input.pressed.empty() && input.typed.empty())) return false;
  switch (event.type) {
    case SDL_MOUSEMOTION:
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: return !mouseClicks;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return !mouseClicks && std::none_of(input.touches.begin(), input.touches.end(), [&](const Touch& touch) {
        const auto place = static_cast<size_t>(touch.finger);
        return touch.phase == Touch::Phase::Began && place < fingers.size() && fingers[place] == event.tfinger.fingerId;
      });
    case SDL_KEYDOWN: return fitsKey(keyFor(event.key.keysym.sym));
    case SDL_TEXTINPUT: return fitsKey(Key::Other);
    default: return true;
  }
}

// Text fields don't see the order of a frame's keys and text. So a frame contains either text, or presses of a single
// other key, together with Shift and Ctrl. All presses of this key fit: otherwise the repeats of a held key would queue
// up in long frames.
bool Window::Impl::fitsKey(Key key) const {
  const Input& input = service<Input>();
  const auto isModifier = [](Key each) { return each == Key::LeftShift || each == Key::LeftControl; };
  const auto writes = [&](Key each) { return writesText(each) && !input.held.contains(Key::LeftControl); };
  // A released modifier counts as held until the end of the frame.
  if (!writes(key) && (!input.typed.empty() || std::ranges::any_of(released, isModifier))) return false;
  return std::ranges::all_of(input.pressed,
      [&](Key before) { return before == key || isModifier(before) || (writes(before) && writes(key)); });
}

void Window::Impl::handle(const SDL_Event& event) {
  Input& input = service<Input>();
  if (event.type != SDL_WINDOWEVENT) touchedAt = World::current().clock.exactUnscaledTime();
  switch (event.type) {
    case SDL_QUIT: return service<OperatingSystem>().quit();
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) service<OperatingSystem>().setFocus(true);
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
        std::ranges::fill(input.mouseHeld, false);  // another window may receive the release of buttons and fingers
        input.touches.clear();
        fingers.clear();
        service<OperatingSystem>().setFocus(false);
      }
      return;
    case SDL_MOUSEMOTION: {
      const vec2 place = toPixel({event.motion.x, event.motion.y});
      input.mouseDelta += place - input.mouse;
      input.mouse = place;
      return;
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      input.mouse = toPixel({event.button.x, event.button.y});
      for (size_t i = 0; i < std::size(kButtons); ++i) {
        if (event.button.button != kButtons[i]) continue;
        input.mouseHeld[i] = event.type == SDL_MOUSEBUTTONDOWN;
        (input.mouseHeld[i] ? input.mousePressed : input.mouseReleased)[i] = true;
      }
      return;
    case SDL_MOUSEWHEEL: input.scroll += vec2(event.wheel.preciseX, event.wheel.preciseY); return;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: return handleFinger(event.tfinger);
    case SDL_KEYDOWN:
    case SDL_KEYUP: return handleKey(event.key);
    case SDL_TEXTINPUT: input.typed += event.text.text; return;
    case SDL_TEXTEDITING: input.composing = event.edit.text; return;
    case SDL_TEXTEDITING_EXT: input.composing = event.editExt.text; return SDL_free(event.editExt.text);
  }
}

void Window::Impl::handleFinger(const SDL_TouchFingerEvent& event) {
  Input& input = service<Input>();
  const vec2 place = toPixelFromFraction({event.x, event.y});
  auto known = std::find(fingers.begin(), fingers.end(), event.fingerId);
  if (event.type == SDL_FINGERDOWN) {
    constexpr SDL_FingerID kNobody = -1;
    if (known == fingers.end()) known = std::find(fingers.begin(), fingers.end(), kNobody);
    if (known == fingers.end()) known = fingers.insert(fingers.end(), event.fingerId);
    *known = event.fingerId;
    input.touches.push_back({static_cast<int>(known - fingers.begin()), place});
    return;
  }
  if (known == fingers.end()) return;
  for (Touch& touch : input.touches) {
    if (touch.finger != known - fingers.begin() || touch.phase == Touch::Phase::Ended) continue;
    touch.delta += place - touch.position;
    touch.position = place;
    if (event.type == SDL_FINGERUP)
      touch.phase = Touch::Phase::Ended;
    else if (touch.phase != Touch::Phase::Began)
      touch.phase = Touch::Phase::Moved;
  }
  if (event.type == SDL_FINGERUP) *known = -1;
}

void Window::Impl::updateInputMethod() {
  Input& input = service<Input>();
  // Stopping would drop text that waits for the next frame.
  if (input.forgetsComposing && !SDL_HasEvent(SDL_TEXTINPUT)) {
    SDL_StopTextInput();
    SDL_StartTextInput();
    input.forgetsComposing = false;
  }
  const Rect& place = input.writing;
  if (std::exchange(writing, place) == place) return;
  int width = 1, height = 1;
  SDL_GetWindowSize(window, &width, &height);
  const ScreenSize& screen = service<ScreenSize>();
  const float across = static_cast<float>(width) / static_cast<float>(std::max(screen.width, 1));
  const float down = static_cast<float>(height) / static_cast<float>(std::max(screen.height, 1));
  const SDL_Rect inWindow{toInt(place.x * across),
      toInt((static_cast<float>(screen.height) - place.y - place.height) * down), toInt(place.width * across),
      toInt(place.height * down)};
  SDL_SetTextInputRect(&inWindow);
}

// A key that is pressed and released within a long frame counts as held until the end of the frame.
void Window::Impl::handleKey(const SDL_KeyboardEvent& event) {
  Input& input = service<Input>();
  const Key key = keyFor(event.keysym.sym);
  if (event.type == SDL_KEYUP) {
    released.insert(key);
  } else {
    released.erase(key);
    input.held.insert(key);
    input.pressed.insert(key);
  }
}

void Window::Impl::endFrame() {
  Input& input = service<Input>();
  for (const Key key : released) input.held.erase(key);
  released.clear();
  updateInputMethod();
  input.endFrame();
}

}  // namespace Ostra
