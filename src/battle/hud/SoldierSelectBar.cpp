#include "hud/SoldierSelectBar.h"

#include "core/KvEventManager.h"
#include "field/BattleScene.h"
#include "ground/CurrentScene.h"
#include "ground/SceneHoldAreaDrawer.h"
#include "heroes/HeroData.h"
#include "hud/BattleTouch.h"
#include "hud/UIAutoButton.h"
#include "match/BattleData.h"
#include "match/GameBattleHelper.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"
#include "widgets/ItemBoxScript.h"

// The row of cards, and deploying. What a card does during the fight is in SoldierSelectBar_Skills.cpp.
namespace Ostra {

using namespace GameBattle;

namespace {

BattleAttackerItem& attacker() { return *BattleData::Instance().Attacker; }
std::shared_ptr<BattleScene> scene() { return KvLib::GameSceneManager::Instance().Cur<BattleScene>(); }

}  // namespace

void SoldierSelectBar::onCreated() {
  UIDragPanelItems::onCreated();
  Button_Back->onEnableClick += {this, &SoldierSelectBar::cancelAiming};
  Button_SetAuto->onEnableClick += {this, &SoldierSelectBar::OnClickSetAutoBtn};
  Button_SetAutoBattleMask->onEnableClick += {this, &SoldierSelectBar::OnClickAutoBattleMask};
}

void SoldierSelectBar::Init(bool isShowList, bool isShowItem) {
  object().setActive(!RecordFactory::IsRecording());
  if (RecordFactory::IsRecording()) return;
  OnExit();
  news_ = KvEventManager::Inst().Listen({
      {"BattleScene.DropUnit", {this, &SoldierSelectBar::OnDropUnit}},
      {"BattleScene.HeroSelectEnd", {this, &SoldierSelectBar::OnSelectEnd}},
      {"BattleScene.HeroSelectStop", {this, &SoldierSelectBar::OnSelectStop}},
      {"BattleScene.SkillTargetHint", {this, &SoldierSelectBar::OnSkillTargetHint}},
      {"BattleScene.updateCastleHeroNumber", {this, &SoldierSelectBar::updateCastleHeroNumber}},
      {"BattleRightList.ShowUI", {this, &SoldierSelectBar::ShowUI}},
  });
  if (const auto battle = scene()) battle->OnShowHelpHero = {this, &SoldierSelectBar::ShowHelpHero};
  Canvas_AddHeroesIn->setActive(false);
  isShowList_ = isShowList;
  SetSkilTips({});
  setAutoMode(false);
  ChangeActive(true);
  Rect_Relive_Group->setActive(isShowItem);
  if (isShowItem) RefreshReliveUI();
  Image_SelectHeroNumber->setActive(isShowList);
  if (isShowList) makeCards();
  showCards();
  if (isShowList) KvEventManager::Inst().CallEvent("BattleScene.updateCastleHeroNumber");
}

void SoldierSelectBar::ChangeActive(bool isShown) { m_scrollRect->object().setActive(isShown && isShowList_); }

void SoldierSelectBar::OnExit() {
  news_.drop();
  items_.clear();
}

void SoldierSelectBar::Stop() {
  cancelAiming();
  setAutoMode(false);
  chosenCard_ = nullptr;
  for (const Ref<BattleUIUnitItem>& card : items_) card->StopUpdateCd();
}

void SoldierSelectBar::ReCallHeros() {
  for (BattleAttackerHeroItem& hero : attacker().BattleHeroDatas) {
    const bool isAlive = std::ranges::any_of(battleUnits().Players,
        [&](const Ref<Fighter>& each) { return each && each->GUID == hero.HeroData->GUID && !each->IsDie(); });
    hero.Disable = hero.IsBattleing() && !isAlive;
    hero.IsBattleing(false);
    hero.IsRelive = false;
  }
}

// --- The cards.

void SoldierSelectBar::makeCards() {
  OstraUtil::ClearChildrenImmediate(ItemGridT);
  for (const BattleAttackerHeroItem& hero : attacker().BattleHeroDatas) {
    if (hero.Disable) continue;
    const Ref<BattleUIUnitItem> card =
        OstraUtil::CreateItemByIndex<BattleUIUnitItem>(ItemGridT, items_.size(), ItemTamplateG);
    card->object().name = fmt::format("Card_{}", items_.size());
    card->Init(hero);
    card->object().setActive(!hero.isHide);
    items_.push_back(card);
  }
  SelectItem(0);
}

// Shows the cards one after another, at shorter and shorter intervals. After that, heroes can be deployed.
void SoldierSelectBar::showCards() {
  constexpr float kFirst = 0.2f, kPause = 0.12f, kFaster = 0.02f;
  float time = kFirst;
  for (size_t i = 0; i < items_.size(); ++i) {
    BattleManager::Instance().later(time, Callback<>(items_[i].get(), &BattleUIUnitItem::Rise));
    time += std::max(kPause - kFaster * static_cast<float>((i + 1) / 2), 0.0f);
  }
  BattleManager::Instance().later(time, [] {
    if (const auto battle = scene()) battle->IsInitOutHot = true;
  });
}

void SoldierSelectBar::ShowHelpHero() {
  constexpr float kShown = 0.75f;
  constexpr size_t kPlaces = 3;
  OstraUtil::ClearChildrenImmediate(Canvas_AddHeroesIn);
  for (const BattleAttackerHeroItem& hero : attacker().BattleHeroDatas)
    if ((hero.HeroData->IsHelpBattle || hero.HeroData->IsGuideUse) && Canvas_AddHeroesIn->childCount() < kPlaces)
      ItemBoxScript::GetItemBox(Canvas_AddHeroesIn)->ShowPortrait(hero.HeroData, true);
  const bool hasGuests = Canvas_AddHeroesIn->childCount() > 0;
  Canvas_AddHeroesIn->setActive(hasGuests);
  BattleManager::Instance().later(hasGuests ? kShown : 0, [shown = Canvas_AddHeroesIn] {
    if (shown) shown->setActive(false);
    if (const Ref<SoldierSelectBar> bar = Instance())
      for (const Ref<BattleUIUnitItem>& card : bar->items_) card->Join();
    BattleManager::Instance().IsShowHelpHeroEffectFinish = true;
  });
}

Ref<BattleUIUnitItem> SoldierSelectBar::GetUnitItem(int64_t heroGuid) const {
  const auto found = std::ranges::find(items_, heroGuid, [](const auto& card) { return card->GUID(); });
  return found == items_.end() ? nullptr : *found;
}

// --- The next hero.

void SoldierSelectBar::SelectItem(size_t index) {
  if (index < items_.size()) SelectItem(items_[index]);
}

void SoldierSelectBar::SelectItem(Ref<BattleUIUnitItem> item) {
  using enum BattleUIUnitItem::Look;
  if (item->isOnField()) return;
  if (chosenCard_) chosenCard_->SetLook(chosenCard_->isDie || chosenCard_->isGray ? Disabled : Plain);
  chosenCard_ = item;
  item->SetLook(item->isGray ? Disabled : Flashing);
  KvEventManager::Inst().CallEvent("BattleScene.SelectHeroGUID", {std::to_string(item->GUID())});
}

// Chooses the next card to the right of `deployed` with a hero that can be deployed. After the last card, continues
// with the first one.
void SoldierSelectBar::SelectNextUnit(Ref<BattleUIUnitItem> deployed) {
  const auto from = std::ranges::find(items_, deployed);
  std::vector<Ref<BattleUIUnitItem>> row(from, items_.end());
  row.insert(row.end(), items_.begin(), from);
  const auto next = std::ranges::find_if(row, [](const auto& card) { return !card->isOnField() && !card->isDie; });
  if (next != row.end()) SelectItem(*next);
}

void SoldierSelectBar::OnDropUnit(const ValueList& args) {
  const auto battle = scene();
  if (!battle || battle->sceneParam->BattleStyle == BattleStyle::MercenaryBattle) return;
  updateCastleHeroNumber({});
  Rect_UIAutoBtn->Appear();
  const Ref<BattleUIUnitItem> card = GetUnitItem(args.at(0).as<int64_t>());
  if (!card) return;
  card->OnDropUnit(Fighter::of(args.at(1).as<Ref<GameLib::KvUnit::Unit>>()));
  card->SetAutoBattle(GameBattleHelper::GetHeroBattleAutoSkill(card->GUID()), false);
  setAutoMode(false);
  Rect_UIAutoBtn->SetAutoBtnStatusShow();
  SelectNextUnit(card);
  if (battle->CanDropUnit()) return;
  for (const Ref<BattleUIUnitItem>& each : items_) {
    if (each->isOnField()) continue;
    each->isGray = true;
    each->SetLook(BattleUIUnitItem::Look::Disabled);
  }
}

void SoldierSelectBar::updateCastleHeroNumber(const ValueList&) {
  const auto battle = scene();
  const auto heroes = static_cast<int32_t>(attacker().BattleHeroDatas.size());
  const int32_t most = battle ? std::min(heroes, battle->sceneParam->MaxHeroNumber) : heroes;
  Button_SetAuto->object().setActive(attacker().GetBattleHeroNumber() > 0);
  Text_SelectHeroNumber->text = fmt::format("{}/{}", attacker().GetBattleHeroNumber(), most);
}

void SoldierSelectBar::ShowUI(const ValueList& args) {
  const bool isShown = args.at(0).as<bool>();
  Rect_RightList->setActive(isShown);
  if (isShown) Rect_RightList->setPlaceAmongSiblings(0);
}

// --- Dragging a card to the field.

bool SoldierSelectBar::IsItemDraggable(Ref<BattleUIUnitItem> item, vec2) {
  return !battleState().isBattleOver && !item->isOnField();
}

void SoldierSelectBar::BeginDragItem(Ref<BattleUIUnitItem> item) {
  SelectItem(item);
  dragItem_ = OstraUtil::CreateObject(*item->Rect_IconGroup, object(), true);
  OnDragItem(item);
  const Ref<SceneHoldAreaDrawer> taken = SceneHoldAreaDrawer::CityHoldDrawer();
  if (taken && CurrentScene::CurBattleStage() == BattleStage::Castle) taken->ShowCityArea(0, 0, true);
}

void SoldierSelectBar::OnDragItem(Ref<BattleUIUnitItem>) {
  const auto place = RectTransform::of(object()).localPoint(vec2(OstraUtil::GetInputPos()), uiCamera_.get());
  if (dragItem_ && place) dragItem_->transform.setLocalPosition({*place, 0});
}

// Deploys the hero where the card is released. If the card is released above the other cards or during a camera flight,
// or if the drag is interrupted, it returns to its place. After a refused deployment, the marks of the occupied cells
// flash for a moment.
void SoldierSelectBar::EndDragItem(Ref<BattleUIUnitItem>) {
  using Marks = SceneHoldAreaDrawer;
  constexpr float kFading = 0.5f, kFlashing = 1.5f;
  const vec2 pixel(OstraUtil::GetInputPos());
  if (dragItem_) destroy(std::exchange(dragItem_, {}));
  const auto battle = scene();
  const bool isBack = isInterrupted() || !battle || !battle->EnableEvent || battleState().isBattleOver ||
                      RectTransform::of(m_scrollRect->object()).contains(pixel, uiCamera_.get());
  if (isBack && !BattleManager::Instance().IsBattleStart) return;  // before the attack, the marks stay
  const bool came = !isBack && BattleTouch::Instance() && BattleTouch::Instance()->DropUnit(pixel);
  for (const Ref<Marks>& marks : {Marks::CityHoldDrawer(), Marks::CityHoldDrawerPutHero()}) {
    if (!marks) continue;
    if (came || isBack) {
      marks->FadeOut(kFading);
      continue;
    }
    marks->Flash();
    BattleManager::Instance().later(kFlashing, [marks] {
      if (marks && marks->state() == Marks::State::Flash) marks->FadeOut(kFading);
    });
  }
}

const MemberTable<SoldierSelectBar, KvLib::BaseWidget> kSoldierSelectBar = Members<&SoldierSelectBar::m_scrollRect,
    &SoldierSelectBar::ItemGridT, &SoldierSelectBar::ItemTamplateG, &SoldierSelectBar::Image_SelectHeroNumber,
    &SoldierSelectBar::Text_SelectHeroNumber, &SoldierSelectBar::Rect_SkillTips, &SoldierSelectBar::Text_SkillTips,
    &SoldierSelectBar::Button_Back, &SoldierSelectBar::Canvas_AddHeroesIn, &SoldierSelectBar::Button_SetAuto,
    &SoldierSelectBar::Button_SetAutoBattleMask, &SoldierSelectBar::Rect_UIAutoBtn,
    &SoldierSelectBar::Rect_Relive_Group, &SoldierSelectBar::Image_Relive_Icon, &SoldierSelectBar::Text_Relive_Num,
    &SoldierSelectBar::Rect_RightList>{};

}  // namespace Ostra
