#pragma once

#include <cstdint>

namespace Ostra::KvLib {

// The kind of a scene. C2S_Battle_Begin sends these numbers to the server. The class ArenaScene runs the scenes 101 and
// 102, and StageScene the scenes 201 to 206. Most other scenes have a class with the same name.
enum class GameSceneType : int32_t {
  None = 0,
  GameStartScene = 1,
  LoginScene = 2,
  PlayerScene = 3,
  InternalScene = 4,  // the hall in the city, a part of PlayerScene
  MapGridEditScene = 5,
  PveEditor = 6,
  ClanScene = 7,
  EditScene = 8,
  Arena = 101,
  PerformingScene = 102,     // the weekly drill
  PlunderScene = 103,        // a raid on another player's city
  PlunderRecordScene = 104,  // the replay of a raid
  CityBattleScene = 105,
  ExpeditionScene = 106,
  DuelBattleScene = 107,
  PlunderMonsterScene = 200,  // a raid on a camp of computer opponents
  PveScene = 201,
  WorldMapStagePveScene = 202,
  MissionEventStagePveScene = 203,
  ZivozideThreeArmyPveScene = 204,  // a battle in the climbing tower
  EventStagePevScene = 205,         // the town hall's military affairs
  MajiaPveScene = 206,              // the edition for reviewers of app stores
  LegionBattleScene = 300,
  GuideBattleScene = 400,
};

// Returns true for battles and the replays of raids.
constexpr bool isBattle(GameSceneType scene) { return scene >= GameSceneType::Arena; }

}  // namespace Ostra::KvLib
