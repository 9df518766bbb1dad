#include "hud/UIAutoButton.h"

#include "abilities/AbilityManager.h"
#include "animation/Tween.h"
#include "field/BattleManager.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPlayerGuideManager.h"
#include "hud/SoldierSelectBar.h"
#include "state/LocalGameData.h"

namespace Ostra {

using GameData::AutoSkillData;
using Auto = BattleHeroSkillTypeAutoType;

void UIAutoButton::onCreated() {
  offPosition_ = moveObj->transform.localPosition();
  component<GameButton>()->onEnableClick += {this, &UIAutoButton::OnClickAutoBtn};
}

void UIAutoButton::Init() {
  const AutoSkillData& kept = AutoSkillData::Instance();
  show(kept.IsInit() && kept.GetBattleAllAutoSkill() == Auto::BATTLE_HERO_SKILL_TYPE_AUTO_ALL);
  isMove = false;
}

// The switch slides in from the right. During the tutorial, it stays hidden until lesson 4 is finished.
void UIAutoButton::Appear() {
  constexpr vec3 kAside{200, 0, 0};
  constexpr float kTime = 0.2f;
  const auto& guide = HotScriptClassMapping::PlayerGuideManager;
  if (object().active() || (guide && !guide->IsFinishedPlayerGuide("4"))) return;
  object().setActive(true);
  const vec3 place = transform().localPosition();
  transform().setLocalPosition(place + kAside);
  moveLocallyTo(object(), place, kTime);
}

void UIAutoButton::show(bool isAuto) {
  setAuto(isAuto);
  moveObj->transform.setLocalPosition(offPosition_ + vec3(isAuto ? moveDistance : 0, 0, 0));
}

void UIAutoButton::setAuto(bool isAuto) {
  constexpr Color kOn{0.95f, 0.76f, 0.4f}, kOff{0.05f, 0.07f, 0.11f};
  isAutoBattle = *GameLib::KvUnit::AbilityManager::IsAllAuto = isAuto;
  Lane->color = isAuto ? kOn : kOff;
}

void UIAutoButton::slide(bool isAuto) {
  setAuto(isAuto);
  moveLocallyTo(*moveObj, offPosition_ + vec3(isAuto ? moveDistance : 0, 0, 0), moveTime)
      .ease(ease::outCubic)
      .unscaled()
      .then([this] { isMove = false; });
}

namespace {

bool areAllAuto() {
  const auto& casts = GameBattle::BattleManager::Instance().AutoBattleDic;
  return std::ranges::all_of(casts, [](const auto& hero) { return hero.second; });
}

}  // namespace

void UIAutoButton::SetAutoBtnStatus() {
  if (areAllAuto() != isAutoBattle) slide(!isAutoBattle);
}

void UIAutoButton::SetAutoBtnStatusShow() { show(areAllAuto()); }

void UIAutoButton::OnClickAutoBtn() {
  if (std::exchange(isMove, true)) return;
  slide(!isAutoBattle);
  SetAllAutoOrNot(isAutoBattle);
  if (AutoSkillData::Instance().IsInit())
    AutoSkillData::Instance().SetBattleAllAutoSkill(
        isAutoBattle ? Auto::BATTLE_HERO_SKILL_TYPE_AUTO_ALL : Auto::BATTLE_HERO_SKILL_TYPE_AUTO_NO);
}

// Also stops the skills that are being aimed or cast.
void UIAutoButton::SetAllAutoOrNot(bool isAuto) {
  for (auto& [hero, casts] : GameBattle::BattleManager::Instance().AutoBattleDic) casts = isAuto;
  for (const Ref<BattleUIUnitItem>& card : SoldierSelectBar::Instance()->UnitItems()) {
    if (!card->isOnField()) continue;
    card->SetAutoBattle(isAuto, false);
    card->StopSkill();
  }
}

const MemberTable<UIAutoButton> kUIAutoButton =
    Members<&UIAutoButton::moveObj, &UIAutoButton::Lane, &UIAutoButton::moveTime, &UIAutoButton::moveDistance>{};

}  // namespace Ostra
