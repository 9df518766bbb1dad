#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "animation/ClipPlayback.h"
#include "animation/Pose.h"

namespace Ostra {

// Plays one clip at a time by name, without a state machine. Events may be added to a clip while it plays.
class Animation : public Component {
public:
  std::vector<std::shared_ptr<AnimationClip>> clips;  // play() without a name plays the first one
  bool playsWhenEnabled = true;
  float speed = 1;

  void play(std::string_view name = {});  // does nothing if the clip is already playing
  void stop();                            // keeps the current pose
  bool isPlaying() const { return playing_ != nullptr; }

  // Finds a clip by its name or the last part of its path. An empty name finds the first clip. Null if there is none.
  std::shared_ptr<AnimationClip> clip(std::string_view name = {}) const;

  void onEnabled() override;
  void onDisabled() override;
  void onAnimation() override;

private:
  struct PlayingClip {
    ClipPlayback playback;
    Pose pose;
  };
  std::unique_ptr<PlayingClip> playing_;
};

}  // namespace Ostra
