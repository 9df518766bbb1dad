#include "match/PVEMap.h"

#include "buildings/BuildingData.h"
#include "core/Utility.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "reflection/Type.h"
#include "tables/ExcelData.h"
#include "tables/MonsterBuildTableItem.h"
#include "values/Json.h"

namespace Ostra {

PVEMap PVEMap::read(std::string_view text, const std::string& name) {
  PVEMap map;
  ReadContext reading(name);
  TypeConverter<PVEMap>::read(parseJson(text, name), map, reading);
  return map;
}

std::vector<std::shared_ptr<BuildingData>> PVEMap::buildings() const {
  std::vector<std::shared_ptr<BuildingData>> all;
  const auto adorn = [&](const auto& things, BuildingDataType type) {
    for (const auto& thing : things)
      all.emplace_back(std::make_shared<BuildingData>())
          ->FillFromShortData(type, thing.ListID, thing.PosX, thing.PosY, GenUtil::Util::Utility::GenLongGUID(), 0, "");
  };
  adorn(Obstacles, BuildingDataType::Obstacles);
  adorn(Decorates, BuildingDataType::Decorate);
  for (const MapUnit_Build& placed : Build) {
    const MonsterBuildTableItem* const row = ExcelData::GetMonsterBuildTableItem(placed.ListID);
    if (!row) continue;
    BuildingData& building = *all.emplace_back(std::make_shared<BuildingData>());
    building.PosX = placed.PosX;
    building.PosY = placed.PosY;
    building.Guid = placed.GUID;
    building.UpMonsterBuildingData(*row);
    building.AppearTime = placed.AppearTime;
  }
  return all;
}

std::vector<std::shared_ptr<HeroData>> PVEMap::heroes() const {
  std::vector<std::shared_ptr<HeroData>> all;
  for (const MapUnit_Hero& placed : Heros) {
    HeroData& hero = *all.emplace_back(HeroDataHelper::FillFromTableDataMonster(placed.ListID));
    hero.GUID = placed.GUID;
    hero.PosX = placed.PosX;
    hero.PosY = placed.PosY;
    hero.AppearTime = placed.AppearTime;
    PVEHelper::SetHeroDataLineupStatus(static_cast<DefenseLineUpType>(placed.DefendsType), hero);
  }
  return all;
}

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

const MemberTable<MapUnit_Obstacles> kMapUnit_Obstacles = Members<&MapUnit_Obstacles::Group, &MapUnit_Obstacles::ListID,
    &MapUnit_Obstacles::GUID, &MapUnit_Obstacles::PosX, &MapUnit_Obstacles::PosY>{};
const MemberTable<MapUnit_Decorate, MapUnit_Obstacles> kMapUnit_Decorate = {};
const MemberTable<MapUnit_Build, MapUnit_Obstacles> kMapUnit_Build = Members<&MapUnit_Build::AppearTime>{};
const MemberTable<MapUnit_Hero, MapUnit_Obstacles> kMapUnit_Hero =
    Members<&MapUnit_Hero::DefendsType, &MapUnit_Hero::AppearTime>{};
const MemberTable<PVEMap> kPVEMap = Members<&PVEMap::MapName, &PVEMap::JsonName, &PVEMap::Build, &PVEMap::Heros,
    &PVEMap::Obstacles, &PVEMap::Decorates>{};

}  // namespace Ostra
