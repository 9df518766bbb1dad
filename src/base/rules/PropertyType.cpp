#include "rules/PropertyType.h"

#include <algorithm>
#include <array>

#include "core/EventHelper.h"
#include "core/FormatText.h"
#include "rules/HeroStats.h"

namespace Ostra {

namespace {

using P = PropertyType;

template <size_t Count>
bool isOneOf(const std::array<std::string_view, Count>& names, std::string_view name) {
  return std::ranges::find(names, name) != names.end();
}

// kWhole: properties with integer values; all others are floats. kRates: properties that are shown as percentages.
constexpr std::array kWhole = {P::BattleUnitType, P::BattleUnitPhysicsType, P::Forces};
constexpr std::array kRates = {P::DamagePlus, P::DamageDerate, P::DestroyPlus, P::DestroyDerate, P::AttackPlus,
    P::AttackDerate, P::CritRatePlus, P::CritRateDerate};

}  // namespace

std::span<const std::string_view> PropertyType::allPropertyTypes() { return kPropertyNames; }
bool PropertyType::IsPropertyType(std::string_view name) { return isOneOf(kPropertyNames, name); }

PropertyValueType PropertyType::GetValueType(std::string_view name) {
  if (!IsPropertyType(name)) return PropertyValueType::None;
  return isOneOf(kWhole, name) ? PropertyValueType::Int : PropertyValueType::Float;
}

PropertyValueShowType PropertyType::GetValueShowType(std::string_view name) {
  return isOneOf(kRates, name) ? PropertyValueShowType::RATE : PropertyValueShowType::Float;
}

std::string PropertyHelper::GetPropertyIconName(std::string_view name) { return fmt::format("property_{}", name); }
std::string PropertyHelper::GetPropertypropertyLanguageListID(std::string_view name) {
  return fmt::format("Property_{}", name);
}
std::string PropertyHelper::GetPropertyFateIconName(std::string_view name) {
  return fmt::format("property_{}_fate", name);
}

std::string PropertyHelper::GetShowText_PropertyValue(std::string_view modifyType, float value) {
  if (modifyType == EFFECT_FORMULA_TYPE_RATE) return formatText("{0:0.##}", {value * 100});
  if (modifyType != EFFECT_FORMULA_TYPE_ADD && modifyType != EFFECT_FORMULA_TYPE_SET &&
      modifyType != EFFECT_FORMULA_TYPE_BOOL)
    EventHelper::DoException("未知的显示文本类型:{}", modifyType);
  return numberText(value);
}

std::string PropertyHelper::GetShowText_PropertyValue2(std::string_view name, float value) {
  return formatText(
      "{0:0.##}", {PropertyType::GetValueShowType(name) == PropertyValueShowType::RATE ? value * 100 : value});
}

const MemberTable<PropertyHelper> kPropertyHelper = {
    {"GetPropertyIconName", +[](std::string name) { return PropertyHelper::GetPropertyIconName(name); }},
    {"GetPropertypropertyLanguageListID",
        +[](std::string name) { return PropertyHelper::GetPropertypropertyLanguageListID(name); }},
    {"GetPropertyFateIconName", +[](std::string name) { return PropertyHelper::GetPropertyFateIconName(name); }},
    {"GetShowText_PropertyValue",
        +[](std::string type, float value) { return PropertyHelper::GetShowText_PropertyValue(type, value); }},
    {"GetShowText_PropertyValue2",
        +[](std::string name, float value) { return PropertyHelper::GetShowText_PropertyValue2(name, value); }},
};

}  // namespace Ostra
