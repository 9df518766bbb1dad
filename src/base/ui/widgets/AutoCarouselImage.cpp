#include "ui/widgets/AutoCarouselImage.h"

#include <algorithm>
#include <cmath>

namespace Ostra {

void AutoCarouselImage::onStart() {
  for (Craousel& each : AutoCarouseObj) {
    Object& image = each.CarouselImage->object();
    if (!each.CopyImage) {
      const Ref<Object> copy = instantiate(image, image.parent());
      // Adds the copy directly after the original, so that nearer images are still drawn in front of both.
      copy->setPlaceAmongSiblings(image.placeAmongSiblings() + 1);
      each.CopyImage = copy->component<RawImage>();
    }
    each.CopyImage->texture = each.CarouselImage->texture;
    RectTransform &front = RectTransform::of(image), &back = RectTransform::of(each.CopyImage->object());
    const ScrollingPair strip{front, back, front.sizeDelta().x, front.anchoredPosition().y};
    back.setAnchoredPosition({-strip.width, strip.posY});
    strips_.push_back(strip);
  }
}

void AutoCarouselImage::onFrame() {
  const FrameClock& clock = World::current().clock;
  // The speed rises to its maximum at half the time and falls again.
  const float part = (clock.time() - startTime_) / lerpSeconds;
  const float speed = glm::mix(startLerp, endLerp, std::clamp(4 * part - 4 * part * part, 0.0f, 1.0f));
  for (size_t i = 0; i < strips_.size(); ++i) {
    ScrollingPair& strip = strips_[i];
    const float x =
        strip.curRectTrans->anchoredPosition().x + speed * (clock.delta() * AutoCarouseObj[i].CarouselSpped * 100);
    strip.curRectTrans->setAnchoredPosition({x, strip.posY});
    strip.nextRectTrans->setAnchoredPosition({x > 0 ? x - strip.width : x + strip.width, strip.posY});
    if (std::abs(x) >= strip.width) std::swap(strip.curRectTrans, strip.nextRectTrans);
  }
}

void AutoCarouselImage::SetCraouseImage(const std::vector<std::shared_ptr<Texture>>& textures) {
  for (size_t i = 0; i < std::min(AutoCarouseObj.size(), textures.size()); ++i)
    for (const Ref<RawImage>& image : {AutoCarouseObj[i].CarouselImage, AutoCarouseObj[i].CopyImage})
      if (image) image->texture = textures[i];
}

void AutoCarouselImage::SetSpeed(const std::vector<float>& speeds) {
  for (size_t i = 0; i < std::min(AutoCarouseObj.size(), speeds.size()); ++i)
    AutoCarouseObj[i].CarouselSpped = speeds[i];
}

void AutoCarouselImage::SetLerp(float speedLerp, float totalSeconds) {
  endLerp = speedLerp;
  startTime_ = World::current().clock.time();
  lerpSeconds = std::max(totalSeconds, 1.0f);
}

const MemberTable<Craousel> kCraousel =
    Members<&Craousel::CarouselImage, &Craousel::CarouselSpped, &Craousel::CopyImage>{};

const MemberTable<AutoCarouselImage> kAutoCarouselImage = Members<&AutoCarouselImage::AutoCarouseObj,
    &AutoCarouselImage::startLerp, &AutoCarouselImage::endLerp, &AutoCarouselImage::lerpSeconds,
    &AutoCarouselImage::SetCraouseImage, &AutoCarouselImage::SetSpeed, &AutoCarouselImage::SetLerp>{};

}  // namespace Ostra
