#pragma once

#include <string>
#include <string_view>

#include "values/Value.h"

namespace Ostra {

// What the player reads, by its id: title->text = textOf("UI_Bag_01"). See LanguageManager.
std::string textOf(std::string_view id, const ValueList& arguments = {});

}  // namespace Ostra
