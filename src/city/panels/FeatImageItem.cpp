#include "panels/FeatImageItem.h"

#include <charconv>
#include <cstdlib>

#include "assets/AssetItemManagers.h"
#include "state/PlayerData.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/head_iconTableItem.h"
#include "tables/title_iconTableItem.h"
#include "ui/UTweener.h"

namespace Ostra {

namespace {

constexpr const char *kMan = "1", *kFirstHead = "1", *kFirstTitle = "Tit_1";
constexpr vec3 kSmaller{0.75f, 0.75f, 0};

const head_iconTableItem& headOf(const std::string& id) {
  return *ExcelData::Gethead_iconTableItem(ExcelData::Hashead_iconListID(id) ? id : kFirstHead);
}
const title_iconTableItem& titleOf(const std::string& id) {
  return *ExcelData::Gettitle_iconTableItem(ExcelData::Hastitle_iconListID(id) ? id : kFirstTitle);
}

// Parses a point such as "12,-3".
vec2 pointOf(std::string_view text) {
  vec2 point{0};
  const char* const end = text.data() + text.size();
  const auto [comma, noX] = std::from_chars(text.data(), end, point.x);
  if (noX != std::errc() || comma == end || *comma != ',' || std::from_chars(comma + 1, end, point.y).ec != std::errc())
    throw Error("'{}' isn't a position. Write it as x,y, such as 12,-3.", text);
  return point;
}

void show(RawImage& image, const std::string& picture) {
  image.texture = AssetItemManager_FeatTexture::Instance().GetAssetItem(picture);
  image.setNativeSize();
}

RectTransform& placeOf(const Component& part) { return RectTransform::of(part.object()); }

}  // namespace

void FeatImageItem::onStart() { player().OnTitleChange += {this, &FeatImageItem::UpdateHead}; }

void FeatImageItem::onDestroyed() {
  player().OnTitleChange -= {this, &FeatImageItem::UpdateHead};
  player().OnHeadChange -= {this, &FeatImageItem::UpdateHead};
}

void FeatImageItem::InitFeatImage(const Feat_levelTableItem& featTab, const head_iconTableItem& headTab,
    bool isShowName, bool isShowNow, bool isMySelf) {
  FeatTabItem = &featTab;
  InitFeatImage(titleOf(featTab.Title), headTab, isShowName, isShowNow, isMySelf, false);
}

void FeatImageItem::InitFeatImage(const std::string& titleID, const std::string& headID, bool isShowName,
    bool isShowNow, bool isMySelf, bool isGray) {
  InitFeatImage(titleOf(titleID), headOf(headID), isShowName, isShowNow, isMySelf, isGray);
}

void FeatImageItem::InitFeatImage(
    const title_iconTableItem& titleTab, const head_iconTableItem& headTab, bool, bool, bool isMySelf, bool isGray) {
  TitleTabItem = &titleTab;
  HeadTabItem = &headTab;
  IsMySelf = isMySelf;
  showPictures();
  Image_Body->material = Image_Head->material =
      isGray ? AssetItemManager_FirstLoad::Instance().GrayMaterial() : nullptr;
  player().OnHeadChange -= {this, &FeatImageItem::UpdateHead};
  player().OnHeadChange += {this, &FeatImageItem::UpdateHead};
}

void FeatImageItem::showPictures() {
  const bool isMan = HeadTabItem->Sex == kMan;
  show(*Image_Body, isMan ? TitleTabItem->BodyIcon : TitleTabItem->BodyIcon_2);
  Image_Body->transform().setLocalScale(kSmaller);

  const bool hasHair = !isMan && !HeadTabItem->Hair_Icon.empty();
  Image_Hair->object().setActive(hasHair);
  if (hasHair) {
    show(*Image_Hair, HeadTabItem->Hair_Icon);
    Image_Hair->transform().setLocalScale(kSmaller);
    placeOf(*Image_Hair)
        .setAnchoredPosition(pointOf(HeadTabItem->Hair_Position) + placeOf(*Image_Body).anchoredPosition());
  }
  show(*Image_Head, HeadTabItem->Icon_skull);
  placeOf(*Image_Head).setAnchoredPosition(pointOf(HeadTabItem->Position));
}

void FeatImageItem::SetNameInitFeatImage(const std::string& headID, bool, bool, bool, bool) {
  HeadTabItem = &headOf(headID);
  show(*Image_Body, HeadTabItem->Sex == kMan ? "SetNameBody01" : "SetNameBody02");
  Image_Hair->object().setActive(false);
  show(*Image_Head, HeadTabItem->SetNameIcon);
  placeOf(*Image_Head).setAnchoredPosition(pointOf(HeadTabItem->SetNamePosition));
  Image_Head->transform().setLocalAngles(
      {0, 0, std::strtof(std::string(HeadTabItem->SetNameRotation).c_str(), nullptr)});
}

void FeatImageItem::SetScale(float scale) {
  for (const Ref<UTweenScale>& tween : TweenScale) {
    tween->from = transform().localScale();
    tween->to = vec3(scale);
    tween->Play();
  }
}

void FeatImageItem::UpdateHead() {
  if (!IsMySelf) return;
  HeadTabItem = &headOf(player().Head());
  TitleTabItem = &titleOf(player().Title());
  showPictures();
}

const MemberTable<FeatImageItem> kFeatImageItem =
    Members<&FeatImageItem::Image_Body, &FeatImageItem::Image_Head, &FeatImageItem::Image_Hair, &FeatImageItem::Go_Name,
        &FeatImageItem::Go_Now, &FeatImageItem::Text_FeatName, &FeatImageItem::TweenScale, &FeatImageItem::FeatTabItem,
        &FeatImageItem::TitleTabItem, &FeatImageItem::HeadTabItem, &FeatImageItem::IsMySelf,
        taking<const std::string&, const std::string&, bool, bool, bool, bool>(&FeatImageItem::InitFeatImage),
        taking<const Feat_levelTableItem&, const head_iconTableItem&, bool, bool, bool>(&FeatImageItem::InitFeatImage),
        taking<const title_iconTableItem&, const head_iconTableItem&, bool, bool, bool, bool>(
            &FeatImageItem::InitFeatImage),
        &FeatImageItem::SetNameInitFeatImage, &FeatImageItem::SetScale, &FeatImageItem::UpdateHead>{};

}  // namespace Ostra
