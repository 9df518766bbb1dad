#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/DicList.h"
#include "resources/Asset.h"
#include "values/Callback.h"
#include "values/Error.h"
#include "values/OrderedMap.h"

namespace Ostra {
struct CoolTimeInfo;
}

namespace Ostra::DownloadFileFromServer {

enum class CacheAssetType : int32_t { Texture2D };

// A file that was fetched once, as the index keeps it.
struct CacheFileInfo {
  std::string FileName;       // without extension
  std::string ExtensionName;  // with its dot
  std::string FilePath;       // in the folder of the cache
  std::string DownloadHttp;   // the whole address
  int64_t Size = 0;
  bool IsDamage = false;  // it must be fetched again
};

struct CacheFileItem {
  CacheFileInfo FileInfo;
  bool IsCheckedFile = false;  // in this run the server had the same one
  bool IsFillAsset = false;    // it was delivered in this run, be it as none
  std::shared_ptr<Asset> TargetObj;
};

// Pictures of the web, by their addresses: notices and activities name them. They stay on this device until the
// server's file has another size.
//
//   cache.ReadyAssets({{address, CacheAssetType::Texture2D}}, [=] { image->texture =
//   cache.GetCacheAsset<Texture>(address); });
class DownloadCacheFileManager : public Bindable {
public:
  static DownloadCacheFileManager& Instance();
  DownloadCacheFileManager();
  DownloadCacheFileManager(const DownloadCacheFileManager&) = delete;
  DownloadCacheFileManager& operator=(const DownloadCacheFileManager&) = delete;

  // Calls back once, when each is there or can't be had.
  void ReadyAssets(const OrderedMap<std::string, CacheAssetType>& addresses, const Callback<>& onReadyAssetsFinished);
  template <class T>
  std::shared_ptr<T> GetCacheAsset(const std::string& address) const {
    const std::shared_ptr<Asset> asset = find(address);
    const auto found = std::dynamic_pointer_cast<T>(asset);
    if (asset && !found) throw Error("The file of {} is no {}", asset->name, readableTypeName(typeid(T)));
    return found;
  }
  bool IsCacheAssetInMemory(const std::string& address) const;
  void ClearCacheAssets();  // out of memory
  void ClearCacheFile();    // from the disk, too

private:
  using Item = std::shared_ptr<CacheFileItem>;
  struct Wanted {  // one address of a batch
    std::string address;
    CacheAssetType type;
    std::function<void()> onReady;
  };

  Item item(const std::string& address) const;
  std::shared_ptr<Asset> find(const std::string& address) const;
  void ready(const Wanted& wanted);
  void startDownload(const Wanted& wanted, int64_t checkSize, int attempt);
  void finishDownload(const Wanted& wanted, const std::string& bytes);
  void deliver(const Wanted& wanted, const std::optional<std::string>& bytes);
  CacheFileInfo describe(const std::string& address, int64_t size, bool isDamage) const;
  void addCacheFileInfo(CacheFileInfo info);
  void save();

  DicList<std::string, Item> items_;  // by address
  std::shared_ptr<CoolTimeInfo> saving_;
};

}  // namespace Ostra::DownloadFileFromServer
