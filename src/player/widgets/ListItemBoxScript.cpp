#include "widgets/ListItemBoxScript.h"

#include "account/PlayerInfo.h"
#include "assets/AssetItemManagers.h"
#include "core/WEFTHelper.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/HeroFateHelper.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/SoldierFragmentModel.h"
#include "heroes/SoldierModel.h"
#include "hotscript/HotScriptClassMapping.h"
#include "state/EquipmentModel.h"
#include "tables/CareerTableItem.h"
#include "tables/EquipmentTableItem.h"
#include "tables/FragmentTableItem.h"
#include "tables/Globals.h"
#include "tables/QualityTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"
#include "ui/Screens.h"
#include "widgets/ItemBoxScript.h"
#include "widgets/StarWidgets.h"

namespace Ostra {

// The content of a card. Each overload of InitListItemBox sets some of the values. Marks without a value are hidden.
struct ListItemBoxScript::CardContent {
  explicit CardContent(const heroTableItem& row)
      : CardContent(row.Quality, row.NameTextID, {IconType::HeroList, row.Icon_List}, careerIcon(row.HeroCareer)) {}
  explicit CardContent(const unitTableItem& row)
      : CardContent(row.Quality, row.TIDName, {IconType::SoldierList, row.Icon_List}, careerIcon(row.Career)) {}
  explicit CardContent(const EquipmentTableItem& row)
      : CardContent(row.Quality, row.NameTextID, {IconType::EquipmentList, row.Icon_List},
            EquipmentType::GetEquipmentTypeIcon(row.EquipmentType)) {}

  int32_t quality;
  std::string name;
  std::pair<IconType, std::string> icon;
  std::string career;

  int32_t level = 0, stars = 0, tupoLevel = 0;
  bool isNew = false, isLocked = false;
  bool isAttacking = false, isDefending = false, isInArena = false;
  bool hasMiddle = false;
  std::string middle;  // empty: the text stays unchanged
  const FragmentModel* fragment = nullptr;

private:
  CardContent(int32_t quality, const TableText& nameID, std::pair<IconType, std::string> icon, std::string career)
      : quality(quality), name(textOf(std::string(nameID))), icon(std::move(icon)), career(std::move(career)) {}
  static std::string careerIcon(int32_t career) {
    const CareerTableItem* const row = ExcelData::GetCareerTableItem(std::to_string(career));
    return row ? std::string(row->Hero_Full_Career_Icon) : "";
  }
};

namespace {

template <class Model>
void setOwnerName(const Model& model, bool& hasMiddle, std::string& middle) {
  const std::shared_ptr<HeroData> hero = model.BindingHeroData();
  hasMiddle = hero != nullptr;
  if (hero) middle = textOf(hero->NameTextID);
}

}  // namespace

int32_t ListItemBoxScript::AddPartyFillLevel() { return Globals::number("BANQUET_HERO_LEVELS"); }

Ref<ListItemBoxScript> ListItemBoxScript::GetListItemBox(Ref<Object> parent) {
  const std::shared_ptr<Template> original = AssetItemManager_GameUI::Instance().GetAssetItem("ListItemBox");
  return original ? WEFTHelper::AddChild<ListItemBoxScript>(parent, original) : nullptr;
}

void ListItemBoxScript::onStart() {
  Button_Event->onEnableClick += [this] { EventHelper::Do(OnClickListItem, Ref<ListItemBoxScript>(this)); };
  Image_Fragment->sprite = iconOf(IconType::Career, "suipian");
  Image_HeroInBattle->sprite = iconOf(IconType::TipsIcon, "InBattleSign");
  Image_LuckSign->sprite = iconOf(IconType::TipsIcon, "LuckSign");
  const std::pair<const std::vector<Ref<Image>>&, const char*> stars[] = {{Images_SiliverStars, "icon_xing_silver"},
      {Images_GoldStars, "icon_xing_gold"}, {Images_RedStars, "icon_xing_red"}};
  for (const auto& [images, icon] : stars)
    for (const Ref<Image>& image : images) image->sprite = iconOf(IconType::Quality, icon);
}

void ListItemBoxScript::show(const CardContent& content) {
  if (const QualityTableItem* const quality = ExcelData::GetQualityTableItem(std::to_string(content.quality))) {
    Image_QualityBg->sprite = iconOf(IconType::Quality, std::string(quality->List_Bg));
    Image_QualityTop->sprite = iconOf(IconType::Quality, std::string(quality->List_Frame));
  }
  Image_Icon->sprite = iconOf(content.icon.first, content.icon.second);
  Image_Career->sprite = iconOf(IconType::Career, content.career);
  Text_Name->text = content.name;
  Text_Level->text = ItemBoxScript::getLevelText(content.level);
  Text_Level->object().setActive(content.level > 0 && !content.isNew);
  Rect_NewTip->setActive(content.isNew);
  Image_Attack->setActive(content.isAttacking);
  Image_Defence->setActive(content.isDefending);
  Image_Arena->setActive(content.isInArena);
  Image_MiddleTextBackground->setActive(content.hasMiddle);
  if (!content.middle.empty()) Text_MiddleText->text = content.middle;
  showFirst(Rect_StarTrans, content.stars);
  showFirst(Rect_TupoLevelTrans, content.tupoLevel);
  Image_Lock->object().setActive(content.isLocked);
  Image_Fragment->object().setActive(content.fragment != nullptr);
  Text_Num->object().setActive(content.fragment != nullptr);
  if (content.fragment)
    SetNum(Text_Num, content.fragment->Amount(),
        content.fragment->FragmentTable() ? content.fragment->FragmentTable()->Num : 0);
  SetShowLineupOrLuck("", false);
}

// --- Heroes.

void ListItemBoxScript::InitListItemBox(const NotNull<HeroData>& hero, Value refObj, bool isShowMiddle,
    ShowBanquetType banquet, bool isNotPlaying, bool isShowLineupOrLuck,
    const std::vector<std::shared_ptr<HeroData>>& excluded) {
  if (!hero->heroTableItem) return;
  RefObj = std::move(refObj);
  CardContent content(*hero->heroTableItem);
  content.level = hero->Level;
  content.stars = hero->Star;
  content.tupoLevel = hero->tupoCount;
  content.isNew = HeroDataHelper::IsNewGet(*hero);
  content.isLocked = hero->IsLocked;
  content.isAttacking = PlayerInfo::CheckHeroInList(BattleLineupType::Attack, *hero);
  content.isDefending = PlayerInfo::CheckHeroInList(BattleLineupType::Defend, *hero);
  content.isInArena = PlayerInfo::CheckHeroInList(BattleLineupType::Arena, *hero);
  content.hasMiddle = isShowMiddle;
  content.middle = textOf("HeroListItemUI_BeUsed");
  show(content);
  showBanquet(banquet);
  Rect_NotPlaying->setActive(isNotPlaying);
  SetShowLineupOrLuck(hero->ListID, isShowLineupOrLuck, excluded);
}

void ListItemBoxScript::InitListItemBox(const std::string& heroListID, Value refObj, bool isShowLineupOrLuck) {
  const heroTableItem* const row = ExcelData::GetheroTableItem(heroListID);
  if (!row) return;
  RefObj = std::move(refObj);
  CardContent content(*row);
  content.level = 1;
  show(content);
  Rect_HasBanquet->setActive(false);
  Image_xbg->setActive(HotScriptClassMapping::HotScript_Helper_ConfigDictionaryHelper_IsMustHave(heroListID));
  SetShowLineupOrLuck(heroListID, isShowLineupOrLuck);
}

void ListItemBoxScript::InitListItemBox(
    const NotNull<HeroFragmentModel>& fragment, Value refObj, bool isShowMiddle, bool isShowLineupOrLuck) {
  if (!fragment->TargetHeroInfoTable) return;
  RefObj = std::move(refObj);
  FragmentRefObj = fragment;
  CardContent content(*fragment->TargetHeroInfoTable);
  content.hasMiddle = isShowMiddle;
  content.fragment = fragment.get();
  show(content);
  const std::string heroListID(fragment->TargetHeroInfoTable->ListID);
  for (const Ref<Object>& mark : {Rect_FullFrags, Rect_CanCompose, Rect_NotCan}) mark->setActive(false);
  if (!isShowMiddle && GameData::PlayerHeroData::Instance().GetSameHeroCount(heroListID) < 1)
    SetFragmentStatus(*fragment);
  SetShowLineupOrLuck(heroListID, isShowLineupOrLuck);
}

// --- Soldiers and equipment.

void ListItemBoxScript::InitListItemBox(const NotNull<SoldierModel>& soldier, Value refObj) {
  if (!soldier->tableSoldier) return;
  RefObj = std::move(refObj);
  CardContent content(*soldier->tableSoldier);
  content.level = soldier->levels;
  content.isNew = soldier->IsNewGet();
  content.isLocked = soldier->isLock;
  setOwnerName(*soldier, content.hasMiddle, content.middle);
  show(content);
}

void ListItemBoxScript::InitListItemBox(const NotNull<SoldierFragmentModel>& fragment) {
  if (!fragment->TargetSoldierInfoTable) return;
  RefObj = fragment;
  CardContent content(*fragment->TargetSoldierInfoTable);
  content.fragment = fragment.get();
  show(content);
  SetFragmentStatus(*fragment);
}

void ListItemBoxScript::InitListItemBox(const NotNull<EquipmentModel>& equipment, Value refObj, bool) {
  if (!equipment->tableEquipment) return;
  RefObj = std::move(refObj);
  CardContent content(*equipment->tableEquipment);
  content.level = equipment->levels;
  content.stars = equipment->star;
  content.isNew = equipment->IsNewGet();
  content.isLocked = equipment->isLock;
  setOwnerName(*equipment, content.hasMiddle, content.middle);
  show(content);
}

void ListItemBoxScript::InitListItemBox(const NotNull<EquipmentFragmentModel>& fragment) {
  if (!fragment->TargetEquipmentInfoTable) return;
  RefObj = fragment;
  CardContent content(*fragment->TargetEquipmentInfoTable);
  content.fragment = fragment.get();
  show(content);
  SetFragmentStatus(*fragment);
}

// --- Marks.

void ListItemBoxScript::showBanquet(ShowBanquetType banquet) {
  Rect_HasBanquet->setActive(banquet != ShowBanquetType::None);
  if (banquet == ShowBanquetType::None) return;
  const bool isThere = banquet == ShowBanquetType::ShowHasBanquet;
  Image_HasBanquet->setActive(isThere);
  Text_NtFillLevelText->object().setActive(!isThere);
  if (!isThere) Text_NtFillLevelText->text = textOf("Dialog_BanquetScript_12", {AddPartyFillLevel()});
}

void ListItemBoxScript::SetShowLineupOrLuck(
    const std::string& heroListID, bool isShown, const std::vector<std::shared_ptr<HeroData>>& excluded) {
  using Type = HeroFateHelper::HeroLineOrFateType;
  const Type type = isShown ? HeroFateHelper::GetHeroLineOrFateType(heroListID, excluded) : Type::None;
  Image_HeroInBattle->object().setActive(type == Type::Line);
  Image_LuckSign->object().setActive(type == Type::Fate);
}

void ListItemBoxScript::SetNum(Ref<Text> text, int32_t num, int32_t need) {
  text->text = ItemBoxScript::getNumText(ItemBoxNumShowType::ShowHasNumAndNeedNum, num, need);
}

void ListItemBoxScript::SetFragmentStatus(const FragmentModel& fragment) {
  const FragmentModelState state = fragment.FragmentState();
  Rect_FullFrags->setActive(state == FragmentModelState::FullFragments);
  Rect_CanCompose->setActive(state == FragmentModelState::CanUseCommonFragments);
  Rect_NotCan->setActive(
      state == FragmentModelState::CommonFragmentsNotEnough || state == FragmentModelState::NotCanCompose);
}

void ListItemBoxScript::ShowHeroCombatPower(const std::string& value) {
  Image_CombatPower->setActive(true);
  Text_CombatPower->text = value;
}

const EnumTable<ShowBanquetType> kShowBanquetType =
    Members<ShowBanquetType::None, ShowBanquetType::ShowHasBanquet, ShowBanquetType::ShowNotFillLevel>{};

const MemberTable<ListItemBoxScript> kListItemBoxScript = {
    Members<&ListItemBoxScript::Button_Event, &ListItemBoxScript::Image_QualityBg, &ListItemBoxScript::Image_Icon,
        &ListItemBoxScript::Image_QualityTop, &ListItemBoxScript::Text_Level, &ListItemBoxScript::Rect_NewTip,
        &ListItemBoxScript::Rect_SignList, &ListItemBoxScript::Image_Attack, &ListItemBoxScript::Image_Defence,
        &ListItemBoxScript::Image_Arena, &ListItemBoxScript::Image_MiddleTextBackground,
        &ListItemBoxScript::Rect_FullFrags, &ListItemBoxScript::Rect_CanCompose, &ListItemBoxScript::Rect_NotCan,
        &ListItemBoxScript::Rect_HasBanquet, &ListItemBoxScript::Image_HasBanquet, &ListItemBoxScript::Rect_NotPlaying,
        &ListItemBoxScript::Image_CombatPower, &ListItemBoxScript::Image_Select, &ListItemBoxScript::Text_CombatPower,
        &ListItemBoxScript::Text_NtFillLevelText, &ListItemBoxScript::Text_MiddleText, &ListItemBoxScript::Image_Career,
        &ListItemBoxScript::Rect_StarTrans, &ListItemBoxScript::Rect_TupoLevelTrans, &ListItemBoxScript::Image_Lock,
        &ListItemBoxScript::Image_Fragment, &ListItemBoxScript::Text_Name, &ListItemBoxScript::Text_Num,
        &ListItemBoxScript::Images_SiliverStars, &ListItemBoxScript::Images_GoldStars,
        &ListItemBoxScript::Images_RedStars, &ListItemBoxScript::Image_xbg, &ListItemBoxScript::Image_HeroInBattle,
        &ListItemBoxScript::Image_LuckSign, &ListItemBoxScript::OnClickListItem, &ListItemBoxScript::RefObj,
        &ListItemBoxScript::FragmentRefObj, &ListItemBoxScript::GetListItemBox>{},
    {"InitListItemBox",
        static_cast<void (ListItemBoxScript::*)(const NotNull<HeroData>&, Value, bool, ShowBanquetType, bool, bool,
            const std::vector<std::shared_ptr<HeroData>>&)>(&ListItemBoxScript::InitListItemBox)},
    Members<taking<const std::string&, Value, bool>(&ListItemBoxScript::InitListItemBox),
        taking<const NotNull<HeroFragmentModel>&, Value, bool, bool>(&ListItemBoxScript::InitListItemBox),
        taking<const NotNull<SoldierModel>&, Value>(&ListItemBoxScript::InitListItemBox),
        taking<const NotNull<SoldierFragmentModel>&>(&ListItemBoxScript::InitListItemBox),
        taking<const NotNull<EquipmentModel>&, Value, bool>(&ListItemBoxScript::InitListItemBox),
        taking<const NotNull<EquipmentFragmentModel>&>(&ListItemBoxScript::InitListItemBox),
        &ListItemBoxScript::ShowHeroCombatPower, &ListItemBoxScript::SetSelcet, &ListItemBoxScript::SetScale>{},
};

}  // namespace Ostra
