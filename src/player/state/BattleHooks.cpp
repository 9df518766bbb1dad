#include "state/BattleHooks.h"

#include "reflection/Type.h"

namespace Ostra {

using enum BattleModeType;
const EnumTable<BattleModeType> kBattleModeType = Members<PVE, PVP, PVEForPVP, Record, Revenge, Edit, WorldMapStagePve,
    ZivozideThreeArmyPve, MissionEventStagePve, EventStagePev, Arena, Preforming, PlunderMonster, MajiaPve>{};

}  // namespace Ostra
