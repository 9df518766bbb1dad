#pragma once

#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "assets/AssetType.h"

namespace Ostra {

struct AssetLoadTypeItem {
  Ostra::AssetType AssetType{};
  // Names of the assets in the order in which they were added; each name once, ignoring case.
  std::vector<std::string> StringNames;
};
struct AssetLoadTypeData {
  std::vector<AssetLoadTypeItem> AssetLoadTypeItemList;
};

// Knows which assets were updated. Updated assets are read from the data folder, all others from the package. Can be
// used from any thread.
class AssetLoadTypeManager {
public:
  // File in the data folder with the list of updated assets.
  static constexpr const char* assetLoadTypeDataName = "AssetLoadTypeData.txt";
  static AssetLoadTypeManager& Instance();

  // Returns whether an untrusted path is that of an asset, "gameassets/KIND/NAME", and doesn't leave that folder.
  static bool isAssetPath(std::string_view path);

  // Reads the list of updated assets. If it is missing or damaged, searches the data folder for updated assets.
  void Init();
  // Adds an updated file, such as "gameassets/unitmodel/unit_daodun". It must already be at this path in the data
  // folder. Throws if its folder isn't that of a kind of asset.
  void AddAssetLoadTypeItem(const std::string& path) { AddAssetLoadTypeItems({path}); }
  void AddAssetLoadTypeItems(const std::vector<std::string>& paths);
  bool isUpdated(const std::string& path) const;  // whether the file is in the list of updated assets
  std::vector<AssetLoadTypeItem> GetAssetLoadTypeDataList();
  std::vector<std::string> GetAssetLoadTypeItemNames(AssetType kind);
  bool GetIsBeAssetLoadTypeItemName(AssetType kind, const std::string& name) const;
  void SaveAssetLoadTypeData() const;
  void DeleteAssetLoadTypeDataList();

private:
  using KindAndName = std::pair<AssetType, std::string>;

  // These functions expect that the caller has locked `mutex_`.
  void read();
  void clearList();
  void findUpdatedFiles();
  void add(const std::vector<KindAndName>& assets);
  void save() const;

  mutable std::mutex mutex_;
  std::optional<AssetLoadTypeData> assetLoadTypeData_;  // the list of updated assets; none until it is read
  std::set<KindAndName> names_;                         // kind and lower-case name of each updated asset
};

}  // namespace Ostra
