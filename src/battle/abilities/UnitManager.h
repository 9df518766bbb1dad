#pragma once

#include "abilities/Area.h"
#include "abilities/ScriptForm.h"

namespace Ostra::GameLib::KvUnit {

// Who is on the field, by what scripts ask for; and the units that scripts make.
struct UnitManager {
  using List = std::vector<Ref<Unit>>;

  // All who live, in the order of the scene. An empty text, and no area, leave nobody out.
  static List GetSceneUnits(const Unit& src_unit, UnitCamp camp, std::string_view unit_type,
      std::string_view country_type = "", const GameLib::Area* area = nullptr);
  // The same by the words of a script: "Target" is only whom the unit fights; sorted unless that is empty.
  static List GetSceneUnits(const Unit& src_unit, std::string_view camp, std::string_view unit_type,
      std::string_view country_type, const GameLib::Area* area, std::string_view sort_type);

  static UnitCamp campOf(std::string_view word, UnitCamp otherwise);  // "Enemy", "Self", "All"
  static bool IsSelectCamp(UnitCamp camp, const Unit& unit, const Unit& srcUnit);
  static bool IsSelectUnitType(std::string_view unitType, const Unit& unit);  // "Hero;BuildWall"
  static bool IsCountryType(std::string_view countryType, const Unit& unit);
  static bool IsSelectUnitInCamera(Ref<Unit> unit);
  // "HPUp", "HPDown", "DistanceUp" (the farthest first), "DistanceDown", "Random".
  static List& SortUnitList(List& unitList, std::string_view sortType, const Unit& SrcUnit);

  // Places of an area, as units that scripts can aim at. They belong to no scene, and go with the battle.
  static List GetRandomPostion(int32_t number, const GameLib::Area& area, const Unit& src_unit);

  // --- Units by the forms of script files.
  static Global<Definitions> UnitsTable;
  static Ref<Unit> CreateUnit(std::string_view unitName, Context& context, Unit& src_unit, Ability* src_ability);
  static void RemoveUnit(Ref<Unit> unit);                       // from its scene
  static std::string GetPrefabName(std::string_view unitName);  // the model it will have
  static void DefineMacro();                                    // Unit.HP is short for a call
  static void Clear();
  static int64_t GetNewRecordId();
};

// Words of scripts, for options that know no others.
inline constexpr const char* kCamps = "Enemy Self All";
inline constexpr const char* kUnitTypes =
    "All Hero Soldier Building BuildFunction BuildResource BuildDefense BuildWall";
inline constexpr const char* kCountries = "无 魏 蜀 吴 群雄";
inline constexpr const char* kSortTypes = "HPUp HPDown DistanceUp DistanceDown Random";
inline constexpr const char* kBindingPoints = "HeadPoint CenterPoint FootPoint FirePoint";
inline constexpr const char* kOnWhom = "SrcUnit DstUnit";

}  // namespace Ostra::GameLib::KvUnit
