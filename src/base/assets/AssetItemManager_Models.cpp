#include "assets/AssetItemManager_Models.h"

#include "core/RunPlatformHelper.h"
#include "tables/BuildingsModelMappingTableItem.h"
#include "tables/ExcelData.h"

namespace Ostra {

const std::string& AssetItemManager_BuildModel::convertName(const std::string& fileName) const {
  if (!RunPlatformHelper::DeviceInfo().hasLittleMemory()) return fileName;
  if (!ExcelData::HasBuildingsModelMappingListID(fileName)) return fileName;
  return lighterModels_[fileName] = ExcelData::GetBuildingsModelMappingTableItem(fileName)->MappingModel.str();
}

}  // namespace Ostra
