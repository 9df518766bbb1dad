#pragma once

#include <string>
#include <vector>

#include "objects/Component.h"

namespace Ostra {

// Names a thing in the scene or on a screen: "Panel_Shop/List_Offers/Button_Take;1" is the second Button_Take anywhere
// below a List_Offers, which is anywhere below Panel_Shop. A text without a number names nothing.
struct FindGameObjectParam {
  FindGameObjectParam() = default;
  explicit FindGameObjectParam(std::string_view text);

  std::vector<std::string> FindNames;
  int32_t FindIndex = 0;  // beyond the last: the last
};

// Searches below an object go through all levels and see what is switched off, too. None for what isn't there.
struct FindGameObjectHelper {
  static Ref<Object> FindGameObject(const FindGameObjectParam& param);  // logs what it misses
  static Ref<Object> FindTransformByNames(Ref<Object> from, const std::vector<std::string>& names);
  static Ref<Object> FindTransformByName(Ref<Object> from, const std::string& name);
  static std::vector<Ref<Object>> FindTransformsByName(Ref<Object> from, const std::string& name);
};

}  // namespace Ostra
