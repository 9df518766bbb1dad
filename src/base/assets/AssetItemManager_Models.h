#pragma once

#include "assets/AssetItemManagerBase.h"
#include "objects/Template.h"
#include "world/Global.h"

namespace Ostra {

class ModelItemManager : public AssetItemManagerBase<Template> {
public:
  using AssetItemManagerBase::AssetItemManagerBase;

protected:
  bool remembersMissing() const override { return false; }
};

class AssetItemManager_UnitModel : public ModelItemManager {
public:
  static AssetItemManager_UnitModel& Instance() { return service<AssetItemManager_UnitModel>(); }
  AssetItemManager_UnitModel() : ModelItemManager(AssetType::UnitModel) {}
};

// Caches models of buildings. On devices with little memory, some buildings share a simpler model.
class AssetItemManager_BuildModel : public ModelItemManager {
public:
  static AssetItemManager_BuildModel& Instance() { return service<AssetItemManager_BuildModel>(); }
  AssetItemManager_BuildModel() : ModelItemManager(AssetType::BuildModel) {}

protected:
  std::string_view convertName(std::string_view fileName) const override;
};

}  // namespace Ostra
