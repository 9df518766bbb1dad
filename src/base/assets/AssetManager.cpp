#include "assets/AssetManager.h"

#include "assets/AssetItemManager_IconObjectDictionary.h"
#include "assets/AssetItemManager_Models.h"
#include "assets/AssetItemManagers.h"
#include "core/Hooks.h"

namespace Ostra {

namespace {

template <class... Managers>
std::array<IAssetItemManager*, sizeof...(Managers)> instances() {
  return {&Managers::Instance()...};
}

}  // namespace

AssetManager& AssetManager::Instance() { return service<AssetManager>(); }

AssetManager::AssetManager() {
  const auto all =
      instances<AssetItemManager_CityBattleMap, AssetItemManager_ClanLegionBattleMap, AssetItemManager_FirstLoad,
          AssetItemManager_EquipmentPic, AssetItemManager_ExcelDataBytesFile, AssetItemManager_IconObjectDictionary,
          AssetItemManager_HeroPic, AssetItemManager_FeatTexture, AssetItemManager_HeroName, AssetItemManager_GameUI,
          AssetItemManager_ScenePrefab, AssetItemManager_QualityBackground, AssetItemManager_ExploreLevelTexture,
          AssetItemManager_SkillTexture, AssetItemManager_ExplorerStageTexture, AssetItemManager_HeroModel,
          AssetItemManager_UnitModel, AssetItemManager_BuildModel, AssetItemManager_ParticleForBattle,
          AssetItemManager_ParticleForUI, AssetItemManager_Music, AssetItemManager_Sound, AssetItemManager_Voice,
          AssetItemManager_VoiceForDialog, AssetItemManager_JsonData, AssetItemManager_PveJsonData,
          AssetItemManager_TxtData, AssetItemManager_MapPrefab, AssetItemManager_HotScript, AssetItemManager_HotfixFile,
          AssetItemManager_FeatEventWordBg, AssetItemManager_WallTexture, AssetItemManager_LegionBattleUnitTexture,
          AssetItemManager_LegionPrefab, AssetItemManager_GuildTexture, AssetItemManager_PrivacyAgreementJsonData>();
  static_assert(all.size() == static_cast<size_t>(AssetType::Count));
  for (IAssetItemManager* manager : all) assetItemManagers_[static_cast<size_t>(manager->TargetAssetType())] = manager;
}

void AssetManager::Init() {
  hooks().iconSprite = [](IconType set, const std::string& name) {
    return AssetItemManager_IconObjectDictionary::Instance().GetIconSprite(set, name);
  };
}

IAssetItemManager& AssetManager::GetAssetItemManager(AssetType kind) const {
  if (static_cast<size_t>(kind) >= assetItemManagers_.size())
    throw Error("Unknown kind of asset: {}", static_cast<int32_t>(kind));
  return *assetItemManagers_[static_cast<size_t>(kind)];
}

void AssetManager::StrategyRelease() {
  for (IAssetItemManager* manager : assetItemManagers_) manager->StrategyRelease();
}

void AssetManager::FixedRelease() {
  for (IAssetItemManager* manager : assetItemManagers_) manager->FixedRelease();
}

RTTextManager& RTTextManager::Instance() { return service<RTTextManager>(); }

std::string RTTextManager::GetText(const std::string& fileName) const {
  const std::shared_ptr<TextAsset> text = AssetItemManager_TxtData::Instance().GetAssetItem(fileName);
  return text ? text->text() : "";
}

}  // namespace Ostra
