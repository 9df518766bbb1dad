#include "assets/AssetType.h"

#include <algorithm>
#include <limits>

#include "assets/AssetNames.h"
#include "reflection/Type.h"
#include "values/Error.h"

namespace Ostra {

namespace {

constexpr int32_t kAll = std::numeric_limits<int32_t>::max();
constexpr auto Clears = StrategyRelease::Clears, Ignored = StrategyRelease::Ignored;
constexpr const char* kTemplate = ".template.json";

constexpr const char* kIconSets[] = {"BuildOperatButton", "Career", "ItemIcon", "Quality", "TokenIcon"};
constexpr const char* kMaps[] = {"Map1", "Internal"};

constexpr AssetTypeInfoAttribute kInfos[] = {
    {"CityBattleMap", ".png", 6, Clears},
    {"ClanLegionBattleMap", ".png", 6, Clears},
    {"FirstLoad", "", kAll, Ignored},
    {"EquipmentPic", ".png", 10, Clears},
    {"ExcelDataBytesFile", ".bytes", kAll, Clears},
    {"IconObjectDictionary", kTemplate, kAll, Clears, kIconSets},
    {"HeroPic", ".png", 15, Ignored},
    {"FeatTexture", ".png", kAll, Ignored},
    {"HeroName", ".png", 15, Ignored},
    {"GameUI", kTemplate, 25, Ignored},
    {"ScenePrefab", kTemplate, kAll, Clears, ScenePrefabNames},
    {"QualityBackground", ".png", 5, Clears},
    {"ExploreLevelTexture", ".png", kAll, Clears},
    {"SkillTexture", ".png", 50, Clears},
    {"ExplorerStageTexture", ".png", kAll, Clears},
    {"HeroModel", kTemplate, 20, Clears},
    {"UnitModel", kTemplate, 90, Clears},
    {"BuildModel", kTemplate, 100, Clears},
    {"ParticleForBattle", kTemplate, 150, Clears},
    {"ParticleForUI", kTemplate, 20, Clears},
    {"Music", ".mp3", kAll, Ignored},
    {"Sound", ".wav", 60, Clears},
    {"Voice", ".wav", kAll, Clears},
    {"VoiceForDialog", ".wav", 20, Clears},
    {"JsonData", ".json", kAll, Ignored},
    {"PveJsonData", ".json", kAll, Clears},
    {"TxtData", ".txt", kAll, Ignored},
    {"MapPrefab", kTemplate, kAll, Ignored, kMaps},
    {"HotScript", ".bytes", kAll, Ignored},
    {"HotfixFile", ".txt", kAll, Ignored},
    {"FeatEventWordBg", ".png", kAll, Clears},
    {"WallTexture", ".png", 1, Clears},
    {"LegionBattleUnitTexture", ".png", kAll, Clears},
    {"LegionPrefab", kTemplate, kAll, Clears},
    {"GuildTexture", ".png", 5, Clears},
    {"PrivacyAgreementJsonData", ".json", kAll, Ignored},
};
static_assert(std::size(kInfos) == static_cast<size_t>(AssetType::Count));
static_assert(std::ranges::all_of(kInfos, [](const AssetTypeInfoAttribute& info) {
  return static_cast<size_t>(info.maxCount) > info.DontRemoveByUseTimeFileNames.size();
}));

}  // namespace

const AssetTypeInfoAttribute& assetTypeInfo(AssetType kind) {
  if (static_cast<size_t>(kind) >= std::size(kInfos))
    throw Error("Unknown kind of asset: {}", static_cast<int32_t>(kind));
  return kInfos[static_cast<size_t>(kind)];
}

std::string AssetTypeInfoAttribute::AssetPath() const {
  const bool isTable = this == &assetTypeInfo(AssetType::ExcelDataBytesFile);
  return fmt::format("GameAssets/{}/{{0}}", isTable ? "ExcelData" : name);
}

const EnumTable<AssetType> kAssetType = []<size_t... Kind>(std::index_sequence<Kind...>) {
  return EnumTable<AssetType>{{kInfos[Kind].name, static_cast<AssetType>(Kind)}...};
}(std::make_index_sequence<std::size(kInfos)>());

const MemberTable<NeedLoadAssetsItem> kNeedLoadAssetsItem =
    Members<&NeedLoadAssetsItem::AssetType, &NeedLoadAssetsItem::FileNames>{};
const MemberTable<NeedCacheAssetItem> kNeedCacheAssetItem =
    Members<&NeedCacheAssetItem::AssetType, &NeedCacheAssetItem::FileName, &NeedCacheAssetItem::UseCount>{};

}  // namespace Ostra
