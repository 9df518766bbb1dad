#pragma once

#include "../../../tools/pack/ModuleText.h"
#include "Wav.h"
#include "app/Platform.h"
#include "assets/AssetItemManagers.h"
#include "canvas/Text.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/HotScriptManager.h"
#include "resources/Archive.h"
#include "tables/ContentTables.h"
#include "tables/LanguageManager.h"
#include "ui/ScreenTest.h"
#include "world/Files.h"

namespace Ostra {

// Starts the interface as the game does. Tests can load the script module of content/, or one that they write.
class ModuleTest : public ScreenTest {
protected:
  ModuleTest() {
    service<Platform>().packageFolder = dataFolder() / "package";
    LoadAssetManager::Instance().LoadMode(LoadAssetMode::LocalAssetBundle);
  }

  void pack(const std::string& asset, const Archive::Files& files) {
    replaceFile(dataFolder() / "package" / asset, Archive::write(files));
  }
  bool load(const std::string& module) {
    pack("gameassets/hotscript/hotscriptdll", {{"HotScriptDLL.bytes", module}});
    bool isLoaded = false;
    HotScriptManager::Instance().Init([&] { isLoaded = true; });
    return isLoaded;
  }
  // Loads a module with the required managers and these scripts.
  bool loadWith(const std::string& scripts) {
    return load(R"(
      function single(name) local made = class(name) made.Instance = made() return made end
      single "HotScript.HotScriptUI.HotScriptUICtrlManager"
      single "HotScript.ServerMessage.ServerMessageManager"
      single "HotScript.HotScriptUI.HotScriptUIManager"
    )" + scripts);
  }
  bool loadContent() {
    manager().Screens = TemplateProvider::ofResources("GameAssets/GameUI");
    return load(moduleText("content/module"));
  }
};

// Loads the script module and all tables of content/.
class ContentModuleTest : public ModuleTest {
protected:
  ContentModuleTest() {
    loadTables();
    EXPECT_TRUE(loadContent());
    pack("gameassets/sound/sound_operate_button_common", {{"SOUND_OPERATE_BUTTON_COMMON.wav", wav(0.1)}});
    LanguageManager::SetLanguageType(LanguageType::CN);
  }
  std::string textOf(const std::string& screen, const std::string& path) {
    return findObject(screen)->child("Box/" + path)->component<Text>()->text;
  }
};

}  // namespace Ostra
