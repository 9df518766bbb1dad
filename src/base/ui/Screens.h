#pragma once

#include "assets/IconType.h"
#include "tables/Texts.h"
#include "ui/UIManager.h"

namespace Ostra {

// What code of screens asks for most: screens().Show("Dialog_Bag", heroId), title->text = textOf("UI_Bag_01").
inline KvLib::UIManager& screens() { return KvLib::UIManager::Instance(); }
std::shared_ptr<Sprite> iconOf(IconType set, const std::string& name);  // none when the set doesn't have it

}  // namespace Ostra
