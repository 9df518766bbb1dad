#include "panels/Dialog_MajiaHeroLevelupInfoScript.h"

#include "core/KvEventManager.h"
#include "heroes/BuildingAddress.h"
#include "heroes/HeroPropertyHelper.h"
#include "heroes/PlayerHeroData.h"
#include "net/messages/Heroes.h"
#include "state/PlayerData.h"
#include "state/RecordData.h"
#include "tables/globalsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/hero_advanceTableItem.h"
#include "ui/Screens.h"
#include "widgets/ItemBoxScript.h"

namespace Ostra {

namespace {

GameData::PlayerHeroData& heroes() { return GameData::PlayerHeroData::Instance(); }

HeroPropertyDic statsAt(const HeroData& hero, int32_t level) {
  rules::HeroProgress state = HeroPropertyHelper::stateOf(hero);
  state.level = level;
  return HeroPropertyHelper::CalculationPropertyValue(hero, state, BattleLineupType::NoLineup);
}

}  // namespace

std::array<Dialog_MajiaHeroLevelupInfoScript::StatWidgets, 5> Dialog_MajiaHeroLevelupInfoScript::stats() const {
  return {{{"MaxHP", Image_MaxHp, Text_MaxHp, Text_MaxHpAdd},
      {"SecondAttack", Image_SecondAttack, Text_SecondAttack, Text_SecondAttackAdd},
      {"Technique", Image_Technique, Text_Technique, Text_TechniqueAdd},
      {"SecondCityAttack", Image_SecondCityAttack, Text_SecondCityAttack, Text_SecondCityAttackAdd},
      {"Defence", Image_Defence, Text_Defence, Text_DefenceAdd}}};
}

void Dialog_MajiaHeroLevelupInfoScript::Open() {
  player().OnFoodChange += {this, &Dialog_MajiaHeroLevelupInfoScript::show};
  screens().OnCloseUIAfter += {this, &Dialog_MajiaHeroLevelupInfoScript::handleOnCloseUIAfter};
  hero_ = heroes().GetDataByKey(args.at(0).whole());
  if (!hero_) return CloseThis();
  show();
  for (const StatWidgets& stat : stats())
    stat.image->sprite = iconOf(IconType::Property, fmt::format("property_{}", stat.name));
  OkButton->onEnableClick += {this, &Dialog_MajiaHeroLevelupInfoScript::OnClickLevelupButton};
  Button_Back->onEnableClick += {this, &Dialog_MajiaHeroLevelupInfoScript::OnClickBack};
}

void Dialog_MajiaHeroLevelupInfoScript::Close() {
  player().OnFoodChange.remove({this, &Dialog_MajiaHeroLevelupInfoScript::show});
  screens().OnCloseUIAfter.remove({this, &Dialog_MajiaHeroLevelupInfoScript::handleOnCloseUIAfter});
}

void Dialog_MajiaHeroLevelupInfoScript::handleOnCloseUIAfter(std::string uiID) {
  if (uiID == "Panel_HeroLevelupSuccess") CloseThis();
}

// --- Display.

int32_t Dialog_MajiaHeroLevelupInfoScript::levelCap() const {
  const globalsTableItem* const most = ExcelData::GetglobalsTableItem("HERO_LEVEL_MAX");
  const auto stars = TableHelper::GetHeroAdvanceListByQuality(hero_->heroTableItem->Quality);
  int32_t cap = TableHelper::GetHeroLevelMaxByUserLv();
  if (most) cap = std::min(cap, toInt(most->NumberValue));
  if (!stars.empty()) cap = std::min(cap, stars.back()->MaxLevel);
  return cap;
}

void Dialog_MajiaHeroLevelupInfoScript::show() {
  const bool isHighest = hero_->Level >= levelCap();
  Text_MaxLevelTips->setActive(isHighest);
  LevelUpGroup->setActive(!isHighest);
  if (isHighest) return;
  SetHeroInfo();
  setResource();
}

void Dialog_MajiaHeroLevelupInfoScript::SetHeroInfo() {
  const int32_t level = hero_->Level;
  Text_CurLevel->text = textOf("UI_Dialog_PlayerInfo_06", {level});
  Text_NextLevel->text = textOf("UI_Dialog_PlayerInfo_06", {level + 1});
  const HeroPropertyDic now = statsAt(*hero_, level), next = statsAt(*hero_, level + 1);
  for (const StatWidgets& stat : stats()) {
    const int32_t value = toInt(now[stat.name].PropertyValue);
    stat.value->text = std::to_string(value);
    stat.gain->text = std::to_string(toInt(next[stat.name].PropertyValue) - value);
  }
}

int32_t Dialog_MajiaHeroLevelupInfoScript::GetLevelupResourceValue(int32_t levels) const {
  const std::vector<int32_t> costs = TableHelper::GetHeroLevelupExp(hero_->heroTableItem->Quality);
  int32_t sum = 0;
  for (int32_t i = 0; i < levels; ++i)
    if (const int32_t level = hero_->Level + i; std::cmp_less(level, costs.size()))
      sum += costs[static_cast<size_t>(level)];
  return sum;
}

void Dialog_MajiaHeroLevelupInfoScript::setResource() {
  costKind_ = std::string(hero_->heroTableItem->LevelExp);
  if (!costIcon_) costIcon_ = ItemBoxScript::GetItemBox(Rect_ResourceGroup);
  const int32_t held = player().GetTok(costKind_), needed = GetLevelupResourceValue(1);
  costIcon_->SetData(costKind_, "Tok", held, true, ItemBoxNumShowType::ShowHasNumAndNeedNum, 0, needed);
  OkButton->object().setActive(true);
  OkButton->SetButtonEnable(held >= needed);
}

void Dialog_MajiaHeroLevelupInfoScript::OnClickShowMes() {
  if (!hero_) return;
  costKind_ = std::string(hero_->heroTableItem->LevelExp);
  screens().ShowParticulars(ShowItemType::Token, costKind_, -1);
}

// --- Upgrade.

void Dialog_MajiaHeroLevelupInfoScript::OnClickLevelupButton() {
  if (GameData::MyCityStatusData::Instance().IsDefend()) return screens().DriftAlertName("Panel_DriftMessage_BeAttack");
  BuildingAddress::heroTraining().ask<int32_t>(C2S_Trainhero_Train_Hero_Upgrade_Majia{hero_->GUID, 1},
      {this, &Dialog_MajiaHeroLevelupInfoScript::handleOnUpGrade});
}

void Dialog_MajiaHeroLevelupInfoScript::handleOnUpGrade(const int32_t& answer) {
  if (answer != 1) return screens().DriftAlert("错误提示");
  heroes().ChangeLevel(hero_->GUID, 1);
  hero_ = heroes().GetDataByKey(hero_->GUID);
  show();
  KvEventManager::Inst().CallEvent("Dialog_MajiaHeroData.handleOnUpdateHeroData", {});
}

const MemberTable<Dialog_MajiaHeroLevelupInfoScript, KvLib::BaseWidget> kDialog_MajiaHeroLevelupInfoScript =
    Members<&Dialog_MajiaHeroLevelupInfoScript::Text_MaxLevelTips, &Dialog_MajiaHeroLevelupInfoScript::LevelUpGroup,
        &Dialog_MajiaHeroLevelupInfoScript::Text_CurLevel, &Dialog_MajiaHeroLevelupInfoScript::Text_NextLevel,
        &Dialog_MajiaHeroLevelupInfoScript::Image_MaxHp, &Dialog_MajiaHeroLevelupInfoScript::Image_SecondAttack,
        &Dialog_MajiaHeroLevelupInfoScript::Image_Technique, &Dialog_MajiaHeroLevelupInfoScript::Image_SecondCityAttack,
        &Dialog_MajiaHeroLevelupInfoScript::Image_Defence, &Dialog_MajiaHeroLevelupInfoScript::Text_MaxHp,
        &Dialog_MajiaHeroLevelupInfoScript::Text_SecondAttack, &Dialog_MajiaHeroLevelupInfoScript::Text_Technique,
        &Dialog_MajiaHeroLevelupInfoScript::Text_SecondCityAttack, &Dialog_MajiaHeroLevelupInfoScript::Text_Defence,
        &Dialog_MajiaHeroLevelupInfoScript::Text_MaxHpAdd, &Dialog_MajiaHeroLevelupInfoScript::Text_SecondAttackAdd,
        &Dialog_MajiaHeroLevelupInfoScript::Text_TechniqueAdd,
        &Dialog_MajiaHeroLevelupInfoScript::Text_SecondCityAttackAdd,
        &Dialog_MajiaHeroLevelupInfoScript::Text_DefenceAdd, &Dialog_MajiaHeroLevelupInfoScript::Rect_ResourceGroup,
        &Dialog_MajiaHeroLevelupInfoScript::OkButton, &Dialog_MajiaHeroLevelupInfoScript::Button_Back,
        &Dialog_MajiaHeroLevelupInfoScript::OnClickShowMes>{};

}  // namespace Ostra
