#include "assets/AssetItemManager_IconObjectDictionary.h"

#include "core/GameConfigManager.h"
#include "core/Reflection.h"
#include "world/Global.h"
#include "world/Log.h"

namespace Ostra {

void ObjectDictionary::Init() {
  if (std::exchange(isInit_, true)) return;
  for (const auto& sprite : Objects) {
    if (sprite)
      spriteDictionary_[sprite->name.substr(sprite->name.rfind('/') + 1)] = sprite;
    else
      Log::error("有空Object:{}", object().name);
  }
}

std::shared_ptr<Sprite> ObjectDictionary::Item(const std::string& key) const {
  const auto found = spriteDictionary_.find(key);
  return found == spriteDictionary_.end() ? nullptr : found->second;
}

AssetItemManager_IconObjectDictionary& AssetItemManager_IconObjectDictionary::Instance() {
  return service<AssetItemManager_IconObjectDictionary>();
}

void AssetItemManager_IconObjectDictionary::onAdded(const std::string&, const std::shared_ptr<Asset>& asset) {
  const Object& root = static_cast<const Template&>(*asset).root();
  if (const Ref<ObjectDictionary> icons = root.component<ObjectDictionary>()) icons->Init();
}

Ref<ObjectDictionary> AssetItemManager_IconObjectDictionary::GetIconSpriteDictionary(IconType iconType) {
  const std::shared_ptr<Template> set = GetAssetItem(EnumHelper::GetName(iconType));
  return set ? set->root().component<ObjectDictionary>() : nullptr;
}

std::shared_ptr<Sprite> AssetItemManager_IconObjectDictionary::GetIconSprite(
    IconType iconType, const std::string& name) {
  if (*GameConfigManager::IsReviewStatus && iconType != IconType::ReviewRes)
    if (auto sprite = GetIconSprite(IconType::ReviewRes, name)) return sprite;
  const Ref<ObjectDictionary> icons = GetIconSpriteDictionary(iconType);
  return icons ? icons->Item(name) : nullptr;
}

const MemberTable<ObjectDictionary> kObjectDictionary =
    Members<&ObjectDictionary::Objects, &ObjectDictionary::Init, &ObjectDictionary::Item>{};

}  // namespace Ostra
