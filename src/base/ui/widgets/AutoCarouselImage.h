#pragma once

#include <vector>

#include "canvas/Image.h"

namespace Ostra {

// An image that scrolls horizontally without end.
struct Craousel {
  Ref<RawImage> CarouselImage;
  float CarouselSpped = 1;  // speed in hundreds of units per second; negative: to the left
  Ref<RawImage> CopyImage;  // copy that fills the gap beside CarouselImage; null: created at the start
};

// A parallax background of several images that scroll at different speeds.
class AutoCarouselImage : public Component {
public:
  std::vector<Craousel> AutoCarouseObj;
  float startLerp = 1;    // factor for the normal speed of all images
  float endLerp = 1.5f;   // highest factor for the speed of all images after a call of SetLerp()
  float lerpSeconds = 1;  // seconds after SetLerp() until the images have their usual speed again

  void SetCraouseImage(const std::vector<std::shared_ptr<Texture>>& textures);
  void SetSpeed(const std::vector<float>& speeds);
  void SetLerp(float speedLerp, float totalSeconds);  // changes the speed of all images for a while

  void onStart() override;
  void onFrame() override;

private:
  struct ScrollingPair {
    Ref<RectTransform> curRectTrans, nextRectTrans;  // the image in the view, and the one that follows it
    float width = 0;
    float posY = 0;
  };
  std::vector<ScrollingPair> strips_;
  float startTime_ = 0;  // time of the last call of SetLerp()
};

}  // namespace Ostra
