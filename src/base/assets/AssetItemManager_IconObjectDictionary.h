#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "assets/AssetItemManagerBase.h"
#include "core/IconType.h"
#include "drawing/Texture.h"
#include "objects/Component.h"
#include "objects/Template.h"

namespace Ostra {

// Finds the icons of a set by name. Belongs to the set's template.
class ObjectDictionary : public Component {
public:
  std::vector<std::shared_ptr<Sprite>> Objects;

  void Init();  // called when the set is loaded; until then, Item() finds no icons
  // Returns an icon by name; null if the set has no such icon.
  std::shared_ptr<Sprite> Item(const std::string& key) const;

private:
  bool isInit_ = false;
  std::unordered_map<std::string, std::shared_ptr<Sprite>> spriteDictionary_;
};

// The sets of icons. Each set is a template with the name of its IconType.
class AssetItemManager_IconObjectDictionary : public AssetItemManagerBase<Template> {
public:
  static AssetItemManager_IconObjectDictionary& Instance();
  AssetItemManager_IconObjectDictionary() : AssetItemManagerBase(AssetType::IconObjectDictionary) {}

  Ref<ObjectDictionary> GetIconSpriteDictionary(IconType iconType);
  // Returns null if the set doesn't contain the icon. While a build is under review, another icon may be returned.
  std::shared_ptr<Sprite> GetIconSprite(IconType iconType, const std::string& name);

protected:
  void onAdded(const std::string& fileName, const std::shared_ptr<Asset>& asset) override;
};

}  // namespace Ostra
