#include "heroes/LineupHelper.h"

#include <algorithm>

#include "core/GameConfigManager.h"
#include "heroes/CombatPowerTracker.h"
#include "heroes/HeroHelper.h"
#include "heroes/LineupServerMessage.h"
#include "heroes/PlayerHeroData.h"

namespace Ostra {

namespace {

using GameData::LineupData;
using Hero = LineupHelper::Hero;

constexpr std::array kLinkedLineups = {BattleLineupType::Attack, BattleLineupType::Defend, BattleLineupType::Arena};

Hero heroOf(int64_t id) {
  const auto& heroes = GameData::PlayerHeroData::Instance();
  return id != 0 && heroes.IsInit() ? heroes.GetDataByKey(id) : nullptr;
}

// Returns the other lineups that a change affects.
template <class IsAffected>
std::vector<BattleLineupType> otherLineups(BattleLineupType type, const IsAffected& isAffected) {
  std::vector<BattleLineupType> affected;
  for (const BattleLineupType other : kLinkedLineups)
    if (other != type && isAffected(other)) affected.push_back(other);
  return affected;
}

std::vector<BattleLineupType> othersWith(BattleLineupType type, int64_t hero) {
  return otherLineups(type, [&](BattleLineupType other) { return LineupData::Instance().IsInLineup(other, hero); });
}
std::vector<BattleLineupType> othersToUpdate(BattleLineupType type, const HeroData& up, const HeroData& down) {
  const LineupData& lineups = LineupData::Instance();
  return otherLineups(type, [&](BattleLineupType other) {
    return lineups.IsInLineup(other, down.GUID) && !lineups.IsInLineup(other, up.GUID);
  });
}

}  // namespace

std::vector<Hero> LineupHelper::GetHeroDataList(BattleLineupType type) {
  std::vector<Hero> heroes;
  if (const auto list = LineupData::Instance().GetLineupHeroList(type))
    for (const GameData::LineupHero& entry : *list)
      if (Hero hero = heroOf(entry.heroId)) heroes.push_back(std::move(hero));
  return heroes;
}

Hero LineupHelper::GetHeroDataByAttackIndex(BattleLineupType type, int32_t attackIndex) {
  return heroOf(LineupData::Instance().GetLineupHeroByAttackIndex(type, attackIndex).heroId);
}

int32_t LineupHelper::GetLineupBattleValue(BattleLineupType type) {
  int32_t sum = 0;
  for (const Hero& hero : GetHeroDataList(type)) sum += HeroHelper::GetHeroBattleValue(*hero, type);
  return sum;
}

bool LineupHelper::IsHasHeroListID(BattleLineupType type, std::string_view heroListID) {
  const auto list = LineupData::Instance().GetLineupHeroList(type);
  return list && std::ranges::any_of(*list, [&](const GameData::LineupHero& entry) {
    const Hero hero = heroOf(entry.heroId);
    return hero && hero->ListID == heroListID;
  });
}

bool LineupHelper::CheckHeroInOtherLineup(BattleLineupType type, int64_t heroGuid) {
  return !othersWith(type, heroGuid).empty();
}

bool LineupHelper::CheckHeroUpdateLineup(const HeroData& up, const HeroData& down, BattleLineupType type) {
  return !othersToUpdate(type, up, down).empty();
}

void LineupHelper::RemoveHeroAtOtherLineup(BattleLineupType type, int64_t heroGuid) {
  for (const BattleLineupType other : othersWith(type, heroGuid))
    LineupServerMessage::Instance().SendC2S_Hanger_Remove_Lineup(other, heroGuid);
}

void LineupHelper::UpdateHeroAtOtherLineup(const HeroData& up, const HeroData& down, BattleLineupType type) {
  for (const BattleLineupType other : othersToUpdate(type, up, down))
    LineupServerMessage::Instance().SendC2S_Hanger_Update_Lineup(
        other, up.GUID, down.GUID, down.PosX, down.PosY, LineupData::Instance().GetAttackIndex(other, down.GUID));
}

void LineupHelper::UpdateTargetLineupAndOtherLineup(BattleLineupType type, int64_t guid, int32_t pos) {
  const Hero down = GetHeroDataByAttackIndex(type, pos), up = heroOf(guid);
  if (up && LineupData::Instance().IsInLineup(type, guid)) return;
  const CombatPowerTracker combatPower = CombatPowerTracker::ofLineup(type);

  LineupServerMessage& server = LineupServerMessage::Instance();
  if (!GameConfigManager::IsGameEditor()) {
    if (up && down) {
      UpdateHeroAtOtherLineup(*up, *down, type);
      server.SendC2S_Hanger_Update_Lineup(type, up->GUID, down->GUID, down->PosX, down->PosY, pos);
    } else if (up) {
      server.SendC2S_Hanger_Add_Lineup(type, up->GUID, 0, 0, pos);
    } else if (down) {
      RemoveHeroAtOtherLineup(type, down->GUID);
      server.SendC2S_Hanger_Remove_Lineup(type, down->GUID);
    }
  }

  if (type == BattleLineupType::Attack) combatPower.showChange();
}

const MemberTable<LineupHelper> kLineupHelper = Members<&LineupHelper::GetHeroDataList,
    &LineupHelper::GetHeroDataByAttackIndex, &LineupHelper::GetLineupBattleValue, &LineupHelper::IsHasHeroListID,
    &LineupHelper::CheckHeroModelInList, &LineupHelper::CheckHeroInOtherLineup, &LineupHelper::CheckHeroUpdateLineup,
    &LineupHelper::RemoveHeroAtOtherLineup, &LineupHelper::UpdateHeroAtOtherLineup,
    &LineupHelper::UpdateTargetLineupAndOtherLineup>{};

}  // namespace Ostra
