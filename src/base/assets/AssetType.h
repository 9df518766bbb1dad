#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace Ostra {

// The kinds of assets that are loaded by name at run time. The numbers are saved in files.
enum class AssetType : int32_t {
  CityBattleMap,
  ClanLegionBattleMap,
  FirstLoad,
  EquipmentPic,
  ExcelDataBytesFile,
  IconObjectDictionary,
  HeroPic,
  FeatTexture,
  HeroName,
  GameUI,
  ScenePrefab,
  QualityBackground,
  ExploreLevelTexture,
  SkillTexture,
  ExplorerStageTexture,
  HeroModel,
  UnitModel,
  BuildModel,
  ParticleForBattle,
  ParticleForUI,
  Music,
  Sound,
  Voice,
  VoiceForDialog,
  JsonData,
  PveJsonData,
  TxtData,
  MapPrefab,
  HotScript,
  HotfixFile,
  FeatEventWordBg,
  WallTexture,
  LegionBattleUnitTexture,
  LegionPrefab,
  GuildTexture,
  PrivacyAgreementJsonData,
  Count
};

// Whether the function StrategyRelease empties the cache of a kind. FixedRelease ignores this setting.
enum class StrategyRelease { Clears, Ignored };

// The properties of a kind of asset. The caches in the files AssetItemManager*.h define which C++ class the assets
// have.
struct AssetTypeInfoAttribute {
  const char* name;
  const char* Extension;  // file name extension of the source file
  int32_t maxCount;       // maximum number in the cache; above it, the least recently used assets are released
  StrategyRelease release;
  // These files are loaded before the game starts. They are never released to make room for other assets.
  std::span<const char* const> DontRemoveByUseTimeFileNames = {};

  std::string AssetPath() const;  // for example "GameAssets/UnitModel/{0}"
};
const AssetTypeInfoAttribute& assetTypeInfo(AssetType kind);

// Assets of one kind that should be loaded in advance.
struct NeedLoadAssetsItem {
  Ostra::AssetType AssetType{};
  std::vector<std::string> FileNames;
};
struct NeedCacheAssetItem {
  Ostra::AssetType AssetType{};
  std::string FileName;
  int32_t UseCount = 0;  // number of copies that should be created in advance
};

// An empty name, or "-1" in the tables, means that there is no asset.
inline bool isNoAsset(const std::string& name) { return name.empty() || name == "-1"; }

}  // namespace Ostra
