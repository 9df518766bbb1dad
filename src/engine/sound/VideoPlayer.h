#pragma once

#include <memory>
#include <string>
#include <vector>

#include "drawing/Texture.h"
#include "objects/Component.h"
#include "world/Event.h"

namespace Ostra {

// A simulated video that consists of a still picture and a length. It is read from "*.video.json":
//
//   { "length": 12.5, "width": 1280, "height": 720, "picture": "Videos/Prelude" }
class VideoClip : public Asset {
public:
  float length = 0;  // seconds
  int width = 0, height = 0;
  std::shared_ptr<Texture> picture;
};

// Simulates the playback of a video. It shows the clip's still picture for the clip's length in unscaled time, and
// decodes nothing. All events are raised in onAnimation(), never within load(), play() or stop().
class VideoPlayer : public Component {
public:
  bool loops = false;
  std::vector<Ref<Object>> targets;  // the objects whose RawImage shows the picture

  Event<> onReady;       // the video is loaded
  Event<> onResized;     // the size is known
  Event<> onFirstFrame;  // the picture is visible
  Event<> onEnded;       // each time the video reaches its end

  // "001.mp4" loads the resource "Videos/001"; if it is missing, the video ends right after play().
  void load(const std::string& file);
  void play();  // from the start
  void stop();

  enum class State { Empty, Stopped, Playing };
  State state() const { return state_; }
  const std::shared_ptr<VideoClip>& clip() const { return clip_; }

  void onAnimation() override;

private:
  void show() const;

  std::shared_ptr<VideoClip> clip_;
  State state_ = State::Empty;
  bool isReady_ = false, isShown_ = false;
  double time_ = 0;
};

}  // namespace Ostra
