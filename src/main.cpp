#include <charconv>
#include <chrono>
#include <csignal>
#include <thread>

#include "app/OperatingSystem.h"
#include "app/Window.h"
#include "boot/Client.h"
#include "boot/ScreenViewer.h"
#include "core/GameConfigManager.h"
#include "drawing/PictureFile.h"
#include "scenes/Daylight.h"
#include "scenes/GameSceneManager.h"
#include "scenes/GameScenes.h"
#include "scenes/SceneHooks.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "world/Files.h"
#include "world/Global.h"
#include "world/Log.h"

using namespace Ostra;

namespace {

struct CommandLineOptions : ClientStartOptions {
  std::string scene;   // empty: the login
  std::string screen;  // the screen to view; empty: none
  std::vector<std::string> screenParameters;
  std::optional<float> hour;  // hour of the day that decides the light outdoors; none: the scene's time
  bool edit = false;          // opens the stage editor instead of the game
  bool offscreen = false;
  int frames = 0;  // 0: until the window is closed
  std::filesystem::path picture;
  bool help = false;
};

struct Option {
  const char* name;
  const char* value;  // name of its value in the help; empty: the option has no value
  const char* meaning;
  void (*apply)(CommandLineOptions& options, const std::string& value);
};

int number(const std::string& text) {
  int value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size() || value < 1)
    throw Error("'{}' isn't a whole number above 0", text);
  return value;
}

float hourOf(const std::string& text) {
  float hour = -1;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), hour);
  if (error != std::errc() || end != text.data() + text.size() || !(hour >= 0 && hour < 24))
    throw Error("'{}' isn't an hour of the day. Use a number from 0 to 23.99, such as 20.5.", text);
  return hour;
}

constexpr Option kOptions[] = {
    {"--data", "DIR", "folder for the player's files; default: $XDG_DATA_HOME/ostra",
        [](CommandLineOptions& options, const std::string& value) { options.data = value; }},
    {"--package", "DIR", "folder with the packed content; default: packed/",
        [](CommandLineOptions& options, const std::string& value) { options.package = value; }},
    {"--settings", "DIR", "folder with resources that override the packed ones, such as ServerPaths.json",
        [](CommandLineOptions& options, const std::string& value) { options.settings = value; }},
    {"--platform", "NAME", "behave as on this platform: desktop, editor, android or ios",
        [](CommandLineOptions& options, const std::string& value) { options.platform = platformKindNamed(value); }},
    {"--scene", "NAME", "open this scene instead of the login",
        [](CommandLineOptions& options, const std::string& value) { options.scene = value; }},
    {"--screen", "ID [PARAMETER ...]", "open this screen; parameters are texts or JSON, default: sample data",
        [](CommandLineOptions& options, const std::string& value) { options.screen = value; }},
    {"--hour", "HOUR", "hour of the day for the light in the city, such as 20.5; default: now",
        [](CommandLineOptions& options, const std::string& value) { options.hour = hourOf(value); }},
    {"--edit", "", "open the stage editor instead of the game",
        [](CommandLineOptions& options, const std::string&) { options.edit = true; }},
    {"--offscreen", "", "run without a window",
        [](CommandLineOptions& options, const std::string&) { options.offscreen = true; }},
    {"--frames", "COUNT", "end this many frames after the first scene, or the screen of --screen, has opened",
        [](CommandLineOptions& options, const std::string& value) { options.frames = number(value); }},
    {"--picture", "FILE", "save the last frame as PNG; without --frames, the 30th frame",
        [](CommandLineOptions& options, const std::string& value) { options.picture = value; }},
    {"--help", "", "list all options", [](CommandLineOptions& options, const std::string&) { options.help = true; }},
};

CommandLineOptions readOptions(const std::vector<std::string>& arguments) {
  CommandLineOptions options;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const auto option = std::find_if(
        std::begin(kOptions), std::end(kOptions), [&](const Option& each) { return each.name == arguments[i]; });
    if (option == std::end(kOptions)) throw Error("Unknown option '{}'. --help lists all options.", arguments[i]);
    if (*option->value && i + 1 == arguments.size())
      throw Error("The option {} needs a value: {}", option->name, option->value);
    option->apply(options, *option->value ? arguments[++i] : "");
    if (std::string_view(option->name) != "--screen") continue;
    while (i + 1 < arguments.size() && !arguments[i + 1].starts_with("--"))
      options.screenParameters.push_back(arguments[++i]);
  }
  if (!options.picture.empty() && options.frames == 0) options.frames = 30;
  // The screen is opened for the player "viewer". The user's own folder still remembers the user's account.
  if (!options.screen.empty()) options.data /= "viewer";
  return options;
}

void printHelp() {
  fmt::print("The game client. Options:\n\n");
  for (const Option& option : kOptions)
    fmt::print("  {:<18} {}\n", fmt::format("{} {}", option.name, option.value), option.meaning);
}

// Runs frames at the target frame rate. `count`: number of frames after the first scene or the wanted screen has
// opened; 0: until the window is closed.
void runFrames(int count, const CommandLineOptions& options) {
  constexpr auto kLongestStart = std::chrono::minutes(1);
  constexpr int kDefaultFrameRate = 60;
  bool hasOpened = false;
  const Subscription listening = KvLib::GameSceneManager::Instance().OnLoadFinished.add([&](KvLib::GameSceneType) {
    if (options.screen.empty()) return void(hasOpened = true);
    // The folder of the option --settings usually contains the address of a running server, so the client can log in.
    (options.settings.empty() ? viewScreen : viewScreenInGame)(options.screen, options.screenParameters);
  });
  const Subscription opening =
      screens().OnShowUIFinished.add([&](const std::string& id) { hasOpened = hasOpened || id == options.screen; });
  using Clock = std::chrono::steady_clock;
  const OperatingSystem& application = service<OperatingSystem>();
  const Clock::time_point begin = Clock::now();
  Clock::time_point last = begin, due = begin;
  for (int frame = 0; !application.quitting && (count == 0 || frame < count); frame += hasOpened) {
    // An unattended client must not run forever.
    if (count && !hasOpened && last - begin > kLongestStart)
      throw Error("{} didn't open within a minute",
          options.screen.empty() ? "The first scene" : fmt::format("The screen '{}'", options.screen));
    const int rate = application.targetFrameRate > 0 ? application.targetFrameRate : kDefaultFrameRate;
    due = std::max(due + std::chrono::nanoseconds(1'000'000'000 / rate), Clock::now());
    std::this_thread::sleep_until(due);
    const Clock::time_point now = Clock::now();
    World::current().step(std::chrono::duration<double>(now - last).count());
    last = now;
  }
}

void run(const CommandLineOptions& options) {
  World world;
  if (!options.scene.empty() || !options.screen.empty())
    sceneHooks().firstScene = [&] {
      return std::make_shared<PlainEngineScene>(options.scene.empty() ? OstraSceneNames::Login : options.scene);
    };
  *Daylight::Hour = options.hour;
  startClient(options);
  if (options.edit != GameConfigManager::IsGameEditor()) GameConfigManager::IsGameEditor(options.edit);
  const Window window("Ostra", 1136, 640, options.offscreen ? Window::Kind::Offscreen : Window::Kind::Shown);
  runFrames(options.frames, options);
  if (options.picture.empty()) return;
  if (const auto picture = window.picture()) replaceFile(options.picture, writePng(*picture));
}

}  // namespace

int main(int argc, char** argv) {
  try {
    const CommandLineOptions options = readOptions({argv + 1, argv + argc});
    if (options.help)
      printHelp();
    else
      run(options);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
