#pragma once

#include <vector>

#include "canvas/ScrollView.h"

namespace Ostra {

class FeatImageItem;

// Swiping from rank to rank: one figure comes to rest in the middle, and its neighbours show beside it. The first
// child of the content is no figure.
class FeatScrollRect : public ScrollView {
public:
  int32_t itemSpan = 350;           // from one figure to the next
  int32_t minAutoMoveDis = 20;      // a shorter drag is no swipe
  Event<int32_t> OnCurIndexAction;  // counts from 1, but for the last, which has the number of the one before

  std::vector<Ref<FeatImageItem>> featImages() const;
  void SetAllSmall();
  void SetCanvasAlpha(bool isShow, int32_t index);  // shows all of them, or that one and its neighbours
  void SetShowMainIndex(int32_t index);
  int32_t GetCurMidIndex() const;

  void OnBeginDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

private:
  int32_t lastChild() const { return static_cast<int32_t>(content->object().childCount()) - 1; }

  float cachePosX = 0;  // of the content, when the finger came down
  int32_t cacheIndex = 0;
};

}  // namespace Ostra
