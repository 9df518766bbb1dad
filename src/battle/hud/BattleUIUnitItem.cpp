#include "hud/BattleUIUnitItem.h"

#include "abilities/Ability.h"
#include "account/PlayerInfo.h"
#include "animation/Tween.h"
#include "canvas/CanvasGroup.h"
#include "core/EventHelper.h"
#include "core/KvEventManager.h"
#include "core/OstraUtil.h"
#include "field/BattleScene.h"
#include "fighters/FighterAttacks.h"
#include "fighters/FighterStatusEffects.h"
#include "ground/CurrentScene.h"
#include "heroes/HeroData.h"
#include "match/BattleData.h"
#include "match/BattleItems.h"
#include "scenes/GameSceneManager.h"
#include "state/LocalGameData.h"
#include "tables/SkillBasicTableItem.h"
#include "tables/Texts.h"
#include "ui/Screens.h"
#include "widgets/ItemBoxScript.h"

namespace Ostra {

using namespace GameBattle;

namespace {

constexpr float kBelow = -150;     // position from which the cards move up
constexpr float kBoxSize = 0.84f;  // scale of the hero's icon

}  // namespace

// --- The hero.

void BattleUIUnitItem::Init(const BattleAttackerHeroItem& hero) {
  const std::shared_ptr<HeroData>& data = hero.HeroData;
  guid_ = data->GUID;
  if (!box_) box_ = ItemBoxScript::GetItemBox(Rect_IconGroup);
  box_->ShowPortrait(data);
  box_->SetActionEnable(false);
  box_->SetScale(kBoxSize);
  Image_HelpBattle->setActive(data->IsHelpBattle);
  Name->text = textOf(data->NameTextID);
  showAim();
  Body->transform.setLocalPosition({0, kBelow, 0});
  component<CanvasGroup>()->alpha = data->IsGuideUse ? 0 : 1;
}

// Reads the skill from the hero's data, because in the player's first battle, heroes can have other skills than usual.
void BattleUIUnitItem::showAim() {
  const HeroData& data = *hero()->HeroData;
  const SkillBasicTableItem* const skill =
      ExcelData::GetSkillBasicDic().find(data.ActiveSkills + std::to_string(data.ActiveSkillsLevel));
  const bool isShown = skill && skill->IsSkillBubble;
  SkillTipBg->object().setActive(isShown);
  SkillTypeTrans->setActive(isShown);
  if (!isShown) return;
  SkillTipBg->sprite = iconOf(IconType::SkillInfoUI, fmt::format("skilltargetrange_{}", skill->SkillTargetRange));
  for (size_t i = 0; i < SkillTypeTrans->childCount(); ++i)
    SkillTypeTrans->child(i)->setActive(std::cmp_equal(i, skill->SkillTargetType));
}

void BattleUIUnitItem::Rise() {
  constexpr float kTime = 0.15f;
  moveLocallyTo(*Body, vec3(0), kTime).ease(ease::outCubic);
}

void BattleUIUnitItem::Join() {
  constexpr float kFrom = 1.2f, kTime = 0.25f;
  if (std::exchange(component<CanvasGroup>()->alpha, 1.0f) != 0) return;
  Body->transform.setLocalScale(vec3(kFrom));
  scaleTo(*Body, vec3(1), kTime).ease(ease::outCubic);
}

BattleAttackerHeroItem* BattleUIUnitItem::hero() const { return BattleData::Instance().Attacker->GetHeroByGUID(guid_); }

bool BattleUIUnitItem::isOnField() const {
  const BattleAttackerHeroItem* const mine = hero();
  return mine && mine->IsBattleing();
}

// --- Deployment and death.

void BattleUIUnitItem::showDeploymentState() {
  Name->object().setActive(!isFighting_ && !isDie);
  battleingTip->setActive(isFighting_);
  dieTip->setActive(isDie);
}

void BattleUIUnitItem::OnDropUnit(Ref<Fighter> unit) {
  unit_ = unit;
  isFighting_ = true;
  isGray = false;  // SoldierSelectBar::OnDropUnit may have disabled this card, because another hero was deployed
  showDeploymentState();
  curHpImg->object().parent()->setActive(true);
  SetLook(Look::Plain);
}

void BattleUIUnitItem::OnUnitDie() {
  StopUpdateCd();
  isDie = true;
  curHpImg->fillAmount = 0;
  SetLook(Look::Disabled);
  showDeploymentState();
  ReliveMark();
}

void BattleUIUnitItem::StopUpdateCd() {
  isFighting_ = false;
  showCoolDown(0, 0);
  ShowSkillReadyEffect(false);
  lockIcon->setActive(false);
}

void BattleUIUnitItem::OnUnitRelive(float share) {
  isDie = isGray = false;
  unit_ = nullptr;
  showDeploymentState();
  ReliveMark();
  SetLook(Look::Plain);
  curHpImg->fillAmount = share;
  if (BattleAttackerHeroItem* const mine = hero()) {
    mine->IsBattleing(false);
    mine->IsRelive = true;
  }
  BattleManager::Instance().is_die_over = false;
  KvEventManager::Inst().CallEvent("BattleScene.updateCastleHeroNumber");
}

void BattleUIUnitItem::ReliveMark() {
  using enum KvLib::GameSceneType;
  const KvLib::GameSceneType scene = CurrentScene::scene_status();
  Image_ReliveIcon->setActive(isDie && CurrentScene::CurBattleType() == BattleType::PVE &&
                              !BattleManager::Instance().HasRelive && scene != GuideBattleScene &&
                              scene != PlunderMonsterScene && BattleItem(BattleItem::kRevive).isAvailable());
}

// --- Health and skill.

void BattleUIUnitItem::onFrame() {
  if (!isFighting_) return;
  if (!unit_ || unit_->IsDie() || unit_->IsDieing()) return OnUnitDie();
  showHealth();
  UpdateCd();
  lockIcon->setActive(IsLockSkill());
}

void BattleUIUnitItem::showHealth() {
  constexpr float kInDanger = 0.3f;
  constexpr Color kWell{0.42f, 0.78f, 0.36f}, kHurt{0.95f, 0.35f, 0.25f};
  const float share = std::min(unit_->HP() / unit_->MaxHP(), 1.0f);
  curHpImg->fillAmount = share;
  curHpImg->color = share < kInDanger ? kHurt : kWell;
}

bool BattleUIUnitItem::IsLockSkill() const { return unit_ && unit_->states->isInvalidSkill; }

void BattleUIUnitItem::StopSkill() {
  if (unit_ && !unit_->IsDie()) unit_->combat->CancelSkill();
}

// After the hero was deployed, shows the time until the first cast is possible. Later, shows the cooldown after each
// cast.
void BattleUIUnitItem::UpdateCd() {
  const auto& skill = unit_->ActiveATKAbility;
  if (!skill) return;
  const bool isFirst = skill->addInitialCoolDownTime < skill->InitialCoolDownTime;
  const float whole = isFirst ? skill->InitialCoolDownTime : skill->CoolDownTime();
  const float past = isFirst ? skill->addInitialCoolDownTime : skill->addCoolDownTime;
  const float left = whole > 0 ? std::max(1 - past / whole, 0.0f) : 0;
  showCoolDown(left, whole - past + 1);
  if (const bool isReady = left == 0 && !skill->IsRuning(); isReady != isReady_) ShowSkillReadyEffect(isReady);
}

void BattleUIUnitItem::showCoolDown(float left, float seconds) {
  m_cdMask->fillAmount = left;
  m_cdMaskAnim->object().setActive(left > 0);
  if (left > 0) m_cdMaskAnim->Sample(1 - left);
  Text_CdTime->object().setActive(left > 0);
  if (left > 0) Text_CdTime->text = textOf("UI_Panel_BattleSkillUIScript_37", {toInt(seconds)});
}

void BattleUIUnitItem::ShowSkillReadyEffect(bool isReady) {
  constexpr float kFlash = 1;
  isReady_ = isReady;
  m_skillReadyEffect->setActive(isReady);
  uiFlash->setActive(isReady);
  if (!isReady) return;
  OstraUtil::DelayTimeCall(kFlash, this, [flash = uiFlash] { flash->setActive(false); });
  const auto battle = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
  if (battle && !IsAutoBattle()) EventHelper::Do(battle->OnSkillReadyFinish, Ref<Object>(object()));
}

void BattleUIUnitItem::SetAutoBattle(bool isAuto, bool isSave) {
  autoBattleObj->setActive(isAuto);
  BattleManager::Instance().AutoBattleDic[guid_] = isAuto;
  if (unit_ && !unit_->IsDie() && unit_->ActiveATKAbility) unit_->ActiveATKAbility->IsAutoCast = isAuto;
  auto& stored = GameData::AutoSkillData::Instance();
  if (isSave && stored.IsInit() && stored.GetBattleAutoSkill(guid_) != isAuto) stored.SetBattleAutoSkill(guid_, isAuto);
}

void BattleUIUnitItem::SetLook(Look look) {
  flash->setActive(look == Look::Flashing);
  Image_TopMask->object().setActive(look == Look::Disabled);
}

const MemberTable<BattleUIUnitItem> kBattleUIUnitItem =
    Members<&BattleUIUnitItem::Body, &BattleUIUnitItem::Rect_IconGroup, &BattleUIUnitItem::Image_HelpBattle,
        &BattleUIUnitItem::Name, &BattleUIUnitItem::Image_TopMask, &BattleUIUnitItem::flash,
        &BattleUIUnitItem::battleingTip, &BattleUIUnitItem::dieTip, &BattleUIUnitItem::lockIcon,
        &BattleUIUnitItem::autoBattleObj, &BattleUIUnitItem::Image_ReliveIcon, &BattleUIUnitItem::curHpImg,
        &BattleUIUnitItem::m_cdMask, &BattleUIUnitItem::m_cdMaskAnim, &BattleUIUnitItem::Text_CdTime,
        &BattleUIUnitItem::m_skillReadyEffect, &BattleUIUnitItem::uiFlash, &BattleUIUnitItem::SelectImg,
        &BattleUIUnitItem::SkillTipBg, &BattleUIUnitItem::SkillTypeTrans>{};

}  // namespace Ostra
