#pragma once

#include <cstdint>

namespace Ostra {

enum class BuildingDataType : int32_t { Normal, Obstacles, Decorate, ClanBuilding };
// If a building faces Left or Right, its width and height are swapped.
enum class BuildingDirection : int32_t { Front, Left, Back, Right, _Max_ };

// The TIDs of buildings. All levels of a building have the same TID. The tables don't have PekkaCharacter, Tomb and
// LightnimhStormSpell.
struct BuildTID {
  static constexpr const char* ShenJiang = "TID_BUILDING_SHENJIANG";  // the altar of a hero
  static constexpr const char* GATEWALL = "TID_BUILDING_GATEWALL";
  static constexpr const char* KINGDOM = "TID_BUILDING_JUNTUANBAOLEI";
  static constexpr const char* TownHall = "TID_BUILDING_TOWNHALL";
  static constexpr const char* TrainHero = "TID_BUILDING_JIUGUAN";
  static constexpr const char* Altar = "TID_BUILDING_JITAN";
  static constexpr const char* GATE = "TID_BUILDING_CHENGMEN";
  static constexpr const char* GATE_RUIN = "TID_BUILDING_GATERUIN";
  static constexpr const char* KJS = "TID_BUILDING_KEJISUO";
  static constexpr const char* Draft = "TID_BUILDING_ZHENGBINGSUO";
  static constexpr const char* Market = "TID_BUILDING_JISHI";
  static constexpr const char* Work = "TID_BUILDING_GONGFANG";
  static constexpr const char* Arena = "TID_BUILDING_DOUJICHANG";
  static constexpr const char* DB_ClanBld = "TID_BUILDING_JUNTUANBAOLEI";
  static constexpr const char* DB_GoldVault = "TID_BUILDING_GOLDVAULT";
  static constexpr const char* OilTank = "TID_BUILDING_OILTANK";
  static constexpr const char* GoldMine = "TID_BUILDING_ZHUBICHANG";  // produces gold
  static constexpr const char* OilWell = "TID_BUILDING_TUNTIAN";      // produces food
  static constexpr const char* Tower = "TID_BUILDING_JIANTA";
  static constexpr const char* TowerCrossbow = "TID_BUILDING_QIANGNU";
  static constexpr const char* TowerMachinebow = "TID_BUILDING_LIANNU";
  static constexpr const char* Cannon = "TID_BUILDING_PAOTA";
  static constexpr const char* CannonMotar = "TID_BUILDING_DAPAO";
  static constexpr const char* CannonHeavy = "TID_BUILDING_ZHONGPAO";
  static constexpr const char* CannonSpeed = "TID_BUILDING_SUSHEZHONGPAO";
  static constexpr const char* CannonMotarHeavy = "TID_BUILDING_JUPAO";
  static constexpr const char* Magic = "TID_BUILDING_MOFATA";
  static constexpr const char* MagicIce = "TID_BUILDING_HANBINGTA";
  static constexpr const char* MagicLaser = "TID_BUILDING_DIANJITA";
  static constexpr const char* MagicHeal = "TID_BUILDING_ZHILIAOTA";
  static constexpr const char* MagicInferno = "TID_BUILDING_GUANGNENGTA";
  static constexpr const char* MagicLightning = "TID_BUILDING_LUOLEITA";
  static constexpr const char* MagicIceMotar = "TID_BUILDING_HANBINGDAPAO";
  static constexpr const char* Barrack = "TID_BUILDING_BARRACK";
  static constexpr const char* BarrackShield = "TID_BUILDING_DUNBINGYING";
  static constexpr const char* BarrackArcher = "TID_BUILDING_GONGBINGYING";
  static constexpr const char* BarrackTemple = "TID_BUILDING_SHENMIAO";
  static constexpr const char* BarrackTomb = "TID_BUILDING_MUDI";
  static constexpr const char* FeiTing = "TID_BUILDING_FEITING";
  static constexpr const char* PekkaCharacter = "TID_PEKKA_CHARACTER";
  static constexpr const char* Tomb = "TID_TOMB";
  static constexpr const char* LightnimhStormSpell = "TID_LIGHTNING_STORM_SPELL";
  static constexpr const char* Legion = "TID_BUILDING_LEGION";
  static constexpr const char* Wall = "TID_BUILDING_WALL";
};

// The server's numbers for the tasks that run at a building.
struct BuildTaskType {
  static constexpr int32_t TASK_TYPE_BUILDING_UPGRADE = 1;
  static constexpr int32_t TASK_TYPE_BUILDING_CREATE = 2;
  static constexpr int32_t TASK_TYPE_UNIT_TRAIN = 3;
  static constexpr int32_t TASK_TYPE_UNIT_UPGRADE = 4;
  static constexpr int32_t TASK_TYPE_PRODUCE_GOLD = 5;
  static constexpr int32_t TASK_TYPE_PRODUCE_ELIXIR = 6;
  static constexpr int32_t TASK_TYPE_UPGRADE_UNIT = 7;
  static constexpr int32_t TASK_TYPE_REMOVE_OBSTACLE = 8;
  static constexpr int32_t TASK_TYPE_CLAN_REINFORCE = 9;
  static constexpr int32_t TASK_TYPE_PRODUCE_GEM = 10;
  static constexpr int32_t TASK_TYPE_PRODUCE_PART = 11;
  static constexpr int32_t TASK_TYPE_REPAIR = 12;
  static constexpr int32_t TASK_TYPE_PRODUCE_CUBE = 13;
  static constexpr int32_t TASK_TYPE_WORK = 14;
};

}  // namespace Ostra
