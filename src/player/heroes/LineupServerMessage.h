#pragma once

#include <cstdint>

#include "core/Singletons.h"
#include "heroes/LineupData.h"

namespace Ostra {

// Sends requests that change lineups. The client's own data changes at once, without waiting for the server.
class LineupServerMessage : public Singleton<LineupServerMessage> {
public:
  // In the lineup that defends the city, x and y are the hero's cell.
  void SendC2S_Hanger_Add_Lineup(BattleLineupType type, int64_t heroId, int32_t x, int32_t y, int32_t attackIndex);
  void SendC2S_Hanger_Update_Lineup(
      BattleLineupType type, int64_t upHeroId, int64_t downHeroId, int32_t x, int32_t y, int32_t attackIndex);
  // Swaps the positions of two heroes. If `otherHeroId` is below 1, moves the hero `heroId` to the cell (x, y) and the
  // position `attackIndex` instead.
  void SendC2S_Hanger_Replace_Lineup(
      BattleLineupType type, int64_t heroId, int64_t otherHeroId, int32_t x, int32_t y, int32_t attackIndex);
  void SendC2S_Hanger_Remove_Lineup(BattleLineupType type, int64_t heroId);
  // Puts a tactic into a slot of the attack. Slots count from 0. An empty name clears the slot.
  void SendC2S_Hanger_Use_Spell(int32_t place, const std::string& name);

  static int32_t toServerLineupType(BattleLineupType type);  // 0: the server has no number for this type
};

}  // namespace Ostra
