#pragma once

#include <vector>

#include "canvas/Image.h"
#include "ui/AutoRun.h"

namespace Ostra {

// Shows a series of pictures, each for the same time. It plays the series once, in a loop or back and forth.
class SpriteAnim : public AutoRun {
public:
  int32_t m_frameRate = 25;   // pictures per second
  bool m_nativeSize = false;  // sets the image's size to that of each picture
  std::vector<std::shared_ptr<Sprite>> m_sprites;
  bool IsPlaying = false;  // true in a template: starts automatically

  void Play() override;
  void SetIndex(int32_t index);
  void SetToEnd();
  int32_t CurFrameIndex() const { return index_; }

  void onCreated() override;
  void onStart() override;

protected:
  void OnUpdate() override;

private:
  void RefreshSprite();
  int32_t count() const { return static_cast<int32_t>(m_sprites.size()); }

  Ref<Image> image_;
  float frameTime_ = 0;
  float nextAt_ = 0;  // time at which the next picture is shown
  int32_t index_ = 0;
};

}  // namespace Ostra
