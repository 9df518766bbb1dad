#pragma once

#include <initializer_list>
#include <string>
#include <utility>
#include <variant>

#include "reflection/Type.h"

namespace Ostra {

// Describes to which object a widget's field refers. Only the tools that create and fill templates use it, not the
// running game. Declare it beside the table of the class:
//
//   const AutoLinked<UICanvasScript> kLinks = {{"Button_BlackMask", AutoLinkHierarchyObjectAttribute{"BlackMask"}}};

enum class FindArrayChildType : int32_t {
  AllName,       // all objects with exactly this name
  OrderAllName,  // numbered objects, such as Button_1, Button_2 and Button_3
  ContainsName   // all objects whose names contain this name
};

// Links the field to an object in the same template.
struct AutoLinkHierarchyObjectAttribute {
  std::string LinkObjectName;
  // How the objects for a list are found.
  Ostra::FindArrayChildType FindArrayChildType = Ostra::FindArrayChildType::AllName;
  int32_t OrderAllNameStartNum = 1, OrderAllNameEndNum = 1;
};

enum class FindPrefabArrayChildType : int32_t { OrderAllName, ContainsName };

// The template to which the field refers. The template tools ignore this attribute.
struct AutoLinkPrefabAttribute {
  std::string LinkObjectName;
  Ostra::FindPrefabArrayChildType FindPrefabArrayChildType = Ostra::FindPrefabArrayChildType::OrderAllName;
  int32_t OrderAllNameStartNum = 1, OrderAllNameEndNum = 1;
};

struct AutoLinkScriptAttribute {};  // links the field to the component with the field's type
struct NoAutoLinkAttribute {};      // the field isn't linked automatically

using AutoLink = std::variant<AutoLinkHierarchyObjectAttribute, AutoLinkPrefabAttribute, AutoLinkScriptAttribute,
    NoAutoLinkAttribute>;

void declareAutoLink(const Type& widget, const char* field, AutoLink link);
const AutoLink* autoLinkOf(
    const Type& widget, std::string_view field);  // searches the class and its bases; null if there is none

template <class T>
struct AutoLinked {
  AutoLinked(std::initializer_list<std::pair<const char*, AutoLink>> links) {
    for (const auto& [field, link] : links) declareAutoLink(typeOf<T>(), field, link);
  }
};

}  // namespace Ostra
