#include "match/PVEMap.h"

#include "heroes/HeroData.h"
#include "values/Type.h"

namespace Ostra {

void PVEHelper::SetHeroDataLineupStatus(DefenseLineUpType type, HeroData& hero) {
  using enum DefenseLineUpType;
  if (type < None || type > Arena) return;
  hero.SetAttackStatus(type == None || type == Attack);
  hero.SetDefenseStatus(type == InCity || type == OutCity);
  hero.SetArenaStatus(type == Arena);
}

int32_t PVEHelper::GetMapUnit_HeroDefendsType(const HeroData& hero) {
  using enum DefenseLineUpType;
  return static_cast<int32_t>(hero.IsAttackStatus()     ? Attack
                              : hero.IsDefense1Status() ? InCity
                              : hero.IsDefense2Status() ? OutCity
                              : hero.IsArenaStatus()    ? Arena
                                                        : None);
}

const Described<MapUnit_Obstacles> kMapUnit_Obstacles = Members<&MapUnit_Obstacles::Group, &MapUnit_Obstacles::ListID,
    &MapUnit_Obstacles::GUID, &MapUnit_Obstacles::PosX, &MapUnit_Obstacles::PosY>{};
const Described<MapUnit_Decorate, MapUnit_Obstacles> kMapUnit_Decorate = {};
const Described<MapUnit_Build, MapUnit_Obstacles> kMapUnit_Build = Members<&MapUnit_Build::AppearTime>{};
const Described<MapUnit_Hero, MapUnit_Obstacles> kMapUnit_Hero =
    Members<&MapUnit_Hero::DefendsType, &MapUnit_Hero::AppearTime>{};
const Described<PVEMap> kPVEMap = Members<&PVEMap::MapName, &PVEMap::JsonName, &PVEMap::Build, &PVEMap::Heros,
    &PVEMap::Obstacles, &PVEMap::Decorates>{};

}  // namespace Ostra
