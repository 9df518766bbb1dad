#include "ui/effects/UIAnima.h"

#include <map>

#include "core/EventHelper.h"
#include "core/OstraUtil.h"
#include "ui/widgets/UIUtils.h"

namespace Ostra {

void UIAnima::loadFrames(int32_t count, const std::string& name) {
  if (frameList.empty()) {
    for (int32_t i = 0; i < count; ++i)
      sprites_.push_back(UIUtils::LoadSprite(fmt::format("{}{}{:02}", effectPath, name, i)));
    return;
  }
  std::map<int16_t, std::shared_ptr<Sprite>> loaded;
  for (const int16_t number : frameList) {
    const auto [known, isNew] = loaded.try_emplace(number);
    if (isNew) known->second = UIUtils::LoadSprite(fmt::format("{}{}{}", effectPath, name, number));
    sprites_.push_back(known->second);
  }
}

void UIAnima::Play(int32_t count, const std::string& name, bool loop, int32_t framesPerSecond) {
  loops_ = loop;
  fps_ = framesPerSecond;
  index_ = 0;
  isPlaying_ = true;
  if (std::exchange(inited_, true)) return;
  loadFrames(count, name);
  image_ = OstraUtil::TouchComponent<Image>(object());
}

void UIAnima::onFrame() {
  if (!isPlaying_ || fps_ <= 0 || sprites_.empty()) return;
  const FrameClock& clock = World::current().clock;
  const float frameTime = 1 / static_cast<float>(fps_);
  sinceLast_ += isIgnoreTimeScale ? clock.unscaledDelta() : clock.delta();
  if (sinceLast_ <= frameTime) return;
  sinceLast_ -= frameTime;
  const bool isOver = ++index_ >= sprites_.size();
  if (isOver) {
    index_ = loops_ ? 0 : sprites_.size() - 1;
    isPlaying_ = loops_;
  }
  const Ref<UIAnima> self = this;
  if (isOver) EventHelper::Do(onPlayOverEvent);
  if (self) image_->sprite = sprites_[index_];
}

const MemberTable<UIAnima> kUIAnima = Members<&UIAnima::frameCount, &UIAnima::effectName, &UIAnima::isloop,
    &UIAnima::fps, &UIAnima::isIgnoreTimeScale, &UIAnima::frameList, &UIAnima::effectPath, &UIAnima::SetPlay>{};

}  // namespace Ostra
