#pragma once

#include "canvas/Canvas.h"
#include "objects/RectTransform.h"

namespace Ostra {

// Converts between positions in the world, on the screen and in rectangles. If a conversion isn't possible, logs that
// and returns zero.
namespace WeftUtil {

vec2 WorldToLocalInRect(const RectTransform& rectTran, vec3 worldPos, const Camera* camera);
vec2 ScreenToLocalInRect(const RectTransform& rectTran, vec2 screenPos, const Camera* camera);
vec3 ScreenToWorldInRect(const RectTransform& rectTran, vec2 screenPos, const Camera* camera);

}  // namespace WeftUtil

// More functions are in core/WEFTHelper.h.
namespace WEFTHelper {

// Sets the sorting order of a canvas, which then no longer uses the order of its parent.
void SetCanvasOrderInLayer(Ref<Canvas> canvas, int32_t sortingOrder);
// Returns the position of a world point on the interface, in the space of `parent`.
vec3 World3DToWEFTCanvasPosition(const Camera& camera, const RectTransform& parent, vec3 value);

}  // namespace WEFTHelper

}  // namespace Ostra
