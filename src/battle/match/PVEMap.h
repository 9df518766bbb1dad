#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Ostra {

class BuildingData;
class HeroData;

// The file of a stage. It contains the map, its objects and its defenders. Positions are cells.
struct MapUnit_Obstacles {
  std::string Group, ListID;
  int64_t GUID = 0;
  int32_t PosX = 0, PosY = 0;
};
struct MapUnit_Decorate : MapUnit_Obstacles {};
struct MapUnit_Build : MapUnit_Obstacles {  // row of the table MonsterBuild
  int32_t AppearTime = 0;                   // seconds after which it appears in the battle
};
struct MapUnit_Hero : MapUnit_Obstacles {  // row of the table EnemyHero
  int32_t DefendsType = 0;
  int32_t AppearTime = 0;
};

struct PVEMap {
  std::string MapName, JsonName;
  std::vector<MapUnit_Build> Build;
  std::vector<MapUnit_Hero> Heros;
  std::vector<MapUnit_Obstacles> Obstacles;
  std::vector<MapUnit_Decorate> Decorates;

  static PVEMap read(std::string_view text, const std::string& name);  // throws if the text isn't a stage
  std::vector<std::shared_ptr<BuildingData>> buildings() const;        // obstacles and decorations get new ids
  std::vector<std::shared_ptr<HeroData>> heroes() const;
};

// The position of a hero in a stage file.
enum class DefenseLineUpType : int32_t { None, Attack, InCity, OutCity, Arena };

struct PVEHelper {
  static void SetHeroDataLineupStatus(DefenseLineUpType type, HeroData& hero);
  static int32_t GetMapUnit_HeroDefendsType(const HeroData& hero);
};

}  // namespace Ostra
