#include "assets/AssetLoadTypeManager.h"

#include <algorithm>

#include "assets/AssetPathManager.h"
#include "core/AppPersistentDataPathFileHelper.h"
#include "values/Type.h"
#include "world/Global.h"
#include "world/Log.h"

namespace Ostra {

namespace {

// By the folder of the asset.
AssetType kindOf(const std::string& folder, const std::string& path) {
  if (folder == "exceldata") return AssetType::ExcelDataBytesFile;
  for (const EnumMember& kind : typeOf<AssetType>().enumMembers())
    if (lowerCase(std::string(kind.name)) == lowerCase(folder)) return static_cast<AssetType>(kind.value);
  throw Error("Recording the downloaded file {}: there is no kind of asset '{}'", path, folder);
}

}  // namespace

AssetLoadTypeManager& AssetLoadTypeManager::Instance() { return service<AssetLoadTypeManager>(); }

void AssetLoadTypeManager::Init() {
  const std::scoped_lock lock(mutex_);
  forget();
  const auto text = AppPersistentDataPathFileHelper::GetLocalFile(assetLoadTypeDataName);
  if (!text) return;
  try {
    Reading reading(assetLoadTypeDataName);
    Ops<AssetLoadTypeData>::read(parseJson(*text, assetLoadTypeDataName), *assetLoadTypeData_, reading);
  } catch (const std::exception& error) {
    Log::error("{}", error.what());
    return forget();
  }
  for (const AssetLoadTypeItem& item : assetLoadTypeData_->AssetLoadTypeItemList)
    for (const std::string& name : item.StringNames) names_.emplace(item.AssetType, lowerCase(name));
}

void AssetLoadTypeManager::forget() {
  assetLoadTypeData_.emplace();
  names_.clear();
}

void AssetLoadTypeManager::AddAssetLoadTypeItem(const std::string& path) {
  if (path.empty()) return Log::error("下载的资源路径错误===={}", path);
  const size_t folder = path.find('/') + 1, name = folder ? path.find('/', folder) + 1 : 0;
  if (!name) throw Error("Recording the downloaded file {}: it lies in no folder of assets", path);
  const AssetType kind = kindOf(path.substr(folder, name - 1 - folder), path);

  const std::scoped_lock lock(mutex_);
  if (!assetLoadTypeData_) Init();
  auto& list = assetLoadTypeData_->AssetLoadTypeItemList;
  auto item = std::ranges::find(list, kind, &AssetLoadTypeItem::AssetType);
  if (item == list.end()) item = list.insert(list.end(), {kind});
  if (names_.emplace(kind, lowerCase(path.substr(name))).second) item->StringNames.push_back(path.substr(name));
  SaveAssetLoadTypeData();
}

std::vector<AssetLoadTypeItem> AssetLoadTypeManager::GetAssetLoadTypeDataList() {
  const std::scoped_lock lock(mutex_);
  if (!assetLoadTypeData_) Init();
  return assetLoadTypeData_->AssetLoadTypeItemList;
}

std::vector<std::string> AssetLoadTypeManager::GetAssetLoadTypeItemNames(AssetType kind) {
  for (AssetLoadTypeItem& item : GetAssetLoadTypeDataList())
    if (item.AssetType == kind) return item.StringNames;
  return {};
}

bool AssetLoadTypeManager::GetIsBeAssetLoadTypeItemName(AssetType kind, const std::string& name) const {
  const std::scoped_lock lock(mutex_);
  return names_.contains({kind, lowerCase(name)});
}

void AssetLoadTypeManager::SaveAssetLoadTypeData() const {
  const std::scoped_lock lock(mutex_);
  AppPersistentDataPathFileHelper::CreateLocalFile(assetLoadTypeDataName,
      writeJson(Ops<AssetLoadTypeData>::write(assetLoadTypeData_.value_or(AssetLoadTypeData()))));
}

void AssetLoadTypeManager::DeleteAssetLoadTypeDataList() {
  const std::scoped_lock lock(mutex_);
  AppPersistentDataPathFileHelper::DeleteFile(assetLoadTypeDataName);
  forget();
}

const Described<AssetLoadTypeItem> kAssetLoadTypeItem = {
    {"AssetType", &AssetLoadTypeItem::AssetType},
    {"StringNames", &AssetLoadTypeItem::StringNames},
};
const Described<AssetLoadTypeData> kAssetLoadTypeData = {
    {"AssetLoadTypeItemList", &AssetLoadTypeData::AssetLoadTypeItemList}};

}  // namespace Ostra
