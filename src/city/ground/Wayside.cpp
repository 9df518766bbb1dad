#include "ground/Wayside.h"

#include "ground/GameSceneHelper.h"

namespace Ostra {

namespace {

bool isFree(vec3 place, float reach) {
  for (const vec2 side : {vec2(0), vec2(1, 1), vec2(1, -1), vec2(-1, 1), vec2(-1, -1)}) {
    const GridInfo* cell = GameSceneHelper::WorldCoordinateToGridInfo(vec2(place.x, place.z) + side * reach);
    if (cell && cell->buildInfo) return false;
  }
  return true;
}

}  // namespace

void Wayside::onFrame() {
  if (std::exchange(seen_, globalData().changes()) == globalData().changes()) return;
  for (const Ref<Object>& child : object().children()) child->setActive(isFree(child->transform.position(), reach));
}

const Described<Wayside> kWayside = Members<&Wayside::reach>{};

}  // namespace Ostra
