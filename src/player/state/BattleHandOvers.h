#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/HandOver.h"
#include "core/Stopwatch.h"
#include "objects/Component.h"
#include "values/Json.h"

namespace Ostra {

class BuildingData;
class BuildingInfo;

// Where the city can be left for. Except for the editor of its layouts, all of them are battles.
enum class BattleModeType : int32_t {
  PVE,
  PVP,
  PVEForPVP,
  Record,
  Revenge,
  Edit,
  WorldMapStagePve,
  ZivozideThreeArmyPve,
  MissionEventStagePve,
  EventStagePev,
  Arena,
  Preforming,
  PlunderMonster,
  MajiaPve
};

// All that the player's city asks of the battles and the game's other modes, in one place, until they exist. Read it as
// battleHandOvers().unlocked(...).
struct BattleHandOvers {
  // Of an account without a role, which gets its name after it. Until there is one, the naming follows at once.
  HandOver<void()> firstBattle{"the first battle"};
  HandOver<void()> endFirstBattle{"the way on from the first battle"};  // its result has been told
  // To a battle of a kind, against what was found.
  HandOver<void(BattleModeType mode, const std::string& stage, const Json& match)> leaveCity{"the way into a battle"};
  HandOver<void(BattleModeType mode, const std::string& stage)> leaveForStage{"the way into a stage"};

  HandOver<bool(const std::string& stage)> isLevelOver{"whether a stage was passed", true};
  // What a login's answer says of the modes.
  HandOver<Routine(StopwatchItem& budget, const Json& city)> readModes{"the game modes' part of a login"};
  // The bounty tasks hear of new levels: of a building by its code name, or of the player by none.
  HandOver<void(const std::string& codeName, int32_t level, int32_t before)> unlocked{"bounty tasks"};

  // An attack on the player's city is over: the record of how it went.
  HandOver<void(const Json& raid)> wasRaided{"reports of attacks on the city"};
  HandOver<void(const Json& city)> readRaids{"earlier attacks on the city"};  // at the login

  HandOver<void(BuildingInfo& building)> joinBattle{"buildings that fight"};

  // What the city's ground and camera ask of the battle that is fought now.
  struct Battle {
    std::string mapName;
    int32_t sort = 0;       // 0: an attack on a city, 1: one of heroes alone
    bool running = false;   // else it is being prepared, or over
    bool surprise = false;  // the attackers begin behind the walls
    bool pvp = false;       // a stage is fought against a player
    bool replay = false;
    std::string stage;  // the row of its table; empty: there is none
  };
  HandOver<Battle()> battle{"the battle that is fought"};
  // How many units stand on a cell of the field before the city, and a field that is empty again.
  HandOver<int32_t(int32_t x, int32_t y)> unitsInField{"units before the city", 0};
  HandOver<void()> clearField{"the field before the city"};
  HandOver<void(Ref<Object> segment)> fightGateWall{"gate walls that are attacked"};
  HandOver<void()> enterCastle{"units that enter the castle"};
  HandOver<void()> beginCastleStage{"the fight in the castle"};
  HandOver<void()> defendersLeave{"defenders before the gate"};
  HandOver<void(bool show)> showSkip{"skipping the attack on a gate"};
  HandOver<void()> gateIsBroken{"the open gate of a battle"};  // before anybody attacked
};

inline BattleHandOvers& battleHandOvers() { return service<BattleHandOvers>(); }

}  // namespace Ostra
