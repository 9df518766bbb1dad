#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Ostra {

class BuildingData;
class HeroData;

// The file of a stage: its map, what stands on it, and who defends it. Places are cells.
struct MapUnit_Obstacles {
  std::string Group, ListID;
  int64_t GUID = 0;
  int32_t PosX = 0, PosY = 0;
};
struct MapUnit_Decorate : MapUnit_Obstacles {};
struct MapUnit_Build : MapUnit_Obstacles {  // a row of MonsterBuild
  int32_t AppearTime = 0;                   // seconds that the fight goes on before it is there
};
struct MapUnit_Hero : MapUnit_Obstacles {  // a row of EnemyHero
  int32_t DefendsType = 0;
  int32_t AppearTime = 0;
};

struct PVEMap {
  std::string MapName, JsonName;
  std::vector<MapUnit_Build> Build;
  std::vector<MapUnit_Hero> Heros;
  std::vector<MapUnit_Obstacles> Obstacles;
  std::vector<MapUnit_Decorate> Decorates;

  static PVEMap read(std::string_view text, const std::string& name);  // throws for what is no stage
  std::vector<std::shared_ptr<BuildingData>> buildings() const;        // new ids for those that only adorn it
  std::vector<std::shared_ptr<HeroData>> heroes() const;
};

// Where a hero of a stage stands, as its file says it.
enum class DefenseLineUpType : int32_t { None, Attack, InCity, OutCity, Arena };

struct PVEHelper {
  static void SetHeroDataLineupStatus(DefenseLineUpType type, HeroData& hero);
  static int32_t GetMapUnit_HeroDefendsType(const HeroData& hero);
};

}  // namespace Ostra
