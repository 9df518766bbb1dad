#include "heroes/MajiaGameData.h"

#include "core/EventHelper.h"
#include "heroes/LineupData.h"
#include "heroes/PlayerHeroData.h"
#include "state/PlayerData.h"
#include "state/PlayerDataReset.h"

namespace Ostra::GameData::MajiaData {

namespace {

constexpr auto kLineup = BattleLineupType::MajiaLine;

const PlayerDataReset kOtherCities({.clear = [] { MajiaGameData::Instance().PassCityDic.clear(); }});

}  // namespace

OrderedMap<int64_t, std::string> MajiaGameData::HeroDic() const {
  OrderedMap<int64_t, std::string> heroes;
  for (const auto& [id, hero] : PlayerHeroData::Instance()) heroes[id] = hero->ListID;
  return heroes;
}

OrderedMap<int64_t, int32_t> MajiaGameData::LineHero() const {
  OrderedMap<int64_t, int32_t> places;
  if (const auto heroes = LineupData::Instance().GetLineupHeroList(kLineup))
    for (const LineupHero& hero : *heroes) places[hero.heroId] = hero.attackIndex;
  return places;
}

int32_t MajiaGameData::DiamondCount() const { return PlayerData::Instance().GetTok(TokenType::Gem); }

void MajiaGameData::AddLineHero(int64_t heroId, int32_t index) {
  LineupData::Instance().AddLineup(kLineup, {.attackIndex = index, .heroId = heroId});
  EventHelper::Do(onUpdataLineHero, heroId);
}

void MajiaGameData::RemoveLineHero(int64_t heroId) {
  if (!LineupData::Instance().IsInLineup(kLineup, heroId)) return;
  LineupData::Instance().RemoveLineup(kLineup, heroId);
  EventHelper::Do(onUpdataLineHero, heroId);
}

void MajiaGameData::AddPassCity(const std::string& listID) {
  if (PassCityDic.insert(listID, false)) EventHelper::Do(OnAddPassCity, listID);
}

void MajiaGameData::GetPassCityRewards(const std::string& listID) {
  bool* const isTaken = PassCityDic.find(listID);
  if (!isTaken) return;
  *isTaken = true;
  EventHelper::Do(OnAddPassCity, listID);
}

const MemberTable<MajiaGameData> kMajiaGameData = Members<&MajiaGameData::Instance, &MajiaGameData::PassCityDic,
    &MajiaGameData::onUpdataLineHero, &MajiaGameData::OnAddPassCity, &MajiaGameData::HeroDic, &MajiaGameData::LineHero,
    &MajiaGameData::DiamondCount, &MajiaGameData::AddLineHero, &MajiaGameData::RemoveLineHero,
    &MajiaGameData::AddPassCity, &MajiaGameData::GetPassCityRewards>{};

}  // namespace Ostra::GameData::MajiaData
