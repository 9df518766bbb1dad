#pragma once

#include <vector>

#include "canvas/Image.h"
#include "ui/AutoRun.h"

namespace Ostra {

// Shows a row of pictures, each for the same time: once, in circles, or to and fro.
class SpriteAnim : public AutoRun {
public:
  int32_t m_frameRate = 25;   // pictures a second
  bool m_nativeSize = false;  // the image is as large as each picture
  std::vector<std::shared_ptr<Sprite>> m_sprites;
  bool IsPlaying = false;  // begins when it starts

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
  float nextAt_ = 0;  // of the run: when the next picture is due
  int32_t index_ = 0;
};

}  // namespace Ostra
