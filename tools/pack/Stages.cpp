// content/cities/<city>.txt -> GameAssets/PveJsonData/<city>_<level>.json, for each file that a table of stages names
#include "match/Stages.h"

#include <fstream>
#include <map>
#include <regex>

#include "CityPlan.h"
#include "Packing.h"
#include "TsvTable.h"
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

// The cells of a stage, for finding objects that can't stand where the drawing has them.
class Ground {
public:
  explicit Ground(const std::filesystem::path& cells) {
    std::ifstream lines(cells);
    for (std::string line; lines >> line;) rows_.push_back(line);
  }

  void place(const CityPlan::PlacedObject& thing, int32_t width, int32_t height) {
    for (int32_t x = thing.x; x < thing.x + width; ++x)
      for (int32_t y = thing.y; y < thing.y + height; ++y) {
        if (x < 0 || y < 0 || x >= std::ssize(rows_) || y >= std::ssize(rows_[static_cast<size_t>(x)]))
          throw Error("{} is outside the map", thing.codename);
        const auto [other, isFree] = lines_.try_emplace({x, y}, thing.line);
        if (!isFree) throw Error("{} overlaps an object from line {}", thing.codename, other->second);
      }
  }

private:
  std::vector<std::string> rows_;                     // a letter for each cell: see Maps.cpp
  std::map<std::pair<int32_t, int32_t>, int> lines_;  // for each occupied cell, the line of the object in the drawing
};

// Checks that the map of a stage and its cells exist. Returns the file with the cells.
std::filesystem::path cellsOf(
    Packing& packing, const std::filesystem::path& file, const std::string& map, const std::string& grid) {
  packing.named.try_emplace("MapPrefab/" + map, fmt::format("{}: its map is '{}'", file.string(), map));
  std::filesystem::path cells = packing.content / "maps" / (grid + ".txt");
  if (!exists(cells))
    throw Error("{}: the cells of its map are in {}, which doesn't exist", file.string(), cells.string());
  return cells;
}

PVEMap stageOf(Packing& packing, const std::filesystem::path& file, int32_t level) {
  const CityPlan drawing(file);
  Ground ground(cellsOf(packing, file, drawing.map, drawing.grid));

  PVEMap stage{.MapName = drawing.map, .JsonName = drawing.grid};
  int64_t guid = 0;
  const auto add = [&](auto& unit, std::string_view group, std::string_view row, const CityPlan::PlacedObject& thing) {
    unit.Group = group;
    unit.ListID = row;
    unit.GUID = ++guid;
    unit.PosX = thing.x;
    unit.PosY = thing.y;
  };
  const auto addThing = [&](const CityPlan::PlacedObject& thing) {
    const std::string first = thing.codename + "1";
    if (const auto* const obstacle = ExcelData::GetobstaclesDic().find(first)) {
      ground.place(thing, obstacle->Width, obstacle->Height);
      add(stage.Obstacles.emplace_back(), "Obstacle", obstacle->ListID, thing);
    } else if (const auto* const decoration = ExcelData::GetdecoratesDic().find(first)) {
      ground.place(thing, decoration->Width, decoration->Height);
      add(stage.Decorates.emplace_back(), "Decorate", decoration->ListID, thing);
    } else if (const auto* const monster = monsterAt(thing.codename, level)) {
      ground.place(thing, monster->Width, monster->Height);
      add(stage.Build.emplace_back(), monster->Group, monster->ListID, thing);
    } else {
      throw Error("the tables obstacles, decorates and MonsterBuild have no row for {} at the level of the stage",
          thing.codename);
    }
  };
  const auto addHero = [&](const CityPlan::PlacedObject& thing) {
    MapUnit_Hero& hero = stage.Heros.emplace_back();
    add(hero, "SHENJIANG", fmt::format("Enemy_{}_{}", level, stage.Heros.size()), thing);
    hero.DefendsType = static_cast<int32_t>(DefenseLineUpType::InCity);
    if (!ExcelData::GetEnemyHeroDic().find(hero.ListID)) throw Error("the table EnemyHero has no row {}", hero.ListID);
  };
  const auto addEach = [&](const std::vector<CityPlan::PlacedObject>& things, const auto& addTo) {
    for (const CityPlan::PlacedObject& thing : things) try {
        addTo(thing);
      } catch (const std::exception& error) {
        packing.fault(fmt::format("{}:{}: {}", file.string(), thing.line, error.what()));
      }
  };
  const CityPlan::City city = drawing.stage(level);
  addEach(city.things, addThing);
  addEach(city.heroes, addHero);
  return stage;
}

// Returns the place of a row that uses the file of a stage, for error messages.
std::string placeOfUse(const Packing& packing, const std::string& file) {
  for (const auto& [name, table] : packing.tables)
    for (const char* const column : {"StageFile", "level_file"})
      if (table->schema().column(column))
        for (const TsvTable::Row& row : table->rows())
          if (table->cell(row, column) == file)
            return fmt::format(
                "{}: {} '{}': {} is '{}'", table->placeOf(row, column), name, row.cells[0], column, file);
  return {};
}

bool isTownHall(const MapUnit_Build& building) {
  const auto* const row = ExcelData::GetMonsterBuildDic().find(building.ListID);
  return row && row->TID == BuildTID::TownHall;
}

// Attackers win when they have beaten all heroes and destroyed all buildings, but walls and the gate don't count.
bool countsForVictory(const MapUnit_Build& building) {
  const auto* const row = ExcelData::GetMonsterBuildDic().find(building.ListID);
  return row && row->TID != BuildTID::Wall && row->TID != BuildTID::GATE;
}

void checkTownHall(const PVEMap& stage, bool isStormed, const std::string& name) {
  if (isStormed && std::ranges::none_of(stage.Build, isTownHall))
    throw Error("{} has no town hall, but a stage that uses it gives a star for destroying the town hall", name);
}

// Checks a map that was saved by the stage editor.
void checkMap(Packing& packing, const std::filesystem::path& file, bool isStormed) {
  const PVEMap stage = PVEMap::read(Ostra::readFile(file).value_or(""), file.string());
  cellsOf(packing, file, stage.MapName, stage.JsonName);
  const auto check = [&](const auto& units, const auto& table, const char* name) {
    for (const auto& unit : units)
      if (!table.find(unit.ListID)) throw Error("{}: the table {} has no row '{}'", file.string(), name, unit.ListID);
  };
  check(stage.Build, ExcelData::GetMonsterBuildDic(), "MonsterBuild");
  check(stage.Heros, ExcelData::GetEnemyHeroDic(), "EnemyHero");
  check(stage.Obstacles, ExcelData::GetobstaclesDic(), "obstacles");
  check(stage.Decorates, ExcelData::GetdecoratesDic(), "decorates");
  if (stage.Heros.empty() && std::ranges::none_of(stage.Build, countsForVictory))
    throw Error("{} has no heroes, and no buildings but walls and gates, so nobody can win", file.string());
  checkTownHall(stage, isStormed, file.string());
}

}  // namespace

void packStages(Packing& packing) {
  const std::regex drawingAndLevel(R"((.+)_(\d{1,3}))");
  for (const auto& [name, isStormed] : Stages::files()) {
    // A file from the stage editor replaces the one that would be made from content/cities/.
    if (const auto edited = packing.content / "GameAssets/PveJsonData" / (name + ".json"); exists(edited)) {
      try {
        checkMap(packing, edited, isStormed);
      } catch (const std::exception& error) {
        packing.fault(error.what());
      }
      continue;
    }
    std::smatch parts;
    const bool isValid = std::regex_match(name, parts, drawingAndLevel);
    const std::filesystem::path drawing = packing.content / "cities" / (parts.str(1) + ".txt");
    if (!isValid || !exists(drawing)) {
      packing.fault(fmt::format("{}, but must be a file of {} and a level, such as camp_8", placeOfUse(packing, name),
          drawing.parent_path().string()));
      continue;
    }
    try {
      const PVEMap stage = stageOf(packing, drawing, std::stoi(parts[2]));
      checkTownHall(stage, isStormed, fmt::format("{}: {}", drawing.string(), name));
      packing.files["GameAssets/PveJsonData/" + name + ".json"] = writeJson(TypeConverter<PVEMap>::write(stage));
    } catch (const std::exception& error) {
      packing.fault(error.what());
    }
  }
}
