#pragma once

#include <string>
#include <vector>

#include "objects/Component.h"

namespace Ostra {

// The path of an object in the scene or on a screen. "Panel_Shop/List_Offers/Button_Take;1" is the second Button_Take
// below the first List_Offers below Panel_Shop. Other objects may be between them. The number is required: a text
// without it gives an empty path.
struct FindGameObjectParam {
  FindGameObjectParam() = default;
  explicit FindGameObjectParam(std::string_view text);

  std::vector<std::string> FindNames;
  // Index of the match, from 0. If there are fewer matches, the last one is used. If the path has only one name, the
  // index is ignored.
  int32_t FindIndex = 0;
};

// Finds objects by their paths. The first object of a path must be active. The search below it includes all levels, and
// inactive objects. Returns null if nothing is found.
struct FindGameObjectHelper {
  static Ref<Object> FindGameObject(const FindGameObjectParam& param);  // if nothing is found, logs the missing name
  static Ref<Object> FindTransformByNames(Ref<Object> from, const std::vector<std::string>& names);
  static Ref<Object> FindTransformByName(Ref<Object> from, const std::string& name);
  static std::vector<Ref<Object>> FindTransformsByName(Ref<Object> from, const std::string& name);
};

}  // namespace Ostra
