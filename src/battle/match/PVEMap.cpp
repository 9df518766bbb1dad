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

const Described<MapUnit_Obstacles> kMapUnit_Obstacles = {
    {"Group", &MapUnit_Obstacles::Group},
    {"ListID", &MapUnit_Obstacles::ListID},
    {"GUID", &MapUnit_Obstacles::GUID},
    {"PosX", &MapUnit_Obstacles::PosX},
    {"PosY", &MapUnit_Obstacles::PosY},
};
const Described<MapUnit_Decorate, MapUnit_Obstacles> kMapUnit_Decorate = {};
const Described<MapUnit_Build, MapUnit_Obstacles> kMapUnit_Build = {
    {"AppearTime", &MapUnit_Build::AppearTime},
};
const Described<MapUnit_Hero, MapUnit_Obstacles> kMapUnit_Hero = {
    {"DefendsType", &MapUnit_Hero::DefendsType},
    {"AppearTime", &MapUnit_Hero::AppearTime},
};

const Described<PVEMap> kPVEMap = {
    {"MapName", &PVEMap::MapName},
    {"JsonName", &PVEMap::JsonName},
    {"Build", &PVEMap::Build},
    {"Heros", &PVEMap::Heros},
    {"Obstacles", &PVEMap::Obstacles},
    {"Decorates", &PVEMap::Decorates},
};

}  // namespace Ostra
