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
  std::vector<std::string> StringNames;  // in the order of their coming, each once whatever its letters' case
};
struct AssetLoadTypeData {
  std::vector<AssetLoadTypeItem> AssetLoadTypeItemList;
};

// Remembers which assets were updated: these are read from the data folder, all others from the package. Downloads end
// on workers, so any thread may ask and tell.
class AssetLoadTypeManager {
public:
  static constexpr const char* assetLoadTypeDataName = "AssetLoadTypeData.txt";  // in the data folder
  static AssetLoadTypeManager& Instance();

  // Whether a path that came from outside is one of an asset, "gameassets/KIND/NAME", with no way out of there.
  static bool isAssetPath(std::string_view path);

  void Init();  // reads the file; in place of a missing or damaged one, it looks what is there
  // A file that is in its place now: "gameassets/unitmodel/unit_dunbing". Throws for a path that can't be an asset's.
  void AddAssetLoadTypeItem(const std::string& path) { AddAssetLoadTypeItems({path}); }
  void AddAssetLoadTypeItems(const std::vector<std::string>& paths);
  bool isUpdated(const std::string& path) const;  // such a file was told of
  std::vector<AssetLoadTypeItem> GetAssetLoadTypeDataList();
  std::vector<std::string> GetAssetLoadTypeItemNames(AssetType kind);
  bool GetIsBeAssetLoadTypeItemName(AssetType kind, const std::string& name) const;
  void SaveAssetLoadTypeData() const;
  void DeleteAssetLoadTypeDataList();

private:
  void forget();
  void lookWhatIsThere();

  mutable std::recursive_mutex mutex_;
  std::optional<AssetLoadTypeData> assetLoadTypeData_;  // none until it was read
  std::set<std::pair<AssetType, std::string>> names_;   // the same names in small letters, to be found
};

}  // namespace Ostra
