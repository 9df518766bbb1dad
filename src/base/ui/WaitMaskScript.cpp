#include "ui/WaitMaskScript.h"

#include "assets/AssetItemManagers.h"
#include "core/GameConfigManager.h"
#include "core/WEFTHelper.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

void WaitMaskScript::Show(bool isShow, const std::string& text) {
  if (!text.empty() && Text_Info) Text_Info->text = text;
  if (isShow == isShow_) return;
  isShow_ = isShow;
  object().setActive(isShow);
  if (!*GameConfigManager::IsReviewStatus) loadAnimation();
  darken(false);
  if (isShow)
    coolTimeInfo_ = CoolTimeManager::Instance().AddCoolTimeEvent(waitBlackTime, [this, self = Ref(this)] {
      if (self) darken(true);
    });
  else
    CoolTimeManager::Instance().RemoveCoolTimeEvent(coolTimeInfo_);
}

void WaitMaskScript::loadAnimation() {
  if (loadAnim_ || isLoadingAnim_) return;
  isLoadingAnim_ = true;
  watching_ =
      AssetItemManager_ScenePrefab::Instance().OnRemoveAseetItem.add({this, &WaitMaskScript::handleOnRemoveAsset});
  const TemplateProvider& prefabs = screens().ScenePrefabs;
  if (prefabs.has(animPrefabName)) return makeAnimation();
  prefabs.load(animPrefabName, [self = Ref(this)] {
    if (self) self->makeAnimation();
  });
}

void WaitMaskScript::makeAnimation() {
  if (const auto original = screens().ScenePrefabs.get(animPrefabName))
    loadAnim_ = WEFTHelper::AddChild(Image_Black, original)->component<Animation>();
}

// If the cache has released the template of the animation, removes the animation. Show() loads it again.
void WaitMaskScript::handleOnRemoveAsset(AssetType, const std::string& name) {
  if (name != animPrefabName) return;
  const Subscription last = std::move(watching_);
  if (loadAnim_) destroy(loadAnim_->object());
  loadAnim_ = nullptr;
  isLoadingAnim_ = false;
}

void WaitMaskScript::darken(bool dark) {
  Image_Black->setActive(dark);
  if (loadAnim_) {
    if (dark)
      loadAnim_->play(playAnimName);
    else
      loadAnim_->stop();
  }
}

const MemberTable<WaitMaskScript> kWaitMaskScript = Members<&WaitMaskScript::Image_Black, &WaitMaskScript::Text_Info,
    &WaitMaskScript::waitBlackTime, &WaitMaskScript::animPrefabName, &WaitMaskScript::playAnimName>{};

}  // namespace Ostra
