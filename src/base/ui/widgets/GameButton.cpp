#include "ui/widgets/GameButton.h"

#include <algorithm>

#include "assets/AssetItemManagers.h"
#include "assets/SoundManager.h"
#include "canvas/EventSystem.h"
#include "canvas/Image.h"
#include "core/EventHelper.h"

namespace Ostra {

Global<float> GameButton::clickTime{0.0f};

const std::vector<std::string>& GameButton::ClickSoundNames() {
  static const std::vector<std::string> names = {
      NoSoundName,
      "SOUND_OPERATE_BUTTON_COMMON",
      "SOUND_OPERATE_BUTTON_CONFIRM",
      "SOUND_OPERATE_BUTTON_CANCEL",
      "SOUND_OPERATE_BUTTON_BACK",
      "SOUND_OPERATE_BUTTON_CLOSE",
      "SOUND_OPERATE_BUTTON_SWITCH",
      "SOUND_OPERATE_BUTTON_CAMPAIGN",
      "SOUND_OPERATE_BUTTON_UPGRADE_LEVEL",
      "SOUND_OPERATE_BUTTON_UPGRADE_STAR",
      "SOUND_OPERATE_BUTTON_UPGRADE_AWAKE",
      "SOUND_OPERATE_BUTTON_PRACTICE",
      "SOUND_OPERATE_BUTTON_MANUFACTURE",
      "SOUND_OPERATE_BUTTON_RECONSTRUCT",
      "SOUND_OPERATE_BUTTON_RECRUIT",
      "SOUND_OPERATE_BUTTON_SACRIFICE",
      "SOUND_OPERATE_BUTTON_COLLECT_COIN",
      "SOUND_OPERATE_BUTTON_COLLECT_GRAIN",
      "SOUND_OPERATE_BUTTON_COMPOSE",
      "SOUND_OPERATE_BUTTON_BUY",
      "SOUND_OPERATE_BUTTON_SELL",
      "SOUND_OPERATE_BUTTON_TYPE",
      "SOUND_OPERATE_BUTTON_DIAMOND",
      "SOUND_OPERATE_BUTTON_FEAT_LEVELUP",
  };
  return names;
}

const std::vector<std::string>& GameButton::NeedLoadSoundNames() {
  static const std::vector<std::string> names(ClickSoundNames().begin() + 1, ClickSoundNames().end());
  return names;
}

std::shared_ptr<Material> GameButton::disMaterial() { return AssetItemManager_FirstLoad::Instance().GrayMaterial(); }

void GameButton::onCreated() { targetGraphics_ = object().componentsBelow<Graphic>(Search::All); }

void GameButton::SetButtonEnable(bool enable) {
  IsButtonEnable = enable;
  if (const Ref<Image> image = component<Image>()) image->material = enable ? nullptr : disMaterial();
}

const vec3& GameButton::restScale() {
  if (!cocheScale_) cocheScale_ = transform().localScale();
  return *cocheScale_;
}

void GameButton::ResetButton() {
  transform().setLocalScale(UpTo * (cocheScale_ ? *cocheScale_ : transform().localScale()));
  isPlay_ = false;
}

void GameButton::playTween(float part) {
  if (!IsPlayAnim) return;
  from_ = transform().localScale();
  to_ = part * restScale();
  nowRunTime_ = 0;
  isPlay_ = true;
}

void GameButton::onFrame() {
  constexpr float runTime = 0.06f;
  if (!isPlay_) return;
  nowRunTime_ += World::current().clock.unscaledDelta();
  const vec3 scale = glm::mix(from_, to_, std::min(nowRunTime_ / runTime, 1.0f));
  transform().setLocalScale(scale);
  isPlay_ = !nearlyEqual(scale, to_);
}

void GameButton::OnPointerDown(const PointerEvent&) {
  restScale();
  isBeginClick_ = true;
  if (IsButtonEnable) playTween(DownTo);
  EventHelper::Do(OnButtonPointerDown);
}

void GameButton::OnPointerUp(const PointerEvent& event) {
  if (isBeginClick_) {
    if (IsButtonEnable) playTween(UpTo);
    if (event.canClick && !event.dragging && isHit(event.position)) clickThis();
  }
  isBeginClick_ = false;
  EventHelper::Do(OnButtonPointerUp);
  EventHelper::Do(OnButtonPointerUpWithParam, event);
}

// Returns whether the pixel hits the button at its full size, even if another object covers it.
bool GameButton::isHit(vec2 pixel) {
  const vec3 present = transform().localScale();
  transform().setLocalScale(restScale());
  const std::vector<Ref<Graphic>> hit = service<EventSystem>().under(pixel);
  transform().setLocalScale(present);
  return std::ranges::any_of(hit, [this](const Ref<Graphic>& graphic) {
    return std::ranges::find(targetGraphics_, graphic) != targetGraphics_.end();
  });
}

void GameButton::ClickByKey() {
  const Ref<Camera> camera = Canvas::cameraOf(object());
  const vec3 middle = transform().toWorld({RectTransform::of(object()).rect().center(), 0});
  const auto touched = service<EventSystem>().under(camera ? camera->worldToScreen(middle) : middle);
  if (!touched.empty() && touched.front()->object().isBelow(object())) clickThis();
}

void GameButton::clickThis() {
  const float now = World::current().clock.unscaledTime();
  if (IsCheckCD && now - *clickTime < ClickIntervalTime) return;
  *clickTime = now;
  if (!IsButtonEnable) return onUnEnableClick();
  if (PlaySoundNameIndex != 0)
    SoundManager::Instance().PlaySound(AssetType::Sound, ClickSoundNames().at(static_cast<size_t>(PlaySoundNameIndex)));
  onEnableClick();
}

void ButtonState::raiseAndLog(const char* what) {
  m_OnLongpress();
  lastInvokeTime_ = World::current().clock.time();
  Log::info("{}", what);
}

void ButtonState::OnPointerDown(const PointerEvent&) {
  isPointDown_ = true;
  raiseAndLog("鼠标按下");
}

void ButtonState::onFrame() {
  if (isPointDown_ && World::current().clock.time() - lastInvokeTime_ > interval) raiseAndLog("长按");
}

void ButtonState::end(const char* what) {
  isPointDown_ = false;
  Log::info("{}", what);
}

const MemberTable<GameButton> kGameButton = Members<&GameButton::onEnableClick, &GameButton::onUnEnableClick,
    &GameButton::OnButtonPointerDown, &GameButton::OnButtonPointerUp, &GameButton::OnButtonPointerUpWithParam,
    &GameButton::PlaySoundNameIndex, &GameButton::IsButtonEnable, &GameButton::IsCheckCD, &GameButton::IsPlayAnim,
    &GameButton::DownTo, &GameButton::ClickIntervalTime, &GameButton::UpTo, &GameButton::NoSoundName,
    &GameButton::ClickSoundNames, &GameButton::NeedLoadSoundNames, &GameButton::disMaterial,
    &GameButton::SetButtonEnable, &GameButton::Click, &GameButton::ResetButton, &GameButton::GetButtonIsClick>{};

const MemberTable<ButtonState> kButtonState = Members<&ButtonState::interval, &ButtonState::m_OnLongpress>{};

}  // namespace Ostra
