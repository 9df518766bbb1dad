#pragma once

#include <memory>
#include <string>
#include <vector>

#include "buildings/BuildingData.h"
#include "values/Json.h"
#include "world/Event.h"

namespace Ostra {

// The buildings of a city, and the heroes inside and in front of it. Each scene that shows a city is built from this
// data.
class MapRawData {
public:
  using Building = std::shared_ptr<BuildingData>;
  using Hero = std::shared_ptr<HeroData>;

  static constexpr int32_t GatePosX = 2, GatePosY = 22;
  static constexpr int32_t GateRuinPosX = 2, GateRuinPosY = 22;
  static constexpr const char *ComparerOperator_GreaterOrEqual = "≥", *ComparerOperator_Equal = "=",
                              *ComparerOperator_LessOrEqual = "≤";

  // A placed building or hero.
  struct ItemRawData {
    // Hero: a hero in front of the city. Build: a building. BuildAssocHero: a hero on an altar.
    enum class Type : int32_t { Hero, Build, BuildAssocHero };

    ItemRawData() = default;
    explicit ItemRawData(const Building& building);
    explicit ItemRawData(const Hero& hero);

    Hero ItemHeroData;
    Building ItemBuildData;
    Type ItemType = Type::Hero;
    int32_t X = 0, Y = 0;
    int32_t Level = 0;
    std::string TID, ListID;
    int32_t ID = -1;
    int64_t guid = 0;  // id of the hero; if there is no hero, id of the building
  };
  struct GridRawData {
    int32_t Type = 0;  // 0: the area inside the city, 1: the area in front of the city
    int32_t Width = 0, Height = 0;
    std::vector<ItemRawData> Items;
  };

  std::string MapName;
  std::vector<GridRawData> GridRawDatas;

  Event<std::string, int32_t> BuildAddAndUpdateAction;  // receives the code name and the level of the building
  Event<> ObstacleRemoveAction;                         // raised for each removed building, not only for obstacles
  Event<int64_t, std::string, int32_t> OnBuildUpLevel;  // receives the id, the TID and the new level of the building

  static std::shared_ptr<MapRawData> ParseFromLoginJsonData(std::vector<Building>& buildDataList,
      const std::vector<Hero>& inCityHeroDataList, const std::vector<Hero>& outCityHeroDataList);
  static std::shared_ptr<MapRawData> FillFromSearchJson(
      const Json& building_data, const Json& hero_data, const Json* out_hero_data);
  static std::shared_ptr<MapRawData> EmptyData();

  void AddBuildingData(const Building& data);
  // Adds the hero of an altar; `data` is the altar, and its AssocHeroData must be set.
  void AddHeroData(const Building& data);
  void UpdataBuildingData(const Building& data);
  void UpBuildingDataByGuid(int64_t guid, const std::string& tid, int32_t nLevel);
  void RemoveBuilding(int64_t buildID);
  void RemoveHero(int64_t guid);

  // These functions return null if there is no such building. If there are several, they return the first one.
  Building GetByBuildID(int64_t buildID) const;
  Building GetBuildingDataByGUID(int64_t guid) const { return GetByBuildID(guid); }
  Building GetBuildingDataByBuildTID(std::string_view buildTID) const;
  Building GetBuildingDataByBuildCodeName(std::string_view codeName) const;
  Building GetBuildingDatasByBuildTIDAndBuildLevel(std::string_view tid, int32_t level) const;
  // `comparerOperator` "≤": returns the building with the highest level that is at most `level`. "≥": returns the
  // building with the lowest level that is at least `level`.
  Building GetBuildingDatasByBuildTIDAndBuildLevel(
      std::string_view tid, int32_t level, std::string_view comparerOperator) const;
  Building GetTownHall() const { return GetBuildingDataByBuildTID(BuildTID::TownHall); }
  Building GetKingdom() const { return GetBuildingDataByBuildTID(BuildTID::KINGDOM); }
  Building GetTrainHero() const { return GetBuildingDataByBuildTID(BuildTID::TrainHero); }
  Building GetChengmen() const { return GetBuildingDataByBuildTID(BuildTID::GATE); }
  Building GetKeJiSuo() const { return GetBuildingDataByBuildTID(BuildTID::KJS); }
  Building GetArena() const { return GetBuildingDataByBuildTID(BuildTID::Arena); }
  Building GetLegion() const { return GetBuildingDataByBuildTID(BuildTID::Legion); }

  int32_t GetBuildingNum(std::string_view buildTID) const;
  int32_t GetBuildingNumByNumType(std::string_view numType) const;
  int32_t GetDecorateNumByNumType(std::string_view listID) const;  // counts by ListID, although the name says NumType
  std::vector<Building> GetBuildingDatas() const;
  std::vector<Building> GetBuildingDatas(BuildingDataType buildingDataType, ItemRawData::Type type) const;
  std::vector<Building> GetBuildingDatasByBuildTID(std::string_view buildTID) const;
  std::vector<Building> GetBuildingDatasByBuildCodeName(std::string_view codeName) const;
  std::vector<Hero> GetInCityHeroDataList() const;
  std::vector<Hero> GetOutCityHeroDataList() const;

private:
  template <class Predicate>
  Building findFirst(const Predicate& matches) const;
  template <class Predicate>
  std::vector<Building> findAll(const Predicate& matches) const;
  std::vector<Hero> findHeroes(size_t grid, ItemRawData::Type type) const;
  std::vector<ItemRawData>& cityItems();
  void markUnlocked(int32_t townHallLevel) const;
};

}  // namespace Ostra
