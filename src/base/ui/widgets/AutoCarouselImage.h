#pragma once

#include <vector>

#include "canvas/Image.h"

namespace Ostra {

// A picture that moves sideways without end.
struct Craousel {
  Ref<RawImage> CarouselImage;
  float CarouselSpped = 1;  // hundreds of units a second; below 0 it goes to the left
  Ref<RawImage> CopyImage;  // follows the first one; made when there is none
};

// Scenery behind a screen: some of them, each at its own speed.
class AutoCarouselImage : public Component {
public:
  std::vector<Craousel> AutoCarouseObj;
  float startLerp = 1;    // the speed of all
  float endLerp = 1.5f;   // at the height of a burst
  float lerpSeconds = 1;  // how long a burst lasts

  void SetCraouseImage(const std::vector<std::shared_ptr<Texture>>& textures);
  void SetSpeed(const std::vector<float>& speeds);
  void SetLerp(float speedLerp, float totalSeconds);  // begins a burst of speed

  void onStart() override;
  void onFrame() override;

private:
  struct Strip {
    Ref<RectTransform> curRectTrans, nextRectTrans;  // the one in front, and the one that follows it
    float width = 0;
    float posY = 0;
  };
  std::vector<Strip> strips_;
  float startTime_ = 0;  // of the burst
};

}  // namespace Ostra
