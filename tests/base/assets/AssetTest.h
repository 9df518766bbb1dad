#pragma once

#include "WorldTest.h"
#include "app/Platform.h"
#include "assets/AssetManager.h"
#include "assets/AssetPathManager.h"
#include "resources/Archive.h"
#include "world/Files.h"
#include "world/Global.h"

namespace Ostra {

// Tests with an installed package that contains the files of the test.
class AssetTest : public WorldTest {
protected:
  AssetTest() {
    service<Platform>().packageFolder = dataFolder() / "package";
    LoadAssetManager::Instance().LoadMode(LoadAssetMode::LocalAssetBundle);
  }

  // `asset` is a path such as "gameassets/gameui/dialog_bag". `files` are the files in its archive.
  void pack(const std::string& asset, const Archive::Files& files) {
    replaceFile(dataFolder() / "package" / asset, Archive::write(files));
  }
  void packTemplate(const std::string& folder, const std::string& name, const std::string& json = "{}") {
    pack("gameassets/" + folder + "/" + lowerCase(name), {{name.substr(name.rfind('/') + 1) + ".template.json", json}});
  }
};

}  // namespace Ostra
