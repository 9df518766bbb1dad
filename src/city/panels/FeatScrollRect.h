#pragma once

#include <vector>

#include "canvas/ScrollView.h"

namespace Ostra {

class FeatImageItem;

// A list of pictures, one for each official rank. The player swipes through the list, and one picture stops in the
// middle. The first child of the content isn't a picture.
class FeatScrollRect : public ScrollView {
public:
  int32_t itemSpan = 350;       // distance from one picture to the next, in canvas units
  int32_t minAutoMoveDis = 20;  // minimum length of a swipe, in canvas units
  // Raised with the number of the picture in the middle, from 1. For the last picture, the number is 1 too low.
  Event<int32_t> OnCurIndexAction;

  std::vector<Ref<FeatImageItem>> featImages() const;
  void SetAllSmall();
  // True: shows all pictures; false: shows only the picture at `index` and its neighbours.
  void SetCanvasAlpha(bool isShow, int32_t index);
  void SetShowMainIndex(int32_t index);
  int32_t GetCurMidIndex() const;

  void OnBeginDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

private:
  int32_t lastChild() const { return static_cast<int32_t>(content->object().childCount()) - 1; }

  float cachePosX = 0;  // position of the content when the drag began
  int32_t cacheIndex = 0;
};

}  // namespace Ostra
