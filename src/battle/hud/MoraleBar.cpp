#include "hud/MoraleBar.h"

#include <algorithm>

#include "animation/Tween.h"
#include "core/OstraUtil.h"
#include "fighters/Fighter.h"
#include "objects/RectTransform.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "world/Random.h"

namespace Ostra {

using GameBattle::BaseObject, GameBattle::Fighter, GameBattle::battleUnits;

namespace {

constexpr float kOfAHero = 100;

float moraleOf(const GameBattle::BattleUnits::List& side) {
  const auto isHero = [](const Ref<Fighter>& each) { return each && each->ObjType == BaseObject::Kind::Hero; };
  return kOfAHero * static_cast<float>(std::ranges::count_if(side, isHero));
}

}  // namespace

void MoraleBar::Open() {
  news_ = KvEventManager::Inst().Listen({
      {"BattleScene.MoraleChange", {this, &MoraleBar::OnMoraleChange}},
      {"BattleScene.DropUnit", {this, &MoraleBar::OnDropUnit}},
  });
  dying_ = battleUnits().onDying.add({this, &MoraleBar::onDying});
  SelfMoraleValue = moraleOf(battleUnits().Players);
  EnemyMoraleValue = moraleOf(battleUnits().AllEnemys) + moraleOf(battleUnits().OutBattleEnemeys);
  SetMoraleBar();
}

void MoraleBar::Close() {
  news_.drop();
  dying_.drop();
}

// --- Changes.

void MoraleBar::OnDropUnit(const ValueList& args) { OnMoraleChange({toInt(kOfAHero), args.at(1)}); }

void MoraleBar::OnMoraleChange(const ValueList& args) {
  const auto unit = args.at(1).as<Ref<GameLib::KvUnit::Unit>>();
  (unit->groupType == BaseObject::Camp::Self ? SelfMoraleValue : EnemyMoraleValue) +=
      static_cast<float>(args.at(0).as<int32_t>());
  SetMoraleBar();
}

void MoraleBar::OnSetDisableMorale(const ValueList& args) {
  IsDisableMorale = args.at(0).as<bool>();
  SetActive(!IsDisableMorale);
}

void MoraleBar::onDying(Fighter& fighter, Ref<GameLib::KvUnit::Unit>) {
  if (fighter.ObjType == BaseObject::Kind::Hero)
    GenHeroMoraleBall(fighter, fighter.groupType == BaseObject::Camp::Self ? 1 : 0, -kOfAHero);
}

void MoraleBar::GenHeroMoraleBall(BaseObject& unit, int32_t type, float value) {
  constexpr float kFlight = 1.8f, kAlongTheBar = 0.8f;
  const Ref<Camera> eye = Camera::find(GameConstant::Camera3D);
  const auto from = eye ? RectTransform::of(*OffsetT).worldPoint(
                              vec2(eye->worldToScreen(unit.transform().position())), screens().UICamera().get())
                        : std::nullopt;
  if (!from) return;
  const bool isLeft = type == 0;
  const Ref<Object> crystal = isLeft ? LeftCrystalInfo : RightCrystalInfo;
  const Ref<Object> ball = OstraUtil::CreateObject(*EmitEffectBallPrefab, OffsetT, true);
  ball->setActive(true);
  const vec3 to = crystal->transform.position();
  const auto onTheWay = [&](float least, float most) {
    const auto part = [&] { return glm::mix(least, most, static_cast<float>(service<Random>().fraction())); };
    const float x = part(), y = part();
    return *from + (to - *from) * vec3(x, y, 0);
  };
  const vec3 first = onTheWay(-0.4f, 0.4f), second = onTheWay(0.5f, 0.8f);
  moveAlong(*ball, {*from, first, second, to}, kFlight).then([=, this, camp = unit.groupType] {
    crystal->child(size_t{0})->setActive(true);
    (isLeft ? m_left_add_anim : m_right_add_anim)->Play(true);
    moveTo(*ball, FenJieG->transform.position(), kAlongTheBar).then([=, this] {
      destroy(ball);
      add(camp, value);
    });
  });
}

void MoraleBar::add(BaseObject::Camp camp, float value) {
  float& morale = camp == BaseObject::Camp::Self ? SelfMoraleValue : EnemyMoraleValue;
  morale = std::max(morale + value, 0.0f);
  SetMoraleBar();
}

// --- Display.

float MoraleBar::GetCurMoraleStep() const {
  const float all = SelfMoraleValue + EnemyMoraleValue;
  return all == 0 ? 0.5f : SelfMoraleValue / all;
}

void MoraleBar::SetMoraleBar() {
  const float share = GetCurMoraleStep(), width = RectTransform::of(SelfMoraleBarValue->object()).size().x;
  SelfMoraleBarValue->fillAmount = share;
  FenJieG->transform.setLocalPosition({(share - 0.5f) * width, FenJieG->transform.localPosition().y, 0});
}

const MemberTable<MoraleBar, KvLib::BaseWidget> kMoraleBar =
    Members<&MoraleBar::LeftCrystalInfo, &MoraleBar::RightCrystalInfo, &MoraleBar::m_left_add_anim,
        &MoraleBar::m_right_add_anim, &MoraleBar::SelfMoraleBarValue, &MoraleBar::FenJieG, &MoraleBar::OffsetT,
        &MoraleBar::EmitEffectBallPrefab, &MoraleBar::OnSetDisableMorale>{};

}  // namespace Ostra
