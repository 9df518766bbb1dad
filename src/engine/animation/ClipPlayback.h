#pragma once

#include <memory>
#include <vector>

#include "animation/AnimationClip.h"
#include "objects/Component.h"

namespace Ostra {

// A clip on its way. Its time counts on through repetitions, and after the end.
class ClipPlayback {
public:
  ClipPlayback() = default;
  explicit ClipPlayback(std::shared_ptr<AnimationClip> clip, double time = 0);

  double frameTime() const;  // scaled; nothing in the frame in which it began
  void advance(double seconds) { time_ += seconds; }

  const std::shared_ptr<AnimationClip>& clip() const { return clip_; }
  double time() const { return time_; }
  float place() const;  // within the clip
  bool ended() const;

  std::vector<AnimationClip::Event> takeEvents();  // whose time has come since it was last asked
  // On the components beside `player`. They may do anything, also to the one that plays.
  static void callEvents(const Component& player, const std::vector<AnimationClip::Event>& events);

private:
  bool repeats() const;

  std::shared_ptr<AnimationClip> clip_;
  double time_ = 0;
  double told_ = -1;  // events up to this time were called
  uint64_t begun_ = 0;
};

}  // namespace Ostra
