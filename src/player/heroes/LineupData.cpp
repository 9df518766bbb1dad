#include "heroes/LineupData.h"

#include "state/PlayerDataReset.h"

#include <algorithm>

namespace Ostra::GameData {

const PlayerDataReset kLineupRecord = PlayerDataReset::of<LineupData>();

namespace {

void sort(const LineupVO& lineup) {
  if (lineup.lineupHeros) rules::sortLineup(*lineup.lineupHeros);
}

auto isHero(int64_t id) {
  return [id](const LineupHero& hero) { return hero.heroId == id; };
}
auto hasPosition(int32_t attackIndex) {
  return [attackIndex](const LineupHero& hero) { return hero.attackIndex == attackIndex; };
}

template <class Predicate>
void eraseFirst(std::vector<LineupHero>& heroes, const Predicate& matches) {
  if (const auto found = std::ranges::find_if(heroes, matches); found != heroes.end()) heroes.erase(found);
}

}  // namespace

DataOperateResult LineupData::Load(const std::vector<BattleLineupType>& keys, const std::vector<LineupVO>& items) {
  for (const LineupVO& lineup : items) sort(lineup);
  return DataDictionary::Load(keys, items);
}

DataOperateResult LineupData::Add(const BattleLineupType& key, LineupVO value) {
  sort(value);
  return DataDictionary::Add(key, std::move(value));
}

DataOperateResult LineupData::UpdateData(const BattleLineupType& key, LineupVO value) {
  sort(value);
  return DataDictionary::UpdateData(key, std::move(value));
}

template <class Change>
void LineupData::change(BattleLineupType type, const Change& change) {
  LineupVO lineup = GetDataByKey(type);
  if (lineup.lineupHeros && change(*lineup.lineupHeros)) UpdateData(type, std::move(lineup));
}

void LineupData::AddLineup(BattleLineupType type, const LineupHero& hero) {
  change(type, [&](rules::Lineup& heroes) { return rules::addTo(heroes, hero); });
}

void LineupData::RemoveLineup(BattleLineupType type, int32_t attackIndex) {
  change(type, [&](std::vector<LineupHero>& heroes) {
    eraseFirst(heroes, hasPosition(attackIndex));
    return true;
  });
}

void LineupData::RemoveLineup(BattleLineupType type, int64_t heroGUID) {
  change(type, [&](rules::Lineup& heroes) {
    rules::removeFrom(heroes, heroGUID);
    return true;
  });
}

void LineupData::UpdateLineup(BattleLineupType type, int64_t upHeroId, int64_t donwHeroId) {
  change(type, [&](rules::Lineup& heroes) {
    rules::replaceHero(heroes, donwHeroId, upHeroId);
    return true;
  });
}

void LineupData::ReplaceLineup(BattleLineupType type, int64_t heroId1, int64_t heroId2) {
  change(type, [&](rules::Lineup& heroes) {
    rules::swapHeroes(heroes, heroId1, heroId2);
    return true;
  });
}

void LineupData::MoveLineup(BattleLineupType type, int64_t heroGuid, int32_t x, int32_t y, int32_t attackIndex) {
  change(type, [&](rules::Lineup& heroes) {
    rules::moveHero(heroes, heroGuid, {x, y}, attackIndex);
    return true;
  });
}

void LineupData::AddSpells(BattleLineupType type, const std::string& spellsListID) {
  LineupVO lineup = GetDataByKey(type);
  if (!lineup.lineupHeros) return;
  if (!lineup.spells) lineup.spells = std::make_shared<std::vector<std::string>>();
  if (std::ranges::find(*lineup.spells, spellsListID) == lineup.spells->end()) lineup.spells->push_back(spellsListID);
  UpdateData(type, lineup);
}

void LineupData::RemoveSpells(BattleLineupType type, const std::string& spellsListID) {
  const LineupVO lineup = GetDataByKey(type);
  if (lineup.spells && std::erase(*lineup.spells, spellsListID) > 0) UpdateData(type, lineup);
}

std::shared_ptr<std::vector<LineupHero>> LineupData::GetLineupHeroList(BattleLineupType type) const {
  return IsInit() ? GetDataByKey(type).lineupHeros : nullptr;
}
std::shared_ptr<std::vector<std::string>> LineupData::GetSpells(BattleLineupType type) const {
  return IsInit() ? GetDataByKey(type).spells : nullptr;
}

template <class Predicate>
LineupHero LineupData::findFirst(BattleLineupType type, const Predicate& matches) const {
  const auto heroes = GetLineupHeroList(type);
  if (!heroes) return {};
  const auto found = std::ranges::find_if(*heroes, matches);
  return found == heroes->end() ? LineupHero() : *found;
}

LineupHero LineupData::GetLineupHeroByHeroID(BattleLineupType type, int64_t guid) const {
  return findFirst(type, isHero(guid));
}
LineupHero LineupData::GetLineupHeroByAttackIndex(BattleLineupType type, int32_t attackIndex) const {
  return findFirst(type, hasPosition(attackIndex));
}

int32_t LineupData::GetAttackIndex(BattleLineupType type, int64_t heroGuid) const {
  const LineupHero hero = GetLineupHeroByHeroID(type, heroGuid);
  return hero.heroId == 0 ? -1 : hero.attackIndex;
}
Pos LineupData::GetPos(BattleLineupType type, int64_t heroGuid) const {
  return GetLineupHeroByHeroID(type, heroGuid).pos;
}
bool LineupData::IsInLineup(BattleLineupType type, int64_t heroGuid) const {
  return GetAttackIndex(type, heroGuid) >= 0;
}
bool LineupData::IsInLineupByAttackIndex(BattleLineupType type, int32_t attackIndex) const {
  return GetLineupHeroByAttackIndex(type, attackIndex).heroId != 0;
}

const MemberTable<LineupVO> kLineupVO = Members<&LineupVO::lineupHeros, &LineupVO::spells>{};

const MemberTable<LineupData> kLineupData = {
    DictionaryMembers<LineupData>{},
    Members<&LineupData::Instance, &LineupData::AddLineup, taking<BattleLineupType, int32_t>(&LineupData::RemoveLineup),
        &LineupData::UpdateLineup, &LineupData::ReplaceLineup, &LineupData::MoveLineup, &LineupData::AddSpells,
        &LineupData::RemoveSpells, &LineupData::GetLineupHeroByHeroID, &LineupData::GetLineupHeroByAttackIndex,
        &LineupData::GetAttackIndex, &LineupData::GetPos, &LineupData::IsInLineup,
        &LineupData::IsInLineupByAttackIndex>{},
    {"GetLineupHeroList",  // scripts receive heroes and tactics as plain lists, never nil
        +[](const NotNull<LineupData>& lineups, BattleLineupType type) {
          const auto heroes = lineups->GetLineupHeroList(type);
          return heroes ? *heroes : std::vector<LineupHero>();
        }},
    {"GetSpells",
        +[](const NotNull<LineupData>& lineups, BattleLineupType type) {
          const auto spells = lineups->GetSpells(type);
          return spells ? *spells : std::vector<std::string>();
        }},
};

}  // namespace Ostra::GameData

namespace Ostra {

const EnumTable<BattleLineupType> kBattleLineupType =
    Members<BattleLineupType::Default, BattleLineupType::NoLineup, BattleLineupType::Attack, BattleLineupType::Defend,
        BattleLineupType::Arena, BattleLineupType::Performing, BattleLineupType::MajiaLine>{};

}  // namespace Ostra
