#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace Ostra {

enum class PropertyValueType : int32_t { None, Int, Float, String, Object };
enum class PropertyValueShowType : int32_t { RATE, Float };  // RATE: shown as a percentage

// The type of a property's value, and how it is shown to players.
class PropertyTypeDescAttribute {
public:
  constexpr explicit PropertyTypeDescAttribute(
      PropertyValueType valueType, PropertyValueShowType valueShowType = PropertyValueShowType::Float)
      : valueType_(valueType), valueShowType_(valueShowType) {}

  constexpr PropertyValueType ValueType() const { return valueType_; }
  constexpr PropertyValueShowType ValueShowType() const { return valueShowType_; }

private:
  PropertyValueType valueType_;
  PropertyValueShowType valueShowType_;
};

// Names of the properties of units, as used in scripts, tables and formulas.
class PropertyType {
public:
  static constexpr std::string_view HP = "HP", MinAttackRange = "MinAttackRange", BattleUnitType = "BattleUnitType",
                                    BattleUnitPhysicsType = "BattleUnitPhysicsType", CurAttackSpeed = "CurAttackSpeed",
                                    ImmuneBuff = "ImmuneBuff", ImmuneDebuff = "ImmuneDebuff",
                                    ImmuneNullbuff = "ImmuneNullbuff", MaxHP = "MaxHP", SecondAttack = "SecondAttack",
                                    SecondCityAttack = "SecondCityAttack", Defence = "Defence", Technique = "Technique",
                                    AttackSpeed = "AttackSpeed", MoveSpeed = "MoveSpeed", Crit = "Crit",
                                    Tenacity = "Tenacity", DamagePlus = "DamagePlus", DamageDerate = "DamageDerate",
                                    DestroyPlus = "DestroyPlus", DestroyDerate = "DestroyDerate",
                                    AttackPlus = "AttackPlus", AttackDerate = "AttackDerate",
                                    FixedDamage = "FixedDamage", FixedResistance = "FixedResistance",
                                    CritRatePlus = "CritRatePlus", CritRateDerate = "CritRateDerate",
                                    CritDamagePlus = "CritDamagePlus", CritDamageDerate = "CritDamageDerate",
                                    HPRecovery = "HPRecovery", CurePlus = "CurePlus",
                                    TreatmentAbility = "TreatmentAbility", HPSteal = "HPSteal",
                                    SingleAbility = "SingleAbility", RestraintEnemy = "RestraintEnemy",
                                    Plunder = "Plunder", DestroyCity = "DestroyCity", Garrison = "Garrison",
                                    Protect = "Protect", MeleeResistance = "MeleeResistance",
                                    RemoteResistance = "RemoteResistance", Dominate = "Dominate", Arming = "Arming",
                                    Fields = "Fields", MeetAgainst = "MeetAgainst", Siege = "Siege",
                                    DefendCity = "DefendCity", SneakAttack = "SneakAttack", Insight = "Insight",
                                    RushRescue = "RushRescue", Supply = "Supply", AttackDistance = "AttackDistance",
                                    DamageRange = "DamageRange", SkillDistance = "SkillDistance",
                                    FirstCDTimeBonus = "FirstCDTimeBonus", FirstCDTimeImprove = "FirstCDTimeImprove",
                                    CDTimeBonus = "CDTimeBonus", CDTimeImprove = "CDTimeImprove",
                                    SoldiersSummoned = "SoldiersSummoned", SoldierTroops = "SoldierTroops",
                                    DurableAddition = "DurableAddition", ChargeBonus = "ChargeBonus",
                                    MoraleAddition = "MoraleAddition", StrategyBonus = "StrategyBonus",
                                    LifeBonus = "LifeBonus", ImmuneStun = "ImmuneStun",
                                    ImmunePoisoning = "ImmunePoisoning", ImmuneBleeding = "ImmuneBleeding",
                                    ImmuneInvalidSkill = "ImmuneInvalidSkill",
                                    ImmuneDeceleration = "ImmuneDeceleration", ImmuneWeak = "ImmuneWeak",
                                    ImmuneFightBack = "ImmuneFightBack", ImmuneRidicule = "ImmuneRidicule",
                                    Forces = "Forces";

  static std::span<const std::string_view> allPropertyTypes();

  static bool IsPropertyType(std::string_view name);
  static bool HasValueType(std::string_view name) { return IsPropertyType(name); }
  static PropertyValueType GetValueType(std::string_view name);          // None for an unknown name
  static PropertyValueShowType GetValueShowType(std::string_view name);  // Float for an unknown name
};

// Icons, names and display texts of properties.
class PropertyHelper {
public:
  // Values of the column Formula in the table Effect.
  static constexpr std::string_view EFFECT_FORMULA_TYPE_ADD = "1", EFFECT_FORMULA_TYPE_RATE = "2",
                                    EFFECT_FORMULA_TYPE_SET = "3", EFFECT_FORMULA_TYPE_BOOL = "4";

  static std::string GetPropertyIconName(std::string_view name);
  // Id of the property's name in the table Language.
  static std::string GetPropertypropertyLanguageListID(std::string_view name);
  static std::string GetPropertyFateIconName(std::string_view name);

  // Returns a value as text, rates in percent but without "%". `modifyType` is one of the constants
  // EFFECT_FORMULA_TYPE_...
  static std::string GetShowText_PropertyValue(std::string_view modifyType, float value);
  static std::string GetShowText_PropertyValue2(std::string_view name, float value);  // percentages without "%"
};

}  // namespace Ostra
