#include "ui/effects/UIAnima.h"

#include <map>

#include "core/EventHelper.h"
#include "core/OstraUtil.h"
#include "ui/widgets/UIUtils.h"

namespace Ostra {

void UIAnima::loadFrames(int32_t count, const std::string& name) {
  if (frameList.empty()) {
    for (int32_t i = 0; i < count; ++i)
      m_spriteList_.push_back(UIUtils::LoadSprite(fmt::format("{}{}{:02}", effectPath, name, i)));
    return;
  }
  std::map<int16_t, std::shared_ptr<Sprite>> loaded;
  for (const int16_t number : frameList) {
    const auto [known, isNew] = loaded.try_emplace(number);
    if (isNew) known->second = UIUtils::LoadSprite(fmt::format("{}{}{}", effectPath, name, number));
    m_spriteList_.push_back(known->second);
  }
}

void UIAnima::Play(int32_t count, const std::string& name, bool loop, int32_t framesPerSecond) {
  m_loop_ = loop;
  m_fps_ = framesPerSecond;
  m_curIndex_ = 0;
  m_play_ = true;
  if (std::exchange(inited_, true)) return;
  loadFrames(count, name);
  m_image_ = OstraUtil::TouchComponent<Image>(object());
}

void UIAnima::onFrame() {
  if (!m_play_ || m_fps_ <= 0 || m_spriteList_.empty()) return;
  const Clock& clock = World::current().clock;
  const float frameTime = 1 / static_cast<float>(m_fps_);
  m_delta_ += isIgnoreTimeScale ? clock.unscaledDelta() : clock.delta();
  if (m_delta_ <= frameTime) return;
  m_delta_ -= frameTime;
  const bool isOver = ++m_curIndex_ >= m_spriteList_.size();
  if (isOver) {
    m_curIndex_ = m_loop_ ? 0 : m_spriteList_.size() - 1;
    m_play_ = m_loop_;
  }
  m_image_->sprite = m_spriteList_[m_curIndex_];
  if (isOver) EventHelper::Do(onPlayOverEvent);
}

const Described<UIAnima> kUIAnima = Members<&UIAnima::frameCount, &UIAnima::effectName, &UIAnima::isloop, &UIAnima::fps,
    &UIAnima::isIgnoreTimeScale, &UIAnima::frameList, &UIAnima::effectPath, &UIAnima::SetPlay>{};

}  // namespace Ostra
