#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace Ostra {

// The kinds of files that the game loads by name while it runs. The numbers are written into files.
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

// What StrategyRelease does to a cache. FixedRelease empties them all.
enum class StrategyRelease { Clears, Ignored };

// All that tells the kinds apart, but for the class of their objects: that stands in AssetItemManagers.h.
struct AssetTypeInfoAttribute {
  const char* name;
  const char* Extension;  // of the file as people edit it
  int32_t maxCount;       // the least recently used ones beyond this are let go
  StrategyRelease release;
  std::span<const char* const> DontRemoveByUseTimeFileNames = {};  // protected from that, and loaded before the game

  std::string AssetPath() const;  // "GameAssets/UnitModel/{0}"
};
const AssetTypeInfoAttribute& assetTypeInfo(AssetType kind);

// Records of what is needed, to be loaded or made ahead of time.
struct NeedLoadAssetsItem {
  Ostra::AssetType AssetType{};
  std::vector<std::string> FileNames;
};
struct NeedCacheAssetItem {
  Ostra::AssetType AssetType{};
  std::string FileName;
  int32_t UseCount = 0;  // copies of the template
};

// "", and "-1" in the tables, stand for no asset at all.
inline bool isNoAsset(const std::string& name) { return name.empty() || name == "-1"; }

}  // namespace Ostra
