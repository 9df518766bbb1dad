#include "heroes/LineupServerMessage.h"

#include "heroes/BattleSkillData.h"
#include "heroes/BuildingAddress.h"
#include "heroes/PlayerBattleSkillData.h"
#include "heroes/PlayerHeroData.h"
#include "net/messages/Heroes.h"
#include "rules/Tactics.h"

namespace Ostra {

namespace {

auto& lineups() { return GameData::LineupData::Instance(); }
auto& heroes() { return GameData::PlayerHeroData::Instance(); }

template <class Request>
void toTownHall(const Request& request) {
  BuildingAddress::townHall().send(request);
}

}  // namespace

int32_t LineupServerMessage::toServerLineupType(BattleLineupType type) {
  switch (type) {
    case BattleLineupType::Attack: return 1;
    case BattleLineupType::Defend: return 2;
    case BattleLineupType::Arena: return 4;
    default: return 0;
  }
}

void LineupServerMessage::SendC2S_Hanger_Add_Lineup(
    BattleLineupType type, int64_t heroId, int32_t x, int32_t y, int32_t attackIndex) {
  toTownHall(C2S_Hanger_Add_Lineup{toServerLineupType(type), heroId, x, y, attackIndex});
  lineups().AddLineup(type, {.attackIndex = attackIndex, .heroId = heroId, .pos = {x, y}});
  heroes().SetLineupStatus(type, heroId, x, y, true);
}

void LineupServerMessage::SendC2S_Hanger_Update_Lineup(
    BattleLineupType type, int64_t upHeroId, int64_t downHeroId, int32_t x, int32_t y, int32_t attackIndex) {
  toTownHall(C2S_Hanger_Update_Lineup{toServerLineupType(type), upHeroId, downHeroId, x, y, attackIndex});
  lineups().UpdateLineup(type, upHeroId, downHeroId);
  heroes().UpdateLineupStatus(type, upHeroId, downHeroId, x, y, attackIndex);
}

void LineupServerMessage::SendC2S_Hanger_Replace_Lineup(
    BattleLineupType type, int64_t heroId, int64_t otherHeroId, int32_t x, int32_t y, int32_t attackIndex) {
  const int32_t code = toServerLineupType(type);
  toTownHall(C2S_Hanger_Replace_Lineup{code, heroId, code, otherHeroId, x, y, attackIndex});
  if (otherHeroId < 1) {
    lineups().MoveLineup(type, heroId, x, y, attackIndex);
    heroes().SetLineupStatus(type, heroId, x, y, true);
  } else {
    lineups().ReplaceLineup(type, heroId, otherHeroId);
    heroes().ReplaceLineup(type, heroId, otherHeroId);
  }
}

void LineupServerMessage::SendC2S_Hanger_Remove_Lineup(BattleLineupType type, int64_t heroId) {
  toTownHall(C2S_Hanger_Remove_Lineup{toServerLineupType(type), heroId});
  lineups().RemoveLineup(type, heroId);
  heroes().SetLineupStatus(type, heroId, 0, 0, false);
}

void LineupServerMessage::SendC2S_Hanger_Use_Spell(int32_t place, const std::string& name) {
  toTownHall(C2S_Hanger_Use_Spell{place, name});
  GameData::LineupVO attack = lineups().GetDataByKey(BattleLineupType::Attack);
  if (!attack.spells) attack.spells = std::make_shared<std::vector<std::string>>();
  rules::useTactic(*attack.spells, static_cast<size_t>(place), name);
  for (const auto& [codeName, tactic] : PlayerBattleSkillData::Instance())
    tactic->IsSelect = std::ranges::count(*attack.spells, codeName) > 0;
  lineups().UpdateData(BattleLineupType::Attack, attack);
}

const MemberTable<LineupServerMessage> kLineupServerMessage = Members<&LineupServerMessage::Instance,
    &LineupServerMessage::SendC2S_Hanger_Add_Lineup, &LineupServerMessage::SendC2S_Hanger_Update_Lineup,
    &LineupServerMessage::SendC2S_Hanger_Replace_Lineup, &LineupServerMessage::SendC2S_Hanger_Remove_Lineup,
    &LineupServerMessage::SendC2S_Hanger_Use_Spell, &LineupServerMessage::toServerLineupType>{};

}  // namespace Ostra
