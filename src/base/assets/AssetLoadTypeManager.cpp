#include "assets/AssetLoadTypeManager.h"

#include <algorithm>
#include <filesystem>

#include "assets/AssetPathManager.h"
#include "assets/GameVersionManager.h"
#include "core/AppPersistentDataPathFileHelper.h"
#include "reflection/Type.h"
#include "world/Global.h"
#include "world/Log.h"

namespace Ostra {

namespace {

std::optional<AssetType> kindOf(std::string_view folder) {
  if (folder == "exceldata") return AssetType::ExcelDataBytesFile;
  for (const EnumMember& kind : typeOf<AssetType>().enumMembers())
    if (equalIgnoringCase(kind.name, folder)) return static_cast<AssetType>(kind.value);
  return std::nullopt;
}

// Returns the kind and the name of an asset. The folder in its path determines the kind.
std::pair<AssetType, std::string> kindAndNameOf(const std::string& path) {
  const size_t folder = path.find('/') + 1, name = folder ? path.find('/', folder) + 1 : 0;
  if (!name) throw Error("Recording the downloaded file {}: it isn't in an asset folder", path);
  const std::string kind = path.substr(folder, name - 1 - folder);
  if (const auto known = kindOf(kind)) return {*known, path.substr(name)};
  throw Error("Recording the downloaded file {}: there is no kind of asset '{}'", path, kind);
}

std::vector<std::pair<AssetType, std::string>> kindsAndNamesOf(const std::vector<std::string>& paths) {
  std::vector<std::pair<AssetType, std::string>> assets;
  for (const std::string& path : paths) {
    if (path.empty())
      Log::error("下载的资源路径错误===={}", path);
    else
      assets.push_back(kindAndNameOf(path));
  }
  return assets;
}

}  // namespace

AssetLoadTypeManager& AssetLoadTypeManager::Instance() { return service<AssetLoadTypeManager>(); }

void AssetLoadTypeManager::Init() {
  const std::scoped_lock lock(mutex_);
  read();
}

void AssetLoadTypeManager::read() {
  clearList();
  try {
    const auto text = AppPersistentDataPathFileHelper::GetLocalFile(assetLoadTypeDataName);
    if (!text) return findUpdatedFiles();
    ReadContext reading(assetLoadTypeDataName);
    TypeConverter<AssetLoadTypeData>::read(parseJson(*text, assetLoadTypeDataName), *assetLoadTypeData_, reading);
  } catch (const std::exception& error) {
    Log::error("{}", error.what());
    clearList();
    return findUpdatedFiles();
  }
  for (const AssetLoadTypeItem& item : assetLoadTypeData_->AssetLoadTypeItemList)
    for (const std::string& name : item.StringNames) names_.emplace(item.AssetType, lowerCase(name));
}

// Adds the files in the data folder's asset folders to the list of updated assets. Files only appear there when they
// are complete. Files of an unfinished update are skipped.
void AssetLoadTypeManager::findUpdatedFiles() {
  const std::filesystem::path root = AppPersistentDataPathFileHelper::BasePath(), assets = root / "gameassets";
  if (!std::filesystem::is_directory(assets)) return;
  const std::set<std::string> unfinished = GameVersion::GameVersionManager::unfinishedFiles();
  std::vector<std::string> paths;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(assets)) {
    const std::string path = entry.path().lexically_relative(root).generic_string();
    if (entry.is_regular_file() && isAssetPath(path) && !unfinished.contains(path)) paths.push_back(path);
  }
  std::ranges::sort(paths);
  try {
    add(kindsAndNamesOf(paths));
  } catch (const std::exception& error) {
    Log::error("{}", error.what());  // the list of updated assets is correct in memory, but couldn't be saved
  }
}

void AssetLoadTypeManager::clearList() {
  assetLoadTypeData_.emplace();
  names_.clear();
}

// Checks all paths before it adds the first one, and saves the list once.
void AssetLoadTypeManager::AddAssetLoadTypeItems(const std::vector<std::string>& paths) {
  const std::vector<KindAndName> assets = kindsAndNamesOf(paths);
  const std::scoped_lock lock(mutex_);
  if (!assetLoadTypeData_) read();
  add(assets);
}

void AssetLoadTypeManager::add(const std::vector<KindAndName>& assets) {
  if (assets.empty()) return;
  auto& list = assetLoadTypeData_->AssetLoadTypeItemList;
  for (const auto& [kind, name] : assets) {
    auto item = std::ranges::find(list, kind, &AssetLoadTypeItem::AssetType);
    if (item == list.end()) item = list.insert(list.end(), {kind});
    if (names_.emplace(kind, lowerCase(name)).second) item->StringNames.push_back(name);
  }
  save();
}

bool AssetLoadTypeManager::isAssetPath(std::string_view path) {
  std::vector<std::string_view> parts;
  for (size_t start = 0; start <= path.size(); start += parts.back().size() + 1)
    parts.push_back(path.substr(start, path.find('/', start) - start));
  return parts.size() >= 3 && parts[0] == "gameassets" && kindOf(parts[1]) &&
         std::ranges::none_of(parts, [](std::string_view part) {
           return part.empty() || part == "." || part == ".." || part.find_first_of({"\\\0", 2}) != part.npos;
         });
}

bool AssetLoadTypeManager::isUpdated(const std::string& path) const {
  if (!isAssetPath(path)) return false;
  const auto [kind, name] = kindAndNameOf(path);
  return GetIsBeAssetLoadTypeItemName(kind, name);
}

std::vector<AssetLoadTypeItem> AssetLoadTypeManager::GetAssetLoadTypeDataList() {
  const std::scoped_lock lock(mutex_);
  if (!assetLoadTypeData_) read();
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
  save();
}

void AssetLoadTypeManager::save() const {
  AppPersistentDataPathFileHelper::CreateLocalFile(assetLoadTypeDataName,
      writeJson(TypeConverter<AssetLoadTypeData>::write(assetLoadTypeData_.value_or(AssetLoadTypeData()))));
}

void AssetLoadTypeManager::DeleteAssetLoadTypeDataList() {
  const std::scoped_lock lock(mutex_);
  AppPersistentDataPathFileHelper::DeleteFile(assetLoadTypeDataName);
  clearList();
}

const MemberTable<AssetLoadTypeItem> kAssetLoadTypeItem =
    Members<&AssetLoadTypeItem::AssetType, &AssetLoadTypeItem::StringNames>{};
const MemberTable<AssetLoadTypeData> kAssetLoadTypeData = Members<&AssetLoadTypeData::AssetLoadTypeItemList>{};

}  // namespace Ostra
