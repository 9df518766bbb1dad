#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "tables/Table.h"
#include "values/Geometry.h"
#include "values/OrderedMap.h"

namespace Ostra {

class Sprite;
struct buildingsTableItem;
struct ClanBuildTableItem;
struct decoratesTableItem;
struct Equipment_advanceTableItem;
struct hero_advanceTableItem;
struct heroTableItem;
struct HeroTupoTableItem;
struct MasteryTableItem;
struct MatchTableItem;
struct obstaclesTableItem;
struct SoundTableItem;
struct SpellTableItem;
struct unitTableItem;

// The ids of the quality levels in the table Quality.
struct QualityType {
  static constexpr const char* Zero = "0";
  static constexpr const char* E = "1";
  static constexpr const char* N = "2";
  static constexpr const char* R = "3";
  static constexpr const char* SR = "4";
  static constexpr const char* SSR = "5";
  static constexpr const char* UR = "6";
};

enum class ShowItemType : int32_t { None, Item, Token, Hero, Soldier, Equipment, Fragment, Spoll, Title, Pst, Arm };

// Queries on the tables. A query for one row returns null if no row matches. If several rows match, most of these
// queries return the first one in the file.
namespace TableHelper {

// Converts the code of a kind of item in costs and rewards. For example, "Her" means a hero.
ShowItemType ToShowItemType(std::string_view catalogue);
std::shared_ptr<Sprite> GetSpriteByResCatalogAndResType(std::string_view catalogue, std::string_view id);
std::shared_ptr<Sprite> GetSpriteByShowItemTypeAndListID(ShowItemType kind, std::string_view id);

// These functions return the names of sprites for a quality.
std::string GetQualityBottomSpriteNameById(int32_t quality);
std::string GetQualityTopSpriteNameById(int32_t quality);
std::string GetQualityShopBottomNameById(int32_t quality);
std::string GetPropItemFrameSpriteNameByQuality(int32_t quality);
std::string GetFrameSpriteByQualityAndType(int32_t quality, std::string_view catalogue);

Color GetColorByQuality(int32_t quality);

std::string GetCoinIconByType(std::string_view type);
std::string GetCoinIconByType(int32_t index);
std::string GetSkillTypeIcon(int32_t type);
std::string GetSkillRangeIcon(int32_t type);
std::string GetHeroCountryText(int32_t forces);

const SoundTableItem* GetSoundByCodeName(std::string_view name);
const unitTableItem* GetSoldierByClientNameAndLevel(std::string_view name, int32_t level);
const unitTableItem* GetSoldierByCodeName(std::string_view name);

const buildingsTableItem* GetBuildByTID(std::string_view tid);
const buildingsTableItem* GetBuildByTIDLevel(std::string_view tid, int32_t level);
const buildingsTableItem* GetMaxLevelBuildByTID(std::string_view tid);
const buildingsTableItem* GetBuildByCodeNameAndLevel(std::string_view name, int32_t level);
std::vector<const buildingsTableItem*> GetBuildListByCodeName(std::string_view name);  // in ascending order of level
std::vector<const ClanBuildTableItem*> GetCLanBuildListByCodeName(std::string_view name);
const ClanBuildTableItem* GetMaxLevelBuildByCodeName(std::string_view name);
const obstaclesTableItem* GetObstacleByTID(std::string_view tid);
const obstaclesTableItem* GetObstaclesTableItemByCodeName(std::string_view name);
const obstaclesTableItem* GetObstaclesByListId(std::string_view id);
const decoratesTableItem* GetDecorateByTID(std::string_view tid);

const heroTableItem* GetHeroInfoByStrId(std::string_view id);
std::vector<const HeroTupoTableItem*> GetHeroTupoListByQuality(int32_t quality);         // in ascending order of level
std::vector<const hero_advanceTableItem*> GetHeroAdvanceListByQuality(int32_t quality);  // in ascending order of stars
const hero_advanceTableItem* GetHeroAdvanceByQualityAndStar(int32_t quality, int32_t star);
const Equipment_advanceTableItem* GetEquipmentAdvanceByQualityAndStar(int32_t quality, int32_t star);
// Returns for each level the experience that a hero needs to reach it from the previous level.
std::vector<int32_t> GetHeroLevelupExp(int32_t quality);
int32_t GetHeroLevelMaxByUserLv();  // the maximum level of heroes at the player's level

const SpellTableItem* GetSpellByLevel(std::string_view name, int32_t level);
int32_t GetSpellMaxLevel(std::string_view name);
int32_t GetSkillLockLevelByIndex(int32_t slot);  // the level of the town hall that unlocks the slot; 0 if none does

// Number of the row in the table Match that a player with this honour has reached, from 1.
int32_t GetHonorSection(int32_t honor);
const MatchTableItem* GetMatchTableItem(int32_t honor);
TableText GetWallTextureName(std::string_view titleId);
TableText GetNextGradeShenqiListID(std::string_view id);

// GetMasteryAddPropertyName returns the stat that a mastery raises. GetMasteryAddPropertyValue returns the increase per
// level.
std::string GetMasteryAddPropertyName(const MasteryTableItem& mastery);
float GetMasteryAddPropertyValue(const MasteryTableItem& mastery);

std::string ShieldText(std::string text);  // replaces banned words by **
bool HasBanChar(std::string_view text);

// Copies a record, or a list, map or pointer together with its contents. Pointers in the fields of a record aren't
// followed: the copy shares their objects.
template <class T>
std::shared_ptr<T> Clone(const T& object);

template <class T>
void Copy(T& to, const T& from) {
  to = from;
}
template <class T>
void Copy(std::shared_ptr<T>& to, const std::shared_ptr<T>& from) {
  to = from ? Clone(*from) : nullptr;
}
template <class T>
void Copy(std::vector<T>& to, const std::vector<T>& from) {
  for (const T& entry : from) Copy(to.emplace_back(), entry);
}
template <class Key, class T>
void Copy(OrderedMap<Key, T>& to, const OrderedMap<Key, T>& from) {
  for (const auto& [key, value] : from) Copy(to[key], value);
}

template <class T>
std::shared_ptr<T> Clone(const T& object) {
  auto copy = std::make_shared<std::remove_const_t<T>>();
  Copy(*copy, object);
  return copy;
}

}  // namespace TableHelper

}  // namespace Ostra
