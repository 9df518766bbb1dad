#include "widgets/IconItem.h"

#include "assets/AssetItemManagers.h"
#include "heroes/HeroFateHelper.h"
#include "tables/QualityTableItem.h"
#include "tables/heroTableItem.h"
#include "ui/Screens.h"
#include "widgets/ItemBoxScript.h"
#include "widgets/ParticularsItem.h"

namespace Ostra {

namespace {

template <class T>
void showWhen(const Ref<T>& part, bool isShown) {
  if (part) part->object().setActive(isShown);
}

}  // namespace

void IconItem::onStart() {
  if (Image_HeroInBattle) Image_HeroInBattle->sprite = iconOf(IconType::TipsIcon, "InBattleSign");
  if (Image_LuckSign) Image_LuckSign->sprite = iconOf(IconType::TipsIcon, "LuckSign");
}

void IconItem::Init(QDNWDef::DefReq& req, bool, bool isActionEnable) {
  ListID = req.codename;
  ShowItemType = TableHelper::ToShowItemType(req.type);
  if (req.type.empty()) req.type = req.codename == "Gem" ? "Gem" : "Her";
  itemBox_ = ItemBoxScript::GetItemBox(Image_Bg->object());
  itemBox_->object().setActive(true);
  itemBox_->SetData(req, {.isShowLineOrLuck = true});
  itemBox_->OnClickItem = [](Ref<ItemBoxScript> box) {
    ItemBoxScript::ShowDetails(box->ItemType(), box->RefListID(), 0);
  };
  itemBox_->SetActionEnable(isActionEnable);

  Image_Bg->setEnabled(false);  // hides only the image; the object must stay active, because it contains itemBox_
  for (const Ref<Image>& own : {Image_Icon, Image_Frame, Image_Type, Image_HeroInBattle, Image_LuckSign})
    showWhen(own, false);
  for (const Ref<Text>& own : {Text_Num, Text_Name}) showWhen(own, false);
}

void IconItem::Init(const std::string& codename, int32_t num, const Marks& marks) {
  const std::shared_ptr<QDNWDef::DefBase> definition = QDNWDef::DefInstance::getDefObj(codename);
  if (!definition) return Log::error("no def: {}", codename);
  ListID = codename;
  ShowItemType = Set(*definition);
  showWhen(Image_effect, true);
  const QualityTableItem* const quality = ExcelData::GetQualityTableItem(std::to_string(definition->quality));
  if (Image_effect && marks.isShowEffectImage && quality)
    Image_effect->sprite = iconOf(IconType::Quality, std::string(quality->Item_Effect));
  showType(codename, definition, marks.isShowFragment);
  if (Image_Bg) Image_Bg->sprite = iconOf(IconType::Quality, definition->bottomIcon);
  if (Image_Icon) {
    Image_Icon->sprite = iconOf(definition->iconType, definition->icon);
    if (const auto details = Image_Icon->component<ParticularsItem>())
      details->SetItemInfo(ShowItemType, definition->codename);
  }
  showWhen(Image_Frame, !definition->topIcon.empty());
  if (Image_Frame && !definition->topIcon.empty()) Image_Frame->sprite = iconOf(IconType::Quality, definition->topIcon);
  if (Text_Num) Text_Num->text = num < 1 ? "" : fmt::format("x{}", num);
  showName(*definition);
  // Draws the number in front of the icon.
  if (dynamic_cast<const QDNWDef::DefItem*>(definition.get()) && Image_Icon && Text_Num)
    Image_Icon->object().setPlaceAmongSiblings(std::max<size_t>(Text_Num->object().placeAmongSiblings(), 1) - 1);
  SetShowLineupOrLuck(codename, marks.isShowLineupOrLuck);
}

void IconItem::showType(
    const std::string& codename, const std::shared_ptr<QDNWDef::DefBase>& definition, bool isShowFragment) {
  if (!Image_Type) return;
  const std::string badge = QDNWDef::DefInstance::getTypeIconPath(codename, definition);
  showWhen(Image_Type, !badge.empty());
  if (badge.empty()) return;
  Image_Type->sprite = isShowFragment ? nullptr : iconOf(IconType::Career, badge);
  if (!Image_Type->sprite) Image_Type->sprite = iconOf(IconType::Career, "suipian");
}

void IconItem::showName(const QDNWDef::DefBase& definition) {
  if (Text_Name) {
    Text_Name->text = definition.name;
  } else if (const auto* hero = dynamic_cast<const QDNWDef::DefHero*>(&definition); hero && hero->table && Image_Name) {
    const auto picture = AssetItemManager_HeroName::Instance().GetAssetItem(std::string(hero->table->IconName));
    Image_Name->sprite = picture ? Sprite::of(picture) : nullptr;
  }
}

ShowItemType IconItem::Set(const QDNWDef::DefBase& reward) {
  using Kind = Ostra::ShowItemType;
  if (reward.iconType == IconType::TokenIcon) return Kind::Token;
  if (reward.codename.find("Fra_") != std::string::npos) return Kind::Fragment;
  switch (reward.iconType) {
    case IconType::TitleIcon: return Kind::Title;
    case IconType::HeroIcon: return Kind::Hero;
    case IconType::EquipmentIcon: return Kind::Equipment;
    case IconType::UnitIcon:
    case IconType::SoldierIcon: return Kind::Soldier;
    default: return Kind::Item;
  }
}

void IconItem::SetShowLineupOrLuck(const std::string& heroListID, bool isShown) {
  using Type = HeroFateHelper::HeroLineOrFateType;
  const Type type =
      isShown && ExcelData::HasheroListID(ListID) ? HeroFateHelper::GetHeroLineOrFateType(heroListID) : Type::None;
  showWhen(Image_HeroInBattle, type == Type::Line);
  showWhen(Image_LuckSign, type == Type::Fate);
}

const MemberTable<IconItem> IconItem::kMembers = {
    Members<&IconItem::Image_effect, &IconItem::Image_Bg, &IconItem::Image_Icon, &IconItem::Image_Frame,
        &IconItem::Image_Type, &IconItem::Text_Num, &IconItem::Text_Name, &IconItem::Image_Name,
        &IconItem::Image_HeroInBattle, &IconItem::Image_LuckSign, &IconItem::ListID, &IconItem::ShowItemType>{},
    {"Init", taking<QDNWDef::DefReq, bool, bool>(&IconItem::init)},
    {"Init", taking<const std::string&, int32_t, bool, bool, bool>(&IconItem::init)},
};

}  // namespace Ostra
