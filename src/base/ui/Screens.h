#pragma once

#include "tables/LanguageManager.h"
#include "ui/UIManager.h"

namespace Ostra {

// The two that code of screens asks for most: screens().Show("Dialog_Bag", heroId), title->text = text("UI_Bag_01").
inline KvLib::UIManager& screens() { return KvLib::UIManager::Instance(); }
std::string text(std::string_view id, const ValueList& arguments = {});

}  // namespace Ostra
