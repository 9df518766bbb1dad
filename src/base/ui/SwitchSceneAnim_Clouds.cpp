#include "ui/SwitchSceneAnim_Clouds.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "core/WEFTHelper.h"
#include "drawing/Renderer.h"
#include "tables/LanguageManager.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "world/Random.h"

namespace Ostra::SwitchSceneAnim {

namespace {

constexpr float kShortestCover = 1, kTipTime = 5;
constexpr int kTips = 30;

void turn(const Ref<Animator>& animator, bool on) {
  animator->object().setActive(on);
  animator->setEnabled(on);
}

float clipLength(const Ref<Animator>& animator) {
  const auto clips =
      animator->controller ? animator->controller->clips() : std::vector<std::shared_ptr<AnimationClip>>();
  return clips.empty() ? 0 : clips.front()->length;
}

void cancel(std::shared_ptr<CoolTimeInfo>& timer) {
  if (timer) CoolTimeManager::Instance().RemoveCoolTimeEvent(timer);
  timer.reset();
}

}  // namespace

void SwitchSceneAnim_CloudsScript::then(float seconds, Step step) {
  cancel(coolTimeInfo_);
  coolTimeInfo_ = CoolTimeManager::Instance().AddCoolTimeEvent(seconds, {this, step});
}

void SwitchSceneAnim_CloudsScript::darkenCloudsAtNight() {
  constexpr float kMost = 0.7f;
  const Ref<Sun> sun = Sun::shining();
  if (!sun) return;
  const vec3 light = glm::mix(vec3(1), vec3(sun->horizon.r, sun->horizon.g, sun->horizon.b), kMost * sun->lamps);
  for (const Ref<Animator>& clouds : {YunAnimFadeIn, YunAnimIdle, YunAnimFadeOut})
    for (const Ref<Image>& cloud : clouds->object().componentsBelow<Image>(Search::All))
      cloud->color = {cloud->color.r * light.r, cloud->color.g * light.g, cloud->color.b * light.b, cloud->color.a};
}

void SwitchSceneAnim_CloudsScript::StartAnim(const Value&, int32_t, Callback<> onStart) {
  onStart_ = std::move(onStart);
  darkenCloudsAtNight();
  YunAnimFadeOut->speed = animZoom2;
  if (RawImage_Review) RawImage_Review->object().setActive(IsReview);
  turn(YunAnimFadeIn, true);
  then(clipLength(YunAnimFadeIn), &SwitchSceneAnim_CloudsScript::covered);
}

void SwitchSceneAnim_CloudsScript::covered() {
  startTime_ = World::current().clock.time();
  Text_Loading->setActive(true);
  nextTip();
  turn(YunAnimFadeIn, false);
  turn(YunAnimIdle, true);
  const TemplateProvider& prefabs = screens().ScenePrefabs;
  if (const auto figure = IsReview ? nullptr : prefabs.get("Loading_small")) {
    loadAnim_ = WEFTHelper::AddChild(object(), figure)->component<Animation>();
    if (loadAnim_) loadAnim_->play(playAnimName);
  }
  EventHelper::Do(onStart_);
}

void SwitchSceneAnim_CloudsScript::nextTip() {
  waitSetTipCoolTime_ =
      CoolTimeManager::Instance().AddCoolTimeEvent(kTipTime, {this, &SwitchSceneAnim_CloudsScript::nextTip});
  if (!Text_Tips) return;
  Random random(static_cast<uint64_t>(World::current().clock.now().time_since_epoch().count()));
  const int tip = random.whole(1, kTips + 1);
  Text_Tips->text = LanguageManager::GetLanguageFirstText(fmt::format("UI_Loading_tips_{}", tip));
  Text_Tips->object().setActive(true);
}

void SwitchSceneAnim_CloudsScript::EndAnim(Callback<> onEnd) {
  onEnd_ = std::move(onEnd);
  const float shown = World::current().clock.time() - startTime_;
  then(std::max(0.0f, kShortestCover - shown), &SwitchSceneAnim_CloudsScript::uncover);
}

void SwitchSceneAnim_CloudsScript::uncover() {
  Text_Loading->setActive(false);
  turn(YunAnimIdle, false);
  turn(YunAnimFadeOut, true);
  if (loadAnim_) loadAnim_->object().setActive(false);
  if (Text_Tips) Text_Tips->object().setActive(false);
  cancel(waitSetTipCoolTime_);
  then(clipLength(YunAnimFadeOut) / animZoom2, &SwitchSceneAnim_CloudsScript::over);
}

void SwitchSceneAnim_CloudsScript::over() {
  coolTimeInfo_.reset();
  EventHelper::Do(onEnd_);
}

void SwitchSceneAnim_CloudsScript::StartFullAnim(int32_t, Callback<> onStart, Callback<> onEnd) {
  onStart_ = std::move(onStart);
  onEnd_ = std::move(onEnd);
  darkenCloudsAtNight();
  turn(YunAnimFadeIn, true);
  then(clipLength(YunAnimFadeIn), &SwitchSceneAnim_CloudsScript::coveredFully);
}

void SwitchSceneAnim_CloudsScript::coveredFully() {
  EventHelper::Do(onStart_);
  turn(YunAnimFadeIn, false);
  turn(YunAnimFadeOut, true);
  then(clipLength(YunAnimFadeOut), &SwitchSceneAnim_CloudsScript::over);
}

void SwitchSceneAnim_CloudsScript::Dispose() {
  onStart_ = nullptr;
  onEnd_ = nullptr;
  cancel(coolTimeInfo_);
  cancel(waitSetTipCoolTime_);
}

const MemberTable<SwitchSceneAnim_CloudsScript> kSwitchSceneAnim_CloudsScript =
    Members<&SwitchSceneAnim_CloudsScript::YunAnimFadeIn, &SwitchSceneAnim_CloudsScript::YunAnimIdle,
        &SwitchSceneAnim_CloudsScript::YunAnimFadeOut, &SwitchSceneAnim_CloudsScript::Text_Loading,
        &SwitchSceneAnim_CloudsScript::Text_Tips, &SwitchSceneAnim_CloudsScript::RawImage_Review,
        &SwitchSceneAnim_CloudsScript::IsReview, &SwitchSceneAnim_CloudsScript::playAnimName,
        &SwitchSceneAnim_CloudsScript::animZoom2>{};

}  // namespace Ostra::SwitchSceneAnim
