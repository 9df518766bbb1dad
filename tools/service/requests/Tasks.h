#pragma once

#include "../City.h"

namespace Ostra {

// What the bounty tasks ask for: their rows' Action.
enum class Deed : int32_t {
  RaiseBuilding = 1,  // up to 6 the client hears from here how far he is; the others it counts by itself, too
  WinStage = 2,
  WinRaid = 3,
  FightInArena = 4,
  RaiseHero = 5,
  ClearObstacle = 6,
  GiveGold = 7,
  GiveFood = 8,
  CollectGold = 9,
  CollectFood = 10,
  Recruit = 11,
  Sacrifice = 12,
  Draft = 13,
  DrillSoldiers = 14,
  RefreshEquipment = 15,
  OpenSpoil = 30,
  BuyRarity = 33,
};
void countDeed(City& city, Deed deed, int32_t amount = 1);
void beginTasksOfDay(City& city);

}  // namespace Ostra
