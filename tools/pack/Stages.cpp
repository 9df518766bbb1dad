// content/cities/<city>.txt -> GameAssets/PveJsonData/<city>_<level>.json, for each file that a table of stages names
#include "match/Stages.h"
#include "CityPlan.h"
#include "Packing.h"
#include "buildings/BuildingTypes.h"
#include "match/PVEMap.h"
#include "reflection/Type.h"
#include "tables/ExcelData.h"
#include "tables/MonsterBuildTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/obstaclesTableItem.h"

using namespace Ostra;

namespace {

// Returns a monster's row with the highest level up to the given one, because monsters don't have a row for each level.
// null: there is no such row.
const MonsterBuildTableItem* monsterAt(std::string_view name, int32_t level) {
  const MonsterBuildTableItem* best = nullptr;
  for (const MonsterBuildTableItem& row : ExcelData::GetMonsterBuildDic())
    if (row.BuildingCodenameClient == name && row.Level <= level && (!best || row.Level > best->Level)) best = &row;
  return best;
}

PVEMap stageOf(const CityPlan& drawing, int32_t level) {
  PVEMap stage{.MapName = drawing.map, .JsonName = drawing.grid};
  const CityPlan::City city = drawing.stage(level);
  int64_t guid = 0;
  const auto place = [&](auto& unit, std::string_view group, std::string_view row,
                         const CityPlan::PlacedObject& thing) {
    unit.Group = group;
    unit.ListID = row;
    unit.GUID = ++guid;
    unit.PosX = thing.x;
    unit.PosY = thing.y;
  };
  for (const CityPlan::PlacedObject& thing : city.things) {
    const std::string first = thing.codename + "1";
    if (const auto* const obstacle = ExcelData::GetobstaclesDic().find(first))
      place(stage.Obstacles.emplace_back(), "Obstacle", obstacle->ListID, thing);
    else if (const auto* const decoration = ExcelData::GetdecoratesDic().find(first))
      place(stage.Decorates.emplace_back(), "Decorate", decoration->ListID, thing);
    else if (const auto* const monster = monsterAt(thing.codename, level))
      place(stage.Build.emplace_back(), monster->Group, monster->ListID, thing);
    else
      throw Error("the tables obstacles, decorates and MonsterBuild have no row for {} at the level of the stage",
          thing.codename);
  }
  for (const CityPlan::PlacedObject& thing : city.heroes) {
    MapUnit_Hero& hero = stage.Heros.emplace_back();
    place(hero, "SHENJIANG", fmt::format("Enemy_{}_{}", level, stage.Heros.size()), thing);
    hero.DefendsType = static_cast<int32_t>(DefenseLineUpType::InCity);
    if (!ExcelData::GetEnemyHeroDic().find(hero.ListID)) throw Error("the table EnemyHero has no row {}", hero.ListID);
  }
  return stage;
}

bool isTownHall(const MapUnit_Build& building) {
  const auto* const row = ExcelData::GetMonsterBuildDic().find(building.ListID);
  return row && row->TID == BuildTID::TownHall;
}

}  // namespace

void packStages(Packing& packing) {
  for (const auto& [name, isStormed] : Stages::files()) {
    // A file from the stage editor replaces the one that would be made from content/cities/.
    if (exists(packing.content / "GameAssets/PveJsonData" / (name + ".json"))) continue;
    const size_t underscore = name.rfind('_');
    const std::filesystem::path drawing = packing.content / "cities" / (name.substr(0, underscore) + ".txt");
    if (underscore == std::string::npos || !exists(drawing)) {
      packing.fault(fmt::format("A stage uses {}, but {} doesn't exist", name, drawing.string()));
      continue;
    }
    try {
      const PVEMap stage = stageOf(CityPlan(drawing), std::stoi(name.substr(underscore + 1)));
      if (isStormed && std::ranges::none_of(stage.Build, isTownHall))
        throw Error("{} has no town hall, but a stage that uses it gives a star for destroying the town hall", name);
      packing.files["GameAssets/PveJsonData/" + name + ".json"] = writeJson(TypeConverter<PVEMap>::write(stage));
    } catch (const std::exception& error) {
      packing.fault(fmt::format("{}: {}", drawing.string(), error.what()));
    }
  }
}
