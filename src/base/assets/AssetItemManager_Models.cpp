#include "assets/AssetItemManager_Models.h"

#include "core/RunPlatformHelper.h"
#include "tables/BuildingsModelMappingTableItem.h"
#include "tables/ExcelData.h"

namespace Ostra {

const std::string& AssetItemManager_BuildModel::convertName(const std::string& fileName) const {
  constexpr int32_t kLittleMemory = 1024;  // megabytes
  if (RunPlatformHelper::DeviceInfo().RAMSize > kLittleMemory) return fileName;
  if (!ExcelData::HasBuildingsModelMappingListID(fileName)) return fileName;
  return lighterModels_[fileName] = ExcelData::GetBuildingsModelMappingTableItem(fileName)->MappingModel.str();
}

}  // namespace Ostra
