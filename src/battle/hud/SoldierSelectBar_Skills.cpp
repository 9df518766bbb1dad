#include "abilities/Ability.h"
#include "abilities/IUnitScene.h"
#include "field/BattleManager.h"
#include "fighters/FighterAttacks.h"
#include "ground/CurrentScene.h"
#include "heroes/HeroData.h"
#include "hud/SoldierSelectBar.h"
#include "hud/UIAutoButton.h"
#include "match/BattleData.h"
#include "match/BattleItems.h"
#include "state/LocalGameData.h"
#include "tables/ItemTableItem.h"
#include "tables/SkillBasicTableItem.h"
#include "tables/reqTableItem.h"
#include "ui/Screens.h"

// The functions of a hero's card while the hero is on the field. A tap on the card casts the skill or revives the hero.
namespace Ostra {

using namespace GameBattle;

void SoldierSelectBar::OnClickItem(Ref<BattleUIUnitItem> item) {
  if (battleState().isBattleOver) return;
  if (BattleManager::Instance().Battle_Touch_Type == 2) KvEventManager::Inst().CallEvent("BattleScene.SpellSelectStop");
  if (item->isGray) return;
  if (item->isDie) return offerRelive(item);
  if (isSetAutoBattle) {
    if (item->isOnField()) item->SetAutoBattle(!item->IsAutoBattle(), true);
    return;
  }
  if (item->IsLockSkill()) return;
  if (aimingCard_ != item) cancelAiming();
  if (item->isOnField())
    CastSkill(item);
  else
    SelectItem(item);
}

// If the skill must be aimed, the first tap starts the aiming, and the second tap casts the skill. If there is no
// target then, the skill is cancelled.
void SoldierSelectBar::CastSkill(Ref<BattleUIUnitItem> item) {
  const Ref<Fighter> hero = item->Unit();
  const auto skill = hero ? hero->ActiveATKAbility : nullptr;
  if (!skill || !skill->IsCD() || skill->IsAutoCast) return;
  if (skill->IsRuning()) {
    skill->CheckSelectArea();
    return cancelAiming();
  }
  // From now on, a press aims the skill, even if the hero is stunned and prepares the skill later.
  if (auto* const selector = hero->Scene->Group_SceneSelector) selector->Prepare();
  hero->combat->CastSkill();
  SetSkilTips(item);
}

namespace {

// Returns the id of the text that explains how to aim the skill.
const char* tipFor(const SkillBasicTableItem& skill) {
  enum Form { Circle = 1, Line, Sector, One };
  if (skill.SelectRange == 0) return "UI_Battle_Tips_Self";
  switch (skill.EffectRangeType) {
    case Circle: return "UI_Battle_Tips_Circle";
    case Line: return "UI_Battle_Tips_Line";
    case Sector: return "UI_Battle_Tips_Sector";
    case One: return "UI_Battle_Tips_Mononer";
    default: return "UI_Battle_Tips_Self";
  }
}

}  // namespace

void SoldierSelectBar::SetSkilTips(Ref<BattleUIUnitItem> item) {
  if (aimingCard_) aimingCard_->ShowSelectImg(false);
  const SkillBasicTableItem* const skill = item ? item->Unit()->ActiveATKAbility->SkillBase : nullptr;
  const bool isAimed = skill && skill->SkillTargetType != 0;
  aimingCard_ = isAimed ? item : nullptr;
  int32_t& aimed = BattleManager::Instance().Battle_Touch_Type;
  if (isAimed || aimed == 1) aimed = isAimed ? 1 : 0;
  Rect_SkillTips->setActive(isAimed);
  Button_Back->object().setActive(false);
  if (!isAimed) return;
  item->ShowSelectImg(true);
  Text_SkillTips->text = textOf(tipFor(*skill));
}

// Hides the explanation when the skill has been aimed. Ignores the event if another hero's skill was aimed.
void SoldierSelectBar::OnSelectEnd(const ValueList&) {
  if (aimingCard_ && (!aimingCard_->Unit() || aimingCard_->Unit()->ActiveATKAbility->IsSelectingArea()))
    SetSkilTips({});
}

// Ends the aiming if the hero has stopped casting the skill, for example because it was stunned.
void SoldierSelectBar::onFrame() {
  if (!aimingCard_ || (aimingCard_->Unit() && aimingCard_->Unit()->combat->IsManualSkill())) return;
  SetSkilTips({});
}

void SoldierSelectBar::cancelAiming() {
  const Ref<BattleUIUnitItem> item = aimingCard_;
  SetSkilTips({});
  if (item) item->StopSkill();
}

void SoldierSelectBar::OnSkillTargetHint(const ValueList&) { screens().DriftAlertName("UI_Battle_Tips_NoTarget"); }

// --- Automatic casting.

// While the player chooses the heroes that cast automatically, a mask covers the screen except for the cards. A tap on
// it ends the choice.
void SoldierSelectBar::setAutoMode(bool isOn) {
  isSetAutoBattle = isOn;
  Button_SetAutoBattleMask->object().setActive(isOn);
}

void SoldierSelectBar::OnClickSetAutoBtn() {
  setAutoMode(!isSetAutoBattle);
  const auto& kept = GameData::AutoSkillData::Instance();
  for (const Ref<BattleUIUnitItem>& card : items_) {
    if (!card->isOnField()) continue;
    card->SetAutoBattle(kept.IsInit() && kept.GetBattleAutoSkill(card->GUID()), false);
    card->StopSkill();
  }
}

void SoldierSelectBar::OnClickAutoBattleMask() {
  setAutoMode(false);
  Rect_UIAutoBtn->SetAutoBtnStatus();
  if (auto& kept = GameData::AutoSkillData::Instance(); kept.IsInit())
    kept.SetBattleAllAutoSkill(BattleHeroSkillTypeAutoType::BATTLE_HERO_SKILL_TYPE_AUTO_SET);
}

// --- Reviving a hero, once per battle.

void SoldierSelectBar::RefreshReliveUI() {
  const BattleItem tonic(BattleItem::kRevive);
  Rect_Relive_Group->setActive(tonic.item != nullptr);
  if (!tonic.item) return;
  // True: the item that revives a hero was used; the service removes it only a moment later.
  const bool isUsed = BattleManager::Instance().HasRelive;
  const int32_t price = tonic.price->ResNum1;
  Image_Relive_Icon->sprite = iconOf(IconType::ItemIcon, std::string(tonic.item->Icon));
  Text_Relive_Num->text =
      textOf("SoldierSelectBar_Relive_Num", {tonic.ownedCount() - (isUsed ? price : 0), isUsed ? 0 : price});
}

void SoldierSelectBar::offerRelive(Ref<BattleUIUnitItem> item) {
  const BattleManager& battle = BattleManager::Instance();
  if (CurrentScene::CurBattleType() != BattleType::PVE || battle.HasRelive || battle.isDecided()) return;
  const BattleItem tonic(BattleItem::kRevive);
  if (!tonic.item) return;
  if (!tonic.isAvailable()) return screens().DriftAlert(textOf("info_tips_00", {textOf(tonic.item->NameTextID)}));
  const auto revive = [item, tonic](bool yes) {
    BattleManager& manager = BattleManager::Instance();
    if (!yes || !item || manager.HasRelive || manager.isDecided()) return;
    tonic.use();
    manager.HasRelive = true;
    manager.reviveShare = tonic.share;
    item->OnUnitRelive(tonic.share);
    const Ref<SoldierSelectBar> bar = Instance();
    bar->RefreshReliveUI();
    for (const Ref<BattleUIUnitItem>& card : bar->items_) card->ReliveMark();
    const Ref<BattleUIUnitItem> next = bar->chosenCard_;
    // Chooses the hero, unless the player has already chosen another hero that can be deployed.
    if (!next || next == item || next->isOnField() || next->isGray) bar->SelectItem(item);
  };
  screens().Confirm(textOf(item->hero()->HeroData->NameTextID), textOf("SoldierSelectBar_Relive_Confirm"), revive,
      textOf("UI_MessageUI_02"), textOf("UI_MessageUI_01"));
}

}  // namespace Ostra
