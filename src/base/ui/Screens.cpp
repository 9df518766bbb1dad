#include "ui/Screens.h"

#include "assets/AssetItemManager_IconObjectDictionary.h"
#include "tables/LanguageManager.h"

namespace Ostra {

// While the client still updates itself, there are only the texts that it starts with, and before that none.
std::string text(std::string_view id, const ValueList& arguments) {
  std::string text = LanguageManager::GetLanguageText(id, arguments);
  if (text.empty()) text = LanguageManager::GetLanguageFirstText(id, arguments);
  return text.empty() ? std::string(id) : text;
}

std::shared_ptr<Sprite> iconOf(IconType set, const std::string& name) {
  return AssetItemManager_IconObjectDictionary::Instance().GetIconSprite(set, name);
}

}  // namespace Ostra
