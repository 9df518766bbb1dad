#include "state/BattleHandOvers.h"

#include "values/Type.h"

namespace Ostra {

using enum BattleModeType;
const DescribedEnum<BattleModeType> kBattleModeType = {
    {"PVE", PVE},
    {"PVP", PVP},
    {"PVEForPVP", PVEForPVP},
    {"Record", Record},
    {"Revenge", Revenge},
    {"Edit", Edit},
    {"WorldMapStagePve", WorldMapStagePve},
    {"ZivozideThreeArmyPve", ZivozideThreeArmyPve},
    {"MissionEventStagePve", MissionEventStagePve},
    {"EventStagePev", EventStagePev},
    {"Arena", Arena},
    {"Preforming", Preforming},
    {"PlunderMonster", PlunderMonster},
    {"MajiaPve", MajiaPve},
};

}  // namespace Ostra
