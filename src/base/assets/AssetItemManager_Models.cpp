#include "assets/AssetItemManager_Models.h"

#include "core/RunPlatformHelper.h"
#include "tables/BuildingsModelMappingTableItem.h"
#include "tables/ExcelData.h"

namespace Ostra {

std::string_view AssetItemManager_BuildModel::convertName(std::string_view fileName) const {
  if (!RunPlatformHelper::DeviceInfo().hasLittleMemory()) return fileName;
  if (!ExcelData::HasBuildingsModelMappingListID(fileName)) return fileName;
  return ExcelData::GetBuildingsModelMappingTableItem(fileName)->MappingModel;
}

}  // namespace Ostra
