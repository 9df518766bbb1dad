#include <chrono>
#include <thread>

#include "GalleryPackage.h"
#include "ModelGallery.h"
#include "SkillDemo.h"
#include "app/OperatingSystem.h"
#include "app/Window.h"
#include "core/RunTimer.h"
#include "drawing/PictureFile.h"
#include "hotscript/HotScriptManager.h"
#include "objects/Camera.h"
#include "resources/Resources.h"
#include "scenes/Daylight.h"
#include "ui/Screens.h"
#include "world/Files.h"
#include "world/Log.h"

// Shows the widgets on one screen, and with --screen a complete screen in front of it. Check it after a change:
//
//   build/debug/gallery
//   build/debug/gallery --offscreen --size 2340x1080 --frames 200 --picture gallery.png --screen Panel_Ranking
//
// Shows a skill that is cast every few seconds, and prints how the units' stats change:
//
//   build/debug/gallery --skill Skill_feihu_active1 --hour 13
//
// Shows all models or effects of a folder in content/GameAssets/, or those whose names begin with a text. Buildings
// come from content/models.tsv:
//
//   build/debug/gallery --models HeroModel --hour 21
//   build/debug/gallery --models ParticleForBattle/Skill
//   build/debug/gallery --models BuildModel/build_GoldMine

using namespace Ostra;

namespace {

struct GallerySettings {
  bool offscreen = false;
  int width = 1136, height = 640;
  int frames = 0;  // 0: until the window is closed; with --offscreen: 90
  std::string picture, screen, skill, models;
  std::optional<float> hour;  // hour of the day for the light; none: the current time
};

GallerySettings readSettings(const std::vector<std::string>& arguments) {
  GallerySettings settings;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string& name = arguments[i];
    const auto value = [&] {
      return ++i < arguments.size() ? arguments[i].c_str() : throw Error("{} needs a value", name);
    };
    if (name == "--offscreen")
      settings.offscreen = true;
    else if (name == "--picture")
      settings.picture = value();
    else if (name == "--screen")
      settings.screen = value();
    else if (name == "--skill")
      settings.skill = value();
    else if (name == "--models")
      settings.models = value();
    else if (name == "--hour")
      settings.hour = static_cast<float>(std::atof(value()));
    else if (name == "--frames")
      settings.frames = std::atoi(value());
    else if (name != "--size" || std::sscanf(value(), "%dx%d", &settings.width, &settings.height) != 2)
      throw Error(
          "Usage: gallery [--offscreen] [--size WIDTHxHEIGHT] [--frames COUNT] [--picture FILE] [--hour HOUR] "
          "[--screen ID | --skill ID | --models BEGINNING]");
  }
  if (settings.offscreen && !settings.frames) settings.frames = 90;
  return settings;
}

void run(const GallerySettings& settings) {
  World world;
  *Daylight::Hour = settings.hour;
  int faults = 0;
  const auto listening =
      Log::listen(Log::From::AnyThread, [&](const LogLine& line) { faults += line.kind != LogKind::Log; });
  for (const char* folder :
      {"content/resources", "content", "content/GameAssets/FirstLoad/Shader.archive", "tests/gallery/content"})
    service<Resources>().add(std::make_unique<FolderSource>(folder));
  const GalleryPackage package;
  const Window window(
      "Gallery", settings.width, settings.height, settings.offscreen ? Window::Kind::Offscreen : Window::Kind::Shown);
  std::shared_ptr<SkillDemo> field;
  std::optional<ModelGallery> models;
  if (settings.skill.empty() && settings.models.empty()) {
    const Ref<Camera> scene = makeObject("Camera")->add<Camera>();
    scene->background = {0.05f, 0.07f, 0.1f, 1};
    scene->layers = 1;  // the interface has a camera of its own
  } else if (!settings.skill.empty()) {
    world.clock.setConstantDelta(1 / 30.0f);
    field = std::make_shared<SkillDemo>(settings.skill);
    RunTimer::Instance().OnUpdate += {field.get(), &SkillDemo::onFixedUpdate};
  }

  constexpr bool kAtOnce = false, kMaskCloses = true;
  const UIIDAttribute dialog(UILayerType::WindowLayer, UIStyleType::Dialog, kAtOnce, kMaskCloses);
  UIIDAttributeManager::Instance().Fill(
      {{"Panel_Gallery", UIIDAttribute(UILayerType::MainViewLayer, UIStyleType::Panel, kAtOnce, !kMaskCloses)},
          {"Panel_Ranking", dialog}, {"Panel_HotRanking", dialog}, {"Panel_Things", dialog}, {"Panel_Cards", dialog}});
  screens().Screens = TemplateProvider::ofResources("GameAssets/GameUI");
  screens().ScenePrefabs = TemplateProvider::ofResources("GameAssets/ScenePrefab");
  screens().Init();
  if (!settings.models.empty()) models.emplace(settings.models);
  HotScriptManager::Instance().Init({});
  if (field)
    screens().Show(UIID::Panel_FloatText);  // shows damage and healing
  else if (!models)
    for (const std::string& id : {std::string("Panel_Gallery"), settings.screen})
      if (!id.empty() && !screens().Show(id)) throw Error("{} can't be opened", id);

  constexpr double kFrame = 1.0 / 60;
  for (int frame = 0; !service<OperatingSystem>().quitting && (!settings.frames || frame < settings.frames); ++frame) {
    if (!settings.offscreen) std::this_thread::sleep_for(std::chrono::duration<double>(kFrame));
    if (models) models->step();
    world.step(kFrame);
  }
  if (!settings.picture.empty()) replaceFile(settings.picture, writePng(*window.picture()));
  if (faults) throw Error("{} errors or warnings were logged", faults);
}

}  // namespace

int main(int argc, char** argv) {
  try {
    run(readSettings({argv + 1, argv + argc}));
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
