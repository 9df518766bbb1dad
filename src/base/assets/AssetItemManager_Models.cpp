#include "assets/AssetItemManager_Models.h"

#include "core/RunPlatformHelper.h"
#include "resources/Archive.h"
#include "tables/BuildingsModelMappingTableItem.h"
#include "tables/ExcelData.h"
#include "values/Type.h"

namespace Ostra {

namespace {

constexpr int32_t kLittleMemory = 1024;  // megabytes

std::shared_ptr<Asset> readBakeResults(const std::string& path, const std::string& bytes) {
  auto results = std::make_shared<TextureBakeResults>();
  Reading reading(path);
  Ops<TextureBakeResults>::read(parseJson(bytes, path), *results, reading);
  return results;
}

}  // namespace

const std::type_info& ModelItemManager::targetLoadAssetObjectType() const { return typeid(Archive); }

std::shared_ptr<Asset> ModelItemManager::take(const LoadAssetItem& loaded) {
  Archive& archive = static_cast<Archive&>(*loaded.Obj);
  const std::string name = loaded.FileName.substr(loaded.FileName.rfind('/') + 1);
  std::shared_ptr<Template> model = archive.load<Template>(name);
  if (!model)
    Log::error("加载资源失败:{}:{}", assetTypeInfo(TargetAssetType()).name, loaded.FileName);
  else if (auto results = archive.load<TextureBakeResults>(name + "_TextureBakeResults"))
    bakeResultsDic_[loaded.FileName] = std::move(results);
  return model;
}

std::shared_ptr<TextureBakeResults> ModelItemManager::GetBuildTextureBakeResults(const std::string& name) const {
  const auto found = bakeResultsDic_.find(convertName(name));
  return found == bakeResultsDic_.end() ? nullptr : found->second;
}

const std::string& AssetItemManager_BuildModel::convertName(const std::string& fileName) const {
  if (RunPlatformHelper::DeviceInfo().RAMSize > kLittleMemory) return fileName;
  if (!ExcelData::HasBuildingsModelMappingListID(fileName)) return fileName;
  return lighterModels_[fileName] = ExcelData::GetBuildingsModelMappingTableItem(fileName)->MappingModel.str();
}

const AssetKind kBakeResults = AssetKind::of<TextureBakeResults>({".bake.json"}, readBakeResults);

const Described<TextureBakeResults> kTextureBakeResults =
    Members<&TextureBakeResults::texture, &TextureBakeResults::places>{};

}  // namespace Ostra
