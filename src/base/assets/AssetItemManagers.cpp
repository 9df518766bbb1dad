#include "assets/AssetItemManagers.h"

#include <algorithm>

#include "assets/AssetItemManager_IconObjectDictionary.h"
#include "canvas/Image.h"
#include "core/Reflection.h"

namespace Ostra {

namespace {

constexpr const char* kGrayShader = "WEFT/ImageGray";

// Screens that show other icons while a build is under review.
constexpr std::string_view replaceGameUINames[] = {"Panel_PlayerMainView", "Panel_ReCharge", "Dialog_MonthCard",
    "Panel_RecruitUI", "Panel_ShopList", "Panel_InternalView", "Dialog_Bag", "Panel_Shop"};

}  // namespace

std::shared_ptr<Material> AssetItemManager_FirstLoad::GrayMaterial() {
  if (!grayMaterial_)
    if (const auto shader = GetShader(kGrayShader); shader->name == kGrayShader) grayMaterial_ = shader->makeMaterial();
  return grayMaterial_;
}

void AssetItemManager_FirstLoad::onRemoved(const std::string& fileName) {
  if (fileName == EnumHelper::GetName(FirstLoadType::Shader)) grayMaterial_ = nullptr;
}

void AssetItemManager_GameUI::onAdded(const std::string& fileName, const std::shared_ptr<Asset>& asset) {
  if (!*GameConfigManager::IsReviewStatus || std::ranges::count(replaceGameUINames, fileName) == 0) return;
  const Object& screen = static_cast<const Template&>(*asset).root();
  for (const Ref<Image>& image : screen.componentsBelow<Image>(Search::All)) {
    if (!image->sprite) continue;
    const std::string& path = image->sprite->name;
    const auto sprite = AssetItemManager_IconObjectDictionary::Instance().GetIconSprite(
        IconType::ReviewRes, path.substr(path.rfind('/') + 1));
    if (sprite) image->sprite = sprite;
  }
}

const EnumTable<FirstLoadType> kFirstLoadType = Members<FirstLoadType::Button, FirstLoadType::Public,
    FirstLoadType::Main, FirstLoadType::Font, FirstLoadType::OtherAssets, FirstLoadType::Shader>{};

}  // namespace Ostra
