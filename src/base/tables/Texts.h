#pragma once

#include <string>
#include <string_view>

#include "values/Value.h"

namespace Ostra {

// Returns a text for the player by id: title->text = textOf("UI_Search"). See LanguageManager.
std::string textOf(std::string_view id, const ValueList& arguments = {});

}  // namespace Ostra
