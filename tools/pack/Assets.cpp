#include <algorithm>

#include "Packing.h"
#include "ScriptSigner.h"
#include "assets/AssetNames.h"
#include "assets/AssetType.h"
#include "resources/Archive.h"
#include "resources/Resources.h"
#include "world/Files.h"

using Ostra::Archive, Ostra::AssetKindInfo;

namespace {

constexpr std::string_view kAssets = "GameAssets/", kResources = "resources/", kWhole = ".archive/";
constexpr std::string_view kSignature = "signature";

bool isSource(const std::string& file) { return file.starts_with(kAssets) || file.starts_with(kResources); }

std::string lowerCase(std::string text) {
  for (char& letter : text)
    if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
  return text;
}

// Returns the archive of a file and the name in it. Files with the same name and different extensions share an archive,
// such as "Gate.template.json" and "Gate.png". All files in "Gate.archive/" share one, too.
std::pair<std::string, std::string> placeOf(const std::string& file) {
  if (const size_t whole = file.find(kWhole); whole != std::string::npos)
    return {file.substr(0, whole), file.substr(whole + kWhole.size())};
  const size_t name = file.rfind('/') + 1;
  return {file.substr(0, file.find('.', name)), file.substr(name)};
}

// Returns the file of an asset such as "HeroModel/hero_yunque". If the part before the "/" is no asset type, it is the
// name of an icon set.
std::string fileOf(const std::string& name) {
  const size_t slash = name.find('/');
  const std::string_view kind = std::string_view(name).substr(0, slash);
  for (int i = 0; i < static_cast<int>(Ostra::AssetType::Count); ++i)
    if (const auto& info = Ostra::assetTypeInfo(static_cast<Ostra::AssetType>(i)); info.name == kind)
      return fmt::format("{}{}{}", kAssets, name, info.Extension);
  return fmt::format("{}IconObjectDictionary/{}{}{}.sprite.json", kAssets, kind, kWhole, name.substr(slash + 1));
}

// Reads the archive like the client. Each file that no asset type can read is a fault, and so is each error or warning
// that is logged.
void check(Packing& packing, const std::string& name, const std::shared_ptr<Archive>& archive) {
  const auto listening = packing.listen(name);
  for (const std::string& file : archive->files())
    if (file != kSignature && AssetKindInfo::reading(file).empty())
      packing.fault(fmt::format("{}: no asset type can read {}", name, file));
  archive->loadAll();
}

}  // namespace

void packAssets(Packing& packing) {
  std::map<std::string, std::string> sources;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(packing.content)) {
    const std::string file = entry.path().lexically_relative(packing.content).generic_string();
    if (!entry.is_regular_file() || file.ends_with("README.md")) continue;
    if (isSource(file)) sources[file] = Ostra::readFile(entry.path()).value_or("");
  }
  for (auto& [file, content] : packing.files)  // files that earlier steps generated
    if (isSource(file.generic_string())) sources[file.generic_string()] = std::move(content);
  std::erase_if(packing.files, [](const auto& file) { return isSource(file.first.generic_string()); });
  const auto isNamed = [&](const char* kind, const char* name) {
    packing.named.try_emplace(fmt::format("{}/{}", kind, name), fmt::format("src/base/assets/AssetNames.h: {}", name));
  };
  for (const char* const name : Ostra::JsonDataNames) isNamed("JsonData", name);
  for (const char* const name : Ostra::ScenePrefabNames) isNamed("ScenePrefab", name);
  if (packing.faults.empty())  // otherwise the file may be missing because an earlier step couldn't generate it
    for (const auto& [name, place] : packing.named)
      if (const std::string file = fileOf(name); !sources.contains(file))
        packing.fault(fmt::format("{}, but the file {} doesn't exist", place, file));

  std::map<std::string, std::pair<std::string, Archive::Files>> archives;  // by their names in lower case
  for (auto& [file, content] : sources) {
    auto [name, inside] = file.starts_with(kResources)
                              ? std::pair(std::string("resources"), file.substr(kResources.size()))
                              : placeOf(file);
    auto& [written, files] = archives[lowerCase(name)];
    if (!written.empty() && written != name)
      packing.fault(fmt::format("{} and {} differ only in upper and lower case", written, name));
    written = name;
    files.emplace_back(inside, std::move(content));
  }

  if (packing.signer)
    for (auto& [name, archive] : archives)
      if (name.starts_with("gameassets/hotscript/") || name.starts_with("gameassets/hotfixfile/")) {
        const auto& [file, text] = archive.second.front();
        archive.second.emplace_back(kSignature, packing.signer->sign(file.substr(0, file.rfind('.')), text));
      }

  // Archives that all others may refer to are loaded first, and stay open.
  std::vector<std::shared_ptr<Archive>> open;
  const auto isShared = [](const std::string& name) {
    return name == "resources" || name.starts_with("gameassets/firstload/");
  };
  for (const bool shared : {true, false})
    for (const auto& [name, archive] : archives) {
      if (isShared(name) != shared) continue;
      const std::string& bytes = packing.files[name] = Archive::write(archive.second);
      open.push_back(Archive::of(bytes, archive.first));
      // The client also searches this archive for resources.
      if (name == "resources") Ostra::service<Ostra::Resources>().add(open.back());
      if (!shared) {
        check(packing, archive.first, open.back());
        open.pop_back();
      }
    }
  for (const auto& archive : open) check(packing, archive->name, archive);
}
