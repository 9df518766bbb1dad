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

// An entry in the index of cached files.
struct CacheFileInfo {
  std::string FileName;       // name of the file on the server, without its extension
  std::string ExtensionName;  // extension of the file on the server, including the dot
  std::string FilePath;       // path of the file, relative to the cache's folder
  std::string DownloadHttp;   // the full URL
  int64_t Size = 0;
  bool IsDamage = false;  // true: the file must be downloaded again
};

struct CacheFileItem {
  CacheFileInfo FileInfo;
  bool IsCheckedFile = false;  // the server has confirmed the file's size since the client started
  bool IsFillAsset = false;    // loading the file into memory has ended, even if it failed
  std::shared_ptr<Asset> TargetObj;
};

// Caches pictures from the web by URL. A file on the device is used again if the server's file still has the same size.
// Scripts can use this cache, also through Icons.Ready and Icons.OfWeb, but none does so far.
//
//   cache.ReadyAssets({{address, CacheAssetType::Texture2D}},
//       [=] { image->texture = cache.GetCacheAsset<Texture>(address); });
class DownloadCacheFileManager : public CallbackReceiver {
public:
  static DownloadCacheFileManager& Instance();
  DownloadCacheFileManager();
  DownloadCacheFileManager(const DownloadCacheFileManager&) = delete;
  DownloadCacheFileManager& operator=(const DownloadCacheFileManager&) = delete;

  // Calls back once, when all files are loaded or have failed.
  void ReadyAssets(const OrderedMap<std::string, CacheAssetType>& addresses, const Callback<>& onReadyAssetsFinished);
  template <class T>
  std::shared_ptr<T> GetCacheAsset(const std::string& address) const {
    const std::shared_ptr<Asset> asset = find(address);
    const auto found = std::dynamic_pointer_cast<T>(asset);
    if (asset && !found)
      throw Error("The downloaded file {} isn't of the type {}", asset->name, readableTypeName(typeid(T)));
    return found;
  }
  bool IsCacheAssetInMemory(const std::string& address) const;
  void ClearCacheAssets();  // removes the pictures from memory, but not from the disk
  void ClearCacheFile();    // removes the pictures from memory and from the disk

private:
  using Item = std::shared_ptr<CacheFileItem>;
  struct RequestedFile {  // a file that a caller of ReadyAssets() needs
    std::string address;
    CacheAssetType type;
    std::function<void()> onReady;
  };

  Item item(const std::string& address) const;
  std::shared_ptr<Asset> find(const std::string& address) const;
  void loadOrDownload(const RequestedFile& wanted);
  void startDownload(const RequestedFile& wanted, int64_t checkSize, int attempt);
  void finishDownload(const RequestedFile& wanted, const std::string& bytes);
  void deliver(const RequestedFile& wanted, const std::optional<std::string>& bytes);
  CacheFileInfo describe(const std::string& address, int64_t size, bool isDamage) const;
  void addCacheFileInfo(CacheFileInfo info);
  void save();

  DicList<std::string, Item> items_;  // cached files by URL
  std::shared_ptr<CoolTimeInfo> saving_;
};

}  // namespace Ostra::DownloadFileFromServer
