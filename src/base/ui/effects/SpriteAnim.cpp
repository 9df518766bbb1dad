#include "ui/effects/SpriteAnim.h"

#include <algorithm>

#include "core/OstraUtil.h"

namespace Ostra {

void SpriteAnim::onCreated() {
  m_image_ = OstraUtil::TouchComponent<Image>(object());
  AutoRun::onCreated();
}

void SpriteAnim::onStart() {
  AutoRun::onStart();
  if (IsPlaying) Play();
}

void SpriteAnim::Play() {
  IsPlaying = true;
  m_frameRate = std::max(m_frameRate, 1);
  m_frameTime_ = 1 / static_cast<float>(m_frameRate);
  // The pictures themselves end a round. Only a single run ends by the clock, when the last one has long been there.
  m_duration = m_frameTime_ * static_cast<float>(count()) * (m_style == Style::Once ? 2 : 1);
  AutoRun::Play();
  SetIndex(0);
}

void SpriteAnim::SetIndex(int32_t index) {
  m_index_ = index;
  m_refreshTime_ = m_frameTime_ * static_cast<float>(IsInverse() ? count() - index : index + 1);
  RefreshSprite();
}

void SpriteAnim::SetToEnd() {
  SetIndex(count() - 1);
  time_ = m_refreshTime_ - m_frameTime_;
}

void SpriteAnim::RefreshSprite() {
  if (!m_image_ || m_index_ < 0 || m_index_ >= count()) return;
  m_image_->sprite = m_sprites[static_cast<size_t>(m_index_)];
  if (m_nativeSize) m_image_->setNativeSize();
}

void SpriteAnim::OnUpdate() {
  if (time_ < m_refreshTime_) return;
  const int32_t step = IsInverse() ? -1 : 1, last = IsInverse() ? 0 : count() - 1;
  if ((last - m_index_) * step > 0) return SetIndex(m_index_ + step);
  switch (m_style) {
    case Style::PingPong:
      time_ = m_frameTime_;
      isBackward_ = !isBackward_;
      return SetIndex(std::clamp(m_index_ - step, 0, std::max(count() - 1, 0)));
    case Style::Loop: time_ = 0; return SetIndex(count() - 1 - last);
    case Style::Once:
      if (step > 0) IsPlaying = false;
  }
}

const Described<SpriteAnim, AutoRun> kSpriteAnim = Members<&SpriteAnim::m_frameRate, &SpriteAnim::m_nativeSize,
    &SpriteAnim::m_sprites, &SpriteAnim::IsPlaying, &SpriteAnim::SetIndex, &SpriteAnim::SetToEnd>{};

}  // namespace Ostra
