#pragma once

#include <memory>
#include <vector>

#include "canvas/CanvasGroup.h"
#include "canvas/Image.h"
#include "canvas/Text.h"
#include "core/CoolTimeManager.h"
#include "ui/SwitchSceneAnim.h"

namespace Ostra {

class HeroData;

namespace SwitchSceneAnim {

struct SwitchSceneAnim_UseHerosParam {
  std::vector<std::shared_ptr<HeroData>> HeroList;
};

// The animation before a battle, in which the heroes appear one after another. Without a parameter, it shows the heroes
// of the attack lineup.
class SwitchSceneAnim_UseHerosScript : public Component, public ISwitchSceneAnim {
public:
  Ref<CanvasGroup> Effect_UI_kapai;  // contains everything that the animation shows
  Ref<RectTransform> Band;           // the coloured band behind the cards of the heroes
  std::vector<Ref<Object>> Cards;    // one for each hero; cards without a hero are hidden
  std::vector<Ref<RawImage>> Material_Hero;
  std::vector<Ref<Text>> Material_Name;
  Ref<Graphic> zhan;                         // a glowing sign that gets brighter while the scene is loading
  float animZoom1 = 2.4f, animZoom2 = 1.6f;  // speed factors for the start and the end of the animation

  SwitchSceneAnim_UseHerosScript() = default;
  SwitchSceneAnim_UseHerosScript(const SwitchSceneAnim_UseHerosScript&) = delete;

  void onCreated() override;
  void StartAnim(const Value& param, int32_t sortingOrder, Callback<> onStart) override;
  void EndAnim(Callback<> onEnd) override;  // the heroes stay visible for a minimum time
  void StartFullAnim(int32_t, Callback<>, Callback<>) override {}
  void SetProgressItem(const std::shared_ptr<IProgressItemBase>& progressItem) override;
  void Dispose() override;

private:
  using Hero = std::shared_ptr<HeroData>;
  using Handler = void (SwitchSceneAnim_UseHerosScript::*)();
  void callAfter(float seconds, Handler handler);
  void setBrightness(float progress);

  void show();
  void showHero(size_t place, const HeroData& hero);
  void handleShown();
  void hideHeroes();
  void handleHidden();

  std::vector<Hero> heroDataList_;
  Callback<> onStart_, onEnd_;
  std::shared_ptr<CoolTimeInfo> coolTimeInfo_;
  Subscription progress_;
  float startTime_ = 0;
};

}  // namespace SwitchSceneAnim
}  // namespace Ostra
