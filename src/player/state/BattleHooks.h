#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/Hook.h"
#include "core/Stopwatch.h"
#include "objects/Component.h"
#include "values/Json.h"

namespace Ostra {

class BuildingData;
class BuildingInfo;

// The modes that the player can start from the city. All modes are battles, except Record and Edit.
enum class BattleModeType : int32_t {
  PVE,                   // a level from the table PVE_LEVEL
  PVP,                   // a raid, which searches for an opponent; also the mode of duels and expeditions
  PVEForPVP,             // a camp that the search found instead of a player
  Record,                // the replay of a raid
  Revenge,               // an attack on a player who has raided the city
  Edit,                  // the editor of city layouts
  WorldMapStagePve,      // a stage of the campaign
  ZivozideThreeArmyPve,  // a floor of the tower
  MissionEventStagePve,  // a stage of the table StageEvent
  EventStagePev,         // a stage of the town hall's military affairs, from the table QuestStage
  Arena,                 // a battle for a rank in the arena
  Preforming,            // a battle in the drill
  PlunderMonster,        // a camp outside the city, or a stage that the player has found outside the city today
  MajiaPve               // a stage of the edition for reviewers
};

// Functions that the battle and game libraries implement for code in earlier folders, such as the player's data and the
// city. They are assigned at start-up. Example: battleHooks().unlocked(...).
struct BattleHooks {
  // Starts the first battle of a new player. The player chooses a name after the battle. Without an implementation, the
  // player chooses a name at once.
  Hook<void()> firstBattle{"starting the first battle"};
  // Called when the first battle and the conversation after it are over.
  Hook<void()> endFirstBattle{"ending the first battle"};
  // Starts a battle or a replay. For a replay, `stage` is the id of a raid that is stored on this device; if `stage` is
  // empty, `match` is the report of the raid. For a revenge, `stage` is the id of the report about the attack, and
  // `match` contains the "forceFlag" and the "costGem" of C2S_Revenge.
  Hook<void(BattleModeType mode, const std::string& stage, const Json& match)> leaveCity{"starting a battle"};
  Hook<void(BattleModeType mode, const std::string& stage)> leaveForStage{"starting a stage"};

  Hook<bool(const std::string& stage)> isLevelOver{"checking whether a stage was passed", true};
  // Reads the data of the game modes from the server's data about a city.
  Hook<Routine(StopwatchItem& budget, const Json& city)> readModes{"reading the data of the game modes"};
  // Reports a new level, because it may unlock the bounty board or a camp. `codeName` is the code name of the building
  // that has reached the level; empty: the player has reached it. `before` is the previous level.
  Hook<void(const std::string& codeName, int32_t level, int32_t before)> unlocked{"reporting to bounty tasks"};

  // Adds the report of a raid on the player's city.
  Hook<void(const Json& raid)> wasRaided{"adding the report of a raid"};
  Hook<void(const Json& city)> readRaids{"reading the reports of raids"};  // replaces all reports by those in `city`

  Hook<void(BuildingInfo& building)> joinBattle{"adding buildings to a battle"};

  // Data about the current battle, for code that can't use the battle library.
  struct Battle {
    std::string mapName;
    int32_t sort = 0;       // 0: attack on a city, 1: battle between heroes
    bool running = false;   // false: in preparation, or over
    bool surprise = false;  // surprise attack: the attackers start inside the walls
    bool pvp = false;       // true in the modes PVP and PVEForPVP
    bool replay = false;
    std::string stage;  // id of the stage's row; empty: the battle isn't a stage
  };
  Hook<Battle()> battle{"describing the current battle"};
  // unitsInField returns the number of units on a cell in front of the city. clearField deletes the recorded positions
  // of units.
  Hook<int32_t(int32_t x, int32_t y)> unitsInField{"counting units before the city", 0};
  Hook<void()> clearField{"clearing the field before the city"};
  Hook<void(Ref<Object> segment)> fightGateWall{"adding gate walls to a battle"};
  Hook<void()> enterCastle{"sending units into the castle"};
  Hook<void()> beginCastleStage{"starting the battle in the castle"};
  Hook<void()> defendersLeave{"starting the defenders before the gate"};
  Hook<void(bool show)> showSkip{"showing the button that skips the gate"};
  // Called when the scene of an attack opens and the city's gate is still being repaired after an earlier attack.
  Hook<void()> gateIsBroken{"opening a broken gate"};
};

inline BattleHooks& battleHooks() { return service<BattleHooks>(); }

}  // namespace Ostra
