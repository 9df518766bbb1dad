#include "tables/TableHelper.h"

#include <algorithm>
#include <array>

#include "core/EventHelper.h"
#include "core/GameColors.h"
#include "core/Hooks.h"
#include "core/IconType.h"
#include "core/Session.h"
#include "drawing/Texture.h"
#include "tables/BannedWords.h"
#include "tables/ClanBuildTableItem.h"
#include "tables/EquipmentTableItem.h"
#include "tables/Equipment_advanceTableItem.h"
#include "tables/ExcelData.h"
#include "tables/FragmentTableItem.h"
#include "tables/HeroTupoTableItem.h"
#include "tables/ItemTableItem.h"
#include "tables/LanguageManager.h"
#include "tables/MasteryTableItem.h"
#include "tables/MatchTableItem.h"
#include "tables/QualityTableItem.h"
#include "tables/SoundTableItem.h"
#include "tables/SpellTableItem.h"
#include "tables/SpoilTableItem.h"
#include "tables/UserShenqiTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/hero_advanceTableItem.h"
#include "tables/hero_levelsTableItem.h"
#include "tables/obstaclesTableItem.h"
#include "tables/title_iconTableItem.h"
#include "tables/tokenTableItem.h"
#include "tables/townhall_levelsTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra::TableHelper {

namespace {

template <class Row, class Fits>
const Row* first(const Table<Row>& table, const Fits& fits) {
  for (const Row& row : table)
    if (fits(row)) return &row;
  return nullptr;
}

template <class Row, class Fits>
std::vector<const Row*> sorted(const Table<Row>& table, int32_t Row::* by, const Fits& fits) {
  std::vector<const Row*> rows;
  const auto value = [by](const Row* row) { return row->*by; };
  for (const Row& row : table)
    if (fits(row)) rows.insert(std::ranges::upper_bound(rows, row.*by, {}, value), &row);
  return rows;
}

template <class Row, class Fits>
const Row* highest(const Table<Row>& table, const Fits& fits) {
  const auto rows = sorted(table, &Row::Level, fits);
  return rows.empty() ? nullptr : rows.back();
}

std::string ofQuality(int32_t quality, TableText QualityTableItem::* column) {
  const auto row = ExcelData::GetQualityTableItem(std::to_string(quality));
  return row ? row->*column : TableText();
}

template <class Row>
std::shared_ptr<Sprite> icon(IconType set, const Row* row, TableText Row::* column) {
  return row ? hooks().iconSprite(set, row->*column) : nullptr;
}

template <size_t count>
std::string fromList(const std::array<const char*, count>& list, int32_t index) {
  if (index < 0 || std::cmp_greater_equal(index, count))
    throw Error("Unknown icon index {}. It must be less than {}.", index, count);
  return fmt::format("icon_{}", list[static_cast<size_t>(index)]);
}

constexpr std::array kMasteryStats = {std::pair("MaxHP", &MasteryTableItem::MaxHP),
    std::pair("SecondAttack", &MasteryTableItem::SecondAttack),
    std::pair("SecondCityAttack", &MasteryTableItem::SecondCityAttack),
    std::pair("Technique", &MasteryTableItem::Technique), std::pair("Defence", &MasteryTableItem::Defence)};

}  // namespace

ShowItemType ToShowItemType(std::string_view catalogue) {
  static const OrderedMap<std::string, ShowItemType> kKinds = {{"Ite", ShowItemType::Item},
      {"Fra", ShowItemType::Fragment}, {"Her", ShowItemType::Hero}, {"Equ", ShowItemType::Equipment},
      {"Uni", ShowItemType::Soldier}, {"Tok", ShowItemType::Token}, {"Res", ShowItemType::Token},
      {"Gem", ShowItemType::Token}, {"Pnt", ShowItemType::Token}, {"Exp", ShowItemType::Token},
      {"Exp_City", ShowItemType::Token}, {"Exp_Vip", ShowItemType::Token}, {"Elixir", ShowItemType::Token},
      {"Gold", ShowItemType::Token}, {"Spo", ShowItemType::Spoll}, {"Tit", ShowItemType::Title},
      {"Pst", ShowItemType::Pst}, {"Arm", ShowItemType::Arm}};
  if (catalogue.empty()) return ShowItemType::None;
  if (const ShowItemType* kind = kKinds.find(catalogue)) return *kind;
  EventHelper::DoException("ToShowItemType 转换失败:{}", catalogue);
  return ShowItemType::None;
}

std::shared_ptr<Sprite> GetSpriteByResCatalogAndResType(std::string_view catalogue, std::string_view id) {
  return GetSpriteByShowItemTypeAndListID(ToShowItemType(catalogue), id);
}

std::shared_ptr<Sprite> GetSpriteByShowItemTypeAndListID(ShowItemType kind, std::string_view id) {
  switch (kind) {
    case ShowItemType::Item: return icon(IconType::ItemIcon, ExcelData::GetItemTableItem(id), &ItemTableItem::Icon);
    case ShowItemType::Token:
      return icon(IconType::TokenIcon, ExcelData::GettokenTableItem(id), &tokenTableItem::TokenIcon);
    case ShowItemType::Hero: return icon(IconType::HeroIcon, ExcelData::GetheroTableItem(id), &heroTableItem::Icon);
    case ShowItemType::Soldier:
      return icon(IconType::SoldierIcon, ExcelData::GetunitTableItem(id), &unitTableItem::Icon);
    case ShowItemType::Equipment:
      return icon(IconType::EquipmentIcon, ExcelData::GetEquipmentTableItem(id), &EquipmentTableItem::Icon);
    case ShowItemType::Spoll: return icon(IconType::SpellIcon, ExcelData::GetSpoilTableItem(id), &SpoilTableItem::Icon);
    case ShowItemType::Title:
      return icon(IconType::TitleIcon, ExcelData::Gettitle_iconTableItem(id), &title_iconTableItem::HeadIcon);
    case ShowItemType::Fragment: {
      const auto fragment = ExcelData::GetFragmentTableItem(id);
      if (!fragment) return nullptr;
      static constexpr std::array kTargets = {
          ShowItemType::Hero, ShowItemType::Soldier, ShowItemType::Equipment, ShowItemType::Item};
      const int32_t type = fragment->FragmentType;
      if (type >= 1 && std::cmp_less_equal(type, kTargets.size()))
        return GetSpriteByShowItemTypeAndListID(kTargets[static_cast<size_t>(type - 1)], id);
      EventHelper::DoException("未处理的类型:{}", type);
      return GetSpriteByShowItemTypeAndListID(ShowItemType::Hero, id);
    }
    default: return nullptr;
  }
}

std::string GetQualityBottomSpriteNameById(int32_t quality) {
  return ofQuality(quality, &QualityTableItem::heroquality_bottom);
}
std::string GetQualityTopSpriteNameById(int32_t quality) {
  return ofQuality(quality, &QualityTableItem::ItemBoxQuality);
}
std::string GetQualityShopBottomNameById(int32_t quality) {
  return ofQuality(quality, &QualityTableItem::shopquality_bottom);
}
std::string GetPropItemFrameSpriteNameByQuality(int32_t quality) {
  return ofQuality(quality, &QualityTableItem::frame_item);
}
std::string GetFrameSpriteByQualityAndType(int32_t quality, std::string_view catalogue) {
  const bool hasRank = catalogue == "Her" || catalogue == "Equ" || catalogue == "Uni";
  return ofQuality(quality, hasRank ? &QualityTableItem::heroquality_top : &QualityTableItem::frame_item);
}

Color GetColorByQuality(int32_t quality) {
  switch (quality) {
    case 1: return *GameUtility::ColorGreen;
    case 2: return GameUtility::ColorBlue;
    case 3: return GameUtility::ColorPurple;
    case 4: return GameUtility::ColorOrange;
    default: return *GameUtility::NormalColor;
  }
}

std::string GetCoinIconByType(std::string_view type) { return type == "Elixir" ? "icon_Elixir" : "icon_Gold"; }
std::string GetCoinIconByType(int32_t index) { return fromList(std::array{"Gold", "Elixir"}, index); }
std::string GetSkillTypeIcon(int32_t type) { return fromList(std::array{"jinzhan", "yuancheng", "zhiliao"}, type); }
std::string GetSkillRangeIcon(int32_t type) {
  return fromList(std::array{"danti", "fanwei", "shanxing", "zhixian", "zhouwei"}, type);
}
std::string GetHeroCountryText(int32_t forces) {
  return LanguageManager::GetLanguageText(fmt::format("TableHelper_{:03}", forces + 1));
}

const SoundTableItem* GetSoundByCodeName(std::string_view name) {
  return first(ExcelData::GetSoundDic(), [&](const auto& row) { return row.TID == name; });
}
const unitTableItem* GetSoldierByClientNameAndLevel(std::string_view name, int32_t level) {
  return first(ExcelData::GetunitDic(), [&](const auto& row) { return row.Level == level && row.ClientName == name; });
}
const unitTableItem* GetSoldierByCodeName(std::string_view name) {
  return first(ExcelData::GetunitDic(), [&](const auto& row) { return row.Name == name; });
}

const buildingsTableItem* GetBuildByTID(std::string_view tid) {
  return first(ExcelData::GetbuildingsDic(), [&](const auto& row) { return row.TID == tid; });
}
const buildingsTableItem* GetBuildByTIDLevel(std::string_view tid, int32_t level) {
  return first(ExcelData::GetbuildingsDic(), [&](const auto& row) { return row.Level == level && row.TID == tid; });
}
const buildingsTableItem* GetMaxLevelBuildByTID(std::string_view tid) {
  return highest(ExcelData::GetbuildingsDic(), [&](const auto& row) { return row.TID == tid; });
}
const buildingsTableItem* GetBuildByCodeNameAndLevel(std::string_view name, int32_t level) {
  return first(ExcelData::GetbuildingsDic(),
      [&](const auto& row) { return row.Level == level && row.BuildingCodenameClient == name; });
}
std::vector<const buildingsTableItem*> GetBuildListByCodeName(std::string_view name) {
  return sorted(ExcelData::GetbuildingsDic(), &buildingsTableItem::Level,
      [&](const auto& row) { return row.BuildingCodenameClient == name; });
}
std::vector<const ClanBuildTableItem*> GetCLanBuildListByCodeName(std::string_view name) {
  return sorted(ExcelData::GetClanBuildDic(), &ClanBuildTableItem::Level,
      [&](const auto& row) { return row.BuildingCodename == name; });
}
const ClanBuildTableItem* GetMaxLevelBuildByCodeName(std::string_view name) {
  return highest(ExcelData::GetClanBuildDic(), [&](const auto& row) { return row.BuildingCodename == name; });
}
const obstaclesTableItem* GetObstacleByTID(std::string_view tid) {
  return first(ExcelData::GetobstaclesDic(), [&](const auto& row) { return row.TID == tid; });
}
const obstaclesTableItem* GetObstaclesTableItemByCodeName(std::string_view name) {
  return first(ExcelData::GetobstaclesDic(), [&](const auto& row) { return row.BuildingCodenameClient == name; });
}
const obstaclesTableItem* GetObstaclesByListId(std::string_view id) { return ExcelData::GetobstaclesTableItem(id); }
const decoratesTableItem* GetDecorateByTID(std::string_view tid) {
  return first(ExcelData::GetdecoratesDic(), [&](const auto& row) { return row.TID == tid; });
}

const heroTableItem* GetHeroInfoByStrId(std::string_view id) { return ExcelData::GetheroTableItem(id); }
std::vector<const HeroTupoTableItem*> GetHeroTupoListByQuality(int32_t quality) {
  return sorted(
      ExcelData::GetHeroTupoDic(), &HeroTupoTableItem::Level, [&](const auto& row) { return row.Quality == quality; });
}
std::vector<const hero_advanceTableItem*> GetHeroAdvanceListByQuality(int32_t quality) {
  return sorted(ExcelData::Gethero_advanceDic(), &hero_advanceTableItem::StarLv,
      [&](const auto& row) { return row.Quality == quality; });
}
const hero_advanceTableItem* GetHeroAdvanceByQualityAndStar(int32_t quality, int32_t star) {
  return first(
      ExcelData::Gethero_advanceDic(), [&](const auto& row) { return row.Quality == quality && row.StarLv == star; });
}
const Equipment_advanceTableItem* GetEquipmentAdvanceByQualityAndStar(int32_t quality, int32_t star) {
  return first(ExcelData::GetEquipment_advanceDic(),
      [&](const auto& row) { return row.Quality == quality && row.StarLv == star; });
}
std::vector<int32_t> GetHeroLevelupExp(int32_t quality) {
  std::vector<int32_t> costs;
  for (const auto& row : ExcelData::Gethero_levelsDic()) costs.push_back(row.GetQualityExpByIndex(quality));
  return costs;
}
int32_t GetHeroLevelMaxByUserLv() {
  int32_t highest = 0;
  for (const auto& row : ExcelData::Gethero_levelsDic())
    if (row.CityLevel <= session().level()) highest = std::max(highest, row.ID);
  return highest;
}

const SpellTableItem* GetSpellByLevel(std::string_view name, int32_t level) {
  return first(
      ExcelData::GetSpellDic(), [&](const auto& row) { return row.Level == level && row.ClientCodename == name; });
}
int32_t GetSpellMaxLevel(std::string_view name) {
  return static_cast<int32_t>(
      std::ranges::count_if(ExcelData::GetSpellDic(), [&](const auto& row) { return row.ClientCodename == name; }));
}
int32_t GetSkillLockLevelByIndex(int32_t slot) {
  const auto level =
      first(ExcelData::Gettownhall_levelsDic(), [&](const auto& row) { return row.SpellNum == slot + 1; });
  return level ? level->ListID.number().value_or(0) : 0;
}

int32_t GetHonorSection(int32_t honor) {
  int32_t section = 1, position = 0;
  for (const auto& row : ExcelData::GetMatchDic()) {
    ++position;
    if (row.Cup_min <= honor) section = position;
  }
  return section;
}
const MatchTableItem* GetMatchTableItem(int32_t honor) {
  const MatchTableItem* reached = nullptr;
  for (const auto& row : ExcelData::GetMatchDic()) {
    if (row.Cup_min > honor) break;
    reached = &row;
  }
  return reached;
}
TableText GetWallTextureName(std::string_view titleId) {
  return ExcelData::Hastitle_iconListID(titleId) ? ExcelData::Gettitle_iconTableItem(titleId)->Wall : TableText();
}
TableText GetNextGradeShenqiListID(std::string_view id) {
  const auto present = ExcelData::GetUserShenqiTableItem(id);
  if (!present) return {};
  const auto next = first(
      ExcelData::GetUserShenqiDic(), [&](const auto& row) { return row.Grade > present->Grade && row.Level == 0; });
  return next ? next->ListID : TableText();
}

std::string GetMasteryAddPropertyName(const MasteryTableItem& mastery) {
  for (const auto& [name, stat] : kMasteryStats)
    if (mastery.*stat > 0) return name;
  return {};
}
float GetMasteryAddPropertyValue(const MasteryTableItem& mastery) {
  for (const auto& [name, stat] : kMasteryStats)
    if (mastery.*stat > 0) return mastery.*stat;
  return 0;
}

std::string ShieldText(std::string text) {
  for (const auto& row : ExcelData::GetSetNameBanDic()) {
    const std::string_view word = row.Name;
    if (word.empty()) continue;
    for (size_t at = 0; (at = text.find(word, at)) != std::string::npos; at += 2) text.replace(at, word.size(), "**");
  }
  return text;
}
bool HasBanChar(std::string_view text) { return hasBannedWord(text, ExcelData::GetSetNameBanDic()); }

}  // namespace Ostra::TableHelper

namespace Ostra {

struct TableQuestions {};

// Scripts call these functions like this: native.TableQuestions.GetSoundByCodeName("Her_yunque")
const MemberTable<TableQuestions> kTableQuestions = Members<&TableHelper::ToShowItemType,
    &TableHelper::GetSpriteByResCatalogAndResType, &TableHelper::GetSpriteByShowItemTypeAndListID,
    &TableHelper::GetQualityBottomSpriteNameById, &TableHelper::GetQualityTopSpriteNameById,
    &TableHelper::GetQualityShopBottomNameById, &TableHelper::GetPropItemFrameSpriteNameByQuality,
    &TableHelper::GetFrameSpriteByQualityAndType, &TableHelper::GetColorByQuality,
    taking<std::string_view>(&TableHelper::GetCoinIconByType), taking<int32_t>(&TableHelper::GetCoinIconByType),
    &TableHelper::GetSkillTypeIcon, &TableHelper::GetSkillRangeIcon, &TableHelper::GetHeroCountryText,
    &TableHelper::GetSoundByCodeName, &TableHelper::GetSoldierByClientNameAndLevel, &TableHelper::GetSoldierByCodeName,
    &TableHelper::GetBuildByTID, &TableHelper::GetBuildByTIDLevel, &TableHelper::GetMaxLevelBuildByTID,
    &TableHelper::GetBuildByCodeNameAndLevel, &TableHelper::GetBuildListByCodeName,
    &TableHelper::GetCLanBuildListByCodeName, &TableHelper::GetMaxLevelBuildByCodeName, &TableHelper::GetObstacleByTID,
    &TableHelper::GetObstaclesTableItemByCodeName, &TableHelper::GetObstaclesByListId, &TableHelper::GetDecorateByTID,
    &TableHelper::GetHeroInfoByStrId, &TableHelper::GetHeroTupoListByQuality, &TableHelper::GetHeroAdvanceListByQuality,
    &TableHelper::GetHeroAdvanceByQualityAndStar, &TableHelper::GetEquipmentAdvanceByQualityAndStar,
    &TableHelper::GetHeroLevelupExp, &TableHelper::GetHeroLevelMaxByUserLv, &TableHelper::GetSpellByLevel,
    &TableHelper::GetSpellMaxLevel, &TableHelper::GetSkillLockLevelByIndex, &TableHelper::GetHonorSection,
    &TableHelper::GetMatchTableItem, &TableHelper::GetWallTextureName, &TableHelper::GetNextGradeShenqiListID,
    &TableHelper::GetMasteryAddPropertyName, &TableHelper::GetMasteryAddPropertyValue>{};

}  // namespace Ostra
