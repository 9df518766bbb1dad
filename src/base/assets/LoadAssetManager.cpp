#include "assets/LoadAssetManager.h"

#include "assets/AssetLoadTypeManager.h"
#include "assets/AssetPathManager.h"
#include "assets/GameVersionManager.h"
#include "assets/ScriptSignature.h"
#include "core/EventHelper.h"
#include "core/RunPlatformHelper.h"
#include "core/RunTimer.h"
#include "resources/Archive.h"
#include "values/Ref.h"

namespace Ostra {

namespace {

constexpr const char* kSignature = "signature";  // the second file in a script's archive

// Throws for an empty archive, because an empty file is read as an archive without files.
std::shared_ptr<Archive> notEmpty(std::shared_ptr<Archive> archive) {
  if (archive->files().empty()) throw Error("The asset archive contains no files");
  return archive;
}

bool isScript(AssetType kind) { return kind == AssetType::HotScript || kind == AssetType::HotfixFile; }

}  // namespace

LoadAssetManager& LoadAssetManager::Instance() { return service<LoadAssetManager>(); }

LoadAssetMode LoadAssetManager::LoadMode() {
  if (loadMode_ != LoadAssetMode::None) return loadMode_;
  loadMode_ = GameConfigManager::Instance().DefaultLoadMode;
  if (loadMode_ == LoadAssetMode::None)
    loadMode_ = LoadAssetMode::Editor;
  else if (loadMode_ == LoadAssetMode::Editor && !RunPlatformHelper::IsEditor())
    EventHelper::DoException("非编辑器环境却使用Editor加载方式");
  return loadMode_;
}

bool LoadAssetManager::isBundleMode() {
  const LoadAssetMode mode = LoadMode();
  return mode == LoadAssetMode::PackageAssetBundle || mode == LoadAssetMode::LocalAssetBundle;
}

std::string LoadAssetManager::fileOf(AssetType kind, const std::string& fileName) {
  if (("/" + fileName + "/").find("/../") != std::string::npos)
    throw Error("'{}' isn't a valid name for an asset", fileName);
  const LoadAssetMode mode = LoadMode();
  const std::string file = fileIn(mode, kind, fileName);
  if (mode != LoadAssetMode::LocalAssetBundle) return file;
  const bool isUpdated = AssetLoadTypeManager::Instance().GetIsBeAssetLoadTypeItemName(kind, fileName);
  const bool isAwaited = damaged_.contains({kind, fileName}) && !std::filesystem::exists(file);
  return isUpdated && !isAwaited ? file : fileIn(LoadAssetMode::PackageAssetBundle, kind, fileName);
}

// Returns the files that may contain the asset, in the order in which they are tried. If an updated file is damaged,
// the installed file is used.
std::vector<std::string> LoadAssetManager::filesOf(AssetType kind, const std::string& fileName) {
  std::vector<std::string> files = {fileOf(kind, fileName)};
  const std::string installed = fileIn(LoadAssetMode::PackageAssetBundle, kind, fileName);
  if (files.front() != installed && std::filesystem::exists(installed)) files.push_back(installed);
  return files;
}

void LoadAssetManager::giveUpUpdate(const LoadAssetItem& item, const std::exception& why) {
  Log::error("The updated file {} is damaged and will be downloaded again: {}", item.FileName, why.what());
  if (!damaged_.emplace(item.AssetType, item.FileName).second) return;
  const AssetPathManager& paths = AssetPathManager::Instance();
  const std::string path = paths.CombineFilePath(paths.GetAssetPath(item.AssetType), item.FileName);
  EventHelper::Do([&] { GameVersion::GameVersionManager::Instance().RemoveSandboxAssetVersionData(path); });
}

std::string LoadAssetManager::fileIn(LoadAssetMode mode, AssetType kind, const std::string& fileName) {
  const AssetPathManager& paths = AssetPathManager::Instance();
  return paths.CombineFilePath(paths.GetAssetFilePath(kind, mode), fileName);
}

void LoadAssetManager::reportMissing(const LoadAssetItem& item, const std::string& file, const std::exception& why) {
  Log::error("加载AssetBundle失败:{}\n{}", file, why.what());
  EventHelper::Do(OnLoadAssetItemError, item.AssetType, item.FileName);
}

// Returns the asset that has the archive's name. If `objectType` is Archive, returns the archive itself.
std::shared_ptr<Asset> LoadAssetManager::assetIn(
    const std::shared_ptr<Archive>& archive, const LoadAssetItem& item, const std::type_info& objectType) {
  if (objectType == typeid(Archive)) return archive;
  std::shared_ptr<Asset> asset = archive->load(objectType, item.FileName.substr(item.FileName.rfind('/') + 1));
  if (!asset) Log::error("加载资源失败:{}:{}", assetTypeInfo(item.AssetType).name, item.FileName);
  return asset;
}

// A downloaded script is only used if it is signed. Otherwise the installed script is used.
std::shared_ptr<Asset> LoadAssetManager::openScript(const LoadAssetItem& item, const std::type_info& objectType) {
  const std::string file = fileOf(item.AssetType, item.FileName);
  const std::string installed = fileIn(LoadAssetMode::PackageAssetBundle, item.AssetType, item.FileName);
  if (file != installed && !givenUpScripts_.contains(file)) {
    try {
      const std::shared_ptr<Archive> archive = Archive::open(file);
      const std::shared_ptr<Asset> asset = assetIn(archive, item, objectType);
      const auto* script = dynamic_cast<const TextAsset*>(asset.get());
      if (script && isSignedScript(item.FileName, script->bytes, archive->read(kSignature).value_or(""),
                        GameConfigManager::Instance().ScriptKey))
        return asset;
      throw Error("The script file has no valid signature");
    } catch (const std::exception& error) {
      Log::error("The downloaded script {} is not used: {}", item.FileName, error.what());
    }
  }
  return assetIn(Archive::open(installed), item, objectType);
}

bool LoadAssetManager::GiveUpScript(AssetType kind, const std::string& fileName) {
  const std::string file = fileOf(kind, fileName);
  return file != fileIn(LoadAssetMode::PackageAssetBundle, kind, fileName) && givenUpScripts_.insert(file).second;
}

std::shared_ptr<LoadAssetItem> LoadAssetManager::open(
    AssetType kind, const std::type_info& objectType, const std::string& fileName) {
  auto item = std::make_shared<LoadAssetItem>(fileName, nullptr, kind);
  const auto takeFirstWhole = [&](const std::vector<std::string>& files) {
    for (const std::string& file : files) {
      std::shared_ptr<Archive> archive;
      try {
        archive = notEmpty(Archive::open(file));
      } catch (const std::exception& error) {
        if (file == files.back()) throw;
        giveUpUpdate(*item, error);
        continue;
      }
      return assetIn(archive, *item, objectType);
    }
    return std::shared_ptr<Asset>();
  };
  try {
    item->Obj = isScript(kind) ? openScript(*item, objectType) : takeFirstWhole(filesOf(kind, fileName));
  } catch (const std::exception& error) {
    reportMissing(*item, fileName, error);
    return item;
  }
  return item->Obj ? item : nullptr;
}

std::vector<std::shared_ptr<LoadAssetItem>> LoadAssetManager::LoadAssetItemByNames(
    AssetType kind, const std::type_info& objectType, const std::vector<std::string>& fileNames) {
  std::vector<std::shared_ptr<LoadAssetItem>> items;
  for (const std::string& fileName : fileNames) {
    if (LoadMode() == LoadAssetMode::Resource) Log::error("未实现的加载方式");
    items.push_back(isBundleMode() ? open(kind, objectType, fileName) : nullptr);
  }
  return items;
}

void LoadAssetManager::LoadAssetItemsAsync(AssetType kind, const std::type_info& objectType,
    const std::vector<std::string>& fileNames, const OnLoadAssetItem& onLoadAssetItem) {
  for (const std::string& fileName : fileNames) {
    const LoadAssetItem item{fileName, nullptr, kind};
    if (LoadMode() == LoadAssetMode::Resource) {
      Log::error("未实现的加载方式");
    } else if (!isBundleMode()) {
      RunTimer::Instance().start(callBackEmpty(item, onLoadAssetItem));
    } else {
      auto& waiting = loading_[{kind, fileName}];
      const bool isOnItsWay = !waiting.empty();
      waiting += onLoadAssetItem;
      if (!isOnItsWay) RunTimer::Instance().start(openOverFrames(item, &objectType));
    }
  }
}

Routine LoadAssetManager::callBackEmpty(LoadAssetItem item, OnLoadAssetItem onLoadAssetItem) {
  co_await nextFrame();
  EventHelper::Do(onLoadAssetItem, item);
}

Routine LoadAssetManager::openOverFrames(LoadAssetItem item, const std::type_info* objectType) {
  co_await nextFrame();  // callbacks must not run before the caller's function has returned
  std::vector<std::string> files = {item.FileName};
  try {
    files = filesOf(item.AssetType, item.FileName);
    if (isScript(item.AssetType)) item.Obj = openScript(item, *objectType);
  } catch (const std::exception& error) {
    reportMissing(item, files.front(), error);
    files.clear();
  }
  if (isScript(item.AssetType)) files.clear();
  for (const std::string& file : files) {
    try {
      ArchiveOpening opening(file);
      co_await until([&] { return opening.done() && hasTimeLeft(); });
      const std::shared_ptr<Archive> archive = notEmpty(opening.result());
      item.Obj = assetIn(archive, item, *objectType);
      break;
    } catch (const std::exception& error) {
      if (file == files.back())
        reportMissing(item, file, error);
      else
        giveUpUpdate(item, error);
    }
  }
  // The callbacks are removed first. So a new request during a callback loads the file again.
  const auto waiting = loading_.extract({item.AssetType, item.FileName});
  EventHelper::Do(waiting.mapped(), item);
}

bool LoadAssetManager::hasTimeLeft() {
  const uint64_t frame = World::current().clock.frame();
  if (std::exchange(budgetFrame_, frame) != frame) budget_.ResetAndStart();
  return !budget_.CheckTimeOver();
}

}  // namespace Ostra
