#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

#include "assets/AssetType.h"
#include "core/GameConfigManager.h"
#include "core/Stopwatch.h"
#include "objects/Routine.h"
#include "resources/Asset.h"
#include "world/Event.h"

namespace Ostra {

class Archive;

struct LoadAssetItem {
  std::string FileName;        // the requested name
  std::shared_ptr<Asset> Obj;  // null: the asset couldn't be loaded
  Ostra::AssetType AssetType{};
};

// Loads assets from files. To get an asset, use AssetManager: it also caches the assets.
class LoadAssetManager : public CallbackReceiver {
public:
  static LoadAssetManager& Instance();

  LoadAssetMode LoadMode();  // the configured mode, unless LoadMode(mode) has set another mode
  void LoadMode(LoadAssetMode mode) { loadMode_ = mode; }
  bool isBundleMode();  // true: assets come from files and can be loaded again

  // Returns one result per name, in the same order. If an asset can't be loaded, the result or the asset in it is null.
  std::vector<std::shared_ptr<LoadAssetItem>> LoadAssetItemByNames(
      AssetType kind, const std::type_info& objectType, const std::vector<std::string>& fileNames);

  using OnLoadAssetItem = Callback<const LoadAssetItem&>;
  // Loads the files over the next frames. Calls back once for each name after success or failure. Requests for a name
  // that is already being loaded share the result.
  void LoadAssetItemsAsync(AssetType kind, const std::type_info& objectType, const std::vector<std::string>& fileNames,
      const OnLoadAssetItem& onLoadAssetItem);

  // Call it if a script fails. From then on, the installed script is used instead of a downloaded one. Returns false if
  // there is no downloaded one, or if it was already given up.
  bool GiveUpScript(AssetType kind, const std::string& fileName);
  // Call it after an update, because it may have corrected the scripts that were given up.
  void RetryScripts() { givenUpScripts_.clear(); }

  Event<AssetType, const std::string&> OnLoadAssetItemError;  // raised when a file can't be opened

private:
  std::string fileOf(AssetType kind, const std::string& fileName);
  std::vector<std::string> filesOf(AssetType kind, const std::string& fileName);
  void giveUpUpdate(const LoadAssetItem& item, const std::exception& why);
  static std::string fileIn(LoadAssetMode mode, AssetType kind, const std::string& fileName);
  std::shared_ptr<LoadAssetItem> open(AssetType kind, const std::type_info& objectType, const std::string& fileName);
  std::shared_ptr<Asset> assetIn(
      const std::shared_ptr<Archive>& archive, const LoadAssetItem& item, const std::type_info& objectType);
  std::shared_ptr<Asset> openScript(const LoadAssetItem& item, const std::type_info& objectType);
  Routine openOverFrames(LoadAssetItem item, const std::type_info* objectType);
  Routine callBackEmpty(LoadAssetItem item, OnLoadAssetItem onLoadAssetItem);
  void reportMissing(const LoadAssetItem& item, const std::string& file, const std::exception& why);
  bool hasTimeLeft();

  LoadAssetMode loadMode_ = LoadAssetMode::None;
  std::set<std::pair<AssetType, std::string>> damaged_;  // updated files that the next check downloads again
  std::set<std::string> givenUpScripts_;                 // paths of downloaded scripts that are no longer used
  std::map<std::pair<AssetType, std::string>, Event<const LoadAssetItem&>> loading_;

  // Limits the time for loading in each frame, so that many assets don't delay the frame.
  StopwatchItem budget_{StopwatchUseType::HalfTheFrame, false};
  uint64_t budgetFrame_ = 0;
};

}  // namespace Ostra
