#include "hud/Panel_UIBattleSkillScript.h"

#include "abilities/Ability.h"
#include "animation/Tween.h"
#include "assets/AssetItemManagers.h"
#include "assets/PoolManager.h"
#include "core/OstraUtil.h"
#include "core/WEFTHelper.h"
#include "field/BattleScene.h"
#include "fighters/FighterAttacks.h"
#include "heroes/BattleSkillData.h"
#include "hud/BattleSkillManager.h"
#include "match/BattleData.h"
#include "objects/RectTransform.h"
#include "scenes/GameSceneManager.h"
#include "tables/Globals.h"
#include "tables/SkillBasicTableItem.h"
#include "tables/SpellTableItem.h"
#include "ui/Screens.h"
#include "ui/SortingOrders.h"
#include "ui/UIManager.h"
#include "ui/UTweener.h"

namespace Ostra {

using namespace GameBattle;

// --- A card.

void UIBattleSkillItem::RefreshUI(const std::shared_ptr<BattleSkillData>& tactic) {
  tactic_ = tactic;
  if (const SpellTableItem* const row = tactic->StaticSpellTable())
    Image_Fashu->sprite = iconOf(IconType::SpellIcon, std::string(row->Icon));
  Text_Level->text = fmt::format("Lv{}", tactic->Skill_Level());
  ShowSelectImg(false);
  ShowLockImg(false);
  RefreshStrategyPoint();
}

void UIBattleSkillItem::RefreshStrategyPoint() { Text_Price->text = std::to_string(tactic_->GetStrategyPoint()); }

void UIBattleSkillItem::RefreshReady(bool isCasting) {
  const bool isReady = !isCasting && battleState().StrategyPoint >= tactic_->GetStrategyPoint();
  Image_Dark->setActive(!isReady);
  Rect_ui_shanguang->setActive(isReady);
}

const std::string& UIBattleSkillItem::SpellListID() const { return tactic_->SpellListID(); }

const MemberTable<UIBattleSkillItem> kUIBattleSkillItem = Members<&UIBattleSkillItem::Image_Fashu,
    &UIBattleSkillItem::Text_Level, &UIBattleSkillItem::Text_Price, &UIBattleSkillItem::Image_CDReady,
    &UIBattleSkillItem::Image_LockIcon, &UIBattleSkillItem::Image_Dark, &UIBattleSkillItem::Rect_ui_shanguang>{};

// --- All cards.

void Panel_UIBattleSkillScript::Init(bool isShow) {
  OnExit();
  const auto& tactics = BattleData::Instance().Attacker->BattleSkillDatas;
  object().setActive(isShow && !tactics.empty());
  if (!object().active()) return;
  news_ = KvEventManager::Inst().Listen({
      {"BattleSkill.RefreshStrategyPoint", {this, &Panel_UIBattleSkillScript::RefreshStrategyPoint}},
      {"BattleSkill.RefreshItemStrategyPoint", {this, &Panel_UIBattleSkillScript::RefreshItemStrategyPoint}},
      {"BattleSkill.RefreshStrategyPointEffect", {this, &Panel_UIBattleSkillScript::RefreshStrategyPointEffect}},
      {"BattleScene.SpellSelectStart", {this, &Panel_UIBattleSkillScript::OnSelectStart}},
      {"BattleScene.SpellSelectEnd", {this, &Panel_UIBattleSkillScript::OnSelectEnd}},
      {"BattleScene.SpellSelectStop", {this, &Panel_UIBattleSkillScript::OnSelectStop}},
      {"BattleScene.InvalidBattleSkill", {this, &Panel_UIBattleSkillScript::OnInvalidBattleSkill}},
  });
  for (const auto& [id, tactic] : tactics) {
    const Ref<UIBattleSkillItem> card =
        OstraUtil::CreateItemByIndex<UIBattleSkillItem>(Rect_SkillGrid, items_.size(), Rect_SkillItem->object());
    card->object().name = fmt::format("Tactic_{}", items_.size());
    card->RefreshUI(tactic);
    card->component<GameButton>()->onEnableClick = [this, card] { OnClickItem(card); };
    items_.push_back(card);
  }
  RefreshStrategyPoint({});
}

void Panel_UIBattleSkillScript::OnExit() {
  news_.drop();
  OstraUtil::ActiveChildren(Rect_SkillGrid, false);
  items_.clear();
  selectItem = nullptr;
}

// Updates the price of a tactic, which can rise with each use.
void Panel_UIBattleSkillScript::RefreshItemStrategyPoint(const ValueList& args) {
  for (const Ref<UIBattleSkillItem>& card : items_)
    if (card->SpellListID() == args.at(0).as<std::string>()) card->RefreshStrategyPoint();
}

void Panel_UIBattleSkillScript::RefreshStrategyPoint(const ValueList& args) {
  constexpr int32_t kMostSteps = 5;
  Text_Point->text = std::to_string(battleState().StrategyPoint);
  const int32_t step = Globals::number("BUILD_DESTORY_PER_RATE");
  const int32_t next = (step > 0 ? BattleManager::Instance().DestoryPercent() / step : 0) + 1;
  if (preSkillNum < next) showPointsEffect();
  preSkillNum = std::min(next, kMostSteps);
  Text_Skill->text = fmt::format("({}%", step * preSkillNum);
  if (args.empty() || args.front().as<int32_t>() <= 0) return;
  if (const auto from = args.at(1).as<Ref<Object>>()) showFlyingPoint(*from);
}

std::optional<vec3> Panel_UIBattleSkillScript::onScreen(vec3 place) const {
  const Ref<Camera> eye = Camera::find(GameConstant::Camera3D);
  if (!eye) return std::nullopt;
  return RectTransform::of(object()).worldPoint(vec2(eye->worldToScreen(place)), screens().UICamera().get());
}

void Panel_UIBattleSkillScript::showFlyingPoint(const Object& from) {
  constexpr float kTime = 0.8f;
  const auto earned = onScreen(from.transform.position());
  if (!earned) return;
  const Ref<Object> ball = OstraUtil::CreateObject(*StrategyEffectBallPrefab, StrategyEffectBallPrefab->parent(), true);
  const vec3 place = ball->transform.position();
  ball->setActive(true);
  ball->transform.setPosition(*earned);
  moveTo(*ball, place, kTime).ease(ease::inOutQuad).then([this, ball] {
    destroy(ball);
    Text_Point->component<UTweenScale>()->Play(true);
  });
}

Ref<Object> Panel_UIBattleSkillScript::showEffect(const char* name, const Object& place, float time) {
  const auto look = AssetItemManager_ParticleForUI::Instance().GetAssetItem(name);
  if (!look) return {};
  const Ref<Object> effect = WEFTHelper::AddChild(object(), look);
  effect->transform.setPosition(place.transform.position());
  drawWithCanvas(effect);
  OstraUtil::DelayTimeCall(time, this, [effect] {
    if (effect) destroy(effect);
  });
  return effect;
}

// Shows that the player has got points for tactics, because the destroyed percentage has reached the next multiple of
// BUILD_DESTORY_PER_RATE. An effect appears at Text_Skill, which showed that percentage, and flies to the points.
void Panel_UIBattleSkillScript::showPointsEffect() {
  constexpr float kBurst = 1, kTime = 3;
  const Ref<Object> announced = &Text_Skill->object(), burst = showEffect("Effect_UI_zhanfahuode", *announced, kTime);
  OstraUtil::DelayTimeCall(kBurst, this, [announced, burst] {
    KvEventManager::Inst().CallEvent("BattleSkill.RefreshStrategyPointEffect", {announced, burst});
  });
}

void Panel_UIBattleSkillScript::RefreshStrategyPointEffect(const ValueList& args) {
  constexpr float kFlight = 0.8f, kShown = 1.5f;
  const auto from = args.at(0).as<Ref<Object>>(), effect = args.at(1).as<Ref<Object>>();
  if (!from || !effect) return;
  effect->transform.setPosition(from->transform.position());
  moveTo(*effect, Text_Point->transform().position(), kFlight).then([this] {
    showEffect("Effect_UI_zhanfadianshu_03", Text_Point->object(), kShown);
    Text_Point->component<UTweenScale>()->Play(true);
  });
}

// --- Using a tactic.

// A tactic that is chosen before the fight doesn't keep the player from deploying heroes.
void Panel_UIBattleSkillScript::select(Ref<UIBattleSkillItem> item) {
  if (selectItem) selectItem->ShowSelectImg(false);
  selectItem = item;
  if (item) item->ShowSelectImg(true);
  if (item) Image_UseKillIcon->sprite = item->Image_Fashu->sprite;
  int32_t& aimed = BattleManager::Instance().Battle_Touch_Type;
  if (item || aimed == 2) aimed = item && battleState().IsInBattle ? 2 : 0;
}

// If the fight hasn't begun yet, the aiming begins with the fight.
void Panel_UIBattleSkillScript::OnClickItem(Ref<UIBattleSkillItem> item) {
  if (!item->IsActive() || m_invalid_battle_skill_time > 0 || battleState().isBattleOver) return;
  if (BattleManager::Instance().Battle_Touch_Type == 1) KvEventManager::Inst().CallEvent("BattleScene.HeroSelectStop");
  if (selectItem) return cancelAiming();
  BattleSkillManager::spell(item->SpellListID())->combat->CastSkill();
  select(item);
}

void Panel_UIBattleSkillScript::cancelAiming() {
  if (!selectItem) return;
  const Ref<Fighter> caster = BattleSkillManager::spell(selectItem->SpellListID());
  select({});
  caster->combat->CancelSkill();
}

void Panel_UIBattleSkillScript::showAim() {
  const auto battle = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
  const GameLib::KvUnit::IAreaSelector* const aim = battle ? battle->Group_SceneSelector : nullptr;
  const auto place = selectItem && aim && aim->SelectArea && BattleManager::Instance().Battle_Touch_Type == 2
                         ? onScreen(aim->SelectArea->Position)
                         : std::nullopt;
  Rect_UseSkillItem->setActive(bool(place));
  if (place) Rect_UseSkillItem->transform.setPosition(*place);
}

// While the player aims a tactic, taps don't deploy heroes.
void Panel_UIBattleSkillScript::OnSelectStart(const ValueList&) { BattleManager::Instance().Battle_Touch_Type = 2; }

namespace {

// Marks the target of a tactic on the ground. The mark is as large as the area of the tactic.
void markTarget(Fighter& tactic, vec3 place) {
  // At scale 1, the mark has the radius kRadius, in cells. It is visible for kShown seconds.
  constexpr float kRadius = 7.68f, kShown = 2;
  const SkillBasicTableItem* const skill = tactic.ActiveATKAbility ? tactic.ActiveATKAbility->SkillBase : nullptr;
  if (!skill || skill->SpellSecondHintEffect.empty()) return;
  const Ref<Object> mark = PoolInstantiater::Spawn(std::string(skill->SpellSecondHintEffect), place);
  if (!mark || mark->childCount() == 0) return;
  mark->setParent(tactic.object());
  for (const Ref<Object>& part : mark->child(size_t{0})->children())
    part->transform.setLocalScale(vec3(skill->EffectRange1 / kRadius));
  PoolInstantiater::UnSpawn(true, mark, kShown);
}

}  // namespace

void Panel_UIBattleSkillScript::OnSelectEnd(const ValueList& args) {
  if (selectItem) {
    markTarget(*BattleSkillManager::spell(selectItem->SpellListID()), args.at(0).as<vec3>());
    BattleSkillManager::Instance().ConfirmCastSkill(selectItem->SpellListID());
  }
  select({});
}

// --- Enemies can lock the tactics for some time.

void Panel_UIBattleSkillScript::OnInvalidBattleSkill(const ValueList& args) {
  m_invalid_battle_skill_time = static_cast<float>(args.at(0).as<int32_t>());
  cancelAiming();
  for (const Ref<UIBattleSkillItem>& card : items_) card->ShowLockImg(true);
}

void Panel_UIBattleSkillScript::onFrame() {
  showAim();
  for (const Ref<UIBattleSkillItem>& card : items_)
    card->RefreshReady(card != selectItem && BattleSkillManager::isCasting(card->SpellListID()));
  if (m_invalid_battle_skill_time <= 0) return;
  m_invalid_battle_skill_time -= World::current().clock.delta();
  if (m_invalid_battle_skill_time > 0) return;
  for (const Ref<UIBattleSkillItem>& card : items_) card->ShowLockImg(false);
}

const MemberTable<Panel_UIBattleSkillScript> kPanel_UIBattleSkillScript =
    Members<&Panel_UIBattleSkillScript::Rect_SkillGrid, &Panel_UIBattleSkillScript::Rect_SkillItem,
        &Panel_UIBattleSkillScript::Text_Point, &Panel_UIBattleSkillScript::Text_Skill,
        &Panel_UIBattleSkillScript::StrategyEffectBallPrefab, &Panel_UIBattleSkillScript::Rect_UseSkillItem,
        &Panel_UIBattleSkillScript::Image_UseKillIcon>{};

}  // namespace Ostra
