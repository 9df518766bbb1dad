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
#include "values/Event.h"

namespace Ostra {

class Archive;

struct LoadAssetItem {
  std::string FileName;        // as it was asked for
  std::shared_ptr<Asset> Obj;  // none when there is no such file
  Ostra::AssetType AssetType{};
};

// Opens the files of assets, from where the load mode says. Nobody but the caches calls this: they remember what they
// got.
class LoadAssetManager : public Bindable {
public:
  static LoadAssetManager& Instance();

  LoadAssetMode LoadMode();  // the configured one until another is set
  void LoadMode(LoadAssetMode mode) { loadMode_ = mode; }
  bool isBundleMode();  // assets come from files, and can be loaded again

  // One for each name, in the same order. An empty one stands for a file without the asset that it is named after.
  // Who asks for an Archive gets the open file itself.
  std::vector<std::shared_ptr<LoadAssetItem>> LoadAssetItemByNames(
      AssetType kind, const std::type_info& objectType, const std::vector<std::string>& fileNames);

  // Over the next frames. Calls back once for each name, whether or not there was something; who asks for a name that
  // is on its way waits along.
  using OnLoadAssetItem = Callback<const LoadAssetItem&>;
  void LoadAssetItemsAsync(AssetType kind, const std::type_info& objectType, const std::vector<std::string>& fileNames,
      const OnLoadAssetItem& onLoadAssetItem);

  // A downloaded script fails, though it is signed: the installed one serves from now on. False when it did already.
  bool GiveUpScript(AssetType kind, const std::string& fileName);

  Event<AssetType, const std::string&> OnLoadAssetItemError;  // a file can't be opened

private:
  std::string fileOf(AssetType kind, const std::string& fileName);
  std::vector<std::string> filesOf(AssetType kind, const std::string& fileName);
  void giveUpUpdate(const LoadAssetItem& item, const std::exception& why);
  static std::string fileIn(LoadAssetMode mode, AssetType kind, const std::string& fileName);
  std::shared_ptr<LoadAssetItem> open(AssetType kind, const std::type_info& objectType, const std::string& fileName);
  std::shared_ptr<Asset> take(
      const std::shared_ptr<Archive>& archive, const LoadAssetItem& item, const std::type_info& objectType);
  std::shared_ptr<Asset> openScript(const LoadAssetItem& item, const std::type_info& objectType);
  Routine openOverFrames(LoadAssetItem item, const std::type_info* objectType);
  Routine callBackEmpty(LoadAssetItem item, OnLoadAssetItem onLoadAssetItem);
  void reportMissing(const LoadAssetItem& item, const std::string& file, const std::exception& why);
  bool hasTimeLeft();

  LoadAssetMode loadMode_ = LoadAssetMode::None;
  std::set<std::pair<AssetType, std::string>> damaged_;  // updated files that the next check fetches again
  std::set<std::string> givenUpScripts_;                 // paths of files
  std::map<std::pair<AssetType, std::string>, Event<const LoadAssetItem&>> loading_;

  // What is read in one frame, so that many assets that arrive together don't stall it.
  StopwatchItem budget_{StopwatchUseType::HalfTheFrame, false};
  uint64_t budgetFrame_ = 0;
};

}  // namespace Ostra
