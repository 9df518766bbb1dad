#pragma once

#include "abilities/Area.h"
#include "abilities/ScriptBuiltin.h"

namespace Ostra::GameLib::KvUnit {

// Finds units on the field, and creates the units that scripts define.
struct UnitManager {
  using List = std::vector<Ref<Unit>>;

  // Returns all matching living heroes, soldiers and buildings in the order of the scene. Leaves out units that haven't
  // appeared yet. Empty texts and a null area match all units.
  static List GetSceneUnits(const Unit& src_unit, UnitCamp camp, std::string_view unit_type,
      std::string_view country_type = "", const GameLib::Area* area = nullptr);
  // Returns matching living units, for scripts. `camp` is "Enemy", "Self", "All" or "Target". "Target" is only the unit
  // that src_unit fights. If sort_type is empty, the units aren't sorted.
  static List GetSceneUnits(const Unit& src_unit, std::string_view camp, std::string_view unit_type,
      std::string_view country_type, const GameLib::Area* area, std::string_view sort_type);

  // Returns the camp that scripts call "Enemy", "Self" or "All". For other words, returns `otherwise`.
  static UnitCamp campOf(std::string_view word, UnitCamp otherwise);
  static bool IsSelectCamp(UnitCamp camp, const Unit& unit, const Unit& srcUnit);
  static bool IsSelectUnitType(std::string_view unitType, const Unit& unit);  // unitType: such as "Hero;BuildWall"
  static bool IsCountryType(std::string_view countryType, const Unit& unit);
  static bool IsSelectUnitInCamera(Ref<Unit> unit);
  // sortType: "HPUp" (lowest share of health first), "HPDown", "DistanceUp" (farthest first), "DistanceDown" or
  // "Random".
  static List& SortUnitList(List& unitList, std::string_view sortType, const Unit& SrcUnit);

  // Returns units at random places in an area, so that scripts can aim at these places. The units belong to no scene
  // and are destroyed when the battle is closed.
  static List GetRandomPostion(int32_t number, const GameLib::Area& area, const Unit& src_unit);

  // --- Units that script files define.
  static Global<ScriptDefinitions> UnitsTable;
  static Ref<Unit> CreateUnit(std::string_view unitName, Context& context, Unit& src_unit, Ability* src_ability);
  static void RemoveUnit(Ref<Unit> unit);  // removes the unit from its scene without destroying it
  // Returns the name of the unit's model without creating the unit.
  static std::string GetPrefabName(std::string_view unitName);
  static void DefineMacro();  // lets scripts write Unit.HP instead of (UnitGetProperty Unit "HP")
  static void Clear();
  static int64_t GetNewRecordId();
};

// Words that options of scripts accept.
inline constexpr const char* kCamps = "Enemy Self All";
inline constexpr const char* kUnitTypes =
    "All Hero Soldier Building BuildFunction BuildResource BuildDefense BuildWall";
inline constexpr const char* kCountries = "无 魏 蜀 吴 群雄";
inline constexpr const char* kSortTypes = "HPUp HPDown DistanceUp DistanceDown Random";
inline constexpr const char* kBindingPoints = "HeadPoint CenterPoint FootPoint FirePoint";
inline constexpr const char* kOnWhom = "SrcUnit DstUnit";

}  // namespace Ostra::GameLib::KvUnit
