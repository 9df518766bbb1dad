#pragma once

#include <cstdint>

#include "core/Singletons.h"
#include "heroes/LineupData.h"

namespace Ostra {

// The requests that change lineups. Each counts at once, here as at the server.
class LineupServerMessage : public Singleton<LineupServerMessage> {
public:
  // In the city's lineup x and y are the hero's cell.
  void SendC2S_Hanger_Add_Lineup(BattleLineupType type, int64_t heroId, int32_t x, int32_t y, int32_t attackIndex);
  void SendC2S_Hanger_Update_Lineup(
      BattleLineupType type, int64_t upHeroId, int64_t downHeroId, int32_t x, int32_t y, int32_t attackIndex);
  // Two heroes change places; without another one (-1) the hero moves.
  void SendC2S_Hanger_Replace_Lineup(
      BattleLineupType type, int64_t heroId, int64_t otherHeroId, int32_t x, int32_t y, int32_t attackIndex);
  void SendC2S_Hanger_Remove_Lineup(BattleLineupType type, int64_t heroId);
  void SendC2S_Hanger_Use_Spell(int32_t place, const std::string& name);  // of the attack, from 0 on; no name: none

  static int32_t toServerLineupType(BattleLineupType type);  // 0 for those that the server has no number for
};

}  // namespace Ostra
