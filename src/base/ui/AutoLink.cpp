#include "ui/AutoLink.h"

#include <map>

namespace Ostra {

namespace {

using Links = std::map<std::pair<const Type*, std::string>, AutoLink, std::less<>>;

Links& links() {
  static Links all;
  return all;
}

}  // namespace

void declareAutoLink(const Type& widget, const char* field, AutoLink link) {
  links().insert_or_assign({&widget, field}, std::move(link));
}

const AutoLink* autoLinkOf(const Type& widget, std::string_view field) {
  for (const Type* type = &widget; type; type = type->base())
    if (const auto found = links().find(std::pair(type, std::string(field))); found != links().end())
      return &found->second;
  return nullptr;
}

}  // namespace Ostra
