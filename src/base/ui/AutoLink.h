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
//   const WidgetFieldLinks<UICanvasScript> kLinks = {{"Button_BlackMask",
//   AutoLinkHierarchyObjectAttribute{"BlackMask"}}};

enum class FindArrayChildType : int32_t {
  AllName,       // all objects with exactly this name
  OrderAllName,  // numbered objects, such as Button_1, Button_2 and Button_3
  ContainsName   // all objects with this text in their names
};

// Links the field to an object in the same template.
struct AutoLinkHierarchyObjectAttribute {
  std::string LinkObjectName;
  // How the objects are found if the field is a list.
  Ostra::FindArrayChildType FindArrayChildType = Ostra::FindArrayChildType::AllName;
  int32_t OrderAllNameStartNum = 1, OrderAllNameEndNum = 1;
};

enum class FindPrefabArrayChildType : int32_t { OrderAllName, ContainsName };

// Names another template for the field. Has no effect: the field is linked as if it had no attribute.
struct AutoLinkPrefabAttribute {
  std::string LinkObjectName;
  Ostra::FindPrefabArrayChildType FindPrefabArrayChildType = Ostra::FindPrefabArrayChildType::OrderAllName;
  int32_t OrderAllNameStartNum = 1, OrderAllNameEndNum = 1;
};

struct AutoLinkScriptAttribute {};  // has no effect: the field is linked as if it had no attribute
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
