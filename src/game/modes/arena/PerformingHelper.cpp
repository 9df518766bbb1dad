#include "modes/arena/PerformingHelper.h"

#include <algorithm>

#include "heroes/BuildingAddress.h"
#include "heroes/HeroHelper.h"
#include "heroes/PerformingData.h"
#include "heroes/PlayerHeroData.h"
#include "net/messages/Battles.h"
#include "tables/PVP_Limit_BattleTableItem.h"
#include "tables/heroTableItem.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

using GameData::LineupData, GameData::LineupHero, GameData::PerformingData;

std::vector<LineupHero> PerformingHelper::HeroFormList() const {
  const auto lineup = LineupData::Instance().GetLineupHeroList(battleLineupType);
  return lineup ? *lineup : std::vector<LineupHero>();
}

int32_t PerformingHelper::HeroNum() const {
  const PVP_Limit_BattleTableItem* const season = PerformingData::Instance().CurTable();
  return season ? season->HeroNum : 0;
}

std::vector<std::shared_ptr<HeroData>> PerformingHelper::strongest(
    BattleLineupType lineup, const std::function<bool(const HeroData&)>& fits) {
  std::vector<std::pair<int32_t, std::shared_ptr<HeroData>>> ranked;
  for (const auto& [guid, hero] : GameData::PlayerHeroData::Instance())
    if (fits(*hero)) ranked.emplace_back(HeroHelper::GetHeroBattleValue(*hero, lineup), hero);
  std::ranges::stable_sort(ranked, std::greater(), [](const auto& each) { return each.first; });
  std::vector<std::shared_ptr<HeroData>> chosen;
  for (const auto& [strength, hero] : ranked)
    if (std::ranges::none_of(chosen, [&](const auto& each) { return each->ListID == hero->ListID; }))
      chosen.push_back(hero);
  return chosen;
}

namespace {

bool isAllowed(const HeroData& hero) {
  return hero.heroTableItem && !PerformingData::Instance().IsLimitCareer(hero.heroTableItem->PVPLimitCareer);
}

}  // namespace

std::vector<std::shared_ptr<HeroData>> PerformingHelper::heroesFor(int32_t attackIndex) const {
  std::vector<std::string> kinds;  // the heroes in all slots except for `attackIndex`, as ids of the table hero
  for (const LineupHero& place : HeroFormList())
    if (const auto hero = GameData::PlayerHeroData::Instance().GetDataByKey(place.heroId);
        hero && place.attackIndex != attackIndex)
      kinds.push_back(hero->ListID);
  return strongest(battleLineupType, [&](const HeroData& hero) {
    return isAllowed(hero) && std::ranges::count(kinds, hero.ListID) == 0 &&
           !LineupData::Instance().IsInLineup(battleLineupType, hero.GUID);
  });
}

void PerformingHelper::OneKeyHeroPalying() {
  const int32_t wanted = HeroNum();
  if (wanted == 0) return;
  const auto chosen = strongest(battleLineupType, &isAllowed);
  if (std::ssize(chosen) < wanted) return screens().DriftAlertName("Panel_PerformingScript_28");
  LineupData::Instance().UpdateData(
      battleLineupType, {std::make_shared<std::vector<LineupHero>>(), std::make_shared<std::vector<std::string>>()});
  for (int32_t i = 0; i < wanted; ++i) HeroPlaying({.attackIndex = i + 1, .heroId = chosen[i]->GUID});
}

void PerformingHelper::HeroPlaying(const LineupHero& entry) {
  if (std::ssize(HeroFormList()) >= HeroNum()) return;
  LineupData::Instance().AddLineup(battleLineupType, entry);
  submit();
}

void PerformingHelper::HeroReplace(int64_t heroId1, int64_t heroId2, int32_t targetIndex) {
  if (heroId2 < 1)
    LineupData::Instance().MoveLineup(battleLineupType, heroId1, 0, 0, targetIndex);
  else
    LineupData::Instance().ReplaceLineup(battleLineupType, heroId1, heroId2);
  submit();
}

bool PerformingHelper::isReady() const {
  const auto fits = [](const LineupHero& place) {
    const auto hero = GameData::PlayerHeroData::Instance().GetDataByKey(place.heroId);
    return hero && isAllowed(*hero);
  };
  return isComplete() && std::ranges::all_of(HeroFormList(), fits);
}

void PerformingHelper::submit() const {
  if (!isComplete()) return;
  C2S_ArenaRank_Set_Lineup lineup;
  for (const LineupHero& place : HeroFormList()) lineup.heroes.push_back({place.heroId, place.attackIndex});
  BuildingAddress::townHall().send(lineup);
}

const MemberTable<PerformingHelper> kPerformingHelper = Members<&PerformingHelper::Instance,
    &PerformingHelper::OneKeyHeroPalying, &PerformingHelper::HeroNum, &PerformingHelper::heroesFor>{};

}  // namespace Ostra
