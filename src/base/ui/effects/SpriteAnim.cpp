#include "ui/effects/SpriteAnim.h"

#include <algorithm>

#include "core/OstraUtil.h"

namespace Ostra {

void SpriteAnim::onCreated() {
  image_ = OstraUtil::TouchComponent<Image>(object());
  AutoRun::onCreated();
}

void SpriteAnim::onStart() {
  AutoRun::onStart();
  if (IsPlaying) Play();
}

void SpriteAnim::Play() {
  IsPlaying = true;
  m_frameRate = std::max(m_frameRate, 1);
  frameTime_ = 1 / static_cast<float>(m_frameRate);
  // If the animation plays once, its duration is doubled, so that slow frames don't cut off the last pictures.
  m_duration = frameTime_ * static_cast<float>(count()) * (m_style == Style::Once ? 2 : 1);
  AutoRun::Play();
  SetIndex(0);
}

void SpriteAnim::SetIndex(int32_t index) {
  index_ = index;
  nextAt_ = frameTime_ * static_cast<float>(IsInverse() ? count() - index : index + 1);
  RefreshSprite();
}

void SpriteAnim::SetToEnd() {
  SetIndex(count() - 1);
  time_ = nextAt_ - frameTime_;
}

void SpriteAnim::RefreshSprite() {
  if (!image_ || index_ < 0 || index_ >= count()) return;
  image_->sprite = m_sprites[static_cast<size_t>(index_)];
  if (m_nativeSize) image_->setNativeSize();
}

void SpriteAnim::OnUpdate() {
  if (time_ < nextAt_) return;
  const int32_t step = IsInverse() ? -1 : 1, last = IsInverse() ? 0 : count() - 1;
  if ((last - index_) * step > 0) return SetIndex(index_ + step);
  switch (m_style) {
    case Style::PingPong:
      time_ = frameTime_;
      isBackward_ = !isBackward_;
      return SetIndex(std::clamp(index_ - step, 0, std::max(count() - 1, 0)));
    case Style::Loop: time_ = 0; return SetIndex(count() - 1 - last);
    case Style::Once:
      if (step > 0) IsPlaying = false;
  }
}

const MemberTable<SpriteAnim, AutoRun> kSpriteAnim = Members<&SpriteAnim::m_frameRate, &SpriteAnim::m_nativeSize,
    &SpriteAnim::m_sprites, &SpriteAnim::IsPlaying, &SpriteAnim::SetIndex, &SpriteAnim::SetToEnd>{};

}  // namespace Ostra
