#pragma once

#include <vector>

#include "canvas/Image.h"

namespace Ostra {

// Shows numbered pictures one after another, such as "effect/ui/star00" and "effect/ui/star01".
class UIAnima : public Component {
public:
  using OnPlayOverEvent = Callback<>;

  int32_t frameCount = 0;
  std::string effectName;
  bool isloop = false;
  int32_t fps = 12;
  bool isIgnoreTimeScale = false;
  // Numbers of the pictures in the order in which they are shown; empty: 0 to frameCount - 1. With this list, the names
  // of the pictures have no leading zeros, such as star0.
  std::vector<int16_t> frameList;
  std::string effectPath = "effect/ui/";
  OnPlayOverEvent onPlayOverEvent;  // raised after the last picture of each repetition

  UIAnima() = default;
  UIAnima(const UIAnima&) = delete;

  // Later calls show the pictures of the first call again.
  void Play(int32_t frameCount, const std::string& effectName, bool loop, int32_t fps);
  void SetPlay(bool isPlay) { isPlaying_ = isPlay; }

  void onEnabled() override { Play(frameCount, effectName, isloop, fps); }
  void onFrame() override;

private:
  void loadFrames(int32_t frameCount, const std::string& effectName);

  bool inited_ = false;
  std::vector<std::shared_ptr<Sprite>> sprites_;
  Ref<Image> image_;
  int32_t fps_ = 0;
  bool loops_ = true;
  bool isPlaying_ = false;
  size_t index_ = 0;
  float sinceLast_ = 0;
};

}  // namespace Ostra
