#include "ui/effects/MakeGoldAction.h"

#include "assets/AssetItemManagers.h"

namespace Ostra {

void MakeGoldAction::onStart() {
  const std::shared_ptr<Template> coins = AssetItemManager_ParticleForUI::Instance().GetAssetItem("jinbizhuzao");
  if (!coins) return;
  effect_ = instantiate(*coins);
  ps_ = effect_->componentBelow<ParticleSystem>(Search::Active);
  if (ps_) ps_->looping = false;
}

void MakeGoldAction::onFrame() {
  if (effect_ && !isPlaying_) start(play());
}

Routine MakeGoldAction::play() {
  isPlaying_ = true;
  if (!liu) co_return destroy(effect_);
  if (!effect_->parent()) effect_->setParent(liu);
  effect_->transform.setAngles(liu->transform.angles());
  effect_->transform.setLocalPosition(vec3(0));
  effect_->setActive(true);
  if (ps_) {
    ps_->stop();
    ps_->play();
  }
  co_await seconds(4);
  if (effect_) effect_->setActive(false);
  co_await seconds(2.9f);
  isPlaying_ = false;
}

const MemberTable<MakeGoldAction> kMakeGoldAction = Members<&MakeGoldAction::liu>{};

}  // namespace Ostra
