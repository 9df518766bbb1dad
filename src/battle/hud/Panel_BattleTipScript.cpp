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
    GameBattle::BattleManager::Instance().gateAttack.SkipAttackGate();
  };
}

void Panel_BattleTipScript::ShowTips(const BattleTip& tip) {
  if (tip.stays)
    held_ = tip;
  else
    queue_.push_back(tip);
}

void Panel_BattleTipScript::CloseTips() {
  held_.reset();
  if (std::exchange(isHeldShown_, false)) left_ = kFading;
}

void Panel_BattleTipScript::setData(const BattleTip& tip) {
  constexpr int32_t kNone = -1;
  constexpr float kFaceSize = 0.5f;
  Text_Tip->text = tip.text;
  Group_Qizi->setActive(tip.type == BattleTip::Type::Qizi);
  Group_Hero->setActive(tip.type == BattleTip::Type::HeroHead && tip.hero);
  if (tip.hero) {
    if (!face_) face_ = ItemBoxScript::GetItemBox(Group_Hero);
    face_->SetData(tip.hero, kNone, kNone, kNone, false, false, false, false);
    face_->SetScale(kFaceSize);
  }
  if (!tip.sound.empty()) SoundManager::Instance().PlaySound(AssetType::Sound, tip.sound);
  Group_Tip->alpha = 0;
}

void Panel_BattleTipScript::onFrame() {
  const float past = World::current().clock.delta();
  left_ -= std::min(left_, past);
  if (left_ == 0 && !queue_.empty()) {
    setData(queue_.front());
    queue_.pop_front();
    left_ = kShown + 2 * kFading;
    isHeldShown_ = false;
  } else if (left_ == 0 && held_ && !std::exchange(isHeldShown_, true)) {
    setData(*held_);
    held_->sound.clear();  // its sound is only played once
  }
  Group_Tip->object().setActive(left_ > 0 || isHeldShown_);
  Group_Tip->alpha = std::min(Group_Tip->alpha + past / kFading, isHeldShown_ ? 1 : std::min(left_ / kFading, 1.0f));
}

const Described<Panel_BattleTipScript, KvLib::BaseWidget> kPanel_BattleTipScript =
    Members<&Panel_BattleTipScript::Group_Tip, &Panel_BattleTipScript::Group_Qizi, &Panel_BattleTipScript::Group_Hero,
        &Panel_BattleTipScript::Text_Tip, &Panel_BattleTipScript::Button_Skip>{};

}  // namespace Ostra
