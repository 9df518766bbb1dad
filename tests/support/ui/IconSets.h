#pragma once

#include <filesystem>
#include <initializer_list>

#include "app/Platform.h"
#include "assets/LoadAssetManager.h"
#include "core/LetterCase.h"
#include "resources/Archive.h"
#include "world/Files.h"

namespace Ostra {

// Installs icon sets without icons, for tests that don't check icons. iconOf() then returns null.
inline void haveIconSets(const std::filesystem::path& folder, std::initializer_list<std::string> sets) {
  service<Platform>().packageFolder = folder / "package";
  LoadAssetManager::Instance().LoadMode(LoadAssetMode::LocalAssetBundle);
  for (const std::string& set : sets)
    replaceFile(folder / "package/gameassets/iconobjectdictionary" / lowerCase(set),
        Archive::write({{set + ".template.json", R"({"components": [{"type": "ObjectDictionary"}]})"}}));
}

}  // namespace Ostra
