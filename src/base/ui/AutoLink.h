#pragma once

#include <initializer_list>
#include <string>
#include <utility>
#include <variant>

#include "reflection/Type.h"

namespace Ostra {

// Describes to which object a widget's field refers. Only make_template uses it, which generates drafts of templates.
// Declare it beside the table of the class:
//
//   const WidgetFieldLinks<UICanvasScript> kLinks = {
//       {"Button_BlackMask", AutoLinkHierarchyObjectAttribute{"BlackMask"}}};

enum class FindArrayChildType : int32_t {
  AllName,       // all objects with exactly this name
  OrderAllName,  // numbered objects, such as Button_1, Button_2 and Button_3
  ContainsName   // all objects with this text in their names
};

// Links a widget's field to an object of the same template. The object is found by its name.
struct AutoLinkHierarchyObjectAttribute {
  std::string LinkObjectName;
  // Not used: the objects of a list are always found by the numbers in their names.
  Ostra::FindArrayChildType FindArrayChildType = Ostra::FindArrayChildType::AllName;
  int32_t OrderAllNameStartNum = 1, OrderAllNameEndNum = 1;
};

enum class FindPrefabArrayChildType : int32_t { OrderAllName, ContainsName };

// Not implemented: a field with this attribute is linked like a field without an attribute.
struct AutoLinkPrefabAttribute {
  std::string LinkObjectName;
  Ostra::FindPrefabArrayChildType FindPrefabArrayChildType = Ostra::FindPrefabArrayChildType::OrderAllName;
  int32_t OrderAllNameStartNum = 1, OrderAllNameEndNum = 1;
};

struct AutoLinkScriptAttribute {};  // has no effect
struct NoAutoLinkAttribute {};      // the field isn't linked automatically

using AutoLink = std::variant<AutoLinkHierarchyObjectAttribute, AutoLinkPrefabAttribute, AutoLinkScriptAttribute,
    NoAutoLinkAttribute>;

void declareAutoLink(const Type& widget, const char* field, AutoLink link);
// Searches the widget's class and its bases. Returns null if the field has no AutoLink.
const AutoLink* autoLinkOf(const Type& widget, std::string_view field);

// Declares how the fields of a widget class are linked to objects. The example is at the top of this file.
template <class T>
struct WidgetFieldLinks {
  WidgetFieldLinks(std::initializer_list<std::pair<const char*, AutoLink>> links) {
    for (const auto& [field, link] : links) declareAutoLink(typeOf<T>(), field, link);
  }
};

}  // namespace Ostra
