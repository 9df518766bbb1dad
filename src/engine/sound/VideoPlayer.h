#pragma once

#include <memory>
#include <string>
#include <vector>

#include "drawing/Texture.h"
#include "objects/Component.h"
#include "values/Event.h"

namespace Ostra {

// What stands for a film: "*.video.json" holds { "length": 12.5, "width": 1280, "height": 720, "picture":
// "Videos/Prelude" }.
class VideoClip : public Asset {
public:
  float length = 0;  // seconds
  int width = 0, height = 0;
  std::shared_ptr<Texture> picture;
};

// Goes through a film by the unscaled clock: it decodes nothing, and shows the film's picture. All events come in a
// frame's animation, never inside a call.
class VideoPlayer : public Component {
public:
  bool loops = false;
  std::vector<Ref<Object>> targets;  // shown in their RawImage

  Event<> onReady;       // after load()
  Event<> onResized;     // the size is known
  Event<> onFirstFrame;  // there is something to see
  Event<> onEnded;       // at the end of each round

  void load(const std::string& file);  // "001.mp4" is "Videos/001" among the resources; a missing one ends at once
  void play();                         // from the beginning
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
