#pragma once

#include <initializer_list>
#include <string>
#include <utility>
#include <variant>

#include "values/Type.h"

namespace Ostra {

// What a field of a widget is linked to, for the tools that make and fill templates; a running game doesn't ask. It
// stands beside the description of the class:
//
//   const AutoLinked<UICanvasScript> kLinks = {{"Button_BlackMask", AutoLinkHierarchyObjectAttribute{"BlackMask"}}};

enum class FindArrayChildType : int32_t {
  AllName,       // objects of exactly this name
  OrderAllName,  // numbered from a first to a last
  ContainsName   // all whose names contain this one
};

// An object of the template.
struct AutoLinkHierarchyObjectAttribute {
  std::string LinkObjectName;
  Ostra::FindArrayChildType FindArrayChildType = Ostra::FindArrayChildType::AllName;  // for lists
  int32_t OrderAllNameStartNum = 1, OrderAllNameEndNum = 1;
};

enum class FindPrefabArrayChildType : int32_t { OrderAllName, ContainsName };

// Another template.
struct AutoLinkPrefabAttribute {
  std::string LinkObjectName;
  Ostra::FindPrefabArrayChildType FindPrefabArrayChildType = Ostra::FindPrefabArrayChildType::OrderAllName;
  int32_t OrderAllNameStartNum = 1, OrderAllNameEndNum = 1;
};

struct AutoLinkScriptAttribute {};  // the component of this type
struct NoAutoLinkAttribute {};      // nothing: the template's author decides

using AutoLink = std::variant<AutoLinkHierarchyObjectAttribute, AutoLinkPrefabAttribute, AutoLinkScriptAttribute,
    NoAutoLinkAttribute>;

void declareAutoLink(const Type& widget, const char* field, AutoLink link);
const AutoLink* autoLinkOf(
    const Type& widget, std::string_view field);  // of the class or its bases; none when unmarked

template <class T>
struct AutoLinked {
  AutoLinked(std::initializer_list<std::pair<const char*, AutoLink>> links) {
    for (const auto& [field, link] : links) declareAutoLink(typeOf<T>(), field, link);
  }
};

}  // namespace Ostra
