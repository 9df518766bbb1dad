#include "hud/BattleTimeUI.h"

#include <algorithm>

#include "core/GameColors.h"
#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

namespace {

constexpr int32_t kMinute = 60, kUrgent = 30, kLast = 10;  // seconds

}  // namespace

void BattleTimeUI::SetType(int32_t type) {
  m_type = type;
  SecText->transform().setLocalScale(vec3(1));  // the last pulse may have enlarged the text
}

void BattleTimeUI::SetTime(int32_t time) {
  constexpr float kBeat = 2;
  if (time < 0) Log::error("battle time error");
  time = std::max(time, 0);
  MinNumber = time / kMinute;
  SecNumber = time % kMinute;
  MinText->text = MinNumber > 0 ? fmt::format("{:02}分", MinNumber) : "";
  SecText->text = fmt::format("{:02}秒", SecNumber);
  const bool isLast = MinNumber == 0 && SecNumber <= kLast;
  if (!isLast) SecText->color = Color();
  if (!isLast && MinNumber == 0) SecText->transform().setLocalScale(vec3(1));
  if (isLast && !DisableAnim && m_type == TIME_TYPE_BATTLE) SecText->transform().setLocalScale(vec3(kBeat));
}

Routine BattleTimeUI::blink() {
  constexpr float kHalf = 0.5f;
  for (;;) {
    UpdateHalfSecond();
    co_await seconds(kHalf);
  }
}

void BattleTimeUI::UpdateHalfSecond() {
  if (DisableAnim || MinNumber != 0 || SecNumber > kUrgent) return;
  const bool staysRed = m_type == TIME_TYPE_BATTLE && SecNumber <= kLast;
  SecText->color = staysRed || SecText->color == Color() ? *GameUtility::ColorRed : Color();
}

// Each pulse begins with an enlarged text, which shrinks in the first half of the pulse.
void BattleTimeUI::onFrame() {
  constexpr float kShown = 1;
  if (DisableAnim || m_type != TIME_TYPE_BATTLE || MinNumber != 0 || SecNumber > kLast) return;
  if (const float scale = 2 - 2 * curTimeTextScale; scale >= 1) SecText->transform().setLocalScale(vec3(scale));
  const float passed = World::current().clock.delta();
  if ((curTimeTextScale += passed) > 1) curTimeTextScale = 0;
  secondsAtZero_ = SecNumber == 0 ? secondsAtZero_ + passed : 0;
  if (secondsAtZero_ >= kShown) StopAnim();
}

const MemberTable<BattleTimeUI> kBattleTimeUI = Members<&BattleTimeUI::MinText, &BattleTimeUI::SecText,
    &BattleTimeUI::SetType, &BattleTimeUI::SetTime, &BattleTimeUI::StopAnim>{};

}  // namespace Ostra
