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

// Where the player can go from the city. All modes are battles, except Edit, the editor of city layouts.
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

// Functions that the city calls and that the battle and game libraries implement. They are assigned at start-up. Call
// them as battleHandOvers().unlocked(...).
struct BattleHandOvers {
  // Starts the first battle of a new account, which gets its name afterwards. If this isn't assigned, the account gets
  // its name at once.
  HandOver<void()> firstBattle{"starting the first battle"};
  HandOver<void()> endFirstBattle{"ending the first battle"};  // after its result was shown
  // Starts a battle. `match` depends on the mode: the price of a revenge, or the report of a raid to replay.
  HandOver<void(BattleModeType mode, const std::string& stage, const Json& match)> leaveCity{"starting a battle"};
  HandOver<void(BattleModeType mode, const std::string& stage)> leaveForStage{"starting a stage"};

  HandOver<bool(const std::string& stage)> isLevelOver{"checking whether a stage was passed", true};
  // Reads the data of the game modes from the answer to the login.
  HandOver<Routine(StopwatchItem& budget, const Json& city)> readModes{"reading the data of the game modes"};
  // Reports a new level to the bounty tasks. `codeName`: the building; empty: the player.
  HandOver<void(const std::string& codeName, int32_t level, int32_t before)> unlocked{"reporting to bounty tasks"};

  // Adds the report of a raid on the player's city.
  HandOver<void(const Json& raid)> wasRaided{"adding the report of a raid"};
  HandOver<void(const Json& city)> readRaids{"reading the reports of raids"};  // from the answer to the login

  HandOver<void(BuildingInfo& building)> joinBattle{"adding buildings to a battle"};

  // The current battle, as the ground and the camera of the city see it.
  struct Battle {
    std::string mapName;
    int32_t sort = 0;       // 0: attack on a city, 1: battle between heroes
    bool running = false;   // false: in preparation, or over
    bool surprise = false;  // the attackers start inside the walls
    bool pvp = false;       // mode PVP or PVEForPVP
    bool replay = false;
    std::string stage;  // row of the stage's table; empty: no stage
  };
  HandOver<Battle()> battle{"describing the current battle"};
  // unitsInField returns the number of units on a cell of the field before the city. clearField forgets where units
  // stand.
  HandOver<int32_t(int32_t x, int32_t y)> unitsInField{"counting units before the city", 0};
  HandOver<void()> clearField{"clearing the field before the city"};
  HandOver<void(Ref<Object> segment)> fightGateWall{"adding gate walls to a battle"};
  HandOver<void()> enterCastle{"sending units into the castle"};
  HandOver<void()> beginCastleStage{"starting the battle in the castle"};
  HandOver<void()> defendersLeave{"starting the defenders before the gate"};
  HandOver<void(bool show)> showSkip{"showing the button that skips the gate"};
  // When the battle starts with a broken gate, or without one.
  HandOver<void()> gateIsBroken{"opening a broken gate"};
};

inline BattleHandOvers& battleHandOvers() { return service<BattleHandOvers>(); }

}  // namespace Ostra
