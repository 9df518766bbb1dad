#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "net/messages/ServerRecords.h"
#include "values/Json.h"
#include "values/OrderedMap.h"
#include "world/Global.h"

namespace Ostra {

class HeroData;
struct unitTableItem;

// The kinds of soldiers, which are wind, forest, fire and mountain. Nothing uses these constants.
struct HeroSoldierType {
  static constexpr const char *Feng = "1", *Lin = "2", *Huo = "3", *Shan = "4";
};

struct SoldierData {
  int64_t GUID = 0;
  int32_t TableID = 0;
};

struct SoldierSpecial {
  int32_t Id = 0;
  std::string SpecialEffect;  // id of a row in the table Effect
  bool IsLock = false;
};

// A soldier. The player's soldiers are in PlayerSoldierData. Up to five can be bound to a hero and make it stronger.
class SoldierModel : public std::enable_shared_from_this<SoldierModel> {
public:
  static constexpr int32_t SOLDIER_BIND_HERO_TYPE_NONE = 0, SOLDIER_BIND_HERO_TYPE_SUPPORT = 2;

  SoldierModel() = default;  // call InitSoldierModel before using it
  // A soldier that doesn't belong to a player. `codeName` is the id of a row in the table unit, or a code name, which
  // stands for the first level.
  explicit SoldierModel(std::string_view codeName);
  SoldierModel(const Json& json, bool isNew);  // reads an entry of "units" in the server's data about a city
  SoldierModel(int64_t id, std::string_view codename, const Json* extraData, bool isNew, int32_t level);
  SoldierModel(const SoldierModel&) = delete;
  SoldierModel& operator=(const SoldierModel&) = delete;

  int64_t GUID = 0;
  const unitTableItem* tableSoldier = nullptr;
  int32_t levels = 0;
  bool isLock = false;
  OrderedMap<int32_t, SoldierSpecial> SoldierSpecialDic;
  int32_t BindingHeroIndex = 0;  // the soldier's slot at its hero; also 0 without a hero

  bool IsNewGet() const;  // whether the soldier has the "new" badge
  void IsNewGet(bool value);
  std::shared_ptr<HeroData> BindingHeroData() const { return hero_.lock(); }  // null: not bound to a hero
  void BindingHeroData(const std::shared_ptr<HeroData>& hero);

  void InitSoldierModel(const Json& json);
  void InitSoldierModel(int64_t id, std::string_view codename, const Json* extraData, int32_t level);
  void InitSoldierSpecial(const Json& specialJson);
  void SetSoldierSpecial(const std::vector<GameModel::ProtocolStructure::SoldierSpeciality>& soldierSpecialitys);
  void LevelUp();
  void Rebirth();  // sets the soldier back to level 1

  // Returns the bonuses for the soldier's hero that screens show. The keys are the names of the stats, such as "MaxHP".
  const OrderedMap<std::string, double>& GetSupportProperty();

private:
  void setRow(std::string_view codename, int32_t level);

  std::weak_ptr<HeroData> hero_;
  OrderedMap<std::string, double> supportPropertyDic_;
};

// The player can pay for new random specialities of a soldier. This class counts how often they have done that.
class SoldierPracticeModel {
public:
  static Global<int32_t> TotalSoldierRefreshCount;
  // How often each soldier got new specialities, by the soldier's id.
  static Global<OrderedMap<int64_t, int32_t>> SoldierRefreshDic;

  static int32_t GetSoldierRefreshCount(int64_t guid);
  static void AddSoldierRefreshCount(int64_t guid, int32_t add);
};

// The units that a hero summons in a battle.
class BattleCallUnitData {
public:
  std::vector<const unitTableItem*> Tab_unit_list;

  void InitUnitModel(const Json& units);  // replaces the previous units
  void InitUnitModel(const std::shared_ptr<SoldierModel>& soldier);
};

}  // namespace Ostra
