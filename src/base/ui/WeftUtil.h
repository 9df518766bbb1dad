#pragma once

#include "canvas/Canvas.h"
#include "canvas/RectTransform.h"

namespace Ostra {

// Between the world, the screen and rectangles. What can't be converted is logged, and comes out as zero.
namespace WeftUtil {

vec2 WorldToLocalInRect(const RectTransform& rectTran, vec3 worldPos, const Camera* camera);
vec2 ScreenToLocalInRect(const RectTransform& rectTran, vec2 screenPos, const Camera* camera);
vec3 ScreenToWorldInRect(const RectTransform& rectTran, vec2 screenPos, const Camera* camera);

}  // namespace WeftUtil

// More in core/WEFTHelper.h.
namespace WEFTHelper {

void SetCanvasOrderInLayer(Ref<Canvas> canvas, int32_t sortingOrder);  // an order of its own
// Where something that `camera` sees in the world lies on the interface, in the space of `parent`.
vec3 World3DToWEFTCanvasPosition(const Camera& camera, const RectTransform& parent, vec3 value);

}  // namespace WEFTHelper

}  // namespace Ostra
