#pragma once

namespace Ostra {

// Values of `BuildingData::Group`, which says what a building is for.
struct BuildGroupType {
  static constexpr const char* SHENJIANG = "SHENJIANG";  // altars of heroes
  static constexpr const char* TownHall = "TownHall";
  static constexpr const char* TrainHero = "TrainHero";
  static constexpr const char* Altar = "Altar";
  static constexpr const char* Market = "Market";
  static constexpr const char* Draft = "Draft";
  static constexpr const char* Arena = "Arena";
  static constexpr const char* TechLab = "TechLab";
  static constexpr const char* Work = "Work";
  static constexpr const char* ClanBld = "ClanBld";
  static constexpr const char* Gate = "Gate";
  static constexpr const char* GoldVault = "GoldVault";
  static constexpr const char* OilTank = "OilTank";
  static constexpr const char* GoldMine = "GoldMine";
  static constexpr const char* OilWell = "OilWell";
  static constexpr const char* Defense = "Defense";
  static constexpr const char* Wall = "Wall";
  static constexpr const char* FeiTing = "FeiTing";
  static constexpr const char* Shenqi = "Shenqi";  // the pedestal that shows the player's artefact
  static constexpr const char* Obstacle = "Obstacle";
  static constexpr const char* Legion = "Legion";
};

// The values of `BuildingData::building_class`. Battles and the shop use them to group buildings.
struct BuildBattleType {
  static constexpr const char* Function = "Function";
  static constexpr const char* Resource = "Resource";
  static constexpr const char* Defense = "Defense";
  static constexpr const char* Wall = "Wall";
  static constexpr const char* Hero = "Hero";
  static constexpr const char* Obstacles = "Obstacles";
  static constexpr const char* Decorate = "Decorate";
};

// Kinds of buffs that the player can buy for a building: values of the column `ListType` of the table item_buff. So
// far, the table doesn't have the last three.
struct BuildingBuffType {
  static constexpr const char* Gold_speedup = "Gold_speedup";
  static constexpr const char* Elixir_speedup = "Elixir_speedup";
  static constexpr const char* Altar_speedup = "Altar_speedup";
  static constexpr const char* Work_speedup = "Work_speedup";
  static constexpr const char* Townhall_up = "Townhall_up";
  static constexpr const char* GoldRes_up = "GoldRes_up";
  static constexpr const char* ElixirRes_up = "ElixirRes_up";
};

}  // namespace Ostra
