#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "animation/ClipPlayback.h"
#include "animation/Pose.h"

namespace Ostra {

// Plays one of its clips at a time, by name, without a state machine. Events may be added to a clip while it plays.
class Animation : public Component {
public:
  std::vector<std::shared_ptr<AnimationClip>> clips;  // the first is played when no name is given
  bool playsWhenEnabled = true;
  float speed = 1;

  void play(std::string_view name = {});  // one that plays already goes on
  void stop();                            // all stays where it is
  bool isPlaying() const { return playing_ != nullptr; }

  // By the clip's name, or the last part of its path; none when there is none.
  std::shared_ptr<AnimationClip> clip(std::string_view name = {}) const;

  void onEnabled() override;
  void onDisabled() override;
  void onAnimation() override;

private:
  struct Playing {
    ClipPlayback playback;
    Pose pose;
  };
  std::unique_ptr<Playing> playing_;
};

}  // namespace Ostra
