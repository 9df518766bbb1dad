#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Ostra {

class BuildingData;
class HeroData;

// An object in the file of a stage. PosX and PosY count cells.
struct MapUnit_Obstacles {
  std::string Group, ListID;
  int64_t GUID = 0;
  int32_t PosX = 0, PosY = 0;
};
struct MapUnit_Decorate : MapUnit_Obstacles {};
struct MapUnit_Build : MapUnit_Obstacles {  // ListID: id in the table MonsterBuild
  int32_t AppearTime = 0;                   // seconds of fighting until the building appears, at the latest
};
struct MapUnit_Hero : MapUnit_Obstacles {  // ListID: id in the table EnemyHero
  int32_t DefendsType = 0;
  int32_t AppearTime = 0;
};

// A stage as it is stored in its file, with the map, its objects and the defenders.
struct PVEMap {
  std::string MapName, JsonName;
  std::vector<MapUnit_Build> Build;
  std::vector<MapUnit_Hero> Heros;
  std::vector<MapUnit_Obstacles> Obstacles;
  std::vector<MapUnit_Decorate> Decorates;

  static PVEMap read(std::string_view text, const std::string& name);  // throws if the text isn't JSON
  // Returns the buildings, obstacles and decorations of the stage. Obstacles and decorations get new ids.
  std::vector<std::shared_ptr<BuildingData>> buildings() const;
  std::vector<std::shared_ptr<HeroData>> heroes() const;
};

// How a hero is used, as the file of a stage stores it. InCity and OutCity are defenders inside and outside the gate.
// When the file is read, only the position of the hero decides between these two.
enum class DefenseLineUpType : int32_t { None, Attack, InCity, OutCity, Arena };

struct PVEHelper {
  static void SetHeroDataLineupStatus(DefenseLineUpType type, HeroData& hero);
  static int32_t GetMapUnit_HeroDefendsType(const HeroData& hero);
};

}  // namespace Ostra
