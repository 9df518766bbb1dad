#include "ui/Screens.h"

#include "assets/AssetItemManager_IconObjectDictionary.h"

namespace Ostra {

std::shared_ptr<Sprite> iconOf(IconType set, const std::string& name) {
  return AssetItemManager_IconObjectDictionary::Instance().GetIconSprite(set, name);
}

}  // namespace Ostra
