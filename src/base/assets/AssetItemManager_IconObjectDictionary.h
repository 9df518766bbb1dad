#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "assets/AssetItemManagerBase.h"
#include "assets/IconType.h"
#include "drawing/Texture.h"
#include "objects/Component.h"
#include "objects/Template.h"

namespace Ostra {

// On the template of a set of icons: finds them by name.
class ObjectDictionary : public Component {
public:
  std::vector<std::shared_ptr<Sprite>> Objects;

  void Init();                                                 // once; nothing is found before
  std::shared_ptr<Sprite> Item(const std::string& key) const;  // none when it isn't in the set

private:
  bool isInit_ = false;
  std::unordered_map<std::string, std::shared_ptr<Sprite>> spriteDictionary_;
};

// The sets of icons, each a template named like its IconType.
class AssetItemManager_IconObjectDictionary : public AssetItemManagerBase<Template> {
public:
  static AssetItemManager_IconObjectDictionary& Instance();
  AssetItemManager_IconObjectDictionary() : AssetItemManagerBase(AssetType::IconObjectDictionary) {}

  Ref<ObjectDictionary> GetIconSpriteDictionary(IconType iconType);
  // None when the set doesn't have it. While a build is under review, another picture may take its place.
  std::shared_ptr<Sprite> GetIconSprite(IconType iconType, const std::string& name);

protected:
  void onAdded(const std::string& fileName, const std::shared_ptr<Asset>& asset) override;
};

}  // namespace Ostra
