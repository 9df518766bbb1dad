#include "assets/DownloadCacheFileManager.h"

#include <algorithm>

#include "core/AppPersistentDataPathFileHelper.h"
#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"
#include "core/Md5Util.h"
#include "core/WaitMaskRequest.h"
#include "drawing/PictureFile.h"
#include "net/HttpRequestManager.h"
#include "reflection/Type.h"
#include "world/Log.h"

namespace Ostra::DownloadFileFromServer {

namespace {

using Files = AppPersistentDataPathFileHelper;
using OstraHttp::HttpRequestManager, OstraHttp::WebRequestContext, OstraHttp::WebRequestContextStatus;

constexpr const char *kFolder = "DownloadFileFromServer/", *kIndex = "CacheFileList.txt";
constexpr float kSaveDelay = 5;
constexpr int kAttempts = 3;
constexpr size_t kLongestName = 200;

// Returns whether a name from a URL can be used for a file in the cache's folder.
bool isFileName(const std::string& name) {
  return !name.empty() && name.size() <= kLongestName && name != "." && name != ".." && !name.starts_with(kIndex) &&
         std::ranges::none_of(name, [](char c) { return c == '\\' || (c >= 0 && c < ' '); });
}

std::optional<std::string> cachedFile(const CacheFileInfo& info) {
  return isFileName(info.FilePath) ? Files::GetLocalFile(kFolder + info.FilePath) : std::nullopt;
}

// Returns whether the file on the disk matches its entry.
bool isWhole(const CacheFileInfo& info) {
  const std::string path = kFolder + info.FilePath;
  return !info.IsDamage && isFileName(info.FilePath) && Files::ExistsFile(path) &&
         Files::GetLocalFileSize(path) == info.Size;
}

std::shared_ptr<Asset> decode(CacheAssetType, const std::optional<std::string>& bytes, const CacheFileInfo& info) {
  if (!bytes) return nullptr;
  try {
    std::shared_ptr<Asset> texture = readPicture(*bytes, shownAddress(info.DownloadHttp));
    texture->name = info.FileName;
    return texture;
  } catch (const std::exception& error) {
    Log::error("{}", error.what());
    return nullptr;
  }
}

}  // namespace

DownloadCacheFileManager& DownloadCacheFileManager::Instance() { return service<DownloadCacheFileManager>(); }

DownloadCacheFileManager::DownloadCacheFileManager() {
  try {
    const auto text = Files::GetLocalFile(std::string(kFolder) + kIndex);
    if (!text) return;
    std::vector<CacheFileInfo> infos;
    ReadContext reading(kIndex);
    TypeConverter<std::vector<CacheFileInfo>>::read(parseJson(*text, kIndex), infos, reading);
    for (const CacheFileInfo& info : infos)
      items_.Add(info.DownloadHttp, std::make_shared<CacheFileItem>(CacheFileItem{info}));
  } catch (const std::exception& error) {
    Log::error("{}", error.what());  // without an index, all files are downloaded again
  }
}

void DownloadCacheFileManager::ReadyAssets(
    const OrderedMap<std::string, CacheAssetType>& addresses, const Callback<>& onReadyAssetsFinished) {
  if (addresses.empty()) return EventHelper::Do(onReadyAssetsFinished);
  struct PendingFiles {
    size_t left;
    std::optional<WaitMaskRequest> waiting{std::in_place};
  };
  const auto onReady = [open = std::make_shared<PendingFiles>(addresses.size()), onReadyAssetsFinished] {
    if (--open->left) return;
    open->waiting.reset();
    EventHelper::Do(onReadyAssetsFinished);
  };
  for (const auto& [address, type] : addresses) loadOrDownload({address, type, onReady});
}

void DownloadCacheFileManager::loadOrDownload(const RequestedFile& wanted) {
  if (IsCacheAssetInMemory(wanted.address)) return wanted.onReady();
  const Item known = item(wanted.address);
  if (known && known->IsCheckedFile) return deliver(wanted, cachedFile(known->FileInfo));
  startDownload(wanted, known && isWhole(known->FileInfo) ? known->FileInfo.Size : 0, 0);
}

void DownloadCacheFileManager::startDownload(const RequestedFile& wanted, int64_t checkSize, int attempt) {
  const auto request = std::make_shared<WebRequestContext>();
  request->RequestData.URL = wanted.address;
  request->OnStatusChange = [=, this](WebRequestContext& context) {
    switch (context.Status()) {
      case WebRequestContextStatus::Response:
        if (const Item known = item(wanted.address);
            known && checkSize != 0 && context.Response().ContentLength == checkSize) {
          HttpRequestManager::Instance().StopResponse(request);
          known->IsCheckedFile = true;
          deliver(wanted, cachedFile(known->FileInfo));
        }
        return;
      case WebRequestContextStatus::Error:
        if (attempt + 1 < kAttempts) return startDownload(wanted, checkSize, attempt + 1);
        addCacheFileInfo(describe(wanted.address, 0, true));
        return deliver(wanted, std::nullopt);
      case WebRequestContextStatus::Finished: return finishDownload(wanted, context.ResponseData().Bytes);
      default: return;
    }
  };
  HttpRequestManager::Instance().Request(request);
}

void DownloadCacheFileManager::finishDownload(const RequestedFile& wanted, const std::string& bytes) {
  CacheFileInfo info = describe(wanted.address, static_cast<int64_t>(bytes.size()), false);
  try {
    Files::CreateLocalFile(kFolder + info.FilePath, bytes);
  } catch (const std::exception& error) {
    EventHelper::DoException(error);
    info.IsDamage = true;
  }
  addCacheFileInfo(std::move(info));
  deliver(wanted, bytes);
}

void DownloadCacheFileManager::deliver(const RequestedFile& wanted, const std::optional<std::string>& bytes) {
  const Item known = item(wanted.address);
  known->TargetObj = decode(wanted.type, bytes, known->FileInfo);
  known->IsFillAsset = true;
  wanted.onReady();
}

// Returns the index entry for a URL. The file gets the name that it has on the server. If another URL already uses that
// name, or if it isn't a valid file name, it gets the MD5 hash of the URL.
CacheFileInfo DownloadCacheFileManager::describe(const std::string& address, int64_t size, bool isDamage) const {
  const std::string name = address.substr(address.rfind('/') + 1);
  const size_t extension = std::min(name.rfind('.'), name.size());
  const bool isTaken = std::ranges::any_of(items_.GetValues(),
      [&](const Item& other) { return other->FileInfo.FilePath == name && other->FileInfo.DownloadHttp != address; });
  const std::string path = isTaken || !isFileName(name) ? GenUtil::Util::Md5Util::Md5Sum(address) : name;
  return {name.substr(0, extension), name.substr(extension), path, address, size, isDamage};
}

void DownloadCacheFileManager::addCacheFileInfo(CacheFileInfo info) {
  const std::string address = info.DownloadHttp;
  const Item added = std::make_shared<CacheFileItem>(CacheFileItem{std::move(info)});
  if (items_.ContainsKey(address))
    items_.SetItem(address, added);
  else
    items_.Add(address, added);
  if (saving_) return;
  saving_ = CoolTimeManager::Instance().AddCoolTimeEvent(kSaveDelay, {this, &DownloadCacheFileManager::save});
}

void DownloadCacheFileManager::save() {
  saving_.reset();
  std::vector<CacheFileInfo> infos;
  for (const Item& each : items_.GetValues()) infos.push_back(each->FileInfo);
  Files::CreateLocalFile(
      std::string(kFolder) + kIndex, writeJson(TypeConverter<std::vector<CacheFileInfo>>::write(infos)));
}

DownloadCacheFileManager::Item DownloadCacheFileManager::item(const std::string& address) const {
  const Item* found = items_.TryGetValue(address);
  return found ? *found : nullptr;
}

std::shared_ptr<Asset> DownloadCacheFileManager::find(const std::string& address) const {
  const Item known = item(address);
  return known ? known->TargetObj : nullptr;
}

bool DownloadCacheFileManager::IsCacheAssetInMemory(const std::string& address) const {
  const Item known = item(address);
  return known && known->IsFillAsset;
}

void DownloadCacheFileManager::ClearCacheAssets() {
  for (const Item& each : items_.GetValues()) {
    each->IsFillAsset = false;
    each->TargetObj.reset();
  }
}

void DownloadCacheFileManager::ClearCacheFile() {
  items_.Clear();
  Files::DeleteDir(kFolder, true);
}

const EnumTable<CacheAssetType> kCacheAssetType = Members<CacheAssetType::Texture2D>{};
const MemberTable<CacheFileInfo> kCacheFileInfo = Members<&CacheFileInfo::FileName, &CacheFileInfo::ExtensionName,
    &CacheFileInfo::FilePath, &CacheFileInfo::DownloadHttp, &CacheFileInfo::Size, &CacheFileInfo::IsDamage>{};
const MemberTable<DownloadCacheFileManager> kDownloadCacheFileManager = {
    Members<&DownloadCacheFileManager::Instance, &DownloadCacheFileManager::ReadyAssets,
        &DownloadCacheFileManager::IsCacheAssetInMemory, &DownloadCacheFileManager::ClearCacheAssets,
        &DownloadCacheFileManager::ClearCacheFile>{},
    {"GetCacheAsset", &DownloadCacheFileManager::GetCacheAsset<Texture>},
};

}  // namespace Ostra::DownloadFileFromServer
