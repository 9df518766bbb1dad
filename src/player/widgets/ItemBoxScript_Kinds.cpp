// Defines what an item box shows for each kind: the rows of the tables, the images from back to front, and the texts.

#include "heroes/HeroData.h"
#include "heroes/SoldierModel.h"
#include "state/EquipmentModel.h"
#include "state/FragmentModel.h"
#include "state/ItemBase.h"
#include "state/ItemHelpers.h"
#include "state/PlayerData.h"
#include "tables/CareerTableItem.h"
#include "tables/EquipmentTableItem.h"
#include "tables/FragmentTableItem.h"
#include "tables/ItemTableItem.h"
#include "tables/LanguageManager.h"
#include "tables/QualityTableItem.h"
#include "tables/SpoilTableItem.h"
#include "tables/UserArmorTableItem.h"
#include "tables/UserPreciousStoneTableItem.h"
#include "tables/head_iconTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/title_iconTableItem.h"
#include "tables/tokenTableItem.h"
#include "tables/unitTableItem.h"
#include "widgets/ItemBoxScript.h"

namespace Ostra {

namespace {

using NumShow = ItemBoxNumShowType;
using OptionalImage = std::optional<ItemBoxImageParam>;

constexpr const char *kNormal = "#FFFFFFFF", *kGreen = "#87FF7EFF", *kRed = "#FE6161FF";

ItemBoxImageParam picture(IconType set, std::string_view name, bool isButton = false) {
  return {.IconType = set, .IconName = std::string(name), .IsButton = isButton};
}

// Frames and backgrounds of a quality.
struct QualityImages {
  explicit QualityImages(std::string_view quality) : row(ExcelData::GetQualityTableItem(quality)) {}
  explicit QualityImages(int32_t quality) : QualityImages(std::to_string(quality)) {}

  template <class Column>
  ItemBoxImageParam operator()(Column column, bool isButton = false) const {
    return picture(IconType::Quality, row ? std::string_view(row->*column) : "", isButton);
  }

  const QualityTableItem* row;
};

OptionalImage careerMark(int32_t career) {
  const CareerTableItem* const row = career >= 1 ? ExcelData::GetCareerTableItem(std::to_string(career)) : nullptr;
  return row ? OptionalImage(picture(IconType::Career, row->Hero_Full_Career_Icon)) : std::nullopt;
}

struct Amount {
  NumShow show;
  int32_t num, need;
};

// Creates the part of a view that all kinds except titles have in common. Fragments have a mark, and a tap opens the
// details of the fragment.
ItemBoxViewParam commonView(const std::string& listID, Value refObj, ShowItemType kind, bool isFragment,
    const Amount& amount, bool isShowName, std::string_view nameID, const QualityImages& qualityImage) {
  ItemBoxViewParam view;
  view.BoxData = {isFragment ? ShowItemType::Fragment : kind, std::move(refObj), listID};
  view.showAddType = ItemBoxScript::ToShowAddType(amount.show, amount.num, amount.need);
  view.Image_1 = qualityImage(&QualityTableItem::heroquality_bottom);
  if (isFragment) view.Image_LeftUp = picture(IconType::Career, "suipian");
  if (amount.show == NumShow::ShowHasNumAndNeedNum || amount.num > 0)
    view.Text_RightBottom = {.Text = ItemBoxScript::getNumText(amount.show, amount.num, amount.need)};
  if (isShowName) {
    view.Text_Bottom = {.Text = LanguageManager::GetLanguageText(std::string(nameID))};
    if (qualityImage.row)
      view.Text_Bottom->Color =
          QDNWDef::DefInstance::color(qualityImage.row->R, qualityImage.row->G, qualityImage.row->B);
  }
  return view;
}

void setLevel(ItemBoxViewParam& view, int32_t level, const std::string& middleText) {
  if (level > 0) view.Text_LeftUp = {.Text = ItemBoxScript::getLevelText(level)};
  if (!middleText.empty()) view.MiddleText = {.Text = middleText};
}

std::string targetOf(const FragmentTableItem* fragment, const std::string& listID) {
  return fragment ? std::string(fragment->TargetID) : listID;
}

// A chest that takes time to open.
ItemBoxScript::View spoilView(const std::string& listID, const Amount& amount, bool isShowName) {
  const SpoilTableItem* const row = ExcelData::GetSpoilTableItem(listID);
  if (!row) return std::nullopt;
  const QualityImages qualityImage(row->Quality);
  ItemBoxViewParam view =
      commonView(listID, {}, ShowItemType::Spoll, false, amount, isShowName, row->NameID, qualityImage);
  view.Image_2 = qualityImage(&QualityTableItem::frame_item);
  view.Image_3 = picture(IconType::SpellIcon, row->Icon, true);
  return view;
}

template <class Model>
std::string ownerName(const Model& model, bool isShown) {
  const std::shared_ptr<HeroData> hero = isShown ? model.BindingHeroData() : nullptr;
  return hero ? LanguageManager::GetLanguageText(hero->NameTextID) : "";
}

}  // namespace

std::string ItemBoxScript::getNumText(NumShow numShow, int32_t num, int32_t need) {
  const char* const enough = num < need ? kRed : kGreen;
  switch (numShow) {
    case NumShow::Hide: return "";
    case NumShow::ShowHasNumColor: return fmt::format("<color={}>x{}</color>", enough, num);
    case NumShow::ShowHasNumAndNeedNum: return fmt::format("<color={}>{}</color>/{}", enough, num, need);
    default: return fmt::format("<color={}>x{}</color>", kNormal, num);
  }
}

std::string ItemBoxScript::getLevelText(int32_t level) { return fmt::format("Lv{}", level); }

// --- The kinds.

ItemBoxScript::View ItemBoxScript::ToItemParam(const std::string& listID, Value refObj, NumShow numShow, int32_t num,
    int32_t need, bool isFragment, bool isShowName) {
  const auto build = [&](const auto* row) -> View {
    if (!row) return std::nullopt;
    const QualityImages qualityImage(row->Quality);
    ItemBoxViewParam view = commonView(listID, std::move(refObj), ShowItemType::Item, isFragment, {numShow, num, need},
        isShowName, row->NameTextID, qualityImage);
    view.Image_2 = qualityImage(&QualityTableItem::frame_item, true);
    view.Image_3 = picture(IconType::ItemIcon, row->Icon, true);
    return view;
  };
  return isFragment ? build(ExcelData::GetFragmentTableItem(listID)) : build(ExcelData::GetItemTableItem(listID));
}

ItemBoxScript::View ItemBoxScript::ToTokenParam(
    const std::string& listID, Value refObj, NumShow numShow, int32_t num, int32_t need, bool isShowName) {
  const tokenTableItem* const row = ExcelData::GettokenTableItem(listID);
  if (!row) return std::nullopt;
  const QualityImages qualityImage(row->Quality);
  ItemBoxViewParam view = commonView(listID, std::move(refObj), ShowItemType::Token, false, {numShow, num, need},
      isShowName, row->NameTextID, qualityImage);
  view.Image_2 = qualityImage(&QualityTableItem::frame_item);
  view.Image_3 = picture(IconType::TokenIcon, row->TokenIcon, true);
  return view;
}

ItemBoxScript::View ItemBoxScript::ToHeroParam(const std::string& listID, Value refObj, int32_t level, int8_t starNum,
    int8_t tupoLevel, const std::string& middleText, NumShow numShow, int32_t num, int32_t need, bool isFragment,
    bool isShowName, bool isButton, bool isShowStar, bool isShowLineOrLuck) {
  const FragmentTableItem* const fragment = isFragment ? ExcelData::GetFragmentTableItem(listID) : nullptr;
  const std::string heroID = targetOf(fragment, listID);  // empty for universal fragments
  const heroTableItem* const hero = heroID.empty() ? nullptr : ExcelData::GetheroTableItem(heroID);
  if (isFragment ? !fragment : !hero) return std::nullopt;

  const QualityImages qualityImage(fragment ? fragment->Quality : hero->Quality);
  ItemBoxViewParam view = commonView(listID, std::move(refObj), ShowItemType::Hero, isFragment, {numShow, num, need},
      isShowName, fragment ? fragment->NameTextID : hero->NameTextID, qualityImage);
  const int32_t career = hero ? hero->HeroCareer : 0;
  view.Image_2 = picture(IconType::HeroIcon, fragment ? fragment->Icon : hero->Icon, isButton);
  view.Image_3 = qualityImage(career >= 1 ? &QualityTableItem::ItemBoxQuality : &QualityTableItem::frame_item);
  view.Image_LeftBottom = careerMark(career);
  if (isShowLineOrLuck && hero) view.ShowLineUpOrLuckType = HeroFateHelper::GetHeroLineOrFateType(heroID);
  if (isFragment) return view;
  setLevel(view, level, middleText);
  if (!isShowStar) return view;
  view.StarNum = starNum;
  view.TupoLevel = tupoLevel;
  view.Image_StarBackground = qualityImage(&QualityTableItem::ItemBoxStarBackGround);
  return view;
}

ItemBoxScript::View ItemBoxScript::ToUnitParam(const std::string& listID, Value refObj, int32_t level,
    const std::string& middleText, NumShow numShow, int32_t num, int32_t need, bool isFragment, bool isShowName,
    bool isButton) {
  const FragmentTableItem* const fragment = isFragment ? ExcelData::GetFragmentTableItem(listID) : nullptr;
  const unitTableItem* unit = nullptr;
  if (!isFragment) {
    unit = ExcelData::GetunitTableItem(listID);
  } else if (fragment) {
    const auto& rows = ExcelData::GetunitDic();
    const auto first =
        std::ranges::find_if(rows, [&](const auto& row) { return row.ClientName == fragment->TargetID; });
    if (first != rows.end()) unit = &*first;
  }
  if (isFragment ? !fragment : !unit) return std::nullopt;

  const QualityImages qualityImage(fragment ? fragment->Quality : unit->Quality);
  ItemBoxViewParam view = commonView(listID, std::move(refObj), ShowItemType::Soldier, isFragment, {numShow, num, need},
      isShowName, fragment ? fragment->NameTextID : unit->TIDName, qualityImage);
  view.Image_2 = picture(IconType::SoldierIcon, fragment ? fragment->Icon : unit->Icon, isButton);
  view.Image_3 = qualityImage(&QualityTableItem::ItemBoxQuality);
  view.Image_LeftBottom = careerMark(unit ? unit->Career : 0);
  if (!isFragment) setLevel(view, level, middleText);
  return view;
}

ItemBoxScript::View ItemBoxScript::ToEquipParam(const std::string& listID, Value refObj, int32_t level, int8_t starNum,
    const std::string& middleText, NumShow numShow, int32_t num, int32_t need, bool isFragment, bool isShowName,
    bool isButton) {
  const FragmentTableItem* const fragment = isFragment ? ExcelData::GetFragmentTableItem(listID) : nullptr;
  if (isFragment && !fragment) return std::nullopt;
  const EquipmentTableItem* const equipment = ExcelData::GetEquipmentTableItem(targetOf(fragment, listID));
  if (!isFragment && !equipment) return std::nullopt;

  const QualityImages qualityImage(fragment ? fragment->Quality : equipment->Quality);
  ItemBoxViewParam view = commonView(listID, std::move(refObj), ShowItemType::Equipment, isFragment,
      {numShow, num, need}, isShowName, fragment ? fragment->NameTextID : equipment->NameTextID, qualityImage);
  view.Image_2 = picture(IconType::EquipmentIcon, fragment ? fragment->Icon : equipment->Icon, isButton);
  view.Image_3 = qualityImage(&QualityTableItem::ItemBoxQuality);
  if (equipment)
    view.Image_LeftBottom = picture(IconType::Career, EquipmentType::GetEquipmentTypeIcon(equipment->EquipmentType));
  view.Image_StarBackground = qualityImage(&QualityTableItem::ItemBoxStarBackGround);
  if (isFragment) return view;
  setLevel(view, level, middleText);
  view.StarNum = starNum;
  return view;
}

ItemBoxScript::View ItemBoxScript::ToArmParam(const std::string& listID, Value refObj, int32_t num, int32_t need,
    NumShow numShow, bool isShowName, bool isFragment, bool isButton) {
  const FragmentTableItem* const fragment = isFragment ? ExcelData::GetFragmentTableItem(listID) : nullptr;
  if (isFragment && !fragment) return std::nullopt;
  const UserArmorTableItem* const armour = ExcelData::GetUserArmorTableItem(targetOf(fragment, listID));
  if (!armour) return std::nullopt;

  const QualityImages qualityImage(armour->Quality);
  ItemBoxViewParam view = commonView(listID, std::move(refObj), ShowItemType::Arm, isFragment, {numShow, num, need},
      isShowName, fragment ? fragment->NameTextID : armour->NameTextID, qualityImage);
  view.Image_1 = qualityImage(&QualityTableItem::List_Armor_bg);
  view.Image_2 = qualityImage(&QualityTableItem::List_Armor_1, isButton);
  view.Image_3 = picture(IconType::UserArmor, armour->Icon, isButton);
  view.Image_LeftBottom = picture(IconType::UserArmor, armour->TypeIcon);
  return view;
}

ItemBoxScript::View ItemBoxScript::ToPstParam(const std::string& listID, Value refObj, int32_t num, int32_t need,
    NumShow numShow, bool isShowName, bool isShowAttr, bool isButton) {
  const UserPreciousStoneTableItem* const stone = ExcelData::GetUserPreciousStoneTableItem(listID);
  if (!stone) return std::nullopt;
  const QualityImages qualityImage(stone->Quality);
  ItemBoxViewParam view = commonView(listID, std::move(refObj), ShowItemType::Pst, false, {numShow, num, need},
      isShowName, stone->NameTextID, qualityImage);
  view.Image_2 = qualityImage(&QualityTableItem::frame_item, isButton);
  view.Image_3 = picture(IconType::Stone, stone->Icon, isButton);
  if (isShowAttr) {
    view.Image_Attr = picture(IconType::Scepter, ScepterGemHelper::GetAttrSmallIcon(stone->Type));
    view.Text_Attr = {.Text = ScepterGemHelper::GetAttrText(stone->Type, ScepterGemHelper::GetAttr(*stone), false)};
  }
  return view;
}

// Shows the portrait `headListID` in the frame of the title `listID`.
ItemBoxScript::View ItemBoxScript::ToTitleParam(
    const std::string& listID, const std::string& headListID, bool isButton) {
  const title_iconTableItem* const title = ExcelData::Gettitle_iconTableItem(listID);
  if (!title) return std::nullopt;
  const QualityImages qualityImage("5");
  ItemBoxViewParam view;
  view.BoxData = {ShowItemType::Title, {}, listID};
  view.Image_1 = qualityImage(&QualityTableItem::heroquality_bottom);
  view.Image_2 = qualityImage(&QualityTableItem::frame_item);
  view.Image_3 = picture(IconType::TitleIcon, title->HeadIcon);
  if (const head_iconTableItem* const head = ExcelData::Gethead_iconDic().find(headListID)) {
    view.Image_4 = picture(IconType::HeadIcon, head->Icon, isButton);
    view.Image_4->RectTransform = {.SizeDelta = {88, 88}};
  }
  view.Image_5 = picture(IconType::TitleIcon, title->HeadIconName);
  view.Image_5->RectTransform = {.AnchoredPosition3D = {0, -30, 0}, .SizeDelta = {108, 25.6f}};
  return view;
}

ItemBoxScript::View ItemBoxScript::GetItemParam(const std::string& listID, ShowItemType kind, int32_t num, int32_t need,
    bool isShowName, NumShow numShow, int32_t showLevel, bool isShowAttr, bool isShowLineOrLuck) {
  constexpr bool kWhole = false, kFragment = true, kIsButton = true, kShowsStars = true;
  const auto hero = [&](bool isFragment) {
    return ToHeroParam(
        listID, {}, 0, 0, 0, "", numShow, num, need, isFragment, isShowName, kIsButton, kShowsStars, isShowLineOrLuck);
  };
  const auto soldier = [&](const std::string& id, int32_t level, bool isFragment) {
    return ToUnitParam(id, {}, level, "", numShow, num, need, isFragment, isShowName, kIsButton);
  };
  const auto equipment = [&](bool isFragment) {
    return ToEquipParam(listID, {}, 0, 0, "", numShow, num, need, isFragment, isShowName, kIsButton);
  };
  const auto armour = [&](bool isFragment) {
    return ToArmParam(listID, {}, num, need, numShow, isShowName, isFragment, kIsButton);
  };
  switch (kind) {
    case ShowItemType::Item: return ToItemParam(listID, {}, numShow, num, need, kWhole, isShowName);
    case ShowItemType::Token: return ToTokenParam(listID, {}, numShow, num, need, isShowName);
    case ShowItemType::Hero: return hero(kWhole);
    case ShowItemType::Soldier: {
      // `listID` is the id of a row or a code name. For a code name, the first level is shown.
      const bool isRow = ExcelData::GetunitDic().find(listID) != nullptr;
      return soldier(isRow ? listID : listID + "1", showLevel, kWhole);
    }
    case ShowItemType::Equipment: return equipment(kWhole);
    case ShowItemType::Fragment: {
      const FragmentTableItem* const fragment = ExcelData::GetFragmentTableItem(listID);
      switch (fragment ? static_cast<FragmentType>(fragment->FragmentType) : FragmentType::None) {
        case FragmentType::Hero: return hero(kFragment);
        case FragmentType::Soldier: return soldier(listID, 0, kFragment);
        case FragmentType::Equipment: return equipment(kFragment);
        case FragmentType::Item: return ToItemParam(listID, {}, numShow, num, need, kFragment, isShowName);
        case FragmentType::Armor: return armour(kFragment);
        default: return std::nullopt;
      }
    }
    case ShowItemType::Spoll: return spoilView(listID, {numShow, num, need}, isShowName);
    case ShowItemType::Title: return ToTitleParam(listID, GameData::PlayerData::Instance().Head(), kIsButton);
    case ShowItemType::Pst: return ToPstParam(listID, {}, num, need, numShow, isShowName, isShowAttr, kIsButton);
    case ShowItemType::Arm: return armour(kWhole);
    default: return std::nullopt;
  }
}

// --- Views and boxes for other types of data.

ItemBoxScript::View ItemBoxScript::GetItemParam(const std::string& listID, const std::string& group, int32_t num,
    int32_t need, bool isShowName, NumShow numShow, int32_t showLevel, bool isShowLineOrLuck) {
  return GetItemParam(
      listID, TableHelper::ToShowItemType(group), num, need, isShowName, numShow, showLevel, false, isShowLineOrLuck);
}
ItemBoxScript::View ItemBoxScript::GetItemParam(
    const ReqBaseData& value, NumShow numShow, bool isShowName, int32_t num, int32_t need, bool isShowLineOrLuck) {
  return GetItemParam(
      value.ListID, value.GroupType, num == -1 ? value.Num : num, need, isShowName, numShow, 0, isShowLineOrLuck);
}
ItemBoxScript::View ItemBoxScript::ItemBaseToParam(
    const QDNWDef::DefReq& value, bool isShowName, NumShow numShow, bool isShowLineOrLuck) {
  return GetItemParam(
      ReqBaseData(value.type, value.codename, value.num), numShow, isShowName, value.num, 0, isShowLineOrLuck);
}
ItemBoxScript::View ItemBoxScript::ItemBaseToParam(
    const ReqOneInfo& value, bool isShowName, NumShow numShow, bool isShowLineOrLuck) {
  return GetItemParam(
      ReqBaseData(value.sGroupType, value.sType, value.nNum), numShow, isShowName, value.nNum, 0, isShowLineOrLuck);
}

void ItemBoxScript::SetData(const std::string& listID, const std::string& group, int32_t num, bool isShowName,
    NumShow numShow, int32_t showLevel, int32_t need, bool isShowLineOrLuck) {
  SetItemBoxView(GetItemParam(listID, group, num, need, isShowName, numShow, showLevel, isShowLineOrLuck));
}
void ItemBoxScript::SetData(const std::string& listID, ShowItemType kind, int32_t num, int32_t need, bool isShowName,
    NumShow numShow, int32_t showLevel, bool isShowLineOrLuck) {
  SetItemBoxView(GetItemParam(listID, kind, num, need, isShowName, numShow, showLevel, false, isShowLineOrLuck));
}
void ItemBoxScript::SetData(const QDNWDef::DefReq& value, bool isShowName, NumShow numShow, bool isShowLineOrLuck) {
  SetItemBoxView(ItemBaseToParam(value, isShowName, numShow, isShowLineOrLuck));
}
void ItemBoxScript::SetData(const ReqOneInfo& value, bool isShowName, NumShow numShow, bool isShowLineOrLuck) {
  SetItemBoxView(ItemBaseToParam(value, isShowName, numShow, isShowLineOrLuck));
}
void ItemBoxScript::SetData(
    const ReqBaseData& value, bool isShowName, NumShow numShow, int32_t num, int32_t need, bool isShowLineOrLuck) {
  SetItemBoxView(GetItemParam(value, numShow, isShowName, num, need, isShowLineOrLuck));
}

void ItemBoxScript::SetData(const QDNWDef::DefReq& value, const ItemBoxOptions& options) {
  SetData(value, options.isShowName, options.numShow, options.isShowLineOrLuck);
}
void ItemBoxScript::SetData(const ReqOneInfo& value, const ItemBoxOptions& options) {
  SetData(value, options.isShowName, options.numShow, options.isShowLineOrLuck);
}
void ItemBoxScript::SetData(const ReqBaseData& value, const ItemBoxOptions& options) {
  SetData(value, options.isShowName, options.numShow, value.Num, value.NeedNum, options.isShowLineOrLuck);
}

void ItemBoxScript::SetData(const NotNull<ItemBase>& value, NumShow numShow, bool isShowName) {
  SetItemBoxView(
      ToItemParam(value->ListID, value, numShow, value->Num(), 0, value->BaseType == BaseType::Fragment, isShowName));
}

void ItemBoxScript::SetData(const NotNull<HeroData>& value, int32_t level, int32_t star, int32_t tupoLevel,
    bool isButton, bool isShowName, bool isShowStar, bool isShowLineOrLuck) {
  const auto own = [](int32_t given, int32_t hero) { return given == -1 ? hero : given; };
  SetItemBoxView(ToHeroParam(value->ListID, value, own(level, value->Level),
      static_cast<int8_t>(own(star, value->Star)), static_cast<int8_t>(own(tupoLevel, value->tupoCount)), "",
      NumShow::ShowHasNum, 0, 0, false, isShowName, isButton, isShowStar, isShowLineOrLuck));
}

void ItemBoxScript::SetData(const std::shared_ptr<HeroData>& value, const ItemBoxOptions& options) {
  constexpr int32_t kOwn = -1;  // the hero's own level, stars and breakthroughs
  SetData(value, kOwn, kOwn, kOwn, options.isButton, options.isShowName, options.isShowStar, options.isShowLineOrLuck);
}

void ItemBoxScript::ShowPortrait(const std::shared_ptr<HeroData>& hero, bool isShowName) {
  SetData(hero, {.isShowName = isShowName, .isShowStar = false, .isButton = false});
}

void ItemBoxScript::SetData(const std::shared_ptr<SoldierModel>& value, const ItemBoxOptions& options) {
  constexpr bool kShowsOwner = false;
  SetData(value, kShowsOwner, options.isShowName, options.isButton, 0, 0, NumShow::ShowHasNum);
}
void ItemBoxScript::SetData(const NotNull<SoldierModel>& value, bool isShowMiddle, bool isShowName, bool isButton,
    int32_t num, int32_t need, NumShow numShow) {
  SetData(value->levels, value, isShowMiddle, isShowName, isButton, num, need, numShow);
}
void ItemBoxScript::SetData(int32_t level, const NotNull<SoldierModel>& value, bool isShowMiddle, bool isShowName,
    bool isButton, int32_t num, int32_t need, NumShow numShow) {
  if (!value->tableSoldier) return;
  SetItemBoxView(ToUnitParam(std::string(value->tableSoldier->ListID), value, level, ownerName(*value, isShowMiddle),
      numShow, num, need, false, isShowName, isButton));
}

void ItemBoxScript::SetData(const std::shared_ptr<EquipmentModel>& value, const ItemBoxOptions& options) {
  constexpr bool kShowsOwner = false;
  SetData(value, value->levels, options.isShowName, kShowsOwner, options.isButton, 0);
}
void ItemBoxScript::SetData(const NotNull<EquipmentModel>& value, int32_t showLevel, bool isShowName, bool isShowMiddle,
    bool isButton, int32_t starPlus) {
  if (!value->tableEquipment) return;
  SetItemBoxView(ToEquipParam(std::string(value->tableEquipment->ListID), value, showLevel,
      static_cast<int8_t>(value->star + starPlus), ownerName(*value, isShowMiddle), NumShow::ShowHasNum, 0, 0, false,
      isShowName, isButton));
}

}  // namespace Ostra
