#pragma once

#include "core/IconType.h"
#include "tables/Texts.h"
#include "ui/UIManager.h"

namespace Ostra {

// Shortcuts for the most frequent calls: screens().Show("Dialog_HeroGrowth", heroId), title->text = textOf("UI_Search").
inline KvLib::UIManager& screens() { return KvLib::UIManager::Instance(); }
std::shared_ptr<Sprite> iconOf(IconType set, const std::string& name);  // returns null if the set has no such icon

}  // namespace Ostra
