#include "animation/Animation.h"

#include <algorithm>

#include "world/Log.h"

namespace Ostra {

std::shared_ptr<AnimationClip> Animation::clip(std::string_view name) const {
  const auto found = std::find_if(clips.begin(), clips.end(), [&](const std::shared_ptr<AnimationClip>& each) {
    return each && (name.empty() || std::string_view(each->name).substr(each->name.find_last_of("/#") + 1) == name ||
                       each->name == name);
  });
  return found == clips.end() ? nullptr : *found;
}

void Animation::play(std::string_view name) {
  const std::shared_ptr<AnimationClip> next = clip(name);
  if (!next) return Log::error("{} has no clip '{}'", path(), name);
  if (playing_ && playing_->playback.clip() == next) return;
  playing_ = std::make_unique<PlayingClip>(ClipPlayback(next), Pose(object(), {&next, 1}));
}

void Animation::stop() { playing_ = nullptr; }

void Animation::onEnabled() {
  if (playsWhenEnabled && clip()) play();
}

void Animation::onDisabled() { stop(); }

void Animation::onAnimation() {
  if (!playing_) return;
  ClipPlayback& playback = playing_->playback;
  playback.advance(playback.frameTime() * speed);
  playing_->pose.sample(*playback.clip(), playback.place());
  playing_->pose.write();
  const auto events = playback.takeEvents();
  if (playback.ended()) stop();
  ClipPlayback::callEvents(*this, events);
}

const MemberTable<Animation> kAnimation = {
    Members<&Animation::clips, &Animation::playsWhenEnabled, &Animation::speed>{},
    {"Stop", &Animation::stop},
};

}  // namespace Ostra
