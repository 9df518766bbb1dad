#pragma once

#include <unordered_map>

#include "assets/AssetItemManagerBase.h"
#include "assets/TextureBakeResults.h"
#include "objects/Template.h"
#include "world/Global.h"

namespace Ostra {

// Models that come with the textures of their combined mesh.
class ModelItemManager : public AssetItemManagerBase<Template> {
public:
  using AssetItemManagerBase::AssetItemManagerBase;

  std::shared_ptr<TextureBakeResults> GetBuildTextureBakeResults(const std::string& name) const;  // none when unloaded

protected:
  const std::type_info& targetLoadAssetObjectType() const override;
  bool remembersMissing() const override { return false; }
  std::shared_ptr<Asset> take(const LoadAssetItem& loaded) override;
  void onRemoved(const std::string& fileName) override { bakeResultsDic_.erase(fileName); }

private:
  std::unordered_map<std::string, std::shared_ptr<TextureBakeResults>> bakeResultsDic_;
};

class AssetItemManager_UnitModel : public ModelItemManager {
public:
  static AssetItemManager_UnitModel& Instance() { return service<AssetItemManager_UnitModel>(); }
  AssetItemManager_UnitModel() : ModelItemManager(AssetType::UnitModel) {}
};

// On a device with little memory, some buildings share a lighter model.
class AssetItemManager_BuildModel : public ModelItemManager {
public:
  static AssetItemManager_BuildModel& Instance() { return service<AssetItemManager_BuildModel>(); }
  AssetItemManager_BuildModel() : ModelItemManager(AssetType::BuildModel) {}

protected:
  const std::string& convertName(const std::string& fileName) const override;

private:
  mutable std::unordered_map<std::string, std::string> lighterModels_;
};

}  // namespace Ostra
