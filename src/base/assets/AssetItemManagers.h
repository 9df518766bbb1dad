#pragma once

#include "assets/AssetItemManagerBase.h"
#include "drawing/Shader.h"
#include "drawing/Texture.h"
#include "objects/Template.h"
#include "resources/Archive.h"
#include "sound/AudioClip.h"
#include "world/Global.h"

namespace Ostra {

// A cache for each kind of asset:
//
//   const std::shared_ptr<Template> screen = AssetItemManager_GameUI::Instance().GetAssetItem("Dialog_Bag");

template <AssetType Kind, class T>
class AssetItemManager : public AssetItemManagerBase<T> {
public:
  static AssetItemManager& Instance() { return service<AssetItemManager>(); }
  AssetItemManager() : AssetItemManagerBase<T>(Kind) {}
};

using AssetItemManager_CityBattleMap = AssetItemManager<AssetType::CityBattleMap, Texture>;
using AssetItemManager_ClanLegionBattleMap = AssetItemManager<AssetType::ClanLegionBattleMap, Texture>;
using AssetItemManager_EquipmentPic = AssetItemManager<AssetType::EquipmentPic, Sprite>;
using AssetItemManager_ExcelDataBytesFile = AssetItemManager<AssetType::ExcelDataBytesFile, TextAsset>;
using AssetItemManager_HeroPic = AssetItemManager<AssetType::HeroPic, Texture>;
using AssetItemManager_FeatTexture = AssetItemManager<AssetType::FeatTexture, Texture>;
using AssetItemManager_HeroName = AssetItemManager<AssetType::HeroName, Texture>;
using AssetItemManager_ScenePrefab = AssetItemManager<AssetType::ScenePrefab, Template>;
using AssetItemManager_QualityBackground = AssetItemManager<AssetType::QualityBackground, Sprite>;
using AssetItemManager_ExploreLevelTexture = AssetItemManager<AssetType::ExploreLevelTexture, Texture>;
using AssetItemManager_SkillTexture = AssetItemManager<AssetType::SkillTexture, Texture>;
using AssetItemManager_ExplorerStageTexture = AssetItemManager<AssetType::ExplorerStageTexture, Texture>;
using AssetItemManager_HeroModel = AssetItemManager<AssetType::HeroModel, Template>;
using AssetItemManager_ParticleForBattle = AssetItemManager<AssetType::ParticleForBattle, Template>;
using AssetItemManager_ParticleForUI = AssetItemManager<AssetType::ParticleForUI, Template>;
using AssetItemManager_Music = AssetItemManager<AssetType::Music, AudioClip>;
using AssetItemManager_Sound = AssetItemManager<AssetType::Sound, AudioClip>;
using AssetItemManager_Voice = AssetItemManager<AssetType::Voice, AudioClip>;
using AssetItemManager_VoiceForDialog = AssetItemManager<AssetType::VoiceForDialog, AudioClip>;
using AssetItemManager_JsonData = AssetItemManager<AssetType::JsonData, TextAsset>;
using AssetItemManager_PveJsonData = AssetItemManager<AssetType::PveJsonData, TextAsset>;
using AssetItemManager_TxtData = AssetItemManager<AssetType::TxtData, TextAsset>;
using AssetItemManager_MapPrefab = AssetItemManager<AssetType::MapPrefab, Template>;
using AssetItemManager_HotScript = AssetItemManager<AssetType::HotScript, TextAsset>;
using AssetItemManager_HotfixFile = AssetItemManager<AssetType::HotfixFile, TextAsset>;
using AssetItemManager_FeatEventWordBg = AssetItemManager<AssetType::FeatEventWordBg, Sprite>;
using AssetItemManager_WallTexture = AssetItemManager<AssetType::WallTexture, Texture>;
using AssetItemManager_LegionBattleUnitTexture = AssetItemManager<AssetType::LegionBattleUnitTexture, Texture>;
using AssetItemManager_LegionPrefab = AssetItemManager<AssetType::LegionPrefab, Template>;
using AssetItemManager_GuildTexture = AssetItemManager<AssetType::GuildTexture, Texture>;
using AssetItemManager_PrivacyAgreementJsonData = AssetItemManager<AssetType::PrivacyAgreementJsonData, TextAsset>;

enum class FirstLoadType : int32_t { Button, Public, Main, Font, OtherAssets, Shader };

// Archives that stay open, so that all other assets can use their content.
class AssetItemManager_FirstLoad : public AssetItemManagerBase<Archive> {
public:
  static AssetItemManager_FirstLoad& Instance() { return service<AssetItemManager_FirstLoad>(); }
  AssetItemManager_FirstLoad() : AssetItemManagerBase(AssetType::FirstLoad) {}

  std::shared_ptr<const Shader> GetShader(const std::string& name) const { return Shader::named(name); }
  std::shared_ptr<Material> GrayMaterial();  // the material of disabled buttons; null until the shaders are loaded

protected:
  void onRemoved(const std::string& fileName) override;

private:
  std::shared_ptr<Material> grayMaterial_;
};

// The templates of screens by their ids.
class AssetItemManager_GameUI : public AssetItemManagerBase<Template> {
public:
  static AssetItemManager_GameUI& Instance() { return service<AssetItemManager_GameUI>(); }
  AssetItemManager_GameUI() : AssetItemManagerBase(AssetType::GameUI) {}

protected:
  void onAdded(const std::string& fileName, const std::shared_ptr<Asset>& asset) override;
};

}  // namespace Ostra
