#include "widgets/HeroListItemUI.h"

#include "account/PlayerInfo.h"
#include "buildings/CityScreenParams.h"
#include "core/KvEventManager.h"
#include "heroes/ArenaHeroData.h"
#include "heroes/HeroDataHelper.h"
#include "tables/CareerTableItem.h"
#include "tables/QualityTableItem.h"
#include "tables/heroTableItem.h"
#include "ui/Screens.h"
#include "ui/widgets/NumHelper.h"
#include "widgets/ItemBoxScript.h"
#include "widgets/StarWidgets.h"

namespace Ostra {

void HeroListItemUI::InitHeroItemInfo() {
  const HeroData& hero = *NotNull(curHeroData);
  if (!hero.heroTableItem) return;
  const heroTableItem& row = *hero.heroTableItem;
  const auto show = [](Ref<Image> image, IconType set, const std::string& icon) { image->sprite = iconOf(set, icon); };
  Rect_NewGetObj->setActive(HeroDataHelper::IsNewGet(hero));
  show(Image_Icon, IconType::HeroIcon, std::string(row.Icon));
  Image_Icon->color = {};
  show(Image_Quality, IconType::Quality, TableHelper::GetQualityBottomSpriteNameById(row.Quality));
  show(Image_QualityTop, IconType::Quality, TableHelper::GetQualityTopSpriteNameById(row.Quality));
  if (const CareerTableItem* const career = ExcelData::GetCareerTableItem(std::to_string(row.HeroCareer)))
    show(Image_Career, IconType::Career, std::string(career->Hero_Full_Career_Icon));
  if (const QualityTableItem* const quality = ExcelData::GetQualityTableItem(std::to_string(row.Quality)))
    show(Image_StarBg, IconType::Quality, std::string(quality->heroquality_level));
  Image_StarObj->setActive(hero.Star > 0);
  showFirst(Rect_StarTrans, hero.Star);
  Text_Name->text = textOf(std::string(row.NameTextID));
  Text_Level->text = fmt::format("lv{}", hero.Level);
  Image_Lock->setActive(hero.IsLocked);
  Rect_UnableObj->setActive(false);

  const bool isFighting = (m_nType == ShowDetails || m_nType == OnlyLook) && hero.IsAttackStatus();
  const bool isChosen = m_nType == ChooseForAltar && m_nAltarState == 0;
  Image_Attack->setActive(isFighting);
  Text_HeroState->object().parent()->setActive(isFighting || isChosen);
  Text_HeroState->text = textOf(isChosen ? "HeroListItemUI_BeSelected" : "HeroListItemUI_BeUsed");
  if (Image_AttacK) showLineups();
}

void HeroListItemUI::InitHeroItemInfo(const ArenaHeroData& hero) {
  if (!itembox) itembox = ItemBoxScript::GetItemBox(object());
  const auto number = [](const std::string& text) { return NumHelper::ToNumberInt(text).value_or(0); };
  itembox->SetData(HeroDataHelper::NewHeroData(
                       hero.HeroCodeName, number(hero.HeroLevel), number(hero.HeroStar), number(hero.HeroTupoLevel)),
      {.isShowName = false});
}

void HeroListItemUI::showLineups() {
  const std::pair<Ref<Object>, BattleLineupType> marks[] = {{Image_AttacK, BattleLineupType::Attack},
      {Image_Defence, BattleLineupType::Defend}, {Image_Arena, BattleLineupType::Arena}};
  for (const auto& [mark, lineup] : marks) mark->setActive(PlayerInfo::CheckHeroInList(lineup, *curHeroData));
}

void HeroListItemUI::OnUIEvent_Button_HeroItemClick() {
  const NotNull hero(curHeroData);
  const bool isNew = HeroDataHelper::IsNewGet(*hero);
  if (m_nType == ShowDetails) {
    const auto param = std::make_shared<HotScript::UI::Param::Dialog_HeroDetailInfoUIParam>();
    param->HeroData = hero;
    param->sortedList = curHeroDataList;
    param->CurIndex = curHeroModelIndex;
    screens().Show("Dialog_HeroDetailInfoUI", param);
  }
  if (m_nType >= ShowDetails && m_nType <= ChooseForAltar && isNew) HeroDataHelper::IsNewGet(*hero, false);
  if (m_nType == ShowDetails && isNew) KvEventManager::Inst().CallEvent("Panel_HeroListUI.RefreshHeroList", {});
  if (m_nType == ChooseForAltar) KvEventManager::Inst().CallEvent("Panel_AltarScript.OnSeletOne", {hero});
}

const MemberTable<HeroListItemUI> kHeroListItemUI = Members<&HeroListItemUI::Image_Icon, &HeroListItemUI::Image_Quality,
    &HeroListItemUI::Image_QualityTop, &HeroListItemUI::Image_Career, &HeroListItemUI::Image_StarBg,
    &HeroListItemUI::Image_StarObj, &HeroListItemUI::Rect_StarTrans, &HeroListItemUI::Text_Name,
    &HeroListItemUI::Text_Level, &HeroListItemUI::Image_Lock, &HeroListItemUI::Rect_NewGetObj,
    &HeroListItemUI::Rect_UnableObj, &HeroListItemUI::Text_HeroState, &HeroListItemUI::Image_Attack,
    &HeroListItemUI::Button_Event, &HeroListItemUI::Image_AttacK, &HeroListItemUI::Image_Defence,
    &HeroListItemUI::Image_Arena, &HeroListItemUI::itembox, &HeroListItemUI::curHeroData,
    &HeroListItemUI::curHeroDataList, &HeroListItemUI::curHeroModelIndex, &HeroListItemUI::m_nType,
    &HeroListItemUI::m_nAltarState, taking<>(&HeroListItemUI::InitHeroItemInfo),
    taking<const ArenaHeroData&>(&HeroListItemUI::InitHeroItemInfo), &HeroListItemUI::OnUIEvent_Button_HeroItemClick>{};

}  // namespace Ostra
