#include "hud/Panel_BattleTipScript.h"

#include "assets/SoundManager.h"
#include "field/BattleManager.h"
#include "heroes/HeroData.h"
#include "widgets/ItemBoxScript.h"

namespace Ostra {

namespace {

constexpr float kShown = 2.5f, kFading = 0.3f;

}  // namespace

void Panel_BattleTipScript::Open() {
  BaseWidgetSingleton::Open();
  Group_Tip->object().setActive(false);
  ShowSkipButton(false);
  Button_Skip->onEnableClick += [this] {
    ShowSkipButton(false);
    GameBattle::BattleManager::Instance().gateBreakCutscene.SkipAttackGate();
  };
}

void Panel_BattleTipScript::ShowTips(const BattleTip& tip) {
  if (isBlocked_) return;
  if (tip.stays) {
    queue_.clear();
    fadeOut();
    isBlocked_ = true;
  }
  queue_.push_back(tip);
}

void Panel_BattleTipScript::CloseTips() {
  if (std::exchange(isBlocked_, false)) queue_.clear();  // the message that stays may not be visible yet
  fadeOut();
}

void Panel_BattleTipScript::fadeOut() { secondsLeft_ = std::min(secondsLeft_, kFading); }

void Panel_BattleTipScript::setData(const BattleTip& tip) {
  constexpr float kFaceSize = 0.5f;
  Text_Tip->text = tip.text;
  Group_Qizi->setActive(tip.type == BattleTip::Type::Qizi);
  Group_Hero->setActive(tip.type == BattleTip::Type::HeroHead && tip.hero);
  if (tip.hero) {
    if (!face_) face_ = ItemBoxScript::GetItemBox(Group_Hero);
    face_->ShowPortrait(tip.hero);
    face_->SetScale(kFaceSize);
  }
  if (!tip.sound.empty()) SoundManager::Instance().PlaySound(AssetType::Sound, tip.sound);
  Group_Tip->alpha = 0;
  transform().setLocalPosition({0, tip.lift, 0});
  secondsLeft_ = tip.stays ? std::numeric_limits<float>::infinity() : kShown + 2 * kFading;
}

void Panel_BattleTipScript::onFrame() {
  const float past = World::current().clock.delta();
  const bool isOver = secondsLeft_ > 0 && secondsLeft_ <= past;
  secondsLeft_ = std::max(secondsLeft_ - past, 0.0f);
  if (isOver) transform().setLocalPosition(vec3(0));  // Button_Skip may appear next
  if (secondsLeft_ == 0 && !queue_.empty()) {
    setData(queue_.front());
    queue_.pop_front();
  }
  Group_Tip->object().setActive(secondsLeft_ > 0);
  Group_Tip->alpha = std::min({Group_Tip->alpha + past / kFading, secondsLeft_ / kFading, 1.0f});
}

void Panel_BattleTipScript::onDisabled() {
  queue_.clear();
  secondsLeft_ = 0;
  isBlocked_ = false;
}

const MemberTable<Panel_BattleTipScript, KvLib::BaseWidget> kPanel_BattleTipScript =
    Members<&Panel_BattleTipScript::Group_Tip, &Panel_BattleTipScript::Group_Qizi, &Panel_BattleTipScript::Group_Hero,
        &Panel_BattleTipScript::Text_Tip, &Panel_BattleTipScript::Button_Skip>{};

}  // namespace Ostra
