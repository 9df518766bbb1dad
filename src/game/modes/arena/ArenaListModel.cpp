#include "modes/arena/ArenaListModel.h"

#include <algorithm>

#include "heroes/HeroData.h"
#include "reflection/NotNull.h"
#include "rules/Duels.h"
#include "state/JsonNeeds.h"
#include "tables/heroTableItem.h"

namespace Ostra {

namespace {

constexpr size_t kMostHeroes = 8;
constexpr int32_t kMostOpponents = 5;

std::string textIn(const Json& json, const char* name) {
  const Json* const value = member(json, name);
  return value && !value->is_null() ? jsonText(*value) : "";
}

}  // namespace

ArenaListModel::ArenaListModel(const ArenaSimVO& opponent)
    : CityLevel(opponent.cityLevel),
      CityName(opponent.cityName),
      Index(opponent.index),
      UserID(opponent.userId),
      Title(opponent.title),
      Head(opponent.head) {
  for (const HeroSimVO& hero : opponent.heros) {
    Might += hero.might;
    if (ArenaheroData.size() < kMostHeroes)
      ArenaheroData.push_back({std::to_string(hero.id), hero.codename, std::to_string(hero.level),
          std::to_string(hero.advance), std::to_string(hero.tupoCount)});
  }
}

void ArenaListModel::FillFromArena(const Json& json) {
  *this = {};
  CityLevel = needInt(json, "cityLevel");
  CityName = needText(json, "cityName");
  Index = needInt(json, "index");
  UserID = needLong(json, "userId");
  Title = textIn(json, "title");
  ActivityTitle = textIn(json, "activityTitle");
  Head = textIn(json, "head");
  for (const Json& hero : needList(json, "heros")) {
    if (member(hero, "might")) Might += needInt(hero, "might");
    if (ArenaheroData.size() < kMostHeroes)
      ArenaheroData.push_back({textIn(hero, "heroId"), textIn(hero, "codename"), textIn(hero, "level"),
          textIn(hero, "advance"), textIn(hero, "tupoCount")});
  }
}

std::vector<ArenaListModel> ArenaListModel::opponents(const std::vector<ArenaListModel>& ladder, int32_t own) {
  std::vector<ArenaListModel> near, chosen;
  for (const ArenaListModel& player : ladder)
    if (rules::mayChallenge(own, player.Index)) near.push_back(player);
  if (near.empty()) return {};
  const int32_t first = near.front().Index, reach = near.back().Index - first;
  for (const ArenaListModel& player : near)
    if (const auto count = static_cast<int32_t>(chosen.size());
        count < kMostOpponents && player.Index >= first + count * reach / (kMostOpponents - 1))
      chosen.push_back(player);
  return chosen;
}

const MemberTable<ArenaHeroData> kArenaHeroData = {
    Members<&ArenaHeroData::ID, &ArenaHeroData::HeroCodeName, &ArenaHeroData::HeroLevel, &ArenaHeroData::HeroStar,
        &ArenaHeroData::HeroTupoLevel, &ArenaHeroData::heroInfoTable>{},
    {"Of",
        +[](const NotNull<HeroData>& hero) {
          return ArenaHeroData{std::to_string(hero->GUID), hero->ListID, std::to_string(hero->Level),
              std::to_string(hero->Star), std::to_string(hero->tupoCount), hero->heroTableItem};
        }},
};
const MemberTable<ArenaListModel> kArenaListModel = Members<&ArenaListModel::CityLevel, &ArenaListModel::CityName,
    &ArenaListModel::ArenaheroData, &ArenaListModel::heroData, &ArenaListModel::Index, &ArenaListModel::UserID,
    &ArenaListModel::Title, &ArenaListModel::ActivityTitle, &ArenaListModel::Head, &ArenaListModel::Might,
    &ArenaListModel::FillFromArena>{};

}  // namespace Ostra
