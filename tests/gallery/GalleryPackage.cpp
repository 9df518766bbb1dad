#include "GalleryPackage.h"

#include <unistd.h>

#include "../../tools/pack/ModuleText.h"
#include "../../tools/pack/Packing.h"
#include "Wav.h"
#include "app/Platform.h"
#include "assets/LoadAssetManager.h"
#include "core/LetterCase.h"
#include "resources/Archive.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "ui/widgets/GameButton.h"
#include "world/Files.h"
#include "world/Global.h"

namespace Ostra {

namespace fs = std::filesystem;

GalleryPackage::GalleryPackage() : folder_(fs::temp_directory_path() / fmt::format("ostra-gallery-{}", getpid())) {
  std::map<std::string, Archive::Files> archives = {
      {"GameAssets/BuildModel/Hall",
          {{"Hall.template.json", R"({"name": "Hall", "MeshRenderer": {"mesh": "Town/Hall"}})"}}},
      {"GameAssets/HotScript/HotScriptDLL",
          {{"HotScriptDLL.bytes", moduleText("content/module") + moduleText("tests/gallery/content/module")}}},
  };
  Packing packing{"content"};
  packIcons(packing);
  for (auto& [file, content] : packing.files) {  // packs the icons of each folder into an archive
    const fs::path set = file.parent_path();
    archives[(set.parent_path() / set.stem()).generic_string()].emplace_back(file.filename(), std::move(content));
  }
  packTables(packing);
  TableFiles tables;
  for (auto& [file, content] : packing.files)
    if (file.extension() == ".bytes") tables[file.stem()] = std::make_shared<const std::string>(std::move(content));
  ExcelData::LoadAllLocalData(tables);
  LanguageManager::SetLanguageType(LanguageType::CN);
  for (const std::string folder :
      {"GameAssets/GameUI/", "GameAssets/ParticleForUI/"})  // templates of screens, of their parts and of effects
    for (const auto& file : fs::directory_iterator("content/" + folder)) {
      const std::string name = file.path().filename();
      archives[folder + name.substr(0, name.find('.'))] = {{name, readFile(file).value_or("")}};
    }
  for (const std::string& name : GameButton::NeedLoadSoundNames())
    archives["GameAssets/Sound/" + name] = {{name + ".wav", wav(0.02)}};
  for (const auto& [name, files] : archives) replaceFile(folder_ / lowerCase(name), Archive::write(files));
  service<Platform>().packageFolder = folder_;
  LoadAssetManager::Instance().LoadMode(LoadAssetMode::PackageAssetBundle);
}

GalleryPackage::~GalleryPackage() { fs::remove_all(folder_); }

}  // namespace Ostra
