#pragma once

#include "animation/Animation.h"
#include "assets/AssetType.h"
#include "canvas/Text.h"
#include "core/CoolTimeManager.h"

namespace Ostra {

// Covers the screen and blocks touches while the player has to wait. After `waitBlackTime` seconds it darkens and shows
// an animation. Builds that are under review don't show the animation.
class WaitMaskScript : public Component {
public:
  Ref<Object> Image_Black;
  Ref<Text> Text_Info;
  float waitBlackTime = 1;
  std::string animPrefabName = "Loading_small";
  std::string playAnimName = "Loadingsmall01";

  WaitMaskScript() = default;
  WaitMaskScript(const WaitMaskScript&) = delete;

  void Show(bool isShow, const std::string& text);  // an empty text keeps the previous text
  bool IsShow() const { return isShow_; }

private:
  void loadAnimation();
  void makeAnimation();
  void handleOnRemoveAsset(AssetType kind, const std::string& name);
  void darken(bool dark);

  bool isShow_ = false;
  bool isLoadingAnim_ = false;
  Ref<Animation> loadAnim_;
  std::shared_ptr<CoolTimeInfo> coolTimeInfo_;
  Subscription watching_;
};

}  // namespace Ostra
